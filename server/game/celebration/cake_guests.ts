import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { isSameRun } from "#scripts/game_data/rules/event_times";
import { byScore, type Ranked } from "../contests/rankings";
import { seconds } from "../days";
import { isYetToCome } from "../events/event_times";
import { diceOf } from "../inhabitants/dice";
import { isInhabitant, peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import type { PartRun } from "./celebration";

/*
 * Who builds the cake of the birthday party. What players put on it stands in the shared book. The inhabitants come by
 * every day, each with the zeal that he has in this run; nothing of theirs is stored. All together they nearly finish
 * the cake: its last level is left to the players.
 */

interface Builder {
  score: number;
  /** When it changed last, in seconds. */
  at: number;
}

interface CakeParty {
  /** First and last second of the run. */
  start: number;
  end: number;
  builders: Record<number, Builder>;
  /** How earlier runs have ended, by their first second: the cake, and the places that still wait for their prize. */
  results: Record<number, { cake: number; places: Record<number, number> }>;
}

declare module "../shared_book" {
  interface SharedSlots {
    cakeParty: CakeParty;
  }
}

/** What the most eager inhabitant brings in a run, and how few are like him. */
const MOST = 6500;
const RARE = 38;

interface Crowd {
  start: number;
  /** What each brings until the end. */
  goals: readonly { id: number; goal: number }[];
}
const crowds = new WeakMap<Players, Crowd>();

function crowdOf(players: Players, start: number) {
  let crowd = crowds.get(players);
  if (crowd?.start !== start) {
    const people = peopleOf(players).madeUp();
    crowd = {
      start,
      goals: people.map(({ id }) => ({ id, goal: MOST * diceOf("cake", start, id)() ** RARE })),
    };
    crowds.set(players, crowd);
  }
  return crowd.goals;
}

/** What an inhabitant has brought by then. */
function zealOf(goal: number, { start, end }: Readonly<CakeParty>, at: number): Builder {
  const score = Math.max(0, Math.floor((goal * Math.min(at, end) - goal * start) / (end - start)));
  return { score, at: start + Math.ceil((score / goal) * (end - start)) };
}

const openBook = (players: Players) =>
  players.shared.open("cakeParty", () => ({ start: 0, end: 0, builders: {}, results: {} }));

/** Closes the last run once it is over, and opens the one that is on. */
export function followParty(players: Players, run: PartRun | undefined) {
  const party = players.shared.look("cakeParty");
  const last = party?.start ?? 0;
  const isNext = run !== undefined && !isSameRun(run.start, last) && !isYetToCome(last);
  if (party && (isNext || party.end <= seconds()) && !party.results[party.start]) endParty(players);
  if (!isNext) return;
  Object.assign(openBook(players), { start: run.start, end: run.end, builders: {} });
}

function endParty(players: Players) {
  const party = openBook(players);
  const places = cakeGuests(players).flatMap(({ person }, place) =>
    isInhabitant(person.id) ? [] : [[person.id, place + 1]],
  );
  party.results[party.start] = { cake: cakeSize(players), places: Object.fromEntries(places) };
}

/** How a run has ended, for somebody who had a part in it. His place is told once. */
export function takeResult(players: Players, run: number, id: number) {
  const ended = Object.keys(players.shared.look("cakeParty")?.results ?? {}).map(Number);
  const start = ended.find((each) => isSameRun(each, run));
  if (start === undefined) return undefined;
  const { cake, places } = openBook(players).results[start];
  const place = places[id] ?? 0;
  delete places[id];
  return { cake, place };
}

export function noteBuilder(players: Players, id: number, score: number) {
  openBook(players).builders[id] = { score, at: seconds() };
}

/** All that everybody has brought. */
export function cakeSize(players: Players) {
  const party = players.shared.look("cakeParty");
  if (!party) return 0;
  const now = seconds();
  const ofPlayers = Object.values(party.builders).reduce((sum, { score }) => sum + score, 0);
  return crowdOf(players, party.start).reduce(
    (sum, { goal }) => sum + zealOf(goal, party, now).score,
    ofPlayers,
  );
}

/** Whoever has brought something. */
export function cakeGuests(players: Players): Ranked[] {
  const party = players.shared.look("cakeParty");
  if (!party) return [];
  const now = seconds();
  const builders = [
    ...Object.entries(party.builders).map(([id, builder]) => ({ id: Number(id), ...builder })),
    ...crowdOf(players, party.start).map(({ id, goal }) => ({ id, ...zealOf(goal, party, now) })),
  ];
  const people = peopleOf(players);
  return builders
    .filter(({ score }) => score > 0)
    .flatMap(({ id, score, at }) => {
      const person = people.find(id);
      return person ? [{ person, score, scoredAt: at }] : [];
    })
    .sort(byScore);
}

/** A guest as the ranking shows him. */
export function guestImage({ person, score, scoredAt }: Ranked) {
  const { face } = person;
  const { gloop, fashion, wing, seniorWing } = face.leader;
  const entry = Object.assign(new GameEntity.GameBirthdayPartyRankInfo(), {
    PlayerId: person.id,
    Score: score,
    Icon: face.picture,
    GloopImage: face.gloopPicture,
    UsingAvatar: face.frame,
    Name: person.name,
    UpdateTs: scoredAt,
    ServerId: face.server,
    UsingTitle: face.title,
    UsingFashion: fashion,
    MountId: face.mount,
    BlopId: gloop,
    WingGroupId: wing,
    SeniorWingId: seniorWing,
  });
  return encodeImage(entry.MsgWriteAll());
}
