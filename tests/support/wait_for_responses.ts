/** Turns of the event loop to wait for. Responses in the tests take about two, so this leaves a margin. */
const TURNS = 5;

/** Waits until all responses in progress have arrived and were processed. */
export async function waitForResponses() {
  for (let turn = 0; turn < TURNS; turn++) await new Promise(setImmediate);
}
