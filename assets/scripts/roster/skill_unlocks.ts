import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/**
 * Returns what a gloop has unlocked between two levels: its own skill, or else the last bonus for all gloops.
 */
export function skillUnlockedBetween(id: number, before: number, after: number) {
  const isNews = (level: number) => before < level && level <= after;
  const { skillId, unlockLevel } = GameDataRole.getSelfSkillData(id);
  if (isNews(unlockLevel)) return { skillId };
  return GameDataRole.getSkillData(id).findLast(({ unlock }) => isNews(unlock));
}
