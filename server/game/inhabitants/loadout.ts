import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { AppConst } from "#scripts/protocol/app_const";
import { getLineup } from "../fights/lineups";
import type { Players } from "../players";
import { propertyNames } from "../properties";
import { gloopBook, loadedTables, tables } from "../tables";
import { findNearestRobot, type Robot } from "./robots";
import { createSeededRandom, pickRandomWith, type RandomSource, shuffleWith } from "./seeded_random";
import type { PlayerStep } from "./strength_curve";

/*
 * The inhabitants' possessions. Each inhabitant resembles the player who is nearest in strength, and has
 * upgraded the same things, so the result of a duel is open. If no player is near enough, they resemble a
 * robot. Still, no two inhabitants are alike.
 */

export type Loadout = Pick<Robot, "MineDepth" | "Equips" | "Partners" | "Skills" | "Gloops" | "Props">;

/**
 * Maximum number of steps by which an inhabitant may differ in strength from the player that they resemble.
 * Without such a player, they resemble a robot, unless the nearest robot is this far away, too.
 */
const MAX_STEP_DISTANCE = 15;
/**
 * Factor per step of difference in strength, for the levels and the mine's depth that an inhabitant takes
 * over from a player. It never raises levels.
 */
const GROWTH_FACTOR = 1.02;
/** Maximum share by which an inhabitant's levels and depth in the mine are randomly reduced. */
const MAX_REDUCTION_SHARE = 0.3;
/** Share of the items that are exchanged for others of the same kind and quality. */
const EXCHANGED_ITEMS_SHARE = 0.3;
/** Share of the gloops that are exchanged for others of the same quality. */
const EXCHANGED_GLOOPS_SHARE = 0.85;

/** Returns what an inhabitant owns. `others` are the players that they may resemble. */
export function createLoadout(
  id: number,
  step: number,
  others: readonly PlayerStep[],
  players: Players,
): Loadout {
  const random = createSeededRandom("look", id);
  const getDistance = (player: PlayerStep) => Math.abs(player.step - step);
  const nearestPlayer = others.reduce<PlayerStep | undefined>(
    (best, player) => (best && getDistance(best) <= getDistance(player) ? best : player),
    undefined,
  );
  const { robot, distance } = findNearestRobot(step);
  const resemblesPlayer =
    nearestPlayer && (getDistance(nearestPlayer) <= MAX_STEP_DISTANCE || distance >= MAX_STEP_DISTANCE);
  const record = resemblesPlayer ? players.get(nearestPlayer.id)?.record : undefined;
  return record && nearestPlayer
    ? createVariation(toLoadout(record), GROWTH_FACTOR ** (step - nearestPlayer.step), random)
    : createVariation(robot, 1, random);
}

/** Converts a player's possessions to the form of the robots' table. */
function toLoadout(record: GamePlayer): Loadout {
  const { EquipManager, PartnerManager, SkillManager, GloopManager, MineManager } = record;
  const formatWornItems = (items: typeof EquipManager.Equips, ids: readonly unknown[]) =>
    ids.flatMap((id) => {
      const { ID, Level } = items.get(Number(id)) ?? {};
      return ID ? `${ID}:${Level}` : [];
    });
  return {
    MineDepth: MineManager.Deep,
    Equips: formatWornItems(EquipManager.Equips, [EquipManager.WeaponPos, EquipManager.ArmorPos]),
    Partners: formatWornItems(PartnerManager.Partners, PartnerManager.BattleRecord.values()),
    Skills: formatWornItems(SkillManager.Skills, SkillManager.WearSkillRecord.values()),
    Gloops: getLineup(record, AppConst.MainFieldType).flatMap((id) => {
      const { ID, Level, Star, ArtifactId, AwakenArtifact } = GloopManager.get(id) ?? {};
      return ID ? [ID, Level, Star, AwakenArtifact ? 0 : ArtifactId].join(":") : [];
    }),
    // Leave out `CritExtProp`, because the critical damage already includes it.
    Props: propertyNames
      .filter((name) => name !== "CritExtProp")
      .map((name) => `${name}:${getPlayerProp(record, name)?.Value ?? 0}`),
  };
}

/**
 * Returns a random variation of these possessions. `growthFactor` scales the depth in the mine, and levels
 * only if it is below 1.
 */
function createVariation(loadout: Loadout, growthFactor: number, random: RandomSource): Loadout {
  const [diggingFactor, trainingFactor] = [growthFactor, Math.min(1, growthFactor)].map(
    (factor) => factor * (1 - MAX_REDUCTION_SHARE * random()),
  );
  const formatTrained = (ID: number, level: number, ...others: readonly number[]) =>
    [ID, Math.max(1, Math.round(level * trainingFactor)), ...others].join(":");
  const exchangeSomeItems = (
    items: readonly string[],
    getEquals: (id: number) => readonly number[],
    exchangedShare: number,
  ) => {
    const ids = items.map((text) => parseNumbers(text)[0]);
    return items.map((text, index) => {
      const [id, level, ...others] = parseNumbers(text);
      const candidates = getEquals(id).filter((other) => !ids.includes(other));
      if (candidates.length > 0 && random() < exchangedShare) ids[index] = pickRandomWith(random, candidates);
      return formatTrained(ids[index], level, ...others);
    });
  };
  return {
    ...loadout,
    MineDepth: Math.round(loadout.MineDepth * diggingFactor),
    Equips: exchangeSomeItems(loadout.Equips, getEqualItems, EXCHANGED_ITEMS_SHARE),
    Partners: shuffleWith(random, exchangeSomeItems(loadout.Partners, getEqualItems, EXCHANGED_ITEMS_SHARE)),
    Skills: shuffleWith(random, exchangeSomeItems(loadout.Skills, getEqualItems, EXCHANGED_ITEMS_SHARE)),
    Gloops: exchangeSomeItems(loadout.Gloops, getEqualGloops, EXCHANGED_GLOOPS_SHARE),
  };
}

export const parseNumbers = (text: string) => text.split(":").map(Number);

/** Returns the items of the same kind and quality. */
function getEqualItems(id: number) {
  const { ItemConfigData: items } = tables;
  const kinds = [items.getAllWeapon(), items.getAllArmor(), items.getAllPartner(), items.getAllSill()];
  const kind = kinds.find((all) => all.includes(id)) ?? [];
  return kind.filter((other) => items.getItemQuality(other) === items.getItemQuality(id));
}

function getEqualGloops(id: number) {
  const quality = gloopBook.getField(id, "quality");
  return (loadedTables.GloopHandBookData ?? []).filter((row) => row.quality === quality).map(({ ID }) => ID);
}
