import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { getGloopSkills, getSkillId } from "#scripts/game_data/rules/gloop_skills";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { RosterLevels } from "./roster_levels";

type Star = TableRow<"GloopPromoteConfigData">;

/** A skill that a new star unlocks or upgrades. */
export interface SkillEffect {
  isNewSkill: boolean;
  /** Skill ID at level 1; 0 if the star changes no skill. */
  baseSkillId: number;
  showSkillId: number;
  extraIndex: number;
}

export interface PromoteEffect {
  showAttr: boolean;
  skillEffects: SkillEffect[];
}

const NO_SKILL: SkillEffect = { isNewSkill: false, baseSkillId: 0, showSkillId: 0, extraIndex: 0 };

/** A gloop's skills, by index: 0 for its own skill, then the passive ones, then those that stars unlock. */
export class RosterSkills extends RosterLevels {
  /** Bonuses that levels add to the player's properties. */
  getSkillData(id: number) {
    return ConfigLoad.GloopHandBookData.getSkillData(id);
  }

  getSelfSkillData(id: number) {
    return ConfigLoad.GloopHandBookData.getSelfSkillData(id);
  }

  /** The passive and the extra skills, at level 1. */
  getExtraSkillData(id: number) {
    return ConfigLoad.GloopHandBookData.getExtraSkillData(id);
  }

  getSelfSkillId(id: number) {
    return this.getRoleCfgDataById(id)?.selfSkill ?? 0;
  }

  /** Group of the gloop's own skill once stars have upgraded it; 0 if they never do. */
  getBreakSkillId(id: number) {
    return this.getRoleCfgDataById(id)?.selfbreakSkillID ?? 0;
  }

  getSkillNameById(skillId: number) {
    return ConfigLoad.SkillData.getDataById(skillId)?.SkillName ?? "";
  }

  /** IDs of all skills that the gloop has now. `id` may also be the `RoleID` of its fashion. */
  getGloopSkill(id: number, isHelper = false): number[] {
    const gloopId = ConfigLoad.FashionConfigData.getHeroId(id);
    const row = this.getRoleCfgDataById(gloopId);
    const gloop = this.getRoleOwnDataById(gloopId);
    if (!row || !gloop) return [];
    const { own, others } = getGloopSkills(ConfigLoad.GloopPromoteConfigData, row, gloop, isHelper);
    return own === undefined ? others : [own, ...others];
  }

  // By index

  checkExtraIndex(index?: number | string) {
    return Number.parseInt(`${index ?? 0}`, 10) || 0;
  }

  getSelfOrExtraSkillId(id: number, index?: number) {
    const slot = this.checkExtraIndex(index);
    if (slot === 0) return this.getSelfSkillId(id);
    const group = this.getPassiveGroups(id)[slot - 1];
    return group ? getSkillId(group, 1) : ConfigLoad.GloopHandBookData.getExtraSkillIdByIndex(id, slot);
  }

  /** Current level of a skill; undefined for an extra skill that no star has unlocked yet. */
  getCurrentSkillLevel(id: number, index?: number): number | undefined {
    const slot = this.checkExtraIndex(index);
    const stars = ConfigLoad.GloopPromoteConfigData;
    const quality = this.getQuality(id);
    const star = this.getCurrentStar(id);
    if (this.isExtraSkill(id, slot)) return stars.getExtraSkillLevel(quality, star, slot);
    const level =
      slot === 0 ? stars.getSkillLevel(quality, star) : stars.getPassiveSkillLevels(quality, star)[slot - 1];
    return level || 1;
  }

  getSkillIdByLevel(id: number, index?: number, level = 1) {
    const slot = this.checkExtraIndex(index);
    const first = this.getSelfOrExtraSkillId(id, slot);
    if (slot > 0) return first && first + level - 1;
    const group = this.getBreakSkillId(id);
    return level > 1 && group ? getSkillId(group, level) : first;
  }

  getSelfOrExtraCurrentSkillId(id: number, index?: number) {
    return this.getSkillIdByLevel(id, index, this.getCurrentSkillLevel(id, index));
  }

  /** Image for a skill level; by default, for the current level. */
  getSkillLevelPath(id: number, index?: number, level = this.getCurrentSkillLevel(id, index)) {
    return `${GameDataConst.SkillLevelPath}${level}`;
  }

  getSkillLevelUnlockStar(id: number, index: number | undefined, level: number) {
    const slot = this.checkExtraIndex(index);
    const stars = ConfigLoad.GloopPromoteConfigData;
    const quality = this.getQuality(id);
    if (slot === 0) return stars.getSkillLevelUnlockStar(quality, level);
    if (this.isExtraSkill(id, slot)) return stars.getExtraSkillLevelUnlockStar(quality, slot, level);
    return stars.getPassiveSkillLevelUnlockStar(quality, slot, level);
  }

  /**
   * Whether a skill has reached a level. Level 1 of the gloop's own skill and of passive skills depends on
   * the gloop's level, not on its stars.
   */
  isSkillUnlock(id: number, index: number | undefined, level: number) {
    const slot = this.checkExtraIndex(index);
    if (level !== 1 || this.isExtraSkill(id, slot))
      return this.getCurrentStar(id) >= (this.getSkillLevelUnlockStar(id, slot, level) || 0);
    const row = this.getRoleCfgDataById(id);
    const gloop = this.getRoleOwnDataById(id);
    if (!row) return false;
    return (gloop ? gloop.Level || 1 : -1) >= row.selfSkillUnlockLevel;
  }

  getSkillAllLevels(id: number, index?: number) {
    return ConfigLoad.GloopPromoteConfigData.getSkillAllLevels(
      this.getQuality(id),
      this.checkExtraIndex(index),
    );
  }

  /** The changes to show for a new star. `before` is the previous star. */
  getShowPromoteEffect(id: number, now: Star, before?: Star): PromoteEffect {
    const isFirst = now.star === 1;
    const hasChanged = (column: "attrValue" | "skillLevel" | "extraLevel" | "extraIndex") =>
      isFirst ? now[column] > 0 : before !== undefined && now[column] !== before[column];

    const skillEffects = [NO_SKILL];
    if (hasChanged("skillLevel")) skillEffects[0] = this.createSkillEffect(id, 0, now.skillLevel);
    else if (hasChanged("extraLevel") || (!isFirst && hasChanged("extraIndex"))) {
      const index = this.getPassiveGroups(id).length + now.extraIndex;
      const isNewSkill = now.extraLevel === 1;
      skillEffects[0] = { ...this.createSkillEffect(id, index, now.extraLevel), isNewSkill };
    }
    // Add the passive skill, which is upgraded together with the gloop's own skill.
    if (before?.passiveLevel.includes("1,1") && now.passiveLevel.includes("1,2"))
      skillEffects.push(this.createSkillEffect(id, 1, 2));
    return { showAttr: hasChanged("attrValue"), skillEffects };
  }

  private createSkillEffect(id: number, index: number, level: number): SkillEffect {
    return {
      isNewSkill: false,
      baseSkillId: this.getSkillIdByLevel(id, index, 1),
      showSkillId: this.getSkillIdByLevel(id, index, level),
      extraIndex: index,
    };
  }

  private getPassiveGroups(id: number) {
    return this.getRoleCfgDataById(id)?.selfpassiveSkillID ?? [];
  }

  private isExtraSkill(id: number, index: number) {
    return index > this.getPassiveGroups(id).length;
  }
}
