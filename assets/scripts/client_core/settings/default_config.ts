import { core } from "#scripts/client_core/modules/core_module";
import type { PlatformEnum } from "#scripts/client_core/modules/enums";

type Platform = `${PlatformEnum}`;

/**
 * Names of the scene nodes, prefabs and screens that the framework itself uses. The game can replace them.
 */
const UI = {
  Scene: { MainUIPath: "", CanvasPath: "Canvas" },
  Prefab: {
    DebugConsoleBtn: "debug/debug_console_btn",
    CommonTip: "prefab/common/msg_box_tip",
    CommonMask: "",
  },
  Script: {
    CommonMask: "builtin_mask_comp",
    CommonTip: "builtin_tip_view",
    CommonLoading: "loading_window",
    CommonMsgBox: "builtin_msgbox_view",
  },
};

type DeepPartial<T> = T extends object ? { [Key in keyof T]?: DeepPartial<T[Key]> } : T;

class CoreConfigClass {
  /** Settings of the client, by platform. They override the defaults. */
  SYS: Partial<Record<Platform, Record<string, unknown>>> = {};
  UI = UI;

  $LoadSys(platform: Platform, values: Record<string, unknown>) {
    this.SYS[platform] = values;
  }

  $Load(values: { UI?: DeepPartial<typeof UI> }) {
    merge(this as unknown as Tree, values as Tree);
  }
}

interface Tree {
  [key: string]: Tree | string;
}

function merge(into: Tree, from: Tree) {
  for (const [key, value] of Object.entries(from)) {
    const current = into[key];
    if (typeof value === "object" && typeof current === "object") merge(current, value);
    else into[key] = value;
  }
}

export const CoreConfig = new CoreConfigClass();

core.setModule("Config", CoreConfig);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Config: CoreConfigClass;
  }
}
