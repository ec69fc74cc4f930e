import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/facts/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { redeemCode } from "./redeem_code";

@regSysConfig("GameDataTTSidebar")
class SidebarSettings {
  /** The code that is worth the reward. Without one there is none. */
  sidebarGiftCode = "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends SidebarSettings {}
}

/** What the platform tells of its side bar. */
interface Sidebar {
  /** The game was opened from there. */
  isFromSidebar?: boolean;
}

/** Thanks players who open the game from the side bar of its platform, once. */
export class GameDataTTSidebarClass {
  /** Unknown where the platform has no side bar. */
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
    core.Storage.setItem(this.place, 1);
    this.tell();
  }

  private get place() {
    return `tt_sidebar_${UserInfo.playerId}`;
  }

  private get isClaimed() {
    return Boolean(Number(core.Storage.getItem(this.place, 0)));
  }

  private check() {
    core.Frame.checkTTSidebar((sidebar: Sidebar) => {
      this.sidebar = sidebar;
      this.tell();
    });
  }

  private tell() {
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
