import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeImage } from "#scripts/entity/image_codec";
import { isRunning } from "#scripts/game_data/rules/event_times";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { give } from "../bag";
import { seconds } from "../days";
import { eventMoment } from "../events/event_times";
import { lineupOf } from "../fights/lineups";
import { wingsOf } from "../growth/wings";
import { type Person, peopleOf } from "../inhabitants/people";
import { sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import type { Players } from "../players";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";

/** Whose place is fixed once the contest is over. */
export interface Placed {
  place?: number;
}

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

export interface Runner {
  person: Person;
  score: number;
  scoredAt: number;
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

/** The best first; of two equal ones the earlier. */
export const byScore = (a: Runner, b: Runner) => b.score - a.score || a.scoredAt - b.scoredAt;

/** 0 for those who are not in it. */
export const placeIn = (runners: readonly { person: Person }[], id: number) =>
  1 + runners.findIndex(({ person }) => person.id === id);

/**
 * The first who is through with a contest fixes the places of all: once he has gone on to the next one, he is missing
 * among them.
 */
export function fixPlaces(
  runners: readonly { person: Person }[],
  contestOf: (player: Player) => Placed | undefined,
) {
  for (const [index, { person }] of runners.entries()) {
    const own = person.player && contestOf(person.player);
    if (!own || own.place !== undefined) continue;
    own.place = index + 1;
    person.player?.players.saveSoon(person.player);
  }
}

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

  protected abstract inhabitantsIn(players: Players, group: LeagueGroup): Runner[];

  /** Where the championship stands; `season` is 0 before the first one. */
  now(record: GamePlayer) {
    const moment = eventMoment(record, this.event);
    return { isOn: isRunning(moment), season: moment.loopNum, begin: moment.loopStart };
  }

  /** Everybody in a division, the best first; once the season is over, as they stood at its end. */
  standings({ record, players }: Player, { season, division }: LeagueSeason): Runner[] {
    const now = this.now(record);
    const begin = now.begin - (now.season - season) * (this.length + 60 * this.event.RestTime);
    const at = Math.min(seconds(), begin + this.length);
    const real = this.playersIn(players, season, division);
    const group = { season, division, begin, at, players: real.length };
    return [...real, ...this.inhabitantsIn(players, group)].sort(byScore);
  }

  private playersIn(players: Players, season: number, division: number): Runner[] {
    const people = peopleOf(players);
    return players.all().flatMap((player) => {
      const own = this.seasonIn(player, season, division);
      const person = own && people.find(player.id);
      return person ? [{ person, score: own.score, scoredAt: own.scoredAt }] : [];
    });
  }

  private seasonIn(player: Player, season: number, division: number) {
    const { now, past } = player.notes[this.notes] ?? {};
    return [now, past].find((one) => one?.season === season && one.division === division);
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
    if (past && past.place === undefined)
      fixPlaces(this.standings(player, past), (other) => this.seasonIn(other, past.season, past.division));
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
    if (whole(type) !== PLACE || this.now(record).isOn || own.score === 0)
      throw new Refusal(Code.IllegalParameter);
    if (RewardStatus.get(PLACE)) throw new Refusal(Code.AlreadyClaimed);
    const prize = this.prizeOf(player, own);
    if (prize.length === 0) throw new Refusal(Code.IllegalParameter);
    RewardStatus.add(PLACE, 1);
    return { Rewards: give(record, prize), RewardType: PLACE };
  }

  /** The list as clients read it. */
  image(runners: readonly Runner[]) {
    return runnersImage(runners, ({ record }) => record[this.part].BlopId);
  }
}

/** `shown` tells whom somebody has chosen for the podium, if anybody. */
export const runnersImage = (runners: readonly Runner[], shown: (person: Person) => number) =>
  encodeImage(
    Object.fromEntries(runners.map((runner, place) => [place + 1, entryOf(runner, shown(runner.person))])),
  );

function entryOf({ person, score, scoredAt }: Runner, shown: number) {
  const { record } = person;
  const { StringPropMgr, DecorateManager, MountMgr, GloopManager, ServerId } = record;
  const gloop = shown || lineupOf(record, AppConst.MainFieldType).find(Boolean) || 0;
  const { WingGroupId, SeniorWingId } = wingsOf(record, gloop);
  return [
    score,
    scoredAt,
    person.id,
    StringPropMgr.image_url,
    person.name,
    gloop,
    ServerId,
    // Inhabitants are people, with cards of their own.
    0,
    StringPropMgr.gloop_image,
    DecorateManager.UsingAvatar,
    WingGroupId,
    GloopManager.get(gloop)?.FashionId ?? 0,
    MountMgr.BattleMountId,
    SeniorWingId,
  ];
}

/** Whom the player has chosen for the podium. */
export function chooseGloop({ GloopManager }: GamePlayer, part: { BlopId: number }, claimed: unknown) {
  const id = whole(claimed);
  if (!GloopManager.get(id)) throw new Refusal(Code.GloopNotOwned);
  part.BlopId = id;
}
