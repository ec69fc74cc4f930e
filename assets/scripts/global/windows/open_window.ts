import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";

/**
 * What each window is opened with. A window adds its line in its own file, and whoever opens it is held to that:
 *
 *     declare module "#scripts/global/windows/open_window" {
 *       interface Windows {
 *         dungeon_detail_window: { id: number };
 *       }
 *     }
 *
 * `undefined` stands for a window that takes nothing, and names without a line take anything.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the windows
export interface Windows {}

type WindowName = keyof Windows | (string & {});

type Opening<Name extends string> = Name extends keyof Windows
  ? undefined extends Windows[Name]
    ? [param?: Windows[Name]]
    : [param: Windows[Name]]
  : [param?: unknown];

export function openWindow<Name extends WindowName>(name: Name, ...[param]: Opening<Name>) {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name, param });
}

export function closeAllWindows() {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hideAll" });
}
