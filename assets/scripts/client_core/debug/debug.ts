import { regConst } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { CountAbility } from "#scripts/client_core/modules/count_ability";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { DebugList, delDebugList, regDebugList } from "./debug_list";
import { createLogEntries, createSettingsEntries, debugSwitches } from "./debug_menus";

/** Tools for testers: the entries of their menu, and counters. */
class DebugClass extends mixins(CountAbility)(CoreModuleGenerate("Debug")) {
  /** IP addresses of the offices, where the debug console may open automatically. */
  $debugIPs: string[] = [];
  /** Number of entries on the log page when it was last built. */
  logMenuLength = 0;

  regDebugList = regDebugList;
  delDebugList = delDebugList;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    this.updateLogMenu();
    regDebugList(createSettingsEntries(), "Modules配置");
  }

  /** Rebuilds the log page with a switch for each tag logged so far. Returns the number of new entries. */
  updateLogMenu() {
    const before = this.logMenuLength;
    const rebuild = () => {
      const added = this.updateLogMenu();
      core.UIUtils.showTip(`+${added}，请重新打开列表`);
    };
    this.logMenuLength = regDebugList(createLogEntries(rebuild), "Log", true, true);
    return this.logMenuLength - before;
  }
}

/** Storage key of the switch that turns debug mode on at every start. */
regConst({ KEY_OPEN_DEBUG: "KEY_OPEN_DEBUG" });

DebugList.unshift(...debugSwitches);

export const Debug = DebugClass.initInstance(DebugClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Debug: DebugClass;
  }
}

declare module "#scripts/client_core/modules/const" {
  interface Constants {
    KEY_OPEN_DEBUG: string;
  }
}
