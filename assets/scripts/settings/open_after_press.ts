import type { ComponentName } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { openWindow, type WindowArgs } from "#scripts/global/windows/open_window";

/** Duration of a pressed button's return to its position, in seconds. */
const BUTTON_RELEASE_SECONDS = 0.1;

/** Opens a window that covers the tapped button, after a delay that lets the player see the button react. */
export function openAfterPress<Name extends ComponentName>(name: Name, ...opening: WindowArgs<Name>) {
  scheduler.once({}, () => openWindow(name, ...opening), BUTTON_RELEASE_SECONDS);
}
