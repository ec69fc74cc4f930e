import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/facts/global_functions";

/** Whether a feature is open. If not, the player is told how to open it. */
export function checkOpen(key: string) {
  const isOpen = SystemLock.isUnlock(key);
  if (!isOpen) GF.showTip(SystemLock.getDesc(key));
  return isOpen;
}
