import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { GameDataPrivilegeCards, type PrivilegeCard } from "#scripts/commons/shop/gamedata_privilege_cards";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { PrivilegeCardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import draw from "./gamedata_draw_role_forever";

/** ID of the card in the table of privilege cards. */
export const CARD_ID = 4;
/** Storage key, followed by the player's ID. Its value is 0 once the card's window has been open. */
const UNSEEN_KEY_PREFIX = "draw_role_privilege_card_window";

const getUnseenKey = () => UNSEEN_KEY_PREFIX + GameDataPlayer.getGamePlayer().PlayerUid;
const isUnseen = () => Number(core.Storage.getItem(getUnseenKey(), 1)) !== 0;

@regSysConfig("GamedataDrawRolePrivilegeCard")
class TicketCardSettings {
  /** Whether the privilege card with draw tickets is available. */
  drawRolePrivilegeOpen = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TicketCardSettings {}
}

/** The card that gives tickets immediately, and more that can be claimed on three days. */
export default class GamedataDrawRolePrivilegeCard extends GameDataPrivilegeCards {
  static getPrivilegeMgr() {
    return GameDataPlayer.getGamePlayer()?.PrivilegeMgr;
  }

  static getLeftRewardMsg({ type }: PrivilegeCard) {
    return GamedataDrawRolePrivilegeCard.getPrivilegeMgr()?.get(type)?.LeftRewardCnt;
  }

  static getDrawRolePrivilegeCardStatus(id: number): PrivilegeCardStatus {
    if (!SystemInfo.drawRolePrivilegeOpen) return PrivilegeCardStatus.soldOut;
    const row = GameDataPrivilegeCards.getPrivilegeCardCfgById(id);
    if (!row) return PrivilegeCardStatus.none;
    if (ShopData.canBuyProduct(row.productId)) return PrivilegeCardStatus.canBuy;
    const ownedCard = GamedataDrawRolePrivilegeCard.getPrivilegeMgr()?.get(row.type);
    if (!ownedCard) return PrivilegeCardStatus.soldOut;
    const { NextGetRewardTime: nextClaimTime, LeftRewardCnt: leftCount } = ownedCard;
    if (!nextClaimTime || (nextClaimTime < ServerTime.getServerTime() && leftCount))
      return PrivilegeCardStatus.canTake;
    return leftCount ? PrivilegeCardStatus.hasTaken : PrivilegeCardStatus.soldOut;
  }

  static canShowEntrance() {
    return (
      GamedataDrawRolePrivilegeCard.getDrawRolePrivilegeCardStatus(CARD_ID) !== PrivilegeCardStatus.soldOut
    );
  }

  static isRed() {
    if (!SystemInfo.drawRolePrivilegeOpen || !draw.isOpen()) return RedDotState.None;
    const isWaiting =
      GamedataDrawRolePrivilegeCard.getDrawRolePrivilegeCardStatus(CARD_ID) === PrivilegeCardStatus.canTake;
    return isWaiting || GamedataDrawRolePrivilegeCard.checkPopWindow() ? RedDotState.Red : RedDotState.None;
  }

  /** Whether the card is available and the player hasn't looked at it yet. */
  static checkPopWindow() {
    return GamedataDrawRolePrivilegeCard.canShowEntrance() && isUnseen();
  }

  /** Remembers that the player has looked at the card, and updates its badge. */
  static markSeen() {
    if (!isUnseen()) return;
    core.Storage.setItem(getUnseenKey(), 0);
    Notifier.trigger(GameEventType.PRIVILEGE_RED);
  }

  /** Text for a reward like "11014001:5", with its name and count. */
  static getDes(reward: string) {
    const [itemId, count] = reward.split(":");
    return `${ConfigLoad.ItemConfigData.getItemInfo(Number(itemId))?.name} x${count}`;
  }
}

bus.setModule("gamedata_draw_role_privilege_card", GamedataDrawRolePrivilegeCard);

// Lets `game_data`, which can't import this folder, check whether the player has a privilege card. One of the
// cards removes ads.
providers.hasPrivilegeCard = (id) => GamedataDrawRolePrivilegeCard.hasPrivilegeCard(id);

bus.setModule("GamedataDrawRolePrivilegeCard", GamedataDrawRolePrivilegeCard);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_draw_role_privilege_card: typeof GamedataDrawRolePrivilegeCard;
    GamedataDrawRolePrivilegeCard: typeof GamedataDrawRolePrivilegeCard;
  }
}
