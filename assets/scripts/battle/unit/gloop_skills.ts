import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getGloopSkills } from "#scripts/game_data/rules/gloop_skills";
import { FightUtility } from "./fight_utility";

function findSkills(gloopId: number, player: GamePlayer | null, isHelper: boolean) {
  const row = ConfigLoad.GloopHandBookData.getDataById(gloopId);
  const gloop = player?.GloopManager.get(gloopId);
  if (!row || !gloop) return undefined;
  return { row, ...getGloopSkills(ConfigLoad.GloopPromoteConfigData, row, gloop, isHelper) };
}

/** Returns the skills that a gloop brings into a fight. */
export function getGloopSkill(gloopId: number, player: GamePlayer | null, isHelper = false): number[] {
  const skills = findSkills(gloopId, player, isHelper);
  if (!skills) return [];
  const { own, others, row } = skills;
  const init = row.selfInitSkill ? [row.selfInitSkill] : [];
  return own === undefined ? [...init, ...others] : [own, ...init, ...others];
}

/** Returns the ID of the gloop's own skill; 0 until the gloop has learned it. */
export function getGloopSelfSkillId(gloopId: number, player: GamePlayer | null, isHelper = false): number {
  return findSkills(gloopId, player, isHelper)?.own ?? 0;
}

/** Returns the skills of the gloop's wings; undefined without wings. */
export function getGloopWingSkills(gloopId: number, player: GamePlayer | null): number[] | undefined {
  const wings = player?.WingsManager;
  const group = Number(wings?.GloopToWing.get(gloopId)) || 0;
  if (!wings || !group) return undefined;
  return FightUtility.getWingSkills(100 * group + (wings.Wings.get(group)?.Level ?? 0));
}

/** Returns the senior wing of an equipped wing, as 100 × wing ID + level; 0 if there is none. */
export function getSeniorWingKey(player: GamePlayer | null, wingGroup: number): number {
  const wings = player?.WingsManager;
  const senior = wingGroup ? Number(wings?.WingToSeniorWing.get(wingGroup)) || 0 : 0;
  return senior ? 100 * senior + (wings?.SeniorWings.get(senior)?.Level || 1) : 0;
}
