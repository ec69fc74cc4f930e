import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { register_handler } from "#scripts/entity/watchers";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { PURPLE_QUALITY } from "#scripts/game_data/rules/draw_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { DrawConst, POOLS, type PoolName } from "./draw_const";
import type { DrawReward } from "./draw_rewards";
import { isBetterGear } from "./drawn_items";

const FREE_CALLS_ROW = 11207;
const ORANGE_QUALITY = 5;

const { DrawTypeFuncId, DrawTypeSystemTargetType, DrawRareLevel } = DrawConst;

/** Returns the player's record of a pool; undefined until the player has logged in. */
export const getPoolRecord = (drawType: string) => getPlayerRecord().DrawManager?.get(Number(drawType));

const getFreeDrawCount = () => getPlayerRecord().OtherPropMgr?.FreeCallProp?.Value ?? 0;
const hasUnusedFreeDraw = (drawType: string) =>
  (getPoolRecord(drawType)?.FreeCallCount ?? 0) < getFreeDrawCount();

/** Data of the summons: the badge of each pool, and which items count as rare. */
export class GameDataDrawClass {
  redDotState: Record<PoolName, RedDotState> = {
    equip: RedDotState.None,
    skill: RedDotState.None,
    partner: RedDotState.None,
  };

  init() {
    // Events that may change the free draws: the daily reset renews ads, and a privilege card adds draws.
    const events = [
      GameEventType.GAME_PLAYER_INIT,
      FrameEvent.TIME_HOURLY,
      GameEventType.PRIVILEGE_UPDATE,
      GameEventType.FREE_ADS_RECIEVE_CHANGE,
    ];
    for (const event of events) Notifier.listen(event, this.updateRedDotState, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
    register_handler("GamePlayer", "DrawManager", () => {
      this.updateRedDotState();
      Notifier.trigger(GameEventType.DRAW_UPDATE);
    });
  }

  isRareAtCurrentLevel(drawType: string, itemId: number) {
    const level = getPoolRecord(drawType)?.level ?? 0;
    const { drawOrangeQuality, drawPurpleQuality } = SystemInfo as unknown as Partial<Record<string, number>>;
    if (level >= DrawRareLevel.Orange) return getItemQuality(itemId) >= (drawOrangeQuality || ORANGE_QUALITY);
    return level >= DrawRareLevel.Purple && getItemQuality(itemId) >= (drawPurpleQuality || PURPLE_QUALITY);
  }

  isItemOrange(itemId: number) {
    return getItemQuality(itemId) >= ORANGE_QUALITY;
  }

  /** Returns the item of the highest quality, and among equals one that the player would wear. */
  getBestReward(rewards: readonly DrawReward[]) {
    const maxQuality = Math.max(...rewards.map(({ itemId }) => getItemQuality(itemId)));
    const bestRewards = rewards.filter(({ itemId }) => getItemQuality(itemId) === maxQuality);
    return bestRewards.find(({ itemId }) => isBetterGear(itemId)) ?? bestRewards[0];
  }

  getRedDotStateByType(name: string) {
    return this.redDotState[name as PoolName] ?? RedDotState.None;
  }

  getRedDotState() {
    const states = Object.values(this.redDotState);
    return [RedDotState.Red, RedDotState.Video].find((state) => states.includes(state)) ?? RedDotState.None;
  }

  updateRedDotState() {
    const waitTimes: number[] = [];
    for (const { drawType, drawStringType } of POOLS) {
      const status = ButtonEventInterface.getBtnAdStatus(DrawTypeFuncId[drawStringType]);
      const isOpen = SystemLock.isUnlock(DrawTypeSystemTargetType[drawStringType]);
      const isFree = hasUnusedFreeDraw(drawType);
      if (!isFree && isOpen && status.leftTime > 0) waitTimes.push(status.leftTime);
      const hasAd = isOpen && status.leftTime <= 0 && status.cnt < status.maxCnt;
      const adState = status.freeTag ? RedDotState.Red : RedDotState.Video;
      this.redDotState[drawStringType] = isFree ? RedDotState.Red : hasAd ? adState : RedDotState.None;
    }
    Notifier.trigger(GameEventType.DRAW_RED_UPDATE);
    scheduler.unschedule(this, this.updateRedDotState);
    if (waitTimes.length === 0) return;
    const delaySeconds = Math.max(Math.min(...waitTimes), TIME_ONE_SEC) / TIME_ONE_SEC;
    scheduler.once(this, this.updateRedDotState, delaySeconds);
  }

  /** Whether free draws are enabled, and the player has more than `used` of them per day. */
  isCanFreeCall(used = 0) {
    const isOn = Number(ConfigLoad.GlobalConfigData.getOne(FREE_CALLS_ROW)?.Value) > 0;
    return isOn && getFreeDrawCount() > used;
  }

  /** Whether a free draw is left for the pool. */
  hasFreeDraw(drawType: string) {
    return this.isCanFreeCall() && hasUnusedFreeDraw(drawType);
  }

  private onItemChanged(change?: { itemId: number }) {
    if (change?.itemId !== Const.ITEMS.FREE_AD) return;
    Notifier.trigger(GameEventType.DRAW_AD_UPDATE);
    this.updateRedDotState();
  }

  private onUnlock() {
    if (Object.values(DrawTypeSystemTargetType).some((key) => SystemLock.isUnlock(key)))
      this.updateRedDotState();
  }
}

function getItemQuality(itemId: number) {
  return ConfigLoad.ItemConfigData.getItemInfo(itemId)?.quality ?? 0;
}

export const GameDataDraw = new GameDataDrawClass();

bus.setModule("gamedata_draw", GameDataDraw);

export { GameDataDraw as default };

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_draw: typeof GameDataDraw;
  }
}
