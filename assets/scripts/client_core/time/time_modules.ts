import { Debug } from "#scripts/client_core/debug/debug";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { CoreModuleGenerate, Generate } from "#scripts/client_core/modules/module_generate";

/** Types of the clocks on `core.Time`. Each clock adds its own in its file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface TimeMembers {}

class TimeModulesClass extends CoreModuleGenerate<TimeMembers>("Time") {
  override onModuleInitEnd() {
    super.onModuleInitEnd();
    Debug.regDebugList([{ title: "时间戳工具", callfunc: openTimeTool }], "时间");
  }
}

function openTimeTool() {
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "debug_time_window" });
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hide", name: "debug_window" });
}

export const TimeModules = TimeModulesClass.initInstance(TimeModulesClass) as TimeModulesClass & TimeMembers;

export const TimeModuleCreate = (name: string) => Generate(name, undefined, TimeModules);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Time: typeof TimeModules;
  }
}
