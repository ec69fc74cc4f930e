import type { GloopRow } from "#scripts/battle/definitions/gloop_hand_book_data";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FightUtility } from "./fight_utility";

/**
 * Returns the columns with a gloop's skills. With `pvp`, those for helpers (`EUnit_Assist`), whose names end
 * with "PVP".
 */
function getSkillColumns(row: GloopRow, pvp: boolean) {
  if (!pvp)
    return {
      ownSkill: row.selfSkill,
      breakGroup: row.selfbreakSkillID,
      passives: row.selfpassiveSkillID,
      extras: row.selfextraSkillID,
    };
  return {
    ownSkill: row.selfSkillPVP,
    breakGroup: row.selfbreakSkillIDPVP,
    passives: row.selfpassiveSkillIDPVP,
    extras: row.selfextraSkillIDPVP,
  };
}

function findOwnedGloop(gloopId: number, player: GamePlayer | null) {
  const row = ConfigLoad.GloopHandBookData.getDataById(gloopId);
  const gloop = player?.GloopManager.get(gloopId);
  return row && gloop && { row, gloop };
}

/** Returns the gloop's own skill, which changes with its stars. */
function getActiveSkillId(row: GloopRow, star: number, ownSkill: number, breakGroup: number) {
  const level = breakGroup ? ConfigLoad.GloopPromoteConfigData.getSkillLevel(row.quality, star) : 0;
  return level ? breakGroup * 1000 + level : ownSkill || 0;
}

/** Returns the skills that a gloop brings into a fight. */
export function getGloopSkill(gloopId: number, player: GamePlayer | null, pvp = false): number[] {
  const ownedRow = findOwnedGloop(gloopId, player);
  if (!ownedRow) return [];
  const { row, gloop } = ownedRow;
  const { ownSkill, breakGroup, passives, extras } = getSkillColumns(row, pvp);
  const init = row.selfInitSkill ? [row.selfInitSkill] : [];
  const getUnlockedPassives = (levels: readonly number[] = []) =>
    (row.selfpassiveSkillUnlockLevel ?? []).flatMap((level, i) => {
      const group = gloop.Level >= level ? (passives?.[i] ?? 0) : 0;
      return group > 0 ? [group * 1000 + (levels[i] || 1)] : [];
    });
  if (gloop.Level < row.selfSkillUnlockLevel) return [...init, ...getUnlockedPassives()];
  const active = getActiveSkillId(row, gloop.Star, ownSkill, breakGroup);
  if (!breakGroup) return [active, ...init, ...getUnlockedPassives()];
  const { GloopPromoteConfigData } = ConfigLoad;
  return [
    active,
    ...init,
    ...getUnlockedPassives(GloopPromoteConfigData.getPassiveSkillLevels(row.quality, gloop.Star)),
    ...GloopPromoteConfigData.getExtraSkillRealIds(row.quality, gloop.Star, extras ?? []),
  ];
}

/** Returns the ID of the gloop's own skill; 0 until the gloop has learned it. */
export function getGloopSelfSkillId(gloopId: number, player: GamePlayer | null, pvp = false): number {
  const ownedRow = findOwnedGloop(gloopId, player);
  if (!ownedRow || ownedRow.gloop.Level < ownedRow.row.selfSkillUnlockLevel) return 0;
  const { ownSkill, breakGroup } = getSkillColumns(ownedRow.row, pvp);
  return getActiveSkillId(ownedRow.row, ownedRow.gloop.Star, ownSkill, breakGroup);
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
