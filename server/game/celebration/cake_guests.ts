import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { isSameRun } from "#scripts/game_data/rules/event_times";
import { compareScores, type Ranked } from "../contests/rankings";
import { getNowInSeconds } from "../days";
import { isAheadOfClock } from "../events/event_times";
import { getPlayerDirectory, isInhabitant } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import type { PartRun } from "./celebration";

/*
 * The guests who contribute to the cake of the birthday party. The players' contributions are stored. The
 * inhabitants' contributions are calculated: they grow steadily during the run, to a total that differs with
 * each inhabitant and run.
 *
 * In each run, some inhabitants contribute as much as players who buy packs. What they buy only counts for the
 * ranking, because it would finish the cake within days. Without it, the inhabitants almost finish the cake on
 * average. In some runs, they finish it without any players, in others, they fall far short of that.
 */

interface Builder {
  score: number;
  /** When the score last changed, in seconds. */
  at: number;
}

interface CakeParty {
  /** Start of the run, in seconds. */
  start: number;
  /** End of the run, in seconds. */
  end: number;
  builders: Record<number, Builder>;
  /**
   * Whether some inhabitants buy packs. Missing in a run that began under an older version of the server, so
   * that nobody loses their rank in the middle of it.
   */
  hasBuyers?: boolean;
  /**
   * Results of earlier runs, by start time: the size of the cake, and by player ID the ranks for which a
   * prize is due.
   */
  results: Record<number, { cake: number; places: Record<number, number> }>;
}

declare module "../shared_store" {
  interface SharedValues {
    cakeParty: CakeParty;
  }
}

/** Maximum contribution in a run of an inhabitant who buys nothing. Players get about 5000 for free. */
const MAX_CONTRIBUTION = 6500;
/** The higher this exponent, the fewer inhabitants come close to the maximum. */
const RARITY_EXPONENT = 38;

/** Number of inhabitants who buy packs in a run. */
const BUYER_COUNT = 30;
/**
 * Amount that the first buyer adds, which is what the largest pack brings if it is bought twice. The second
 * adds about half of it, the third a third, and so on. So there are rivals for the buyers of each pack.
 */
const MAX_PURCHASE = 120_000;
/** Share by which a buyer's purchase can be smaller or larger in a run. */
const PURCHASE_VARIATION = 0.2;

interface InhabitantGoals {
  start: number;
  /** Each inhabitant's contribution at the end of the run: for the cake, and for the ranking. */
  goals: readonly { id: number; goal: number; rankedGoal: number }[];
}
const goalsByWorld = new WeakMap<Players, InhabitantGoals>();

function getInhabitantGoals(players: Players, { start, hasBuyers }: Readonly<CakeParty>) {
  let inhabitantGoals = goalsByWorld.get(players);
  if (inhabitantGoals?.start !== start) {
    const people = getPlayerDirectory(players);
    const buyers = people.selectInhabitants(hasBuyers ? BUYER_COUNT : 0, "cake buyers", start);
    const purchases = new Map(buyers.map(({ id }, index) => [id, getPurchase(start, id, index)]));
    const goals = people.getInhabitants().map(({ id }) => {
      const goal = MAX_CONTRIBUTION * createSeededRandom("cake", start, id)() ** RARITY_EXPONENT;
      return { id, goal, rankedGoal: goal + (purchases.get(id) ?? 0) };
    });
    inhabitantGoals = { start, goals };
    goalsByWorld.set(players, inhabitantGoals);
  }
  return inhabitantGoals.goals;
}

function getPurchase(start: number, id: number, index: number) {
  const luck = 2 * createSeededRandom("cake purchase", start, id)() - 1;
  return (MAX_PURCHASE * (1 + PURCHASE_VARIATION * luck)) / (index + 1);
}

/** Returns what an inhabitant has contributed up to a time. */
function getContribution(goal: number, { start, end }: Readonly<CakeParty>, time: number): Builder {
  const score = Math.max(0, Math.floor((goal * Math.min(time, end) - goal * start) / (end - start)));
  return { score, at: start + Math.ceil((score / goal) * (end - start)) };
}

const editParty = (players: Players) =>
  players.shared.edit("cakeParty", () => ({ start: 0, end: 0, builders: {}, results: {} }));

/** Ends the last run of the party once it is over, and opens the current one. */
export function updatePartyRun(players: Players, run: PartRun | undefined) {
  const party = players.shared.read("cakeParty");
  const last = party?.start ?? 0;
  const isNext = run !== undefined && !isSameRun(run.start, last) && !isAheadOfClock(last);
  if (party && (isNext || party.end <= getNowInSeconds()) && !party.results[party.start]) endParty(players);
  if (!isNext) return;
  Object.assign(editParty(players), { start: run.start, end: run.end, builders: {}, hasBuyers: true });
}

function endParty(players: Players) {
  const party = editParty(players);
  const ranks = getCakeGuests(players).flatMap(({ person }, index) =>
    isInhabitant(person.id) ? [] : [[person.id, index + 1]],
  );
  party.results[party.start] = { cake: getCakeSize(players), places: Object.fromEntries(ranks) };
}

/**
 * Returns the size of the cake at the end of a run, and the guest's rank; undefined if the run hasn't ended.
 * The rank is only returned once. Later calls return 0 instead.
 */
export function takeResult(players: Players, run: number, id: number) {
  const endedRuns = Object.keys(players.shared.read("cakeParty")?.results ?? {}).map(Number);
  const start = endedRuns.find((each) => isSameRun(each, run));
  if (start === undefined) return undefined;
  const { cake, places } = editParty(players).results[start];
  const rank = places[id] ?? 0;
  delete places[id];
  return { cake, rank };
}

export function recordContribution(players: Players, id: number, score: number) {
  editParty(players).builders[id] = { score, at: getNowInSeconds() };
}

/** Returns the size of the cake: what all players and inhabitants have contributed, without what inhabitants buy. */
export function getCakeSize(players: Players) {
  const party = players.shared.read("cakeParty");
  if (!party) return 0;
  const now = getNowInSeconds();
  const playersTotal = Object.values(party.builders).reduce((sum, { score }) => sum + score, 0);
  return getInhabitantGoals(players, party).reduce(
    (sum, { goal }) => sum + getContribution(goal, party, now).score,
    playersTotal,
  );
}

/** Returns all players and inhabitants who have contributed, the highest score first. */
export function getCakeGuests(players: Players): Ranked[] {
  const party = players.shared.read("cakeParty");
  if (!party) return [];
  const now = getNowInSeconds();
  const builders = [
    ...Object.entries(party.builders).map(([id, builder]) => ({ id: Number(id), ...builder })),
    ...getInhabitantGoals(players, party).map(({ id, rankedGoal }) => ({
      id,
      ...getContribution(rankedGoal, party, now),
    })),
  ];
  const people = getPlayerDirectory(players);
  return builders
    .filter(({ score }) => score > 0)
    .flatMap(({ id, score, at }) => {
      const person = people.find(id);
      return person ? [{ person, score, scoredAt: at }] : [];
    })
    .sort(compareScores);
}

/** Encodes a guest for the ranking. */
export function encodeGuest({ person, score, scoredAt }: Ranked) {
  const { summary } = person;
  const { gloop, fashion, wing, seniorWing } = summary.leader;
  const entry = Object.assign(new GameEntity.GameBirthdayPartyRankInfo(), {
    PlayerId: person.id,
    Score: score,
    Icon: summary.picture,
    GloopImage: summary.gloopPicture,
    UsingAvatar: summary.frame,
    Name: person.name,
    UpdateTs: scoredAt,
    ServerId: summary.server,
    UsingTitle: summary.title,
    UsingFashion: fashion,
    MountId: summary.mount,
    BlopId: gloop,
    WingGroupId: wing,
    SeniorWingId: seniorWing,
  });
  return encodeSnapshot(entry.MsgWriteAll());
}
