import { AppConst } from "#scripts/protocol/app_const";
import { ConfigData, groupRows } from "./config_data";
import { parseItems } from "./items";
import type { TableRow } from "./table_rows";

type Star = TableRow<"GloopPromoteConfigData">;

/**
 * Effects and costs of each star, by a gloop's quality. Qualities without rows can't gain stars.
 *
 * A gloop's skills are numbered: 0 is its own skill, then come the passive ones, then the extra ones. In the
 * table, the extra ones are numbered from 1.
 */
export class GloopPromoteConfigData extends ConfigData<Star> {
  private readonly stars = groupRows(this.rows, "quality");

  getOneByQualityAndStar(quality: string, star: number): Star | undefined {
    return this.stars[quality]?.[star - 1];
  }

  getMaxStar(quality: string): number {
    return this.stars[quality]?.length ?? 0;
  }

  getMaxLevel(quality: string, star: number): number | undefined {
    return this.getOneByQualityAndStar(quality, star)?.maxLevel;
  }

  getItemConsume(quality: string, star: number): [itemId: number, count: number][] {
    const items = this.getOneByQualityAndStar(quality, star)?.itemConsume ?? [];
    return parseItems(items).map(({ itemId, count }) => [itemId, count]);
  }

  getFragmentConsume(quality: string, star: number): number {
    return this.getOneByQualityAndStar(quality, star)?.fragmentConsume ?? 0;
  }

  getAttrValue(quality: string, star: number): number {
    return this.getOneByQualityAndStar(quality, star)?.attrValue ?? 0;
  }

  /**
   * Returns the level that a star gives to the gloop's own skill. 0 or undefined if it doesn't change the
   * skill.
   */
  getSkillLevel(quality: string, star: number): number | undefined {
    return this.getOneByQualityAndStar(quality, star)?.skillLevel;
  }

  getPassiveSkillLevels(quality: string, star: number): number[] {
    const row = this.getOneByQualityAndStar(quality, star);
    return row ? parsePassiveLevels(row) : [];
  }

  /** Returns the level of an extra skill. Undefined until a star has unlocked the skill. */
  getExtraSkillLevel(quality: string, star: number, skillIndex: number): number | undefined {
    const gained = (this.stars[quality] ?? []).slice(0, star);
    return Math.max(0, ...gained.map((row) => this.getGrantedLevel(row, skillIndex))) || undefined;
  }

  /**
   * Returns the IDs of the unlocked extra skills at their current levels. `groups` are the gloop's extra
   * skills. A skill keeps its level when the next one is unlocked.
   */
  getExtraSkillRealIds(quality: string, star: number, groups: readonly number[]): number[] {
    const firstIndex = this.countPassiveSkills(quality) + 1;
    return groups.flatMap((group, i) => {
      const level = this.getExtraSkillLevel(quality, star, firstIndex + i);
      return level ? [group * 1000 + level] : [];
    });
  }

  getSkillLevelUnlockStar(quality: string, level: number): number {
    return this.getUnlockStar(quality, 0, level);
  }

  getPassiveSkillLevelUnlockStar(quality: string, skillIndex: number, level: number): number {
    return this.getUnlockStar(quality, skillIndex, level);
  }

  getExtraSkillLevelUnlockStar(quality: string, skillIndex: number, level: number): number {
    return this.getUnlockStar(quality, skillIndex, level);
  }

  getSkillAllLevels(quality: string, skillIndex: number): number[] {
    const givenLevels = (this.stars[quality] ?? []).map((row) => this.getGrantedLevel(row, skillIndex));
    const levels = this.isUnlockedWithoutStars(quality, skillIndex) ? [1, ...givenLevels] : givenLevels;
    return [...new Set(levels)].filter((level) => level > 0);
  }

  private getUnlockStar(quality: string, skillIndex: number, level: number): number {
    if (level <= 1 && this.isUnlockedWithoutStars(quality, skillIndex)) return 0;
    const row = this.stars[quality]?.find((star) => this.getGrantedLevel(star, skillIndex) >= level);
    return row?.star ?? AppConst.InfiniteStar;
  }

  private isUnlockedWithoutStars(quality: string, skillIndex: number) {
    return skillIndex <= this.countPassiveSkills(quality);
  }

  private countPassiveSkills(quality: string): number {
    return Math.max(0, ...(this.stars[quality] ?? []).map((row) => parsePassiveLevels(row).length));
  }

  /** Returns the level that a star gives to a skill. 0 if it doesn't change the skill. */
  private getGrantedLevel(row: Star, skillIndex: number): number {
    if (skillIndex === 0) return row.skillLevel;
    const passives = this.countPassiveSkills(row.quality);
    if (skillIndex <= passives) return parsePassiveLevels(row)[skillIndex - 1] ?? 0;
    return row.extraIndex === skillIndex - passives ? row.extraLevel : 0;
  }
}

/** Parses pairs of number and level, such as "1,2": first passive skill at level 2. */
function parsePassiveLevels({ passiveLevel }: Star): number[] {
  const levels: number[] = [];
  for (const [, number, level] of passiveLevel.matchAll(/(\d+),(\d+)/g))
    levels[Number(number) - 1] = Number(level);
  return levels;
}
