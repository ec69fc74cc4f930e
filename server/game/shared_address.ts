import { addressKey } from "#server/client_address";
import type { Players } from "./players";

/*
 * Finds players behind the same address: a class, a family, or one person with many accounts. Features with
 * limited room use this to decide who gives way. Addresses are never stored, so after a restart each player
 * counts as living alone until they come back.
 */

const addressKeys = new Map<number, string>();
/** Number of players who had connected before this one, by player ID. */
const turns = new Map<number, number>();

export function noteAddress(id: number, address?: string) {
  if (!address) return;
  addressKeys.set(id, addressKey(address));
  if (!turns.has(id)) turns.set(id, turns.size);
}

/** Returns a function that counts how many of these players share a player's address. */
function countSharedAddresses(ids: readonly number[]) {
  const counts = new Map<string | number, number>();
  const homeFor = (id: number) => addressKeys.get(id) ?? id;
  for (const home of ids.map(homeFor)) counts.set(home, (counts.get(home) ?? 0) + 1);
  return (id: number) => counts.get(homeFor(id)) ?? 0;
}

export const shareAddress = (one: number, other: number) =>
  one === other || (addressKeys.has(one) && addressKeys.get(one) === addressKeys.get(other));

/** Returns a player from an address that more than `most` of these players share, or undefined. */
export function findCrowd(ids: readonly number[], most: number) {
  const housemates = countSharedAddresses(ids);
  return ids.find((id) => housemates(id) > most);
}

/** Sorts players by progress, the farthest first. Players with equal progress keep their order. */
export function sortByProgress(players: Players, ids: readonly number[]) {
  const stages = new Map(ids.map((id) => [id, players.summaryOf(id)?.stage ?? 0]));
  const stageOf = (id: number) => stages.get(id) ?? 0;
  return ids.toSorted((one, other) => stageOf(other) - stageOf(one));
}

/** Returns up to `most` players: those with the most progress, and among equals those who connected first. */
export function selectByProgress(players: Players, ids: readonly number[], most: number) {
  const turnOf = (id: number) => turns.get(id) ?? turns.size;
  const inOrder = [...new Set(ids)].sort((one, other) => turnOf(one) - turnOf(other));
  return sortByProgress(players, inOrder).slice(0, most);
}

/**
 * Sorts players so that those who give way come last: players who share their address with the most others,
 * and among equals those with the least progress. This way, a crowd of new guests only pushes out its own
 * members.
 */
export function sortCrowdsLast(players: Players, ids: readonly number[]) {
  const housemates = countSharedAddresses(ids);
  return sortByProgress(players, ids).sort((one, other) => housemates(one) - housemates(other));
}
