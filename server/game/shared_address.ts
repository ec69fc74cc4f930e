import { getAddressKey } from "#server/client_address";
import type { Players } from "./players";

/*
 * Finds players behind the same IP address: a class, a family, or one person with many accounts. Features
 * with limited room use this to decide who gives way. Addresses are never stored, so after a restart each
 * player counts as living alone until they come back.
 */

const addressKeys = new Map<number, string>();
/** Number of players who had connected before this one, by player ID. */
const connectionOrder = new Map<number, number>();

export function noteAddress(id: number, address?: string) {
  if (!address) return;
  addressKeys.set(id, getAddressKey(address));
  if (!connectionOrder.has(id)) connectionOrder.set(id, connectionOrder.size);
}

/** Returns a function that counts how many of these players share a player's address. */
function createAddressCounter(ids: readonly number[]) {
  const counts = new Map<string | number, number>();
  const getAddress = (id: number) => addressKeys.get(id) ?? id;
  for (const address of ids.map(getAddress)) counts.set(address, (counts.get(address) ?? 0) + 1);
  return (id: number) => counts.get(getAddress(id)) ?? 0;
}

export const isSameAddress = (id: number, otherId: number) =>
  id === otherId || (addressKeys.has(id) && addressKeys.get(id) === addressKeys.get(otherId));

/** Returns a player from an address that more than `limit` of these players share, or undefined. */
export function findCrowdMember(ids: readonly number[], limit: number) {
  const countAtAddress = createAddressCounter(ids);
  return ids.find((id) => countAtAddress(id) > limit);
}

/** Sorts players by progress, the farthest first. Players with equal progress keep their order. */
export function sortByProgress(players: Players, ids: readonly number[]) {
  const stages = new Map(ids.map((id) => [id, players.getSummary(id)?.stage ?? 0]));
  const getStage = (id: number) => stages.get(id) ?? 0;
  return ids.toSorted((a, b) => getStage(b) - getStage(a));
}

/** Returns up to `limit` players: those with the most progress, and among equals those who connected first. */
export function selectByProgress(players: Players, ids: readonly number[], limit: number) {
  const getOrder = (id: number) => connectionOrder.get(id) ?? connectionOrder.size;
  const inOrder = [...new Set(ids)].sort((a, b) => getOrder(a) - getOrder(b));
  return sortByProgress(players, inOrder).slice(0, limit);
}

/**
 * Sorts players by priority, for when there isn't room for all. Those who share their address with the most
 * others come last, and among equals those with the least progress. This way, a crowd of new guests only pushes
 * out its own members.
 */
export function sortCrowdsLast(players: Players, ids: readonly number[]) {
  const countAtAddress = createAddressCounter(ids);
  return sortByProgress(players, ids).sort((a, b) => countAtAddress(a) - countAtAddress(b));
}
