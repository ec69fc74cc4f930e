import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { getNowInSeconds } from "../days";
import { getCoinsPerMinute } from "../fights/income";
import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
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
 * Returns the coins that a vassal has earned for the liege since a time: a share of the vassal's AFK coins
 * for each full hour, up to a maximum number of hours. It costs the vassal nothing.
 */
function getTributeSince({ record }: Person, since: number) {
  const { tributeShare, maxSeconds } = getVassalRules();
  // Not below 0, because the clock may have been set back since then.
  const hours = Math.floor(Math.max(0, Math.min(maxSeconds, getNowInSeconds() - since)) / TIME_ONE_HOUR_SEC);
  return Math.floor(hours * 60 * getCoinsPerMinute(record) * tributeShare);
}

/**
 * Returns the coins that a vassal has earned for the current liege, collected or not. They stop growing after
 * the maximum number of hours.
 */
export const getTotalTribute = (players: Players, vassal: Person) =>
  getTributeSince(vassal, readBonds(players)[vassal.id]?.since ?? Math.floor(players.openedAt / 1000));

/** Returns the coins that wait for a player to collect them. */
export function getWaitingTribute(players: Players, id: number) {
  const bonds = readBonds(players);
  const waiting = getVassals(players, id).map((vassal) =>
    getTributeSince(vassal, bonds[vassal.id]?.collected ?? getNowInSeconds()),
  );
  return waiting.reduce((sum, coins) => sum + coins, readHome(players, id)?.coins ?? 0);
}

export function emptyTributeBox(players: Players, id: number) {
  // Keep the time since the last full hour, so that it counts for the next tribute.
  for (const bond of Object.values(editBonds(players)))
    if (bond.liege === id)
      bond.collected = getNowInSeconds() - ((getNowInSeconds() - bond.collected) % TIME_ONE_HOUR_SEC);
  if (readHome(players, id)) editHome({ id, players }).coins = 0;
}

/** Makes the vassal serve `liege` (0 for none). The former liege keeps the tribute earned so far. */
export function assignLiege(players: Players, vassal: Person, liege: number) {
  const formerLiege = players.get(getLiegeId(players, vassal.id));
  const bonds = editBonds(players);
  const formerBond: Vassalage | undefined = bonds[vassal.id];
  if (formerLiege && formerBond) editHome(formerLiege).coins += getTributeSince(vassal, formerBond.collected);
  bonds[vassal.id] = { liege, since: getNowInSeconds(), collected: getNowInSeconds() };
}
