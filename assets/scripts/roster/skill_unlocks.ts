import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/** What a gloop learns on the way from one level to another: its own skill, or else a bonus for everybody. */
export function skillUnlockedBetween(id: number, before: number, after: number) {
  const isNews = (level: number) => before < level && level <= after;
  const { skillId, unlockLevel } = GameDataRole.getSelfSkillData(id);
  if (isNews(unlockLevel)) return { skillId };
  return GameDataRole.getSkillData(id).findLast(({ unlock }) => isNews(unlock));
}
