import { classNamed } from "#engine/component";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/facts/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";

/** Whether a feature is open. If not, the player is told how to open it. */
export function checkOpen(key: string) {
  const isOpen = SystemLock.isUnlock(key);
  if (!isOpen) GF.showTip(SystemLock.getDesc(key));
  return isOpen;
}

/** Opens the window of another feature. As long as there is none, the player hears that it is still to come. */
export function openFeature(name: string, param?: unknown) {
  if (classNamed(name)) openWindow(name, param);
  else GF.showTip("i18n_912");
}
