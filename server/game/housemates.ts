import { homeOf } from "#server/callers";
import type { Players } from "./players";

/*
 * Who plays from the same address: a class, a family, or one who plays a crowd. Whatever has too few places for everybody
 * asks here who gives way. Where somebody lives is written nowhere: after a restart each counts as living alone until he
 * comes back.
 */

const homes = new Map<number, string>();
/** By person, how many had come before him. */
const turns = new Map<number, number>();

export function noteHome(id: number, address?: string) {
  if (!address) return;
  homes.set(id, homeOf(address));
  if (!turns.has(id)) turns.set(id, turns.size);
}

/** By person, how many of these people live where he does. */
function countHousemates(ids: readonly number[]) {
  const counts = new Map<string | number, number>();
  const homeFor = (id: number) => homes.get(id) ?? id;
  for (const home of ids.map(homeFor)) counts.set(home, (counts.get(home) ?? 0) + 1);
  return (id: number) => counts.get(homeFor(id)) ?? 0;
}

export const liveTogether = (one: number, other: number) =>
  one === other || (homes.has(one) && homes.get(one) === homes.get(other));

/** Somebody from the address that more of these people share than that, if there is one. */
export function findCrowd(ids: readonly number[], most: number) {
  const housemates = countHousemates(ids);
  return ids.find((id) => housemates(id) > most);
}

/** Who has come farthest in the game comes first. Equals keep their order. */
export function farthestFirst(players: Players, ids: readonly number[]) {
  const stages = new Map(ids.map((id) => [id, players.faceOf(id)?.stage ?? 0]));
  const stageOf = (id: number) => stages.get(id) ?? 0;
  return ids.toSorted((one, other) => stageOf(other) - stageOf(one));
}

/** As many as there is room for: who has come farthest, and of two alike who was here before the other. */
export function foremost(players: Players, ids: readonly number[], most: number) {
  const turnOf = (id: number) => turns.get(id) ?? turns.size;
  const inOrder = [...new Set(ids)].sort((one, other) => turnOf(one) - turnOf(other));
  return farthestFirst(players, inOrder).slice(0, most);
}

/**
 * Who gives way comes last: those who share their address with the most others, and among equals who has hardly played.
 * So a crowd of new guests pushes out its own people.
 */
export function crowdsLast(players: Players, ids: readonly number[]) {
  const housemates = countHousemates(ids);
  return farthestFirst(players, ids).sort((one, other) => housemates(one) - housemates(other));
}
