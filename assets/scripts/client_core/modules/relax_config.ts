import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { core } from "./core_module";

function getLevelBudgets() {
  const device = core.getModule("Device", false);
  if (device?.highBenchMarkLevel()) return SystemInfo.Relaxs?.relaxsHigh;
  if (device?.midBenchMarkLevel()) return SystemInfo.Relaxs?.relaxsMid;
  if (device?.lowBenchMarkLevel()) return SystemInfo.Relaxs?.relaxsLow;
  return undefined;
}

/** Returns the number of tasks that a queue may perform per run on this device. */
export function getRelaxBudget(name: string, fallback = 1) {
  return getLevelBudgets()?.[name] ?? SystemInfo.Relaxs?.relaxs?.[name] ?? fallback;
}
