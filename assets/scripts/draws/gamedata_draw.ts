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
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { PURPLE_QUALITY } from "#scripts/game_data/rules/draw_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { DrawConst, POOLS, type PoolName } from "./draw_const";
import type { DrawReward } from "./draw_rewards";
import { isBetter } from "./drawn_goods";

const FREE_CALLS_ROW = 11207;
const ORANGE = 5;

const record = () => GameDataPlayer.getGamePlayer();
const { DrawTypeFuncId, DrawTypeSystemTargetType, DrawRareLevel } = DrawConst;

/** The player's record of a pool; undefined before the first draw. */
export const cardOf = (drawType: string) => record().DrawManager?.get(Number(drawType));

const freeCalls = () => record().OtherPropMgr?.FreeCallProp?.Value ?? 0;
const hasFreeCall = (drawType: string) => (cardOf(drawType)?.FreeCallCount ?? 0) < freeCalls();

/** Data of the summons: the badge of each pool, and which items count as rare. */
export class GameDataDrawClass {
  redDotState: Record<PoolName, RedDotState> = {
    equip: RedDotState.None,
    skill: RedDotState.None,
    partner: RedDotState.None,
  };

  init() {
    // Events that may change the free draws: the daily reset renews ads, and a privilege card adds draws.
    const refresh = [
      GameEventType.GAME_PLAYER_INIT,
      FrameEvent.TIME_HOURLY,
      GameEventType.PRIVILEGE_UPDATE,
      GameEventType.FREE_ADS_RECIEVE_CHANGE,
    ];
    for (const event of refresh) Notifier.listen(event, this.updateRedDotState, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
    register_handler("GamePlayer", "DrawManager", () => {
      this.updateRedDotState();
      Notifier.trigger(GameEventType.DRAW_UPDATE);
    });
  }

  isRareAtCurrentLevel(drawType: string, itemId: number) {
    const level = cardOf(drawType)?.level ?? 0;
    const { drawOrangeQuality, drawPurpleQuality } = SystemInfo as unknown as Partial<Record<string, number>>;
    if (level >= DrawRareLevel.Orange) return qualityOf(itemId) >= (drawOrangeQuality || ORANGE);
    return level >= DrawRareLevel.Purple && qualityOf(itemId) >= (drawPurpleQuality || PURPLE_QUALITY);
  }

  isItemOrange(itemId: number) {
    return qualityOf(itemId) >= ORANGE;
  }

  /** Returns the item of the highest quality, and among equals one that the player would wear. */
  bestOf(rewards: readonly DrawReward[]) {
    const top = Math.max(...rewards.map(({ itemId }) => qualityOf(itemId)));
    const finest = rewards.filter(({ itemId }) => qualityOf(itemId) === top);
    return finest.find(({ itemId }) => isBetter(itemId)) ?? finest[0];
  }

  getRedDotStateByType(name: string) {
    return this.redDotState[name as PoolName] ?? RedDotState.None;
  }

  getRedDotState() {
    const states = Object.values(this.redDotState);
    return [RedDotState.Red, RedDotState.Video].find((state) => states.includes(state)) ?? RedDotState.None;
  }

  updateRedDotState() {
    const waits: number[] = [];
    for (const { drawType, drawStringType } of POOLS) {
      const status = ButtonEventInterface.getBtnAdStatus(DrawTypeFuncId[drawStringType]);
      const isOpen = SystemLock.isUnlock(DrawTypeSystemTargetType[drawStringType]);
      const isFree = hasFreeCall(drawType);
      if (!isFree && isOpen && status.leftTime > 0) waits.push(status.leftTime);
      const hasAd = isOpen && status.leftTime <= 0 && status.cnt < status.maxCnt;
      const adState = status.freeTag ? RedDotState.Red : RedDotState.Video;
      this.redDotState[drawStringType] = isFree ? RedDotState.Red : hasAd ? adState : RedDotState.None;
    }
    Notifier.trigger(GameEventType.DRAW_RED_UPDATE);
    scheduler.unschedule(this, this.updateRedDotState);
    if (waits.length === 0) return;
    const pause = Math.max(Math.min(...waits), TIME_ONE_SEC) / TIME_ONE_SEC;
    scheduler.once(this, this.updateRedDotState, pause);
  }

  /** Whether free draws are enabled, and the player has more than `used` of them per day. */
  isCanFreeCall(used = 0) {
    const isOn = Number(ConfigLoad.GlobalConfigData.getOne(FREE_CALLS_ROW)?.Value) > 0;
    return isOn && freeCalls() > used;
  }

  /** Whether a free draw is left for the pool. */
  hasFreeCallOf(drawType: string) {
    return this.isCanFreeCall() && hasFreeCall(drawType);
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

function qualityOf(itemId: number) {
  return ConfigLoad.ItemConfigData.getItemInfo(itemId)?.quality ?? 0;
}

export const GameDataDraw = new GameDataDrawClass();

bus.setModule("gamedata_draw", GameDataDraw);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_draw: typeof GameDataDraw;
  }
}
