import { Log } from "#scripts/client_core/reports/log";
import { Counter } from "./fight_counter";
import type { FightMessage } from "./fight_messages";
import { nodePools } from "./node_pool";
import { objPools } from "./obj_pool";

/** Information about the fight's view for testers: its number of nodes, and the messages that it receives. */
export const FightUtil = {
  isLogging: false,

  setLog(on: boolean) {
    FightUtil.isLogging = on;
  },

  log({ m, a }: FightMessage) {
    if (FightUtil.isLogging) Log.d("[FightView]", m, JSON.stringify(a));
  },

  printObjPool() {
    return print([...objPools].map(([name, pool]) => [name, pool.size]));
  },

  printPool() {
    return print([...nodePools].map((pool) => [pool.parent.name, pool.size]));
  },

  /** Prints the number of visible nodes and of all nodes, by layer. */
  printFightLaye() {
    const layers = [...new Set([...nodePools].map(({ parent }) => parent))];
    return print(
      layers.map(({ name, children }) => {
        return [name, `${children.filter(({ active }) => active).length} / ${children.length}`];
      }),
    );
  },

  printFightCounter() {
    return print(Counter.all());
  },
};

function print(lines: readonly (readonly [name: string, value: unknown])[]) {
  const text = lines.map(([name, value]) => `${name}: ${value}`).join("\n") || "-";
  Log.i("[Fight]", text);
  return text;
}
