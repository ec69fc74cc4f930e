import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { redeemCode } from "./redeem_code";

@regSysConfig("GameDataTTSidebar")
class SidebarSettings {
  /** The gift code that brings the reward. Without a code there is no reward. */
  sidebarGiftCode = "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends SidebarSettings {}
}

/** What the platform reports about its sidebar. */
interface Sidebar {
  /** Whether the game was opened from the sidebar. */
  isFromSidebar?: boolean;
}

/** Rewards players once for opening the game from the platform's sidebar. */
export class GameDataTTSidebarClass {
  /** The platform's last report. Undefined until there is one, and on platforms without a sidebar. */
  private sidebar: Sidebar | undefined;

  init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.check, this);
    Notifier.listen(GameEventType.FRAME_ON_SHOW, this.check, this);
  }

  canShow() {
    return this.sidebar !== undefined && SystemInfo.sidebarGiftCode !== "" && !this.isClaimed;
  }

  canClaim() {
    return this.canShow() && Boolean(this.sidebar?.isFromSidebar);
  }

  showWindow() {
    openWindow("ttsidebar_window");
  }

  async claim() {
    if (!this.canClaim() || !(await redeemCode(SystemInfo.sidebarGiftCode))) return;
    core.Storage.setItem(this.storageKey, 1);
    this.notify();
  }

  private get storageKey() {
    return `tt_sidebar_${UserInfo.playerId}`;
  }

  private get isClaimed() {
    return Boolean(Number(core.Storage.getItem(this.storageKey, 0)));
  }

  private check() {
    core.Frame.checkTTSidebar((sidebar: Sidebar) => {
      this.sidebar = sidebar;
      this.notify();
    });
  }

  private notify() {
    Notifier.trigger(GameEventType.TT_SIDEBAR_GETREWARD);
  }
}

export const GameDataTTSidebar = new GameDataTTSidebarClass();

bus.setModule("gamedata_ttsidebar", GameDataTTSidebar);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_ttsidebar: GameDataTTSidebarClass;
  }
}
