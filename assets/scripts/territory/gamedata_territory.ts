import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GameObjectMap } from "#scripts/entity/game_map";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { FightEventType } from "#scripts/fight/fight_events";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { PLOT_IDS } from "#scripts/game_data/rules/farm_rules";
import {
  BBQ_state,
  DomainDataUpdateType,
  TerritorySubFuncType,
} from "#scripts/game_data/rules/territory_rules";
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
import type { Farm } from "./farm/farm_events";
import { decodeFarm } from "./farm/gamedata_farm";
import { type FoughtFight, TerritoryFight, VISITED_CAMP_WINDOW } from "./territory_const";
import {
  type BBQ,
  decodeBarbecues,
  decodeMember,
  decodeMembers,
  getOwnId,
  type Member,
  type OtherLand,
  type OwnLand,
} from "./territory_lands";
import "./territory_settings";

/** Row of `GlobalConfigData` with the servers that have camps, as "first,last". */
const SERVERS_ROW = 18;
/** Row of `GlobalConfigData` with the age in days at which a server's players can visit other servers. */
const FOREIGN_DAYS_ROW = 10010;
const SERVER_GROUP_SIZE = 20;
/** Response `Code` if there is no barbecue of the requested size. */
const NO_BARBECUE_CODE = 2029;

/** Changes that need the player's attention in their own camp. */
const CHANGES_WITH_BADGE: readonly number[] = [
  DomainDataUpdateType.Report,
  DomainDataUpdateType.Tribute,
  DomainDataUpdateType.BBQ,
  DomainDataUpdateType.FarmEventRefresh,
  DomainDataUpdateType.FarmCropHarvest,
];
/** Barbecue sizes in the order of the screen. */
const BARBECUE_SIZES = [3, 2, 1];

/** Keys for `SystemLock`, by part of a camp. */
export const TerritorySubFunc2SystemTarget = {
  [TerritorySubFuncType.BBQ]: SystemTargetType.LandMeat,
  [TerritorySubFuncType.Liege]: SystemTargetType.LandVassal,
  [TerritorySubFuncType.Farm]: SystemTargetType.LandFarm,
  [TerritorySubFuncType.FramCrop]: SystemTargetType.LandFarmCrop,
} as const;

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

/** The player's camp with its badges, visits to other camps, and the territory fight that is being shown. */
export class TerritoryManagerClass {
  private self?: Member;
  private farm?: Farm;
  /**
   * Barbecues that the player has occupied, by size. Includes those that are done, or were taken by another
   * player.
   */
  selfBBQInfo: GameObjectMap<BBQ> | undefined = undefined;
  /** Number of helpers that a territory line-up can have. */
  assistCount = 1;
  /** IDs of the gloops in the line-up that the player is editing, by slot. */
  selectList: number[] = [];
  /** Unlocked parts of other players' camps, by player ID and `TerritorySubFuncType`; 0 is locked. */
  private readonly openParts = new Map<number, Record<number, unknown>>();
  private neighbors: Member[] = [];
  /** The fight that is being shown, or the last one. */
  fight: FoughtFight | undefined = undefined;

  /** Whether there are unread reports about what others did to the player. */
  reportRed = false;
  private hasServerBadge = false;
  private hasTributeBadge = false;
  private hasBbqBadge = false;
  private isCheckScheduled = false;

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

  // Updates from the server

  private onLogin() {
    this.updateSelfInfo();
    this.redCheck();
    // Show the result now if the connection was lost on the way back to the camp.
    this.showFightResult();
  }

  updateSelfInfo() {
    const { LandFarm, LandMeat } = SystemTargetType;
    if ([LandFarm, LandMeat].some((key) => SystemLock.isUnlock(key))) sendRequest("DomainQueryMain");
  }

  private onOwnLand(response: OwnLand) {
    if (response.Code) return;
    const hadBbqBadge = this.hasBbqBadge;
    this.readOwnLand(response);
    if (response.Self) this.setTributeBadge(Number(this.self?.Tribute ?? 0) > 0);
    if (!response.BBQ) return;
    this.hasBbqBadge = this.isSelfBBQStateRed();
    Notifier.trigger(GameEventType.TERRITORY_BBQ_RED_UPDATE);
    if (hadBbqBadge && !this.hasBbqBadge) this.redCheck();
  }

  /** Reads the records of the player's own camp. If one can't be read, those read before it are kept. */
  private readOwnLand({ Self, BBQ, FarmData, Assist }: OwnLand) {
    this.farm = undefined;
    reportErrors(() => {
      if (Self) this.self = decodeMember(Self);
      if (BBQ) this.selfBBQInfo = decodeBarbecues(BBQ);
      if (FarmData) this.farm = decodeFarm(FarmData);
      if (Assist) this.assistCount = Assist;
    });
  }

  /**
   * Reads another player's camp, and the player's own barbecues, because one may have been taken in the
   * meantime.
   */
  private readOtherLand({ Code, Self, SelfBBQData, UnlockStatus }: OtherLand) {
    if (Code || !Self) return;
    reportErrors(() => {
      if (SelfBBQData) this.selfBBQInfo = decodeBarbecues(SelfBBQData);
      const { PlayerUid } = decodeMember(Self);
      if (!PlayerUid) return;
      if (UnlockStatus) this.openParts.set(PlayerUid, toSnapshot(UnlockStatus));
      else this.openParts.delete(PlayerUid);
    });
  }

  // Unlocked features

  isOpenServer() {
    const value = ConfigLoad.GlobalConfigData.getString(SERVERS_ROW);
    if (!value) return false;
    const [first, last] = [0, 1].map((index) => Number(value.split(",")[index]) || 1);
    const { ServerId } = GameDataPlayer.getGamePlayer();
    return first <= ServerId && ServerId <= last;
  }

  bOpenFunc() {
    return this.isOpenServer() && this.isLiegeUnlock();
  }

  isLiegeUnlock() {
    return SystemLock.isUnlock(SystemTargetType.LandVassal);
  }

  isBBQUnlock() {
    return SystemLock.isUnlock(SystemTargetType.LandMeat);
  }

  isFarmCropUnlock() {
    return SystemLock.isUnlock(SystemTargetType.LandFarmCrop);
  }

  isSubFuncUnlock(sub: TerritorySubFuncType, isSelf: boolean, playerUid: number) {
    return isSelf ? this.isSelfSubFuncUnlock(sub) : this.isOtherSubFuncUnlock(sub, playerUid);
  }

  isSelfSubFuncUnlock(sub: TerritorySubFuncType) {
    return SystemLock.isUnlock(TerritorySubFunc2SystemTarget[sub]);
  }

  isOtherSubFuncUnlock(sub: TerritorySubFuncType, playerUid: number): boolean {
    if (!sub || !playerUid) return false;
    const parts = this.openParts.get(playerUid);
    if (!parts || !(sub in TerritorySubFunc2SystemTarget)) return SystemInfo.territoryOtherOpenState;
    return parts[sub] !== 0;
  }

  // The player's barbecues, crops and line-ups

  bHaveBBQType(type: number) {
    return [...(this.selfBBQInfo?.values() ?? [])].some(
      (bbq) => bbq.Type === type && bbq.State > BBQ_state.unoccupied,
    );
  }

  isPlanting() {
    return [...(this.farm?.Crops.values() ?? [])].some(({ PlotId }) => PLOT_IDS.includes(PlotId ?? 0));
  }

  /** The player's line-up for a kind of fight. */
  getLineInfo(type: number): number[] {
    return [...(GameDataPlayer.getGamePlayer().LineupMgr.get(type)?.GloopIds.values() ?? [])];
  }

  // Visits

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

  private onCallForHelp(call?: { PlayerId: number; callback?(code: number): void }) {
    if (!call) return;
    ViewFactory.closeAllWindow([VISITED_CAMP_WINDOW]);
    if (call.PlayerId === getOwnId()) call.callback?.(0);
    this.gotoOtherTerritory(call.PlayerId);
  }

  /** Visits a friend if the player has opened the game through that friend's call for help. */
  tryToHelp() {
    const { funcType, shareRoleId, serverId, serverOpenTime } = core.Share.wxQuery ?? {};
    const [friend, server, opened] = [shareRoleId, serverId, serverOpenTime].map(Number);
    if (funcType !== "help_share" || !friend || !server || !opened || !this.isLiegeUnlock()) return;
    if (isServerOutOfReach(server, opened)) GF.showTip("i18n_13239");
    else this.gotoOtherTerritory(friend, false);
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

  /** Owners of the camps that the player can go on to during a visit. */
  get showNeighborList(): Member[] {
    return this.neighbors;
  }

  set showNeighborList(members: Member[]) {
    this.neighbors = members.filter(canBeVisited);
  }

  // Requests without a visit

  /** Requests the data of another player's camp. Rejects without a reason if the server refuses. */
  async queryOtherTerritory(playerUid: number): Promise<OtherLand> {
    const response = await sendRequest("DomainQueryOther", { PlayerUid: playerUid });
    if (response.Code) return Promise.reject();
    return response;
  }

  async requestDomainRandomBBQ(type: number, callback: (answer: RandomBBQ) => void) {
    callback(await sendRequest("DomainRandomBBQ", { Type: type }));
  }

  async requestRescue(SelfUid: number, SlaveUid: number, SlaveMasterUid: number, callback: () => void) {
    const { Code } = await sendRequest("DomainHelpRelease", { SelfUid, SlaveUid, SlaveMasterUid });
    if (!Code) callback();
  }

  // Results of fights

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

  // Badges. The server reports changes that need one. After the player has dealt with a change, the client
  // requests whether a badge is still needed.

  isServerRed() {
    return SystemLock.isUnlock(SystemTargetType.TERRITORY_ICON) && this.hasServerBadge;
  }

  isReportRed() {
    return (this.isBBQUnlock() || this.isLiegeUnlock() || this.isFarmCropUnlock()) && this.reportRed;
  }

  isTributeRed() {
    return this.isLiegeUnlock() && this.hasTributeBadge;
  }

  isBBQRed() {
    return this.isBBQUnlock() && this.hasBbqBadge;
  }

  /** Whether a barbecue is done, or the player can search for another one. */
  isSelfBBQStateRed() {
    const ownBarbecues = this.selfBBQInfo;
    if (!ownBarbecues || !this.bOpenFunc()) return false;
    return BARBECUE_SIZES.some((type) => {
      const bbq = ownBarbecues.get(type);
      return bbq ? bbq.State === BBQ_state.unclaimed : Boolean(SystemInfo.territoryBBQCell);
    });
  }

  private onPush({ Data }: { Data?: readonly number[] }) {
    if (!Data) return;
    const kinds = [...Data];
    Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE, kinds);
    this.setServerBadge(kinds.some((kind) => CHANGES_WITH_BADGE.includes(kind)));
    // Check the state, because another crop may still need the player's attention even if this change
    // doesn't.
    if (!this.hasServerBadge) this.redCheck();
    if (kinds.includes(DomainDataUpdateType.Report)) this.setReportBadge(true);
    if (kinds.includes(DomainDataUpdateType.Tribute)) this.setTributeBadge(true);
    if (!kinds.includes(DomainDataUpdateType.BBQ)) return;
    this.hasBbqBadge = true;
    Notifier.trigger(GameEventType.TERRITORY_BBQ_RED_UPDATE);
  }

  private onTributeCollected({ Code }: { Code?: number }) {
    if (Code) return;
    this.setTributeBadge(false);
    this.redCheck();
  }

  private onReportsRead() {
    if (!this.isReportRed()) this.redCheck();
  }

  /** Requests the state of the badges after a short delay, only once for all calls until then. */
  redCheck() {
    const { LandFarm, LandMeat } = SystemTargetType;
    if (this.isCheckScheduled || ![LandFarm, LandMeat].some((key) => SystemLock.isUnlock(key))) return;
    this.isCheckScheduled = true;
    scheduler.once(this, this.requestBadges, SystemInfo.territoryServerRedInterval / 1000);
  }

  private async requestBadges() {
    this.isCheckScheduled = false;
    const { Code, Data } = await sendRequest("DomainCheckUpdate");
    if (Code) return;
    this.reportRed = Data === DomainDataUpdateType.Report;
    this.hasServerBadge = Boolean(Data);
    Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE);
    Notifier.trigger(GameEventType.TERRITORY_SERVER_RED_UPDATE);
    Notifier.trigger(GameEventType.TERRITORY_REPORT_RED_UPDATE);
  }

  private setServerBadge(isShown: boolean) {
    this.hasServerBadge = isShown;
    Notifier.trigger(GameEventType.TERRITORY_SERVER_RED_UPDATE);
  }

  private setReportBadge(isShown: boolean) {
    this.reportRed = isShown;
    Notifier.trigger(GameEventType.TERRITORY_REPORT_RED_UPDATE);
  }

  private setTributeBadge(isShown: boolean) {
    this.hasTributeBadge = isShown;
    Notifier.trigger(GameEventType.TERRITORY_TRIBUTE_RED_UPDATE);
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

function reportErrors(read: () => void) {
  try {
    read();
  } catch (error) {
    reportException("[Territory]", "a land cannot be read:", error);
  }
}

export const TerritoryManager = new TerritoryManagerClass();

bus.setModule("TerritoryManager", TerritoryManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    TerritoryManager: TerritoryManagerClass;
  }
}
