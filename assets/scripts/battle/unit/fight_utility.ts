import type * as battle from "#scripts/battle/definitions/battle_types";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";

const { CorpType } = AppConst;

/** Functions that several parts of the battle use. */
export const FightUtility = {
  isFightCorp(corp: number): boolean {
    return corp >= CorpType.Self && corp <= CorpType.Opposite;
  },

  /**
   * Returns the unit itself and, if it is a gloop, the other living gloops of its side. Without
   * `includesSelf`, leaves out the unit.
   */
  getBattlePlayerAndAssistors(unit: battle.FightUnit, includesSelf = true): battle.FightUnit[] {
    const found = includesSelf ? [unit] : [];
    if (!unit.isPlayer()) return found;
    for (const other of unit._fight_field._corp_units[unit._corp_id - 1]?.values() ?? []) {
      if (other !== unit && other.isPlayer() && !other.isDead()) found.push(other);
    }
    return found;
  },

  /** Returns the skills of a wing. The key is 100 × wing group + level. */
  getWingSkills(key: number): number[] | undefined {
    const row = ConfigLoad.WingsAttributeConfigData.getOne(key);
    return row && [row.SkillID_1, row.SkillID_2, row.SkillID_3].filter((id) => id > 0);
  },

  getSeniorWingSkill(seniorWingId: number, level: number): number {
    return ConfigLoad.SeniorWingConfigData.getOne(100 * seniorWingId + level)?.Skill || 0;
  },

  getMountSkillBySeniorId(seniorMountId: number): number {
    return ConfigLoad.SeniorMountConfigData.getOne(seniorMountId)?.Skill || 0;
  },

  /** Returns the index of the skill's skin on this unit. */
  getAssignedSkillSkinIdx(skillId: number, unit: battle.ActingUnit): number {
    return unit?._props.NumberStorage.get(100 * skillId) || 0;
  },
};
