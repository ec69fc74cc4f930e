import type { ComponentName } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { openWindow, type WindowArgs } from "#scripts/global/windows/open_window";

/** Seconds in which a button comes up again. */
const RISE = 0.1;

/** Opens a window that covers the tapped button, as soon as the player has seen it give way. */
export function openSoon<Name extends ComponentName>(name: Name, ...opening: WindowArgs<Name>) {
  scheduler.once({}, () => openWindow(name, ...opening), RISE);
}
