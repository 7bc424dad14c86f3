import { showSimulatedApp } from '../dialogs';

/** Buttons for the possible results, and the value that each returns. */
export type ResultsByButton<Result> = Record<string, Result>;

/**
 * Simulates another app, which a browser can't open: shows the request and lets the user choose the result. Going back
 * means the last one.
 */
export async function simulateApp<Result>(app: string, text: string, resultsByButton: ResultsByButton<Result>) {
  const results = Object.values(resultsByButton);
  const chosen = await showSimulatedApp(app, text, Object.keys(resultsByButton));
  return results.at(chosen)!;
}
