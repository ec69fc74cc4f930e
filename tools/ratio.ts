type Work = () => unknown;

const ROUND_COUNT = 15;

/** Returns the milliseconds that one call takes, measured over this many calls. */
function measureCall(work: Work, calls: number) {
  const start = performance.now();
  for (let i = 0; i < calls; i++) work();
  return (performance.now() - start) / calls;
}

function countCalls(work: Work) {
  let calls = 1;
  while (measureCall(work, calls) * calls < 5) calls *= 2;
  return calls;
}

/**
 * Prints how long `measured` takes relative to `baseline`. Both run alternately, so that other load on the
 * machine affects both.
 */
export function printRatio(title: string, measured: Work, baseline: Work, limit: number) {
  const calls = [countCalls(measured), countCalls(baseline)];
  const ratios = Array.from(
    { length: ROUND_COUNT },
    () => measureCall(measured, calls[0]) / measureCall(baseline, calls[1]),
  );
  reportRatio(title, ratios.sort((a, b) => a - b)[ROUND_COUNT >> 1], limit);
}

export function reportRatio(title: string, ratio: number, limit: number) {
  console.log(`${ratio <= limit ? "✓" : "✗"} ${title}: ${ratio.toFixed(2)} (at most ${limit})`);
}
