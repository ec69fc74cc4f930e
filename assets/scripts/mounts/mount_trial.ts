import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { parseRounds, type RoundFight } from "#scripts/fight/round_fight";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { OwnedMounts } from "./owned_mounts";

/** ID of the trial's dungeon, which is also the type of its fights and its line-up. */
const TRIAL_ID = AppConst.DungeonMountId;

/** Notifications to the caller that starts a fight. After `NoTicket` or `NoLineup`, no fight starts. */
export enum TrialStep {
  NoTicket = 1,
  NoLineup = 2,
  /** The request is being sent. */
  Requested = 3,
  /** The fight begins. */
  Started = 4,
}

interface Trial {
  rounds: RoundFight;
  level: number;
  isFirstFight: boolean;
  isWon: boolean;
  blopInfo: object[];
}

/** The mount trial. The server simulates the whole fight, and the fight screen replays it round by round. */
export class MountTrial extends OwnedMounts {
  /** Whether a fight is being shown: from the server's response until the fight ends or is left. */
  bFighting = false;
  /** The last fight, until the next one is requested. */
  private trial: Trial | undefined = undefined;

  init() {
    Notifier.listen(FightEventType.MOUNT_FIGHT_ROUND, () => this.trial?.rounds.scheduleNextRound(), this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
  }

  /** The highest level that the player can select. */
  getDungeonMountLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.Records.get(TRIAL_ID) ?? 0;
  }

  /** The highest level that the player has won. */
  getDungeonMountMaxLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.MaxRecords.get(TRIAL_ID) ?? 0;
  }

  get fightWin() {
    return this.trial?.isWon ?? false;
  }

  getFightBlopInfo() {
    return this.trial?.blopInfo;
  }

  c2sMountJourneyFightResult(level: number) {
    return sendRequest("MountJourneyFightResult", { DungeonMountLevel: level });
  }

  /** Starts a fight. Returns whether it has begun. A second tap in the meantime has no effect. */
  async requestFightRecord(level: number, callback: (step: TrialStep) => void = () => {}) {
    if (FightManager.isLoading) return false;
    if (ConfigLoad.DungeonListData.getNowCost(TRIAL_ID).ownCount <= 0)
      return rejectFight(TrialStep.NoTicket, "i18n_917", callback);
    const [captain] = GameDataPlayer.getGamePlayer().LineupMgr.get(TRIAL_ID)?.GloopIds.values() ?? [];
    if (!captain) return rejectFight(TrialStep.NoLineup, "i18n_10171", callback);
    const hasStarted = await runExclusively("mount trial", () => this.startFight(level, callback));
    return hasStarted ?? false;
  }

  private async startFight(level: number, callback: (step: TrialStep) => void) {
    callback(TrialStep.Requested);
    this.trial = undefined;
    // Read the line-up and the best level now, because the response updates the player's record.
    const blopInfo = getFighters();
    const isFirstFight = level > this.getDungeonMountMaxLevel();
    const { FightResult, FightInfo, FightEndTime } = await this.c2sMountJourneyFightResult(level);
    const rounds = parseRounds(FightInfo);
    if (!rounds) {
      Log.w("[GameDataMount]", "the server sent no fight for level", level);
      return false;
    }
    this.bFighting = true;
    callback(TrialStep.Started);
    this.trial = { rounds, level, isFirstFight, isWon: FightResult === 1, blopInfo };
    rounds.begin({
      FightResult,
      FightEndTime,
      blopInfo,
      mainIdxs: GameDataLineup.getLineUpTypeIdxByType(TRIAL_ID, "top"),
      aidIdxs: GameDataLineup.getLineUpTypeIdxByType(TRIAL_ID, "aid"),
      level,
      rewards: this.getRewardByLevel(level, isFirstFight),
      isFirstFight,
    });
    return true;
  }

  /** Counts the finished round. Returns whether it was the last one. */
  bFightEnd() {
    return this.trial?.rounds.endRound() ?? true;
  }

  /** Called when the replay ends or is left. Shows the outcome. */
  fightEnd() {
    if (!this.bFighting || !this.trial) return;
    this.leaveFight();
    const { level, isFirstFight, isWon } = this.trial;
    // After a defeat, offer the highest level that the player can select, even if the lost one was lower.
    if (!isWon) return reopenWindow(true);
    openWindow("dungeon_result_window", {
      id: TRIAL_ID,
      lv: level,
      rewards: this.getRewardByLevel(level, isFirstFight),
      dest: isFirstFight ? "i18n_11892" : null,
      closeCallBack: () => reopenWindow(isFirstFight),
    });
  }

  /** Shows the outcome if the fight's own screen has failed to load. Otherwise, that screen shows it. */
  private onFightShown(type: number | undefined) {
    if (type === TRIAL_ID) this.fightEnd();
  }

  /** Ends the fight without showing the outcome, for example when the player leaves the hall. */
  leaveFight() {
    this.bFighting = false;
    this.trial?.rounds.end();
  }
}

function rejectFight(step: TrialStep, tip: string, callback: (step: TrialStep) => void) {
  callback(step);
  GF.showTip(tip);
  return false;
}

/**
 * Opens the trial's window again. With `selectsHighestLevel`, selects the highest level that the player can
 * select, otherwise the one selected before.
 */
function reopenWindow(selectsHighestLevel: boolean) {
  const selectedLv = selectsHighestLevel
    ? (ConfigLoad.DungeonListData.getDungeonLvById(TRIAL_ID) ?? 1)
    : null;
  if (selectedLv !== null) ConfigLoad.DungeonListData.saveSelectedLvById(TRIAL_ID, selectedLv);
  openWindow("mount_detail_window", { id: TRIAL_ID, selectedLv });
}

function getFighters() {
  const gloops = GameDataLineup.getLineByType(TRIAL_ID).filter(Boolean);
  return gloops.map((id) => {
    const { configData, ownData } = GameDataRole.getRoleAllDataById(id);
    const { noumenonId, roleName: name, quality } = configData ?? {};
    return { id, noumenonId, name, quality, lv: ownData?.Level, star: ownData?.Star };
  });
}
