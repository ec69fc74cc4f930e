type Work = () => unknown;

const ROUNDS = 15;

/** Milliseconds that one call takes, measured over as many calls as fit into a few milliseconds. */
function timeOf(work: Work, calls: number) {
  const start = performance.now();
  for (let i = 0; i < calls; i++) work();
  return (performance.now() - start) / calls;
}

function callsFor(work: Work) {
  let calls = 1;
  while (timeOf(work, calls) * calls < 5) calls *= 2;
  return calls;
}

/**
 * Prints how many times the cost of the bare work ours is. Both run in turns, so that whatever else the machine
 * does hits both alike.
 */
export function printRatio(title: string, ours: Work, bare: Work, limit: number) {
  const calls = [callsFor(ours), callsFor(bare)];
  const ratios = Array.from({ length: ROUNDS }, () => timeOf(ours, calls[0]) / timeOf(bare, calls[1]));
  tellRatio(title, ratios.sort((a, b) => a - b)[ROUNDS >> 1], limit);
}

export function tellRatio(title: string, ratio: number, limit: number) {
  console.log(`${ratio <= limit ? "✓" : "✗"} ${title}: ${ratio.toFixed(2)} (at most ${limit})`);
}
