import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { SELECT_BY_INDEX } from "#scripts/game_data/gamedata_goods";
import "#scripts/client_core/time/time_scheduler";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { GameBirthdayPartyRankInfo } from "#scripts/entity/festival_records";
import { GameEntity } from "#scripts/entity/game_entity";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  type CakeLevel,
  canClaimCake,
  getCakeLevel,
  getPartyLevel,
  type PartyClaim,
} from "#scripts/game_data/rules/party_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { Rewards } from "#scripts/global/items/reward_entry";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import type { CelebrationView } from "../celebration_config";
import { CelebrationData } from "../celebration_data";
import { showCelebrationRewards } from "../celebration_view_base";
import "./party_events";

export type PartyGuest = GameBirthdayPartyRankInfo;

/** The birthday party: all players build one cake, and each player has a level of their own. */
export class PartyDataClass extends CelebrationData {
  override readonly actType = "BirthdayParty";
  override readonly viewConfig: CelebrationView = {
    comp: "party_main_view",
    showShop: false,
    showTime: true,
    redKey: RedDotKey.BirthdayParty,
    help: "BirthdayParty",
  };
  /** Ranking of the guests, best first, as last sent by the server. */
  list: PartyGuest[] = [];
  /** The player's rank, from 1; -1 for none, 0 until the server has sent it. */
  self = 0;
  /** The player's party level. */
  lv = 1;
  /** Rewards for the player's rank. */
  reward: string[] = [];
  /** The daily gift, as a list of items: `itemId:count,itemId:count`. */
  daily = "";
  /** Minimum score for being in the ranking. */
  onListScore = 0;
  /** All levels of the cake that the server's players build. */
  ServerLevelRewardData: CakeLevel[] = [];

  constructor() {
    super();
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onTablesLoaded, this);
  }

  private onTablesLoaded(tables: Record<string, unknown>) {
    this.ServerLevelRewardData = (tables.ServerLevelRewardData ?? []) as CakeLevel[];
  }

  override initData() {
    const notify = (event: typeof FrameEvent.PARTY_SCORE) => () => Notifier.trigger(event);
    register_handler("GameBirthdayPartyManager", "FreeTime", notify(FrameEvent.PARTY_DAILY_RED_POINT));
    register_handler("GameBirthdayPartyManager", "RewardLevel", notify(FrameEvent.PARTY_LEVEL_RED_POINT));
    register_handler("GameBirthdayPartyManager", "ServerLevel", notify(FrameEvent.PARTY_SERVER_LEVEL));
    register_handler("GameBirthdayPartyManager", "ServerRewardLevel", notify(FrameEvent.PARTY_SERVER_LEVEL));
    register_handler("GameBirthdayPartyManager", "Score", () => {
      this.updateLevel();
      Notifier.trigger(FrameEvent.PARTY_SCORE);
    });
    Notifier.listen(FrameEvent.TIME_ZERO, this.checkBadges, this);
    const variables = Object.values(ConfigLoad.ActivityVariableConfigData.getAll());
    this.daily = variables.find((row) => row.function === "PartyDayGift")?.field1 ?? "";
    this.updateLevel();
  }

  override onUnlockChange() {
    this.checkBadges();
  }

  override onTimeHourly() {
    this.checkBadges();
  }

  /**
   * Makes all three badges of the party update. Each of them has an event, but any of these events updates
   * them all.
   */
  private checkBadges() {
    Notifier.trigger(FrameEvent.PARTY_DAILY_RED_POINT);
  }

  private updateLevel() {
    const level = getPartyLevel(this.config, this.total);
    if (level === this.lv) return;
    this.lv = level;
    Notifier.trigger(FrameEvent.PARTY_LEVEL_RED_POINT);
  }

  private get manager() {
    return GameDataPlayer.getGamePlayer().ActivityManager.BirthdayPartyManager;
  }

  // State

  get total() {
    return this.manager.Score ?? 0;
  }

  /** Points that the player has earned since reaching the current level. */
  get exp() {
    return this.total - (this.getCfg()?.experience ?? 0);
  }

  /** The last level whose reward was claimed. */
  get rLv() {
    return this.manager.RewardLevel ?? 0;
  }

  /** Number of cake levels whose reward was claimed. */
  get serverLv() {
    return this.manager.ServerRewardLevel ?? 0;
  }

  /** Number of items that all players have added to the cake. */
  get allServerLv() {
    return this.manager.ServerLevel ?? 0;
  }

  get config() {
    return ConfigLoad.PartyConfigData.arr;
  }

  getCfg(level = 0) {
    return ConfigLoad.PartyConfigData.getOne(level || this.lv);
  }

  /** Returns the current level of the cake. */
  getServerLevelCfg() {
    return getCakeLevel(this.ServerLevelRewardData, this.allServerLv);
  }

  /**
   * Returns the cake level at a 0-based index, by default the next one to claim. Undefined after the last
   * level.
   */
  getNextServeLevelCfg(index = this.serverLv): CakeLevel | undefined {
    return this.ServerLevelRewardData[index];
  }

  // Badges

  private get isRunning() {
    return this.inOpenTime() && this.isUnlock();
  }

  isDailyRed() {
    return this.isRunning && !ServerTime.isSameDayStampS(this.manager.FreeTime || 1);
  }

  isLevelRed() {
    return this.isRunning && this.isBoxAvailable();
  }

  isServerRed() {
    return this.isRunning && this.isServerAvailable();
  }

  isBoxAvailable() {
    return Boolean(this.getCfg()?.reward) && this.rLv < this.lv;
  }

  /** Whether the reward of a level can be claimed. Levels can only be claimed in order. */
  isBoxAvailableByIdx(level: number) {
    return level <= this.lv && Boolean(this.getCfg(level)?.reward) && this.rLv + 1 === level;
  }

  isServerAvailable() {
    return canClaimCake(this.getNextServeLevelCfg(), this.allServerLv);
  }

  // Requests

  async requestInfo() {
    const response = await sendRequestOnce("BirthdayPartyInfo");
    if (response?.Code === 0) Notifier.trigger(FrameEvent.PARTY_CAKE_DATA_READY);
  }

  /**
   * Adds items to the cake. Calls before the response are dropped, because a held button triggers faster than
   * the server responds.
   */
  requestBuild(Count: number) {
    return runExclusively("BirthdayPartyBuildCake", () => sendRequest("BirthdayPartyBuildCake", { Count }));
  }

  async requestDaily() {
    showRewards(await sendRequestOnce("BirthdayPartyFreeTake"));
  }

  async requestLevel(type: PartyClaim, Selects: number[] = []) {
    showRewards(
      await sendRequestOnce("BirthdayPartyLevelTake", { type, Selects, SelectType: SELECT_BY_INDEX }),
    );
  }

  async requestRank() {
    const response = await runExclusively("BirthdayPartyGetRank", () =>
      sendRequestWithRetry("BirthdayPartyGetRank"),
    );
    if (response?.Code !== 0) return;
    this.list = decodeGuests(response.Data);
    this.self = response.Rank ?? 0;
    this.reward = ConfigLoad.PartyRankConfigData.getReward(this.self);
    this.onListScore = response.Score ?? 0;
    Notifier.trigger(FrameEvent.PARTY_RANK_DATA_READY);
  }
}

function showRewards(response?: { Code?: number; Rewards?: Rewards }) {
  if (response?.Code === 0 && response.Rewards) showCelebrationRewards(response.Rewards);
}

/** Reads the guests from a list of snapshots, or from a map of snapshots by index. */
function decodeGuests(snapshots: object = []): PartyGuest[] {
  return Object.values(snapshots).map((snapshot) => {
    const guest = new GameEntity.GameBirthdayPartyRankInfo();
    guest.MsgReadFromBuffer(snapshot);
    return guest;
  });
}

export const PartyData = new PartyDataClass();

bus.setModule("PartyData", PartyData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    PartyData: PartyDataClass;
  }
}
