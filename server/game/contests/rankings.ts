import { encodeList } from "../encode_list";
import { getPlayerDirectory, isInhabitant, type Person } from "../inhabitants/player_directory";
import { getPodiumFigure, type Podium } from "../inhabitants/player_summary";
import type { Player } from "../player";
import type { Players } from "../players";

/* Functions for all rankings. Each contest computes the scores of the inhabitants itself. */

export interface Ranked {
  person: Person;
  score: number;
  /** When the score last changed, in seconds. */
  scoredAt: number;
}

/** A participant whose rank is final once the contest is over. */
export interface FinalRank {
  place?: number;
}

/** Sorts by score, the highest first. Of equal scores, the one reached earlier comes first. */
export const compareScores = (a: Ranked, b: Ranked) => b.score - a.score || a.scoredAt - b.scoredAt;

/** Returns a rank, or 0 for players who aren't in the ranking. */
export const getRank = (ranking: readonly { person: Person }[], id: number) =>
  1 + ranking.findIndex(({ person }) => person.id === id);

/**
 * Returns the players of a list. Its entries must have the negative time as `tie`, so that earlier players
 * come first.
 */
export const getRankedPlayers = (players: Players, list: string): Ranked[] =>
  getPlayerDirectory(players)
    .getListedPeople(list)
    .map(({ person, score, tie }) => ({ person, score, scoredAt: -tie }));

/**
 * Sets the player's final rank. The first player to finish a contest fixes the ranks of all players in its
 * list, because players leave the list when they enter the next contest.
 */
export function fixRanks(
  { id, players }: Player,
  list: string,
  participant: FinalRank,
  getStandings: () => readonly { person: Person }[],
) {
  participant.place ??= players.getFinalRank(list, id);
  if (participant.place !== undefined) return;
  const ranks = getStandings().map(({ person }, index) => [person.id, index + 1] as const);
  players.closeList(
    list,
    ranks.filter(([memberId]) => !isInhabitant(memberId)),
  );
  participant.place = ranks.find(([memberId]) => memberId === id)?.[1];
}

/** Encodes a ranking. Each player is shown with the gloop that they chose for the podium, if any. */
export const encodeCompetitors = (competitors: readonly Ranked[], podium: Podium) =>
  encodeList(competitors.map((runner) => toEntry(runner, podium)));

function toEntry({ person, score, scoredAt }: Ranked, podium: Podium) {
  const { picture, server, gloopPicture, frame, mount } = person.summary;
  const { gloop, fashion, wing, seniorWing } = getPodiumFigure(person.summary, podium);
  return [
    score,
    scoredAt,
    person.id,
    picture,
    person.name,
    gloop,
    server,
    // Robot ID. It is 0 even for inhabitants, because they have player cards of their own.
    0,
    gloopPicture,
    frame,
    wing,
    fashion,
    mount,
    seniorWing,
  ];
}
