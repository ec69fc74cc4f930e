import { onPodium, type Podium } from "../inhabitants/faces";
import { isInhabitant, type Person, peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Player } from "../player";
import type { Players } from "../players";

/* What the rankings have in common. Players stand in lists; how far the inhabitants have come, each contest reckons. */

export interface Ranked {
  person: Person;
  score: number;
  /** When the score changed last, in seconds. */
  scoredAt: number;
}

/** Whose place is fixed once the contest is over. */
export interface Placed {
  place?: number;
}

/** The best first; of two equal ones the earlier. */
export const byScore = (a: Ranked, b: Ranked) => b.score - a.score || a.scoredAt - b.scoredAt;

/** 0 for those who are not in it. */
export const placeIn = (ranking: readonly { person: Person }[], id: number) =>
  1 + ranking.findIndex(({ person }) => person.id === id);

/** The players in a list whose `tie` puts the earlier first. */
export const playersIn = (players: Players, list: string): Ranked[] =>
  peopleOf(players)
    .listed(list)
    .map(({ person, score, tie }) => ({ person, score, scoredAt: -tie }));

/**
 * The first who is through with a contest fixes the places of all in its list: once he has gone on to the next one, he
 * is missing among them.
 */
export function fixPlaces(
  { id, players }: Player,
  list: string,
  own: Placed,
  standings: () => readonly { person: Person }[],
) {
  own.place ??= players.keptPlace(list, id);
  if (own.place !== undefined) return;
  const places = standings().map(({ person }, index) => [person.id, index + 1] as const);
  players.closeList(
    list,
    places.filter(([one]) => !isInhabitant(one)),
  );
  own.place = places.find(([one]) => one === id)?.[1];
}

/** Each with the gloop that he has chosen for the podium, if any. */
export const runnersImage = (runners: readonly Ranked[], podium: Podium) =>
  listImage(runners.map((runner) => entryOf(runner, podium)));

function entryOf({ person, score, scoredAt }: Ranked, podium: Podium) {
  const { picture, server, gloopPicture, frame, mount } = person.face;
  const { gloop, fashion, wing, seniorWing } = onPodium(person.face, podium);
  return [
    score,
    scoredAt,
    person.id,
    picture,
    person.name,
    gloop,
    server,
    // Inhabitants are people, with cards of their own.
    0,
    gloopPicture,
    frame,
    wing,
    fashion,
    mount,
    seniorWing,
  ];
}
