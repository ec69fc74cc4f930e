import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import { AppConst } from "#scripts/protocol/app_const";
import { lineupOf } from "../fights/lineups";
import type { Players } from "../players";
import { propertyNames } from "../properties";
import { gloopBook, loaded, tables } from "../tables";
import { type Robot, robotAt } from "./robots";
import { pickRandomWith, type RandomSource, seededRandom, shuffleWith } from "./seeded_random";
import type { PlayerStep } from "./strength_curve";

/*
 * The inhabitants' possessions. Each inhabitant resembles the player who is nearest in strength, and has
 * upgraded the same things, so the result of a duel is open. Still, no two inhabitants are alike.
 */

export type Appearance = Pick<Robot, "MineDepth" | "Equips" | "Partners" | "Skills" | "Gloops" | "Props">;

/**
 * Maximum number of steps by which an inhabitant may differ in strength from the player that they resemble.
 * Without such a player, they resemble a robot.
 */
const MAX_STEP_DISTANCE = 15;
/** Factor by which all possessions grow with each step. */
const GROWTH_FACTOR = 1.02;
/** Maximum share by which an inhabitant's levels are randomly reduced. */
const MAX_LACK_SHARE = 0.3;
/** Share of the items that are exchanged for others of the same kind and quality. */
const EXCHANGED_ITEMS_SHARE = 0.3;
/** Share of the gloops that are exchanged for others of the same quality. */
const EXCHANGED_GLOOPS_SHARE = 0.85;

/** Returns what an inhabitant owns. `others` are the players that they may resemble. */
export function appearanceOf(
  id: number,
  step: number,
  others: readonly PlayerStep[],
  players: Players,
): Appearance {
  const dice = seededRandom("look", id);
  const distanceTo = (player: PlayerStep) => Math.abs(player.step - step);
  const nearest = others.reduce<PlayerStep | undefined>(
    (best, player) => (best && distanceTo(best) <= distanceTo(player) ? best : player),
    undefined,
  );
  const { robot, distance } = robotAt(step);
  const isShown = nearest && (distanceTo(nearest) <= MAX_STEP_DISTANCE || distance >= MAX_STEP_DISTANCE);
  const record = isShown ? players.get(nearest.id)?.record : undefined;
  return record && nearest
    ? varied(rowOf(record), GROWTH_FACTOR ** (step - nearest.step), dice)
    : varied(robot, 1, dice);
}

/** Returns a player as a row of the robots' table. */
function rowOf(record: GamePlayer): Appearance {
  const { EquipManager, PartnerManager, SkillManager, GloopManager, MineManager } = record;
  const worn = (goods: typeof EquipManager.Equips, ids: readonly unknown[]) =>
    ids.flatMap((id) => {
      const { ID, Level } = goods.get(Number(id)) ?? {};
      return ID ? `${ID}:${Level}` : [];
    });
  return {
    MineDepth: MineManager.Deep,
    Equips: worn(EquipManager.Equips, [EquipManager.WeaponPos, EquipManager.ArmorPos]),
    Partners: worn(PartnerManager.Partners, PartnerManager.BattleRecord.values()),
    Skills: worn(SkillManager.Skills, SkillManager.WearSkillRecord.values()),
    Gloops: lineupOf(record, AppConst.MainFieldType).flatMap((id) => {
      const { ID, Level, Star, ArtifactId, AwakenArtifact } = GloopManager.get(id) ?? {};
      return ID ? [ID, Level, Star, AwakenArtifact ? 0 : ArtifactId].join(":") : [];
    }),
    // Leave out `CritExtProp`, because the critical damage already includes it.
    Props: propertyNames
      .filter((name) => name !== "CritExtProp")
      .map((name) => `${name}:${playerProp(record, name)?.Value ?? 0}`),
  };
}

/** Returns a random variation of an appearance, scaled by `grown`. */
function varied(look: Appearance, grown: number, dice: RandomSource): Appearance {
  const [digging, training] = [grown, Math.min(1, grown)].map(
    (share) => share * (1 - MAX_LACK_SHARE * dice()),
  );
  const trained = (ID: number, level: number, ...others: readonly number[]) =>
    [ID, Math.max(1, Math.round(level * training)), ...others].join(":");
  const exchange = (goods: readonly string[], equalsOf: (id: number) => readonly number[], share: number) => {
    const taken = goods.map((text) => numbersIn(text)[0]);
    return goods.map((text, place) => {
      const [id, level, ...others] = numbersIn(text);
      const free = equalsOf(id).filter((other) => !taken.includes(other));
      if (free.length > 0 && dice() < share) taken[place] = pickRandomWith(dice, free);
      return trained(taken[place], level, ...others);
    });
  };
  return {
    ...look,
    MineDepth: Math.round(look.MineDepth * digging),
    Equips: exchange(look.Equips, equalGoods, EXCHANGED_ITEMS_SHARE),
    Partners: shuffleWith(dice, exchange(look.Partners, equalGoods, EXCHANGED_ITEMS_SHARE)),
    Skills: shuffleWith(dice, exchange(look.Skills, equalGoods, EXCHANGED_ITEMS_SHARE)),
    Gloops: exchange(look.Gloops, equalGloops, EXCHANGED_GLOOPS_SHARE),
  };
}

export const numbersIn = (text: string) => text.split(":").map(Number);

/** Returns the items of the same kind and quality. */
function equalGoods(id: number) {
  const { ItemConfigData: items } = tables;
  const kinds = [items.getAllWeapon(), items.getAllArmor(), items.getAllPartner(), items.getAllSill()];
  const kind = kinds.find((all) => all.includes(id)) ?? [];
  return kind.filter((other) => items.getItemQuality(other) === items.getItemQuality(id));
}

function equalGloops(id: number) {
  const quality = gloopBook.getField(id, "quality");
  return (loaded.GloopHandBookData ?? []).filter((row) => row.quality === quality).map(({ ID }) => ID);
}
