import { regConst } from "./const";
import { core } from "./core_module";
import { CountAbility } from "./count_ability";
import { DebugList, delDebugList, regDebugList } from "./debug_list";
import { debugSwitches, logEntries, settingsEntries } from "./debug_menus";
import { CoreModuleGenerate } from "./module_generate";
import { mixins } from "./ts_utils";

/** The tools for testers: the entries of their menu, and counters. */
class DebugClass extends mixins(CountAbility)(CoreModuleGenerate("Debug")) {
  /** Addresses of the offices, where the debug console may open by itself. */
  $debugIPs: string[] = [];
  /** Entries of the page about the log, as it was built last. */
  logMenuLength = 0;

  regDebugList = regDebugList;
  delDebugList = delDebugList;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    this.updateLogMenu();
    regDebugList(settingsEntries(), "Modules配置");
  }

  /** Each tag that was logged since gets its switch. */
  updateLogMenu() {
    const before = this.logMenuLength;
    const rebuild = () => {
      const added = this.updateLogMenu();
      core.UIUtils.showTip(`+${added}，请重新打开列表`);
    };
    this.logMenuLength = regDebugList(logEntries(rebuild), "Log", true, true);
    return this.logMenuLength - before;
  }
}

/** The storage key of the switch that turns debug mode on at every start. */
regConst({ KEY_OPEN_DEBUG: "KEY_OPEN_DEBUG" });

DebugList.unshift(...debugSwitches);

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
