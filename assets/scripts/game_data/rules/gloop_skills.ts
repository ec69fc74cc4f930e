import type { GameGloop } from "#scripts/entity/roster_records";
import type { GloopPromoteConfigData } from "../tables/gloop_promote_config_data";
import type { TableRow } from "../tables/table_rows";

type GloopRow = TableRow<"GloopHandBookData">;

export interface GloopSkills {
  /** ID of the gloop's own skill, which changes with its stars. Undefined until the gloop has learned it. */
  own: number | undefined;
  /** IDs of the passive skills, followed by those that stars have unlocked. */
  others: number[];
}

/** Returns a skill's ID, which is its group followed by the level. */
export const getSkillId = (group: number, level: number) => group * 1000 + level;

/** Returns the columns with a gloop's skills. Helpers use those whose names end with "PVP". */
function getSkillColumns(row: GloopRow, isHelper: boolean) {
  if (!isHelper)
    return {
      ownSkill: row.selfSkill,
      breakGroup: row.selfbreakSkillID,
      passiveGroups: row.selfpassiveSkillID,
      extraGroups: row.selfextraSkillID,
    };
  return {
    ownSkill: row.selfSkillPVP,
    breakGroup: row.selfbreakSkillIDPVP,
    passiveGroups: row.selfpassiveSkillIDPVP,
    extraGroups: row.selfextraSkillIDPVP,
  };
}

/** Returns the skills that a gloop has at its level and stars. */
export function getGloopSkills(
  stars: GloopPromoteConfigData,
  row: GloopRow,
  { Level, Star }: Pick<GameGloop, "Level" | "Star">,
  isHelper = false,
): GloopSkills {
  const { ownSkill, breakGroup, passiveGroups, extraGroups } = getSkillColumns(row, isHelper);
  const hasOwnSkill = Level >= row.selfSkillUnlockLevel;
  // Stars change a gloop's skills once it has learned its own one, if the table has a group for the changes.
  const canChange = hasOwnSkill && breakGroup > 0;
  const passiveLevels = canChange ? stars.getPassiveSkillLevels(row.quality, Star) : [];
  const passives = (row.selfpassiveSkillUnlockLevel ?? []).flatMap((unlockLevel, slot) => {
    const group = Level >= unlockLevel ? (passiveGroups?.[slot] ?? 0) : 0;
    return group > 0 ? [getSkillId(group, passiveLevels[slot] || 1)] : [];
  });
  if (!canChange) return { own: hasOwnSkill ? ownSkill || 0 : undefined, others: passives };
  const level = stars.getSkillLevel(row.quality, Star);
  const extras = stars.getExtraSkillRealIds(row.quality, Star, extraGroups ?? []);
  return { own: level ? getSkillId(breakGroup, level) : ownSkill || 0, others: [...passives, ...extras] };
}
