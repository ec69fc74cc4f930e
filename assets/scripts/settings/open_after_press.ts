import type { ComponentName } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { openWindow, type WindowArgs } from "#scripts/global/windows/open_window";

/** Seconds in which a pressed button returns to its position. */
const BUTTON_RELEASE_SECONDS = 0.1;

/** Opens a window that covers the tapped button, with a delay in which the player sees the button react. */
export function openAfterPress<Name extends ComponentName>(name: Name, ...opening: WindowArgs<Name>) {
  scheduler.once({}, () => openWindow(name, ...opening), BUTTON_RELEASE_SECONDS);
}
