import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { getNowInSeconds } from "../days";
import { getCoinsPerMinute } from "../fights/income";
import { getPlayerDirectory, isInhabitant, type Person } from "../inhabitants/player_directory";
import type { Players } from "../players";
import { tables } from "../tables";
import { editHome, readHome } from "./territory_homes";
import type { Vassalage } from "./territory_store";

/*
 * Lieges and vassals. At first, the inhabitants form small bands, in which the strongest is the liege of some
 * others. Players can change that.
 */

/** Number of inhabitants in a band. */
const BAND_SIZE = 8;

const getVassalRules = () => {
  const { levyScale = "0", levyLimit = 0, vassalLimit = 0 } = tables.LandVassalConfigData.getOne(1) ?? {};
  return {
    tributeShare: Number(levyScale),
    maxSeconds: levyLimit * TIME_ONE_HOUR_SEC,
    maxVassals: vassalLimit,
  };
};

/** Returns a band in its original state: the leader first, then the vassals. */
function getBand(players: Players, id: number) {
  const people = getPlayerDirectory(players);
  const first = id - (id % BAND_SIZE);
  const band = Array.from(
    { length: BAND_SIZE },
    (_, index) => people.getInhabitant(first + index) ?? [],
  ).flat();
  return band.sort((a, b) => b.power - a.power).slice(0, 1 + getVassalRules().maxVassals);
}

export const readBonds = ({ shared }: Players) => shared.read("bonds") ?? {};
const editBonds = ({ shared }: Players) => shared.edit("bonds", () => ({}));

/** Returns the ID of a person's liege, or 0. */
export function getLiegeId(players: Players, id: number) {
  const bond = readBonds(players)[id];
  if (bond) return bond.liege;
  const [leader, ...vassals] = getBand(players, id);
  return vassals.some((vassal) => vassal.id === id) ? leader.id : 0;
}

export function getVassals(players: Players, id: number): Person[] {
  const bonds = readBonds(players);
  const [leader, ...others] = getBand(players, id);
  const originalVassals = leader?.id === id ? others.filter((vassal) => !bonds[vassal.id]) : [];
  const wonBonds = Object.entries(bonds).filter(([, bond]) => bond.liege === id);
  return [
    ...originalVassals,
    ...wonBonds.flatMap(([vassal]) => getPlayerDirectory(players).find(Number(vassal)) ?? []),
  ];
}

export const canTakeVassal = (players: Players, id: number) =>
  getVassals(players, id).length < getVassalRules().maxVassals;

/**
 * Returns the coins that a vassal earns for the liege in a number of seconds: a share of the vassal's AFK
 * coins for each full hour. It costs the vassal nothing.
 */
function getTribute({ record }: Person, seconds: number) {
  // Not below 0, because the clock may have been set back in the meantime.
  const hours = Math.floor(Math.max(0, seconds) / TIME_ONE_HOUR_SEC);
  return Math.floor(hours * 60 * getCoinsPerMinute(record) * getVassalRules().tributeShare);
}

/**
 * Returns the coins that a vassal has earned since the liege last collected them, up to a maximum number of
 * hours.
 */
const getUncollectedTribute = (vassal: Person, { collected }: Vassalage) =>
  getTribute(vassal, Math.min(getVassalRules().maxSeconds, getNowInSeconds() - collected));

/** Returns the coins that a vassal has earned for the current liege, collected or not. */
export function getTotalTribute(players: Players, vassal: Person) {
  const bond: Vassalage | undefined = readBonds(players)[vassal.id];
  // Inhabitants collect their tribute every hour.
  if (!bond || isInhabitant(bond.liege))
    return getTribute(vassal, getNowInSeconds() - (bond?.since ?? Math.floor(players.openedAt / 1000)));
  // Data of older versions lacks the sum. Assume that the liege has collected the coins in time.
  const paid = bond.paid ?? getTribute(vassal, bond.collected - bond.since);
  return paid + getUncollectedTribute(vassal, bond);
}

/** Returns the coins that wait for a player to collect them. */
export function getWaitingTribute(players: Players, id: number) {
  const bonds = readBonds(players);
  const waiting = getVassals(players, id).map((vassal) => getUncollectedTribute(vassal, bonds[vassal.id]));
  return waiting.reduce((sum, coins) => sum + coins, readHome(players, id)?.coins ?? 0);
}

export function emptyTributeBox(players: Players, id: number) {
  const bonds = editBonds(players);
  for (const vassal of getVassals(players, id)) {
    const bond = bonds[vassal.id];
    bond.paid = getTotalTribute(players, vassal);
    // Keep the time since the last full hour, so that it counts for the next tribute.
    bond.collected = getNowInSeconds() - ((getNowInSeconds() - bond.collected) % TIME_ONE_HOUR_SEC);
  }
  if (readHome(players, id)) editHome({ id, players }).coins = 0;
}

/** Makes the vassal serve `liege` (0 for none). The former liege keeps the tribute earned so far. */
export function assignLiege(players: Players, vassal: Person, liege: number) {
  const formerLiege = players.get(getLiegeId(players, vassal.id));
  const bonds = editBonds(players);
  const formerBond: Vassalage | undefined = bonds[vassal.id];
  if (formerLiege && formerBond) editHome(formerLiege).coins += getUncollectedTribute(vassal, formerBond);
  bonds[vassal.id] = { liege, since: getNowInSeconds(), collected: getNowInSeconds() };
}
