import { type AnyEvent, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import type { DisplayType } from "#scripts/client_core/screens/ui_enum";

/** A window that opened or closed. `hide`: whether it covers or dims the screen below. */
export interface WindowNotice {
  window: BaseView;
  hide: boolean;
}

/** Events that the framework's screens trigger or listen to. */
interface LateEvents {
  WINDOW_OPEN: [notice: WindowNotice];
  WINDOW_CLOSE: [notice: WindowNotice];
  VIEW_OPEN: [view: BaseView];
  VIEW_CLOSE: [view: BaseView];
  MAX_DISPLAY_TYPE: [type: DisplayType];
  ON_MEMORY_WARNING: [];
}

/**
 * Returns an event that is declared by a module which loads later. Undefined without that module, which means
 * that nobody listens.
 */
export const findLateEvent = (name: string) =>
  (FrameEvent as unknown as Record<string, AnyEvent | undefined>)[name];

export function triggerLateEvent<Event extends keyof LateEvents>(event: Event, ...args: LateEvents[Event]) {
  const name = findLateEvent(event);
  if (name) Notifier.trigger(name, ...args);
}

export function listenToLateEvent<Event extends keyof LateEvents, Owner extends object>(
  event: Event,
  handler: (this: Owner, ...args: LateEvents[Event]) => unknown,
  owner: Owner,
) {
  const name = findLateEvent(event);
  if (name) Notifier.listen(name, handler, owner);
}
