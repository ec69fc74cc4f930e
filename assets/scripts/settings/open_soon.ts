import { scheduler } from "#engine/scheduler";
import { openWindow } from "#scripts/global/windows/open_window";

/** Seconds in which a button comes up again. */
const RISE = 0.1;

/** Opens a window that covers the tapped button, as soon as the player has seen it give way. */
export function openSoon(name: string, param?: unknown) {
  scheduler.once({}, () => openWindow(name, param), RISE);
}
