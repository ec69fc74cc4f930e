import type * as battle from "#scripts/battle/definitions/battle_types";
import { AppConst } from "#scripts/protocol/app_const";
import { UnitSkill } from "./unit_skill";

export const createSkill = (skillId: number, level: number, group?: number) =>
  new UnitSkill(skillId, level, group);

/**
 * Teaches a gloop the skills that are in effect for its player: the normal attack, and those of the leading
 * gloop, books and relics.
 */
export function learnSkillsInEffect(
  unit: battle.FightUnit,
  player: battle.GamePlayer,
  excludedSkillIds: readonly number[] = [],
) {
  const inEffect = player.SkillManager.takeEffectSkills;
  for (const key of inEffect.keys()) {
    const { ID, Level } = inEffect.get(key) ?? {};
    if (!ID || !Level || excludedSkillIds.includes(ID)) continue;
    const skill = createSkill(ID, Level, Number(key));
    if (skill.getSkillData()) unit.learnSkill(-1, skill, 0, unit.isInitSkill(ID));
  }
}

/** Adds a gloop to the player's side, with its pets, skills, wings and mounts. */
export function createHero(field: battle.FightField, gloopId: number, player: battle.GamePlayer) {
  const { Self } = AppConst.CorpType;
  const hero = field.createFightUnit(field.createUnitController(), gloopId, Self, player);
  if (!hero) return undefined;
  hero.addPartnerUnit();
  learnSkillsInEffect(hero, player);
  hero.learnWingSkill();
  hero.learnSeniorWingSkill();
  hero.learnMountSkill();
  return hero;
}
