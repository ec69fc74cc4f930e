import type { ComponentName, ComponentNames } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";

/**
 * Parameters of windows whose `onShow` doesn't declare them, for example because they read `showParam`. All
 * other windows take the parameter of their `onShow`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by these windows
export interface Windows {}

/**
 * Arguments of a window's `onShow`; none if it inherits that of all windows, which takes anything. Expects `void`,
 * because with another type the compiler would need the types that methods return, and some of them depend on
 * `openWindow` itself.
 */
type OnShowArgs<Window> = Window extends { onShow(...args: infer Args extends unknown[]): void }
  ? 0 extends 1 & Args[0]
    ? []
    : Args
  : [];

/** Arguments that a window is opened with. */
export type WindowArgs<Name extends ComponentName> = Name extends keyof Windows
  ? undefined extends Windows[Name]
    ? [param?: Windows[Name]]
    : [param: Windows[Name]]
  : Name extends keyof ComponentNames
    ? OnShowArgs<ComponentNames[Name]>
    : // biome-ignore lint/suspicious/noExplicitAny: unchecked while the list of names hasn't been generated
      [param?: any];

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
