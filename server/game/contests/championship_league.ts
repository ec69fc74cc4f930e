import type { GamePlayer } from "#scripts/entity/game_player";
import { isRunning } from "#scripts/game_data/rules/event_times";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give } from "../bag";
import { seconds } from "../days";
import { eventMoment } from "../events/event_times";
import { sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import type { ListEntry, Players } from "../players";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { byScore, fixPlaces, type Placed, placeIn, playersIn, type Ranked, runnersImage } from "./rankings";

/** One player's season. */
export interface LeagueSeason extends Placed {
  season: number;
  division: number;
  score: number;
  /** When the score changed last, in seconds. */
  scoredAt: number;
}

type Start = Pick<LeagueSeason, "division" | "score">;

/** The last season is kept for those who come late to its list. */
export interface LeagueSeasons {
  now: LeagueSeason;
  past?: LeagueSeason;
}

/** A division in one season, up to the moment that counts. */
export interface LeagueGroup {
  season: number;
  division: number;
  begin: number;
  at: number;
  /** How many players are in it. */
  players: number;
}

/** `RewardType` of the place in the division. There is no other reward so far. */
const PLACE = 1;

/**
 * A championship whose seasons repeat. In its divisions inhabitants compete with the players; how far they have come is
 * reckoned from the time, so nothing of them is stored.
 */
export abstract class ChampionshipLeague {
  protected readonly length: number;
  private readonly event: TableRow<"ActivityConfigData">;

  constructor(
    type: string,
    private readonly notes: "runs" | "digs",
    private readonly part: "ChampionMgr" | "MineChampionMgr",
    private readonly prizes: {
      getCfgByDuanAndRanking(division: number, place: number): { Items: string } | undefined;
    },
  ) {
    [this.event] = tables.ActivityConfigData.getCfgsByType(type) ?? [];
    this.length = 60 * this.event.RunTime;
  }

  protected abstract inhabitantsIn(players: Players, group: LeagueGroup): Ranked[];

  /** Where the championship stands; `season` is 0 before the first one. */
  now(record: GamePlayer) {
    const moment = eventMoment(record, this.event);
    return { isOn: isRunning(moment), season: moment.loopNum, begin: moment.loopStart };
  }

  /** Everybody in a division, the best first; once the season is over, as they stood at its end. */
  standings({ record, players }: Player, { season, division }: LeagueSeason): Ranked[] {
    const now = this.now(record);
    const begin = now.begin - (now.season - season) * (this.length + 60 * this.event.RestTime);
    const at = Math.min(seconds(), begin + this.length);
    const real = playersIn(players, this.listOf({ season, division }));
    const group = { season, division, begin, at, players: real.length };
    return [...real, ...this.inhabitantsIn(players, group)].sort(byScore);
  }

  /** The players of a division in one season. */
  private listOf({ season, division }: Pick<LeagueSeason, "season" | "division">) {
    return `${this.notes} ${season} ${division}`;
  }

  entries({ notes }: Player): ListEntry[] {
    const { now, past } = notes[this.notes] ?? {};
    return [now, past].flatMap((season) =>
      season ? { list: this.listOf(season), score: season.score, tie: -season.scoredAt } : [],
    );
  }

  private prizeOf(player: Player, own: LeagueSeason): ItemCount[] {
    const place = own.place ?? placeIn(this.standings(player, own), player.id);
    return parseItems(this.prizes.getCfgByDuanAndRanking(own.division, place)?.Items ?? "");
  }

  /**
   * Leads a player into the season that runs, in which everybody starts again. Where, `start` tells by the last one and
   * by his place in it, which is 0 without a score.
   */
  follow(player: Player, start: (past: LeagueSeason | undefined, place: number) => Start) {
    const { season } = this.now(player.record);
    const past = player.notes[this.notes]?.now;
    if (season === 0 || past?.season === season) return;
    const { division, score } = start(past, this.endSeason(player, past));
    player.notes[this.notes] = { now: { season, division, score, scoredAt: seconds() }, past };
    Object.assign(player.record[this.part], { SegmentId: division, Score: score, Version: season });
  }

  /** What was won and not fetched comes by mail. Answers the place. */
  private endSeason(player: Player, past: LeagueSeason | undefined) {
    const { RewardStatus } = player.record[this.part];
    if (past) fixPlaces(player, this.listOf(past), past, () => this.standings(player, past));
    const place = past?.score ? (past.place ?? 0) : 0;
    if (past && place && !RewardStatus.get(PLACE)) sendLeftovers(player, this.prizeOf(player, past));
    RewardStatus.add(PLACE, 0);
    return place;
  }

  /** Clients point to a reward between the seasons until it is claimed: whoever has won none has claimed it. */
  hideReward({ record }: Player) {
    const { RewardStatus } = record[this.part];
    if (!RewardStatus.get(PLACE)) RewardStatus.add(PLACE, 1);
  }

  /** Between two seasons. */
  claim(player: Player, own: LeagueSeason, type: unknown) {
    const { record } = player;
    const { RewardStatus } = record[this.part];
    if (whole(type) !== PLACE) throw new Refusal(Code.IllegalParameter);
    if (this.now(record).isOn || own.score === 0) throw new Refusal(Code.JustEnded);
    if (RewardStatus.get(PLACE)) throw new Refusal(Code.AlreadyClaimed);
    const prize = this.prizeOf(player, own);
    if (prize.length === 0) throw new Refusal(Code.IllegalParameter);
    RewardStatus.add(PLACE, 1);
    return { Rewards: give(record, prize), RewardType: PLACE };
  }

  /** The list as clients read it. */
  image(runners: readonly Ranked[]) {
    return runnersImage(runners, this.part);
  }
}
