import { Debug } from "#scripts/client_core/debug/debug";
import type { ToggleTitle } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import "#scripts/client_core/phone/sdk_event";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { CrossoverPart } from "#scripts/game_data/rules/crossover_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";
import { Linkage86Manager } from "../gamedata_linkage86";
import { CardForm, CardTables } from "./card_tables";

const TABLES = ["LinkageCardVersionConfigData", "LinkageCardConfigData"] as const;

/** Marks a shared link that contains the code of a card. */
export const CARD_SHARE = "card_share";

/** Parts of the event, by the number of the tab that shows them. A tab closes when its part ends. */
const partsByTab: Record<number, CrossoverPart | undefined> = {
  2: CrossoverPart.Cards,
  3: CrossoverPart.Tasks,
  4: CrossoverPart.Gifts,
  5: CrossoverPart.Hunt,
};

/** A card that was drawn or received. */
export interface DrawnCard {
  cardId: number;
  count: number;
  type: CardForm;
}

const toSortedIds = (ids: readonly (number | string)[]) => ids.map(Number).sort((a, b) => a - b);

/** The crossover's card game: draws, tasks, and cards that players send each other. */
export default class GameDataLinkageCard extends CardTables {
  /** The last card code that the player has sent to the server. */
  static lastCdKey: string | undefined = undefined;
  /** ID of the player's inviter; 0 for none, or until it is known. */
  private static inviter = 0;

  static init() {
    const listen = Notifier.listen.bind(Notifier);
    const self = GameDataLinkageCard;
    subscribeToTables(self, TABLES, self.onTablesLoaded);
    // Update the badge every hour, because the tasks open and close at certain times.
    listen(GameEventType.TIME_HOURLY, () => Notifier.trigger(GameEventType.LINKAGE_CARD_RED), self);
    for (const event of [FrameEvent.FRAME_ON_SHOW, FrameEvent.SYS_ON_SHOW])
      listen(event, self.tryShowCdKeyWindow, self);
    messageManager.listen(ClientProtocols.Reftresh_Linkage_Card_Task, self.onInviter, self);
    const notify = () => Notifier.trigger(GameEventType.LINKAGE_CARD_UPDATE);
    register_handler("GameLinkageCardManager", "BagManager", notify);
    const title: ToggleTitle = [[CardTables, "debug"], "LKCard 正式", "LKCard 测试"];
    Debug.regDebugList([{ title, callfunc: self.turnDebug }], "LinkageCard");
  }

  static canShowEntrance() {
    return true;
  }

  // Cards

  /** Draws cards. Resolves to an empty array if the server refused. */
  static async linkageCardDraw(version: number): Promise<DrawnCard[]> {
    const { Code, Rewards } = await holdPopupsDuring(sendRequest("LinkageCardDraw", { Version: version }));
    if (Code || !Rewards) return [];
    return Rewards.flatMap(([itemId, count]) => {
      const card = CardTables.item2Card(itemId);
      if (!card) return [];
      return { cardId: card.ID, count, type: itemId === card.StarItemId ? CardForm.Starred : CardForm.Plain };
    });
  }

  static async getCardCdKeyById(cardId: number) {
    const { Code, CardCDK = "" } = await sendRequest("LinkageCardGetCDK", { CardId: cardId });
    return Code ? "" : CardCDK;
  }

  static linkageCardRefresh() {
    return sendRequest("LinkageCardRefresh");
  }

  /**
   * Opens the window that redeems a card, if the player followed a shared link with a code that wasn't sent
   * yet.
   */
  static tryShowCdKeyWindow() {
    const { funcType, extra } = core.Share.wxQuery ?? {};
    const cdKey = String(extra ?? "");
    if (String(funcType ?? "") !== CARD_SHARE || !cdKey || cdKey === GameDataLinkageCard.lastCdKey) return;
    // Wait for a player ID. The hall calls this again once there is one.
    if (!UserInfo.playerId) return;
    openWindow("linkage_card_key_convert_window", { cdKey });
  }

  // Invitations

  static getBindedpId() {
    return GameDataLinkageCard.inviter;
  }

  static setBindedpId(playerId: number) {
    GameDataLinkageCard.inviter = playerId;
  }

  static requestInviter() {
    return sendRequest("Reftresh_Linkage_Card_Task");
  }

  static getMyInviteCode() {
    return String(UserInfo.playerId ?? "");
  }

  static async bindInvitePlayer(playerId: number) {
    const { Code } = await sendRequest("Bind_Invite_Data", { BindPlayerUid: playerId });
    if (!Code) GameDataLinkageCard.setBindedpId(playerId);
    return Code;
  }

  static async getInviteFriends() {
    const { Code, Friends } = await sendRequest("Get_Invite_Friends");
    if (Code) return [];
    return Object.values(Friends ?? {}).map((snapshot) => {
      const friend = new GameEntity.InviteCardItem();
      friend.MsgReadFromBuffer(snapshot);
      return friend;
    });
  }

  private static onInviter({ Code, BindPlayerUid = 0 }: { Code?: number; BindPlayerUid?: number }) {
    if (!Code) GameDataLinkageCard.setBindedpId(BindPlayerUid);
  }

  // Tasks

  static getWeekTaskList() {
    return ConfigLoad.TaskConfigData.getLinkageCardWeekTaskList();
  }

  static getTaskRewardList() {
    return ConfigLoad.TaskConfigData.getLinkageCardTaskList();
  }

  /** IDs of the tasks for the whole event. Only one of each kind is available at a time. */
  static getAchTaskList() {
    return Object.keys(GameDataTask.linkageCardAchTasks);
  }

  static getTaskList() {
    return {
      weekTaskList: toSortedIds(GameDataLinkageCard.getWeekTaskList().map(({ ID }) => ID)),
      achTaskList: toSortedIds(GameDataLinkageCard.getAchTaskList()),
      taskRewardList: toSortedIds(GameDataLinkageCard.getTaskRewardList().map(({ ID }) => ID)),
    };
  }

  static bActiviyOpen(tab: number) {
    const part = partsByTab[tab];
    return part !== undefined && Linkage86Manager.bActivityOpen(part);
  }

  static isTaskRed() {
    const { linkageCardWeekRedpoint, linkageCardAchRedpoint, linkageCardTasksRedpoint } = GameDataTask;
    const isWaiting = linkageCardWeekRedpoint || linkageCardAchRedpoint || linkageCardTasksRedpoint;
    return isWaiting && Linkage86Manager.bActivityOpen(CrossoverPart.Tasks);
  }

  private static turnDebug() {
    CardTables.debug = !CardTables.debug;
  }
}

bus.setModule("gamedata_linkage_card", GameDataLinkageCard);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_linkage_card: typeof GameDataLinkageCard;
  }
}
