import { clock } from "#engine/clock";
import { getProtectionSecondsLeft, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { getNowInSeconds } from "../days";
import { isInhabitant, type Person } from "../inhabitants/player_directory";
import type { Player } from "../player";
import type { Players } from "../players";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import type { Home } from "./territory_store";

/** Unlock key for each part of a camp. */
const UNLOCK_KEYS = {
  [TerritorySubFuncType.BBQ]: "LandMeat",
  [TerritorySubFuncType.Liege]: "LandVassal",
  [TerritorySubFuncType.Farm]: "LandFarm",
  [TerritorySubFuncType.FramCrop]: "LandFarmCrop",
} as const;

const getEnergyRules = () => {
  const { energyLimit = 100, energyRestore = 300 } = tables.LandMeatConfigData.getOne(1) ?? {};
  return { maxPoints: energyLimit, msPerPoint: energyRestore * 1000 };
};

const createHome = (): Home => ({
  opened: getNowInSeconds(),
  energy: { points: getEnergyRules().maxPoints, at: clock.now() },
  stakes: {},
  coins: 0,
  reports: [],
  lastReport: 0,
  visitedUntil: clock.now(),
});

/** Returns a camp's data for editing. */
export const editHome = ({ id, players }: Pick<Player, "id" | "players">) =>
  players.shared.getCollection("homes").edit(id, createHome);

/**
 * Returns a camp's data for reading. Undefined for inhabitants, and for players who haven't unlocked the camp
 * yet.
 */
export const readHome = (players: Players, id: number) => players.shared.getCollection("homes").read(id);

/** Returns 1 for each unlocked part of a person's camp, otherwise 0. Inhabitants have all parts. */
export function getOpenParts(person: Person): Record<number, number> {
  const isOpen = (key: string) => isInhabitant(person.id) || isUnlocked(person.record, key);
  return Object.fromEntries(Object.entries(UNLOCK_KEYS).map(([part, key]) => [part, Number(isOpen(key))]));
}

export const hasGrill = ({ id, summary }: Person) => isInhabitant(id) || summary.hasGrill;

export function requireUnlocked({ record }: Player, part: TerritorySubFuncType) {
  if (!isUnlocked(record, UNLOCK_KEYS[part])) throw new RequestError(Code.Locked);
}

/** Returns when a person's camp was opened, in seconds. The inhabitants' camps have always been open. */
export const getOpenedTime = (players: Players, { id }: Person) =>
  isInhabitant(id) ? 0 : (readHome(players, id)?.opened ?? getNowInSeconds());

/** Whether a person's camp is so new that they can't be attacked yet. */
export function isProtected(players: Players, person: Person) {
  const hours = tables.LandVassalConfigData.getField(1, "protectTime") ?? 0;
  return getProtectionSecondsLeft(getOpenedTime(players, person), hours, getNowInSeconds()) > 0;
}

// Energy

export function getEnergy(players: Players, id: number) {
  const { maxPoints, msPerPoint } = getEnergyRules();
  const { points, at } = readHome(players, id)?.energy ?? { points: maxPoints, at: clock.now() };
  const gained = Math.floor((clock.now() - at) / msPerPoint);
  const currentPoints = Math.max(points, Math.min(maxPoints, points + gained));
  const secondsLeft =
    currentPoints >= maxPoints ? 0 : Math.ceil((at + (gained + 1) * msPerPoint - clock.now()) / 1000);
  return { ph: currentPoints, cd: msPerPoint / 1000, cdLeft: secondsLeft };
}

/**
 * Corrects the time stored with the player's energy if it is in the future, because the clock was ahead for a
 * moment. Otherwise the energy wouldn't refill.
 */
export function correctEnergyTime(player: Player) {
  const energy = readHome(player.players, player.id)?.energy;
  if (energy && energy.at > clock.now()) editHome(player).energy = { ...energy, at: clock.now() };
}

export function payEnergy(player: Player, cost: number) {
  const { maxPoints, msPerPoint } = getEnergyRules();
  const { ph } = getEnergy(player.players, player.id);
  if (ph < cost) throw new RequestError(Code.TooTired);
  const home = editHome(player);
  const now = clock.now();
  // Keep the progress towards the next point.
  const at = ph >= maxPoints ? now : now - ((now - home.energy.at) % msPerPoint);
  home.energy = { points: ph - cost, at };
}
