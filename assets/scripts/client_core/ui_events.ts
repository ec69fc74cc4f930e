import type { BaseView } from "./base_view";
import { type EventName, regEvent } from "./event";

@regEvent("UI")
class UIEventGroup {
  VIEW_SCENE_CHANGE: EventName<[]>;
  VIEW_ON_SHOW: EventName;
  VIEW_SHOW_FINISH: EventName<[window: BaseView]>;
  VIEW_HIDE_FINISH: EventName<[window: BaseView]>;
  VIEW_AFTER_UPDATE_OPACITY: EventName;
  VIEW_ON_DESTROY: EventName<[tag: string]>;
}

declare module "./event" {
  interface FrameEvents extends UIEventGroup {}
}
