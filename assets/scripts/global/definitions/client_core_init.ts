import { Debug } from "#scripts/client_core/debug/debug";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { regUserProps } from "#scripts/client_core/phone/user_info";
import { Log, LogLevel } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { RegisterUIProps } from "#scripts/client_core/screens/ui_props_comp";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import { I18N } from "#scripts/client_core/texts/i18n";
import { loadLanguageBundle, loadLanguageTexts } from "#scripts/client_core/texts/i18n_loaders";
import { warnOfDateStrings } from "./date_check";
import { debugEntries } from "./debug_entries";

/*
 * Adapts the framework, which is made for many games, to this one. Everything takes effect when this module
 * loads, which is before the framework starts.
 */

// By default, a window counts as covering the battle. Windows that leave it visible override this.
RegisterUIProps(BaseWindow, { coverFight: true });

I18N.setBundleLoader(loadLanguageBundle);
I18N.setConfigLoader(loadLanguageTexts);

Log.setTagLevel("[TCPClient]");
Log.setTagLevel("mini chat sdk", LogLevel.Error);

CoreConfig.$Load({
  UI: {
    Scene: { MainUIPath: "window" },
    Prefab: { DebugConsoleBtn: "debug/debug_console_btn", CommonTip: "prefab/common/msg_box_tip" },
    Script: {
      CommonMask: "builtin_mask_comp",
      CommonTip: "builtin_tip_view",
      CommonLoading: "loading_window",
      CommonMsgBox: "builtin_msgbox_view",
    },
  },
});

Debug.regDebugList(debugEntries);

if (DEBUG_MODEL && $platform === PlatformEnum.WebTest) warnOfDateStrings();

/** Appearance of the player in the chat. */
@regUserProps()
class ChatAppearance {
  userHeadFrame: unknown;
  chatTitle: unknown;
  bubble: unknown;
}

declare module "#scripts/client_core/phone/user_info" {
  interface UserProps extends ChatAppearance {}
}
