import { regConst } from "./const";
import { CountAbility } from "./count_ability";
import { delDebugList, regDebugList } from "./debug_list";
import { CoreModuleGenerate } from "./module_generate";
import { mixins } from "./ts_utils";

/** The tools for testers: the entries of their menu, and counters. */
class DebugClass extends mixins(CountAbility)(CoreModuleGenerate("Debug")) {
  /** Addresses of the offices, where the debug console may open by itself. */
  $debugIPs: string[] = [];

  regDebugList = regDebugList;
  delDebugList = delDebugList;
}

/** The storage key of the switch that turns debug mode on at every start. */
regConst({ KEY_OPEN_DEBUG: "KEY_OPEN_DEBUG" });

export const Debug = DebugClass.initInstance(DebugClass);

declare module "./core_module" {
  interface CoreServices {
    Debug: DebugClass;
  }
}

declare module "./const" {
  interface Constants {
    KEY_OPEN_DEBUG: string;
  }
}
