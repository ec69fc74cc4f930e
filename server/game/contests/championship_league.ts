import type { GamePlayer } from "#scripts/entity/game_player";
import { isRunning } from "#scripts/game_data/rules/event_times";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give } from "../bag";
import { getNowInSeconds } from "../days";
import { getEventState } from "../events/event_times";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";
import {
  compareScores,
  encodeCompetitors,
  type FinalRank,
  fixRanks,
  getRank,
  getRankedPlayers,
  type Ranked,
} from "./rankings";

/** A player's division and score in one season of a championship. */
export interface LeagueSeason extends FinalRank {
  season: number;
  division: number;
  score: number;
  /** When the score last changed, in seconds. */
  scoredAt: number;
}

type SeasonStart = Pick<LeagueSeason, "division" | "score">;

/** A player's current season, and the last one for others who open its ranking later. */
export interface LeagueSeasons {
  now: LeagueSeason;
  past?: LeagueSeason;
}

/** A division in one season, at the time `at`. `begin` is the start of the season. Both are in seconds. */
export interface LeagueGroup {
  season: number;
  division: number;
  begin: number;
  at: number;
  /** Number of real players in the division. */
  playerCount: number;
}

/** `RewardType` of the reward for the rank in a division. There is no other type so far. */
const RANK_REWARD_TYPE = 1;

/**
 * A recurring championship. In each division, players compete with inhabitants (simulated players), whose
 * scores are calculated from the current time instead of being stored.
 */
export abstract class ChampionshipLeague {
  protected readonly seasonSeconds: number;
  private readonly event: TableRow<"ActivityConfigData">;

  constructor(
    type: string,
    private readonly stateKey: "runs" | "digs",
    private readonly managerKey: "ChampionMgr" | "MineChampionMgr",
    private readonly prizes: { getReward(division: number, rank: number): { Items: string } | undefined },
  ) {
    [this.event] = tables.ActivityConfigData.getCfgsByType(type) ?? [];
    this.seasonSeconds = 60 * this.event.RunTime;
  }

  protected abstract getInhabitants(player: Player, group: LeagueGroup): Ranked[];

  /** Returns the event's current state. `season` is 0 before the first season. */
  getState(record: GamePlayer) {
    const moment = getEventState(record, this.event);
    return { isOn: isRunning(moment), season: moment.loopNum, begin: moment.loopStart };
  }

  /** Returns all members of a division, the best first. After the season, these are the final scores. */
  getStandings(player: Player, { season, division }: LeagueSeason): Ranked[] {
    const { record, players } = player;
    const now = this.getState(record);
    const begin = now.begin - (now.season - season) * (this.seasonSeconds + 60 * this.event.RestTime);
    const at = Math.min(getNowInSeconds(), begin + this.seasonSeconds);
    const realPlayers = getRankedPlayers(players, this.getListName({ season, division }));
    const group = { season, division, begin, at, playerCount: realPlayers.length };
    return [...realPlayers, ...this.getInhabitants(player, group)].sort(compareScores);
  }

  /** Returns the name of the list with a division's players in one season. */
  private getListName({ season, division }: Pick<LeagueSeason, "season" | "division">) {
    return `${this.stateKey} ${season} ${division}`;
  }

  getEntries({ serverState }: Player): ListEntry[] {
    const { now, past } = serverState[this.stateKey] ?? {};
    return [now, past].flatMap((season) =>
      season ? { list: this.getListName(season), score: season.score, tie: -season.scoredAt } : [],
    );
  }

  private getPrize(player: Player, season: LeagueSeason): ItemCount[] {
    const rank = season.place ?? getRank(this.getStandings(player, season), player.id);
    return parseItems(this.prizes.getReward(season.division, rank)?.Items ?? "");
  }

  /**
   * Moves a player into the current season. The callback receives the last season, and the player's rank in
   * it (0 without a score). It returns the division and score to start with.
   */
  updateSeason(
    player: Player,
    getStart: (lastSeason: LeagueSeason | undefined, rank: number) => SeasonStart,
  ) {
    const { season } = this.getState(player.record);
    const lastSeason = player.serverState[this.stateKey]?.now;
    if (season === 0 || lastSeason?.season === season) return;
    const { division, score } = getStart(lastSeason, this.endSeason(player, lastSeason));
    player.serverState[this.stateKey] = {
      now: { season, division, score, scoredAt: getNowInSeconds() },
      past: lastSeason,
    };
    Object.assign(player.record[this.managerKey], { SegmentId: division, Score: score, Version: season });
  }

  /** Ends a season, and mails the reward if it wasn't claimed. Returns the player's rank. */
  private endSeason(player: Player, season: LeagueSeason | undefined) {
    const { RewardStatus } = player.record[this.managerKey];
    if (season) fixRanks(player, this.getListName(season), season, () => this.getStandings(player, season));
    const rank = season?.score ? (season.place ?? 0) : 0;
    if (season && rank && !RewardStatus.get(RANK_REWARD_TYPE))
      mailUnclaimedRewards(player, this.getPrize(player, season));
    RewardStatus.add(RANK_REWARD_TYPE, 0);
    return rank;
  }

  /**
   * Marks the reward as claimed for players who have won none. Otherwise their clients would show a badge for
   * it between seasons.
   */
  hideReward({ record }: Player) {
    const { RewardStatus } = record[this.managerKey];
    if (!RewardStatus.get(RANK_REWARD_TYPE)) RewardStatus.add(RANK_REWARD_TYPE, 1);
  }

  /** Claims the reward for the last season's rank. Only possible between two seasons. */
  claim(player: Player, season: LeagueSeason, type: unknown) {
    const { record } = player;
    const { RewardStatus } = record[this.managerKey];
    if (requireInteger(type) !== RANK_REWARD_TYPE) throw new RequestError(Code.IllegalParameter);
    if (this.getState(record).isOn || season.score === 0) throw new RequestError(Code.JustEnded);
    if (RewardStatus.get(RANK_REWARD_TYPE)) throw new RequestError(Code.AlreadyClaimed);
    const prize = this.getPrize(player, season);
    if (prize.length === 0) throw new RequestError(Code.IllegalParameter);
    RewardStatus.add(RANK_REWARD_TYPE, 1);
    return { Rewards: give(record, prize), RewardType: RANK_REWARD_TYPE };
  }

  encodeRanking(runners: readonly Ranked[]) {
    return encodeCompetitors(runners, this.managerKey);
  }
}
