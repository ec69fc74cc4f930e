import { scheduler } from "#engine/scheduler";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import type { CujuLevelData } from "#scripts/entity/mini_game_records";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityDataStatic } from "#scripts/game_data/activities/activity_data_static";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { type GrandPrize, getCujuSettings, parseGrandPrize } from "#scripts/game_data/rules/cuju_rules";
import { notifyOrShow, showRewards } from "#scripts/game_data/show_rewards";
import { parseItems } from "#scripts/game_data/tables/items";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** State of a door. */
export enum ItemState {
  UnClick = 0,
  Click = 1,
  /** The door is open, and the grand prize was behind it. */
  BigReward = 2,
}

/** Whether the grand prize of the tier was won. */
export enum LevelState {
  UnGet = 0,
  Got = 1,
}

/** What was behind a door. */
export interface DoorResult {
  itemId: number | string;
  count: number;
  isBig: boolean;
  key: number | string;
  /** All rewards, if the prize was a chest that opened by itself. */
  rewards?: Record<string, number>;
}

@regEvent("CuJuEvent")
export class CuJuEvent {
  CuJuProgress: EventName;
  CuJuItemClick: EventName;
  CujuItemDataBack: EventName<[result: DoorResult]>;
  CuJuLevel: EventName;
  CuJuBigRewardSelect: EventName;
  CuJuBigRewardItemClick: EventName<[index: number]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends CuJuEvent {}
}

/** Seconds from the server's response until the event's window opens. */
const WINDOW_DELAY_SECONDS = 0.1;

/** The Sky City. Each tier has 16 doors, with a prize of the player's choice behind one of them. */
export default class CujuData extends ActivityDataStatic {
  static override activityType = ActivityType.CUJUACT;
  static override locks = [SystemTargetType.CuJvAct];
  static override actId = 5;
  /** Item ID of the ticket, and number of tickets per door. */
  static costItemData: { itemId: number; count: number } | undefined = undefined;
  static maxLevel = 0;
  /**
   * Whether a door is being opened. In the meantime, taps on doors are ignored, because each one costs
   * tickets.
   */
  static isSelecting = false;
  /** Index of the grand prize that is selected in the window; 0 for none. The server may not know it yet. */
  static selectBigItemIdx = 0;

  static init() {
    const notify = (event: EventName) => () => Notifier.trigger(event);
    register_handler("GameCujuActManager", "Level", () => {
      // Reset the choice, because the next tier may have other prizes.
      CujuData.setBigItemIdx(0);
      Notifier.trigger(FrameEvent.CuJuLevel);
    });
    register_handler("GameCujuActManager", "ConsumeItemCnt", notify(FrameEvent.CuJuProgress));
    register_handler("GameCujuActManager", "ProgressAwardNum", notify(FrameEvent.CuJuProgress));
    register_handler("GameCujuActManager", "EveryLevelData", notify(FrameEvent.CuJuBigRewardSelect));
  }

  /** Reads the event's settings. Called after every login. */
  static initData() {
    const { cost, maxLevel } = getCujuSettings(CujuData.actId, ConfigLoad.ActivityVariableConfigData);
    CujuData.costItemData = cost;
    CujuData.maxLevel = maxLevel;
  }

  static async showWindow() {
    const { Code } = await sendRequest("CujuMainInfo");
    if (!Code) scheduler.once(CujuData, openMainWindow, WINDOW_DELAY_SECONDS);
  }

  static destroy() {
    Notifier.ignoreScope(CujuData);
  }

  // Doors

  static async itemClick(key: number | string) {
    if (CujuData.isSelecting) return;
    CujuData.isSelecting = true;
    const { Code, Data, RewardType } = await sendRequest("CujuOpenGrid", {
      index: Number.parseInt(`${key}`, 10),
    });
    if (!Code) {
      const wonItems = Object.entries<number>(Data ?? {});
      const [itemId, count] = wonItems[0] ?? [0, 0];
      const result: DoorResult = { itemId, count, isBig: RewardType === 1, key };
      if (wonItems.length > 1) result.rewards = Data;
      notifyOrShow(() => showRewards(Data), FrameEvent.CujuItemDataBack, result);
    }
    CujuData.isSelecting = false;
  }

  static enterNextLevel() {
    void sendRequestOnce("CujuInNextLevel");
  }

  static getCurLevel() {
    return getProgress().Level;
  }

  static getCueLevelData(): CujuLevelData | undefined {
    return getProgress().EveryLevelData.get(CujuData.getCurLevel());
  }

  static getCurLevelGrids() {
    return CujuData.getCueLevelData()?.Grids;
  }

  static checkItemState(key: number | string): ItemState {
    return CujuData.getCurLevelGrids()?.get(key) ?? ItemState.UnClick;
  }

  static checkLevelState() {
    return CujuData.getCurLevelGrids()?.has(ItemState.BigReward) ? LevelState.Got : LevelState.UnGet;
  }

  // Grand prizes

  static setBigItemIdx(index: number) {
    CujuData.selectBigItemIdx = index;
  }

  /** Sends the chosen grand prize to the server. Returns false if none was chosen. */
  static selectBigReward() {
    if (CujuData.selectBigItemIdx === 0) return false;
    void sendRequest("CujuSecReward", { index: CujuData.selectBigItemIdx });
    return true;
  }

  static getBigRewardLevels() {
    const first = CujuData.getCurLevel();
    return Array.from({ length: Math.max(0, CujuData.maxLevel - first + 1) }, (_, index) => first + index);
  }

  static getBigRewardByLevel(level: number) {
    return getPrizePools(level)[0];
  }

  static getBigRewardByItemIdx(index: number): Omit<GrandPrize, "index"> | undefined {
    const prizes = (getPrizePools(CujuData.getCurLevel()).at(-1)?.reward ?? []).map(parseGrandPrize);
    const prize = prizes.find((each) => each.index === index);
    return prize && { itemId: prize.itemId, itemCount: prize.itemCount, maxWins: prize.maxWins };
  }

  static getBigReward() {
    return CujuData.getBigRewardByItemIdx(CujuData.getCueLevelData()?.SuperRewardIndex ?? 0);
  }

  /**
   * Number of times the player has won a grand prize. `key` is the ID of the table row that contains the
   * prize.
   */
  static getSelectCountByItemIdx(index: number, key: number | string) {
    return getProgress().SuperRewardChooseCnt.get(key)?.Reward.get(index) ?? 0;
  }

  // Milestones

  /** Returns the first reward for spent tickets that the player hasn't claimed yet, or the last one. */
  static getMinReward() {
    const { ConsumeItemCnt: curNum, ProgressAwardNum: claimedCount } = getProgress();
    const rows = Object.values(ConfigLoad.CujvProcessbarConfigData.getAll());
    const next = rows.findIndex(({ count }) => count > claimedCount);
    const maxProIndex = rows.length - 1;
    const proIndex = next < 0 ? maxProIndex : next;
    const { reward, count: maxNum } = rows[proIndex];
    const [{ itemId: item, count }] = parseItems(reward);
    const state = Number(curNum >= maxNum && maxNum > claimedCount);
    return { item, count, curNum, maxNum, state, proIndex, maxProIndex };
  }
}

const openMainWindow = () => openWindow("cuju_main_window");

const getProgress = () => GameDataPlayer.getGamePlayer().CujuActManager;

const getPrizePools = (level: number) =>
  Object.values(ConfigLoad.CujvBigRewardContentConfigData.getAll()).filter(({ levels }) =>
    levels.includes(level),
  );

bus.setModule("cuju_data", CujuData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    cuju_data: typeof CujuData;
  }
}
