import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { isGuiding } from "#scripts/commons/guide/is_guiding";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendMessage } from "#scripts/protocol/send_message";

@regSysConfig("GameDataVip")
class VipServiceSettings {
  /** Whether to show the image that leads players to customer service. */
  vipQrPicOpen = 0;
  /** URL of the image that leads players to customer service, set by the operators of the game. */
  vipQrPicUrl = "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends VipServiceSettings {}
}

/**
 * Decides who may contact the customer service for VIP players. The server grants this right regardless of
 * the VIP level.
 */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export class gamedata_vip {
  static isVip: number | undefined = undefined;
  static serverVipOpen: boolean | undefined = undefined;

  static init() {
    messageManager.listen(ClientProtocols.VipFlag, gamedata_vip.checkVipEntrance, gamedata_vip);
  }

  static reqVip() {
    if (gamedata_vip.isOpen()) sendMessage("VipFlag");
  }

  static isOpen() {
    return Boolean(SystemInfo.vipOpen && gamedata_vip.serverVipOpen);
  }

  static checkVipEntrance(response?: { Mark?: unknown; Open?: unknown }) {
    if (!response) return;
    gamedata_vip.isVip = Number(response.Mark);
    gamedata_vip.serverVipOpen = Boolean(response.Open);
    Notifier.trigger(GameEventType.VIP_STATE_CHANGE);
  }

  /**
   * Whether to show the badge that leads to the VIP customer service. It disappears once the player has
   * opened the settings, where the service is.
   */
  static isRed() {
    const isNew = Number(core.Storage.getItem(`vip_first_red_${UserInfo.userId}`) ?? 1) === 1;
    return gamedata_vip.isOpen() && gamedata_vip.isVip === 1 && isNew;
  }

  static checkPopVipWindow() {
    if (gamedata_vip.isRed() && !isGuiding()) openWindow("vip_window");
  }
}

bus.setModule("gamedata_vip", gamedata_vip);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_vip: typeof gamedata_vip;
  }
}
