/** Functions that end running pull-to-refreshes. */
const running = new Set<() => void>();

export function addRunningPull(end: () => void) {
  running.add(end);
}

/** Ends every pull-to-refresh that runs. Harmless when none does. */
export function endPullRefreshes() {
  for (const end of running) end();
  running.clear();
}
