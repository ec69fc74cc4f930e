import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";

/** Returns whether a feature is unlocked. If not, tells the player how to unlock it. */
export function checkUnlocked(key: string) {
  const isOpen = SystemLock.isUnlock(key);
  if (!isOpen) GF.showTip(SystemLock.getDesc(key));
  return isOpen;
}
