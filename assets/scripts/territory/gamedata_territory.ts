import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { FightEventType } from "#scripts/fight/fight_events";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { TerritoryBadges } from "./territory_badges";
import { type FoughtFight, TerritoryFight, VISITED_CAMP_WINDOW } from "./territory_const";
import { decodeMembers, getOwnId, type Member, type OtherLand } from "./territory_lands";

/** Row of `GlobalConfigData` with the age in days at which a server's players can visit other servers. */
const FOREIGN_DAYS_ROW = 10010;
const SERVER_GROUP_SIZE = 20;
/** Response `Code` if there is no barbecue of the requested size. */
const NO_BARBECUE_CODE = 2029;

type RandomBBQ = ResponseFields<typeof ClientProtocols.DomainRandomBBQ>;

/** A visited camp, and whether to show the buttons that lead to its neighbors. */
export interface TerritoryVisit {
  data: OtherLand;
  showList: boolean;
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    territory_other_window: TerritoryVisit;
  }
}

/** The player's camp and those of others: ways to visit them, and the territory fight that is being shown. */
export class TerritoryManagerClass extends TerritoryBadges {
  /** IDs of the gloops in the line-up that the player is editing, by slot. */
  selectList: number[] = [];
  /** The fight that is being shown, or the last one. */
  fight: FoughtFight | undefined = undefined;
  private neighbors: Member[] = [];

  init() {
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
    Notifier.listen(FrameEvent.SYS_ON_SHOW, this.tryToHelp, this);
    Notifier.listen(GameEventType.TERRITORY_CHAT_SOS_JUMP, this.onCallForHelp, this);
    Notifier.listen(GameEventType.TERRITORY_REPORT_READ, this.onReportsRead, this);
    Notifier.listen(GameEventType.TERRITORY_FARM_RED_UPDATE, this.redCheck, this);
    messageManager.listen(ClientProtocols.DomainPush, this.onPush, this);
    messageManager.listen(ClientProtocols.Login, this.onLogin, this);
    messageManager.listen(ClientProtocols.DomainQueryMain, this.onOwnLand, this);
    messageManager.listen(ClientProtocols.DomainQueryOther, this.readOtherLand, this);
    messageManager.listen(ClientProtocols.DomainCoinCollect, this.onTributeCollected, this);
  }

  /** Owners of the camps that the player can go on to during a visit. */
  get showNeighborList(): Member[] {
    return this.neighbors;
  }

  set showNeighborList(members: Member[]) {
    this.neighbors = members.filter(canBeVisited);
  }

  // Requests

  updateSelfInfo() {
    const { LandFarm, LandMeat } = SystemTargetType;
    if ([LandFarm, LandMeat].some((key) => SystemLock.isUnlock(key))) sendRequest("DomainQueryMain");
  }

  /** Requests the data of another player's camp. Rejects without a reason if the server refuses. */
  async queryOtherTerritory(playerUid: number): Promise<OtherLand> {
    const response = await sendRequest("DomainQueryOther", { PlayerUid: playerUid });
    if (response.Code) return Promise.reject();
    return response;
  }

  async requestDomainRandomBBQ(type: number, callback: (answer: RandomBBQ) => void) {
    callback(await sendRequest("DomainRandomBBQ", { Type: type }));
  }

  /**
   * Finds a player with a barbecue of this size and goes there. Only one search runs at a time, because
   * another one might lead to a different player.
   */
  async domainRandomBBQ(type: number) {
    if (ViewFactory.findWindow(VISITED_CAMP_WINDOW).length > 0) return;
    await runExclusively("barbecue search", () => this.visitBarbecue(type));
  }

  private async visitBarbecue(type: number) {
    const response = await sendRequest("DomainRandomBBQ", { Type: type });
    if (response.Code && response.Code !== NO_BARBECUE_CODE) return;
    const lands = response.Code ? [] : decodeMembers(response.Domains).filter(canBeVisited);
    if (lands.length === 0) return GF.showTip("i18n_13171");
    this.showNeighborList = lands;
    const data = await sendRequest("DomainQueryOther", { PlayerUid: lands[0].PlayerUid });
    if (!data.Code) openWindow(VISITED_CAMP_WINDOW, { data, showList: true });
  }

  async requestRescue(SelfUid: number, SlaveUid: number, SlaveMasterUid: number, callback: () => void) {
    const { Code } = await sendRequest("DomainHelpRelease", { SelfUid, SlaveUid, SlaveMasterUid });
    if (!Code) callback();
  }

  // Navigation

  gotoMineTerritory() {
    Jump.to(JumpTarget.TerritoryMineView);
  }

  async gotoOtherTerritory(playerUid: number, showList = true) {
    // Go home if the camp is the player's own. Visitors can't harvest, and could steal their own crops.
    if (playerUid === getOwnId()) {
      ViewFactory.closeAllWindow();
      return this.gotoMineTerritory();
    }
    const data = await sendRequestOnce("DomainQueryOther", { PlayerUid: playerUid });
    if (!data || data.Code) return;
    ViewFactory.closeAllWindow([VISITED_CAMP_WINDOW]);
    openWindow(VISITED_CAMP_WINDOW, { data, showList });
  }

  /** Visits a friend if the player has opened the game through that friend's call for help. */
  tryToHelp() {
    const { funcType, shareRoleId, serverId, serverOpenTime } = core.Share.wxQuery ?? {};
    const [friend, server, opened] = [shareRoleId, serverId, serverOpenTime].map(Number);
    if (funcType !== "help_share" || !friend || !server || !opened || !this.isLiegeUnlock()) return;
    if (isServerOutOfReach(server, opened)) GF.showTip("i18n_13239");
    else this.gotoOtherTerritory(friend, false);
  }

  private onLogin() {
    this.updateSelfInfo();
    this.redCheck();
    // Show the result now if the connection was lost on the way back to the camp.
    this.showFightResult();
  }

  private onFightShown(kind: number | undefined) {
    const { fight } = this;
    if (!fight || (kind !== AppConst.DomainFight && kind !== AppConst.FarmStealType)) return;
    fight.fightEnd = true;
    if (fight.fightType === TerritoryFight.Revolt || fight.aimUid === getOwnId()) this.gotoMineTerritory();
    else this.gotoOtherTerritory(fight.aimUid);
  }

  /** Shows the result of the last fight once, on top of the camp to which the player returns. */
  showFightResult() {
    if (!this.fight?.fightEnd) return;
    this.fight.fightEnd = false;
    openWindow("territory_fight_result_window");
  }

  private onCallForHelp(call?: { PlayerId: number; callback?(code: number): void }) {
    if (!call) return;
    ViewFactory.closeAllWindow([VISITED_CAMP_WINDOW]);
    if (call.PlayerId === getOwnId()) call.callback?.(0);
    this.gotoOtherTerritory(call.PlayerId);
  }
}

const canBeVisited = ({ BBQ, PlayerUid }: Member) =>
  BBQ.State !== BBQ_state.uninit && PlayerUid !== getOwnId();

/** Whether a server can't be visited: it is in another group, or one of the two is too new. */
function isServerOutOfReach(server: number, opened: number) {
  const { ServerId, UgcManager } = GameDataPlayer.getGamePlayer();
  if (server === ServerId) return false;
  const minAgeMs = ConfigLoad.GlobalConfigData.getInt(FOREIGN_DAYS_ROW) * TIME_ONE_DAY_MSEC;
  const isYoung = (time: number) => ServerTime.getServerTimeMS() - time < minAgeMs;
  const getServerGroup = (id: number) => Math.floor(id / SERVER_GROUP_SIZE);
  return (
    getServerGroup(server) !== getServerGroup(ServerId) ||
    isYoung(UgcManager.serverOpenTime) ||
    isYoung(opened)
  );
}

export const TerritoryManager = new TerritoryManagerClass();

bus.setModule("TerritoryManager", TerritoryManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    TerritoryManager: TerritoryManagerClass;
  }
}
