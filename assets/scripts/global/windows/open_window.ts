import type { ComponentName } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";

/**
 * Parameter of each window. A window adds its line in its own file, so that calls are type-checked:
 *
 *     declare module "#scripts/global/windows/open_window" {
 *       interface Windows {
 *         dungeon_detail_window: { id: number };
 *       }
 *     }
 *
 * A window without a line takes no parameter.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the windows
export interface Windows {}

export type WindowArgs<Name extends ComponentName> = Name extends keyof Windows
  ? undefined extends Windows[Name]
    ? [param?: Windows[Name]]
    : [param: Windows[Name]]
  : [];

export function openWindow<Name extends ComponentName>(name: Name, ...[param]: WindowArgs<Name>) {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name, param });
}

/**
 * Opens a window whose name or parameter can't be type-checked, for example because the name comes from a
 * table.
 */
export function openNamedWindow(name: string, param?: unknown) {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: name as ComponentName, param });
}

export function closeAllWindows() {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hideAll" });
}
