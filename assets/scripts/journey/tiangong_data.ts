import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { parseRounds, type RoundFight, type RoundGloop } from "#scripts/fight/round_fight";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getFloorRewards, getJourneyBuffs } from "#scripts/game_data/rules/journey_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { ActivityType, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";

const TAG = "[tiangong_data]";
const JOURNEY_FIGHT_TYPE = AppConst.WestJourney;
/**
 * Storage key that marks that a fight was started from the list of floors, which hides the event's badge. The
 * mark applies to all players of the device.
 */
const SEEN_STORAGE_KEY = "LOCAL_TIANGONG_RED";

/** Text for each kind of bonus that a floor can give to the line-up. */
const BUFF_TEXTS: Readonly<Record<number, string | undefined>> = {
  1: "i18n_10187",
  2: "i18n_10187",
  3: "i18n_10188",
  4: "i18n_10188",
  5: "i18n_10188",
  6: "i18n_10189",
  7: "i18n_10189",
  8: "i18n_10190",
  9: "i18n_10190",
  10: "i18n_10190",
};

export enum TianGongRewardState {
  /** The player has won the floor and received its reward. */
  recevie = 0,
  curShow = 1,
  lock = 2,
}

export interface JourneyLevel {
  state: TianGongRewardState;
  level: number;
  blopCount: number;
  name: string;
  /** Rewards for winning the floor. Only half of them if the player has won it in an earlier run. */
  rewards: readonly ItemCount[];
}

interface FightOutcome {
  fight: RoundFight;
  isWon: boolean;
  /** Floor on which the fight took place. */
  level: number;
}

/** The journey to the Heavenly Palace: a series of floors, each with a fight that the server simulates. */
export class TianGongData extends ActivityData {
  override activityType = ActivityType.TIANGONG;
  override lock = SystemTargetType.DaNaoTianGong;
  /** Whether a fight or its replay is in progress, from the request until the outcome is shown. */
  bFighting = false;
  private lastOutcome: FightOutcome | undefined = undefined;

  override init() {
    super.init();
    Notifier.listen(
      FightEventType.WEST_JOURNEY_FIGHT_ROUND,
      () => this.lastOutcome?.fight.scheduleNextRound(),
      this,
    );
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
  }

  // Event

  override isOpen() {
    const now = ServerTime.getServerTime();
    return this.isUnLock() && now >= getStartTime() && now < this.getActTime();
  }

  /** End of the event, as a timestamp in seconds. */
  getActTime() {
    return getStartTime() + this.duration;
  }

  override getActTimeData() {
    const time = super.getActTimeData();
    const startTs = getStartTime();
    const endTs = this.getActTime();
    time?.parse({ timeType: ActTimeType.SEVEN_DAY, startTs, endTs, duration: this.duration });
    return time;
  }

  showWindow() {
    openWindow("tiangong_main_window");
  }

  override onActOpenStateChange() {
    Notifier.trigger(GameEventType.TIAN_GONG_RED);
  }

  override isRed() {
    return (
      this.isOpen() && this.floor !== undefined && Number(core.Storage.getItem(SEEN_STORAGE_KEY, 0)) <= 0
    );
  }

  setRedDark() {
    core.Storage.setItem(SEEN_STORAGE_KEY, 1);
    scheduler.once(this, this.onActOpenStateChange, 0.1);
  }

  // Floors

  getTianGongLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.Records.get(JOURNEY_FIGHT_TYPE) ?? 1;
  }

  getLineUp() {
    return GameDataLineup.getLineByType(JOURNEY_FIGHT_TYPE);
  }

  getTiangongLevelList(): JourneyLevel[] {
    const current = this.getTianGongLevel();
    const rows = Object.values(ConfigLoad.WestJourneyRewardsConfigData.getAll());
    return rows.map(({ ID: level, BlopCount: blopCount, DNTGName: name }) => ({
      state: getState(level, current),
      level,
      blopCount,
      name,
      rewards: this.getRewardByLevel(level),
    }));
  }

  getRewardByLevel(level: number): ItemCount[] {
    const row = ConfigLoad.WestJourneyRewardsConfigData.getOne(level);
    const best = GameDataPlayer.getGamePlayer().DungeonMgr.MaxRecords.get(JOURNEY_FIGHT_TYPE) ?? 0;
    return row ? getFloorRewards(row, best) : [];
  }

  /** Returns the kinds of bonuses that a floor gives to the line-up. By default, for the current floor. */
  getBuffInfo(floor = this.floor) {
    return getJourneyBuffs(floor, this.getLineUp());
  }

  getBuffDes(kind: number) {
    GF.showTip(BUFF_TEXTS[kind] ?? "");
  }

  // Fights

  /** Floor of the last fight. Without one, the floor to fight on next. */
  get shownLevel() {
    return this.lastOutcome?.level ?? this.getTianGongLevel();
  }

  get fightWin() {
    return this.lastOutcome?.isWon ?? false;
  }

  getFightBlopInfo(): (RoundGloop | undefined)[] {
    const rows = ConfigLoad.WestJourneyRewardsConfigData;
    const row = rows.getOne(this.shownLevel);
    return this.getLineUp().map((id) => {
      if (!id) return undefined;
      const { configData, ownData } = GameDataRole.getRoleAllDataById(id);
      const { noumenonId, roleName: name, quality } = configData ?? {};
      const isLent = id === AppConst.SpecialAssistanceGloopId;
      const lv = isLent ? row?.MonkeyKingLevel : ownData?.Level;
      const star = isLent ? row?.MonkeyKingRating : ownData?.Star;
      return { id, noumenonId, name, quality, lv, star };
    });
  }

  /** Starts the next fight. Returns whether it has begun. A second tap in the meantime has no effect. */
  async requestFightRecord(callback: () => void = () => {}) {
    if (FightManager.isLoading) return false;
    if (!this.floor) return refuse("i18n_15939");
    if (ConfigLoad.DungeonListData.getNowCost(JOURNEY_FIGHT_TYPE).ownCount <= 0) return refuse("i18n_917");
    const [captain] =
      GameDataPlayer.getGamePlayer().LineupMgr.get(JOURNEY_FIGHT_TYPE)?.GloopIds.values() ?? [];
    if (!captain) return refuse("i18n_10171");
    return (await runExclusively("journey", () => this.fight(callback))) ?? false;
  }

  private async fight(callback: () => void) {
    this.bFighting = true;
    // Read the floor first, because the response to a victory already moves the player to the next one.
    const level = this.getTianGongLevel();
    const { FightResult, FightInfo } = await sendRequest("WestJourneyFightResult");
    const fight = parseRounds(FightInfo);
    if (!fight) {
      this.bFighting = false;
      Log.w(TAG, "the server sent no fight for floor", level);
      return false;
    }
    callback();
    this.lastOutcome = { fight, isWon: FightResult === 1, level };
    this.show(this.lastOutcome);
    return true;
  }

  /** Shows the last fight again, from its first round. */
  playBackFight() {
    if (!this.lastOutcome) return Log.e(TAG, "fight data is null!");
    this.bFighting = true;
    this.show(this.lastOutcome);
  }

  private show({ fight, level }: FightOutcome) {
    fight.begin({
      buffCfg: this.getBuffInfo(ConfigLoad.WestJourneyRewardsConfigData.getOne(level)),
      blopInfo: this.getFightBlopInfo(),
      mainIdxs: GameDataLineup.getLineUpTypeIdxByType(JOURNEY_FIGHT_TYPE, "top"),
      aidIdxs: GameDataLineup.getLineUpTypeIdxByType(JOURNEY_FIGHT_TYPE, "aid"),
      rewards: this.getRewardByLevel(level),
    });
  }

  bFightEnd() {
    return this.lastOutcome?.fight.endRound() ?? true;
  }

  /** Called when the replay ends or is left. Returns to the list of floors, with the outcome on top. */
  fightEnd(callback?: () => void) {
    if (!this.bFighting || !this.lastOutcome) return;
    this.leaveFight();
    const viewName = this.fightWin ? "tiangong_fight_result_win" : "tiangong_fight_result_lose";
    openWindow("tiangong_main_window", { viewName, cb: callback });
    if (FightManager.isInFighting) FightManager.endReport();
  }

  /** Shows the outcome if the fight's own screen, which normally does so, has failed to load. */
  private onFightShown(type: number | undefined) {
    if (type === JOURNEY_FIGHT_TYPE) this.fightEnd();
  }

  /** Ends the fight without showing the outcome, for example when the player leaves the hall. */
  leaveFight() {
    this.bFighting = false;
    this.lastOutcome?.fight.end();
  }

  /** The floor to fight on next; undefined once all are done. */
  private get floor() {
    return ConfigLoad.WestJourneyRewardsConfigData.getOne(this.getTianGongLevel());
  }

  private get duration() {
    return 60 * (this.getActCfgByType()?.RunTime ?? 0);
  }
}

const getStartTime = () => GameDataPlayer.getGamePlayer()?.timeManger?.westJourneyTime ?? 0;

function getState(level: number, current: number) {
  if (level < current) return TianGongRewardState.recevie;
  return level === current ? TianGongRewardState.curShow : TianGongRewardState.lock;
}

function refuse(tip: string) {
  GF.showTip(tip);
  return false;
}

const tiangong_data = new TianGongData();
export default tiangong_data;

bus.setModule("tiangong_data", tiangong_data);
// Registers the manager under the name that `FightManager` uses.
bus.setModule("WestJourneyData", tiangong_data);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    tiangong_data: TianGongData;
    WestJourneyData: TianGongData;
  }
}
