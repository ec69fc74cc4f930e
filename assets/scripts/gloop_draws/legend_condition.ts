import { Log } from "#scripts/client_core/reports/log";
import { system_unlock_cond_handlers } from "#scripts/game_data/systemLock";

const TAG = "[LegendTarget]";

/** Text for a condition that isn't met, by its kind. */
const textsByKind: Record<string, string | undefined> = { VipLevel: "i18n_13465" };

/**
 * Whether a condition like "VipLevel:15" is met. True for an empty condition, and for one of an unknown kind.
 */
export function isConditionMet(condition: string) {
  if (!condition) return true;
  const [kind, value] = condition.split(":");
  const isMet = system_unlock_cond_handlers[kind];
  if (!isMet) Log.e(TAG, `${kind} 条件类型未实现`);
  return isMet?.(value) ?? true;
}

export function getConditionText(condition: string) {
  const [kind, value] = condition.split(":");
  const text = textsByKind[kind];
  return text ? `${text}(${value})` : "i18n_912";
}
