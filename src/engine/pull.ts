/** What ends the pull-to-refresh that runs on a page. */
const running = new Set<() => void>();

export function pullRuns(end: () => void) { running.add(end); }

/** Ends every pull-to-refresh that runs. Harmless when none does. */
export function endPull() {
  for (const end of running) end();
  running.clear();
}
