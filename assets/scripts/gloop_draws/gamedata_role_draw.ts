import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityDataManager } from "#scripts/game_data/activities/activity_data_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  CURRENT_HERO_POOL_ROW,
  DEFAULT_POOL_ROUNDS,
  POOL_ROUNDS_ROW,
} from "#scripts/game_data/rules/draw_rules";
import { findHeroBoard } from "#scripts/game_data/rules/hero_boards";
import { notifyOrShow } from "#scripts/game_data/show_rewards";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { showDrawResults } from "./pool_draw";

const TIME_FORMAT = "YYYY-MM-DD hh:mm:ss";

export type PoolDrawResponse = ResponseFields<typeof ClientProtocols.GloopDrawCard>;

@regSysConfig("GameDataRoleDraw")
class HeroPoolSettings {
  /** Whether the pools are enabled. The shop lists them in any case. */
  showDrawHero = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends HeroPoolSettings {}
}

/**
 * The hero pools of the Hero Spotlight. A pool offers one set of prizes after the other, each defined by a
 * row of `HeroDrawData` (a board). Each player draws from their own copy of these prizes. New players first
 * get a separate pool.
 */
class RoleDraw {
  readonly actId = 7;
  readonly newHandId = 9999;
  readonly actType = "herodraw";
  private lastResponse: PoolDrawResponse | undefined = undefined;

  init() {
    register_handler("GamePlayer", "GameGloopDrawManager", () =>
      Notifier.trigger(GameEventType.HERO_DRAW_CNT),
    );
    messageManager.listen(ClientProtocols.GloopDrawCard, this.onDrawn, this);
    this.reqManager();
  }

  reqManager() {
    ActivityDataManager.reqActManagerConfig(this.actType, this);
  }

  isUnLock() {
    return SystemLock.isUnlock(SystemTargetType.HERO_DRAW);
  }

  /** Whether the pool with fixed dates is open. It is closed for new players, who have a separate pool. */
  isOpen() {
    if (!this.isUnLock() || this.isInNewHandTime()) return false;
    const poolId = Number(ConfigLoad.SpecialStoreConfigData.getOne(CURRENT_HERO_POOL_ROW)?.activityid);
    const [start, end] = this.getPoolTime(poolId, false).map((date) => ServerTime.getTimeStampByDate(date));
    const now = ServerTime.getServerTime();
    return start < now && now < end;
  }

  getRoleDrawOpen() {
    return SystemInfo.showDrawHero;
  }

  // Times

  isInNewHandTime() {
    const { start, end } = this.getNewHandTime();
    const now = ServerTime.getServerTimeMS();
    return start <= now && now < end;
  }

  /**
   * Start and end of the pool for new players, in milliseconds. Its first and last day are counted from the
   * day on which the account was created.
   */
  getNewHandTime() {
    const createdAt = GameDataPlayer.getGamePlayer()?.timeManger?.CreateTime ?? 0;
    const creationDay = ServerTime.getOneDayStartTime(Timestamp.createWithS(createdAt)).sec * 1000;
    const [first, last] = this.getPoolInfoById(this.newHandId)?.condition ?? [];
    const firstDay = Math.max(0, (Number.parseInt(first, 10) || 0) - 1);
    const lastDay = Number.parseInt(last, 10);
    return {
      start: creationDay + firstDay * TIME_ONE_DAY_MSEC,
      end: creationDay + (Number.isNaN(lastDay) ? 7 : lastDay) * TIME_ONE_DAY_MSEC,
    };
  }

  /**
   * Returns the start and end of a pool, as dates in server time. By default, these are the times of the new
   * players' pool if the player has one.
   */
  getPoolTime(poolId: number, includesNewHand = true): string[] {
    if (!includesNewHand || !this.isInNewHandTime()) return this.getBoardTimes(poolId);
    const { start, end } = this.getNewHandTime();
    return [start, end].map((time) => ServerTime.formatTime(TIME_FORMAT, new Timestamp(time)));
  }

  /**
   * Returns the start of the pool, and the end of its current board. The pool then continues with the next
   * board, which has other prizes.
   */
  private getBoardTimes(poolId: number) {
    const [start, end] = this.getPoolInfoById(poolId)?.condition ?? [];
    const parseDate = (date: string) => ServerTime.getTimeStampByDate(date);
    const board = findHeroBoard(ConfigLoad.HeroDrawData.getAll(), parseDate, ServerTime.getServerTime());
    if (!start || !board) return [];
    return [
      start,
      ServerTime.formatTime(TIME_FORMAT, Timestamp.createWithS(Math.min(parseDate(end), board.end - 1))),
    ];
  }

  // Pools

  getManager() {
    return GameDataPlayer.getGamePlayer()?.GameGloopDrawManager;
  }

  getGameGloopDrawInfo(poolId: number) {
    return this.getManager()?.get(poolId);
  }

  getCurPoolIndexById(poolId: number) {
    return this.getGameGloopDrawInfo(poolId)?.CardPoolIndex;
  }

  getPoolDrawRewards(poolId: number, rewardId: number) {
    return this.getGameGloopDrawInfo(poolId)?.RewardsIndex.get(rewardId);
  }

  getPoolsConfigInfo() {
    return ConfigLoad.HeroDrawData.getAll();
  }

  getPoolInfoById(id: number) {
    return ConfigLoad.HeroDrawData.getOne(id);
  }

  getPoolData(cardPoolId: number) {
    return ConfigLoad.HeroDrawProbData.getPoolData(cardPoolId);
  }

  /**
   * Whether the player can still draw from the pool. An empty pool is refilled for the next round, until the
   * last round is over.
   */
  bDrawRole(poolId: number) {
    const rounds = ConfigLoad.GlobalConfigData.getInt(POOL_ROUNDS_ROW) || DEFAULT_POOL_ROUNDS;
    return (this.getGameGloopDrawInfo(poolId)?.resetCount ?? 0) < rounds;
  }

  /**
   * Draws from a pool, and triggers `HERO_DRAW_CARD` at the end, even if the draw has failed. If the player
   * has left the page by then, shows the rewards itself.
   */
  async roleDrawCard(poolId: number, drawCnt: number) {
    const response = await runExclusively(this, () => sendRequest("GloopDrawCard", { poolId, drawCnt }));
    // Handle the response here if the listener wasn't called, because the connection was lost or another
    // message refused the draw.
    if (response && response !== this.lastResponse) this.onDrawn(response);
  }

  getDrawCarInfo() {
    return this.lastResponse;
  }

  private onDrawn(response: PoolDrawResponse) {
    this.lastResponse = response;
    notifyOrShow(() => showDrawResults(response, () => Promise.resolve()), GameEventType.HERO_DRAW_CARD);
  }
}

/**
 * The pool for new players as an event of its own. Nothing uses it yet, and it isn't registered as an event.
 */
class NewHandRoleDraw extends RoleDraw {
  override reqManager() {}

  override isUnLock() {
    return SystemLock.isUnlock(SystemTargetType.NEW_HAND_HERO_DRAW);
  }

  override isOpen() {
    return this.isUnLock() && this.isInNewHandTime();
  }
}

export const NewHandGameDataRoleDraw = new NewHandRoleDraw();

const gamedata_role_draw = new RoleDraw();
export default gamedata_role_draw;

bus.setModule("gamedata_role_draw", gamedata_role_draw);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_role_draw: RoleDraw;
  }
}
