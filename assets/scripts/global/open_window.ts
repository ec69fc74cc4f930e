import { FrameEvent } from "#scripts/client_core/event";
import { Notifier } from "#scripts/client_core/notifier";

export function openWindow(name: string, param?: unknown) {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name, param });
}

export function closeAllWindows() {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hideAll" });
}
