import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/**
 * Returns what a gloop has unlocked between two levels: its own skill, or else the last bonus for all gloops.
 * Undefined if nothing was unlocked.
 */
export function findUnlockedSkill(id: number, before: number, after: number) {
  const isNew = (level: number) => before < level && level <= after;
  const { skillId, unlockLevel } = GameDataRole.getSelfSkillData(id);
  if (isNew(unlockLevel)) return { skillId };
  return GameDataRole.getSkillData(id).findLast(({ unlock }) => isNew(unlock));
}
