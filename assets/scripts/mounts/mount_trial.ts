import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { type RoundFight, readRounds } from "#scripts/fight/round_fight";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/facts/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ask } from "#scripts/protocol/ask";
import { once } from "#scripts/protocol/once";
import { MountStable } from "./mount_stable";

/** The trial's id among the dungeons, and the type of its fights and line-up. */
const TRIAL = AppConst.DungeonMountId;

/** What whoever asks for a fight is told, in turn. */
export enum TrialStep {
  NoTicket = 1,
  NoLineup = 2,
  /** The request goes out. */
  Asked = 3,
  /** The fight begins. */
  Begun = 4,
}

interface Trial {
  rounds: RoundFight;
  level: number;
  isFirstFight: boolean;
  isWon: boolean;
  blopInfo: object[];
}

/** The mount trial, which the server fights in rounds; the fight's picture shows them one by one. */
export class MountTrial extends MountStable {
  /** From the server's answer until the outcome is shown. */
  bFighting = false;
  /** The last fight, until the next one is asked for. */
  private trial: Trial | undefined = undefined;

  init() {
    Notifier.listen(FightEventType.MOUNT_FIGHT_ROUND, () => this.trial?.rounds.awaitNext(), this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
  }

  /** The highest level that the player may choose. */
  getDungeonMountLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.Records.get(TRIAL) ?? 0;
  }

  /** The highest level that he has won. */
  getDungeonMountMaxLevel() {
    return GameDataPlayer.getGamePlayer().DungeonMgr.MaxRecords.get(TRIAL) ?? 0;
  }

  get fightWin() {
    return this.trial?.isWon ?? false;
  }

  getFightBlopInfo() {
    return this.trial?.blopInfo;
  }

  c2sMountJourneyFightResult(level: number) {
    return ask("MountJourneyFightResult", { DungeonMountLevel: level });
  }

  /** True once the fight begins. A second tap meanwhile does nothing. */
  async requestFightRecord(level: number, callback: (step: TrialStep) => void = () => {}) {
    if (FightManager.isLoading) return false;
    if (ConfigLoad.DungeonListData.getNowCost(TRIAL).ownCount <= 0)
      return refuse(TrialStep.NoTicket, "i18n_917", callback);
    const [captain] = GameDataPlayer.getGamePlayer().LineupMgr.get(TRIAL)?.GloopIds.values() ?? [];
    if (!captain) return refuse(TrialStep.NoLineup, "i18n_10171", callback);
    const begun = await once("mount trial", () => this.fight(level, callback));
    return begun ?? false;
  }

  private async fight(level: number, callback: (step: TrialStep) => void) {
    callback(TrialStep.Asked);
    this.trial = undefined;
    // As it was when the fight was asked for: the answer comes with new levels.
    const blopInfo = fighters();
    const isFirstFight = level > this.getDungeonMountMaxLevel();
    const { FightResult, FightInfo, FightEndTime } = await this.c2sMountJourneyFightResult(level);
    const rounds = readRounds(FightInfo);
    if (!rounds) {
      Log.w("[GameDataMount]", "there was no fight at level", level);
      return false;
    }
    this.bFighting = true;
    callback(TrialStep.Begun);
    this.trial = { rounds, level, isFirstFight, isWon: FightResult === 1, blopInfo };
    rounds.begin({
      FightResult,
      FightEndTime,
      blopInfo,
      mainIdxs: GameDataLineup.getLineUpTypeIdxByType(TRIAL, "top"),
      aidIdxs: GameDataLineup.getLineUpTypeIdxByType(TRIAL, "aid"),
      level,
      rewards: this.getRewardByLevel(level, isFirstFight),
      isFirstFight,
    });
    return true;
  }

  /** Counts the round that is over, and tells whether it was the last one. */
  bFightEnd() {
    return this.trial?.rounds.endRound() ?? true;
  }

  /** The replay is over, or was left: shows what came of it. */
  fightEnd() {
    if (!this.bFighting || !this.trial) return;
    this.leaveFight();
    const { level, isFirstFight, isWon } = this.trial;
    if (!isWon) return reopen(true);
    openWindow("dungeon_result_window", {
      id: TRIAL,
      lv: level,
      rewards: this.getRewardByLevel(level, isFirstFight),
      dest: isFirstFight ? "i18n_11892" : null,
      closeCallBack: () => reopen(isFirstFight),
    });
  }

  /** Its screen has told the outcome already, unless it didn't come. */
  private onFightShown(type: number | undefined) {
    if (type === TRIAL) this.fightEnd();
  }

  /** Without a word about the outcome, as when the hall itself is left. */
  leaveFight() {
    this.bFighting = false;
    this.trial?.rounds.end();
  }
}

function refuse(step: TrialStep, tip: string, callback: (step: TrialStep) => void) {
  callback(step);
  GF.showTip(tip);
  return false;
}

/** The trial's window again, on the level that is next, or on the one that was chosen before. */
function reopen(onNextLevel: boolean) {
  const selectedLv = onNextLevel ? (ConfigLoad.DungeonListData.getDungeonLvById(TRIAL) ?? 1) : null;
  if (selectedLv !== null) ConfigLoad.DungeonListData.saveSelectedLvById(TRIAL, selectedLv);
  openWindow("mount_detail_window", { id: TRIAL, selectedLv });
}

function fighters() {
  const gloops = GameDataLineup.getLineByType(TRIAL).filter(Boolean);
  return gloops.map((id) => {
    const { configData, ownData } = GameDataRole.getRoleAllDataById(id);
    const { noumenonId, roleName: name, quality } = configData ?? {};
    return { id, noumenonId, name, quality, lv: ownData?.Level, star: ownData?.Star };
  });
}
