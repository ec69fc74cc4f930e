import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GoodsManager, type OwnBonus } from "#scripts/game_data/gamedata_goods";
import { groupRows, type Keyed } from "#scripts/game_data/tables/config_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";

type WingRow = TableRow<"WingsAttributeConfigData">;
type SeniorRow = TableRow<"SeniorWingConfigData">;

/** A level at which a wing gains a skill, or the skill's next level. */
export interface SkillStep {
  sId: number;
  sLevel: number;
  unlockLevel: number;
}

/** A property, and its bonus in percent. */
export interface WingBonus extends OwnBonus {
  prop: string;
}

const LOG_TAG = "[GameDataWing]";
const FIGURES_FOLDER = "animation/wing/";
const DEFAULT_MAX_LEVEL = 99;

/** Removes the rounding errors that sums of fractions have after the second decimal place. */
export const roundBonus = (value: number) => Number(value.toFixed(2));

/**
 * The tables' data about wings. A wing is identified by its group, which is the ID of its item. It has a row
 * for each level, with the ID 100 × group + level, where level 0 is a locked wing. Senior wings have stars
 * instead of levels, starting at 1.
 */
export class WingCatalog extends GoodsManager {
  /** Groups by quality, in the order in which screens show them. */
  wingsData: Record<number, number[]> = {};
  wingsMaxLvl: Record<number, number> = {};
  wingsSkillHelpData: Record<number, SkillStep[]> = {};
  seniorWingGroupIds: readonly number[] = [];
  seniorWingData: Keyed<readonly SeniorRow[]> = {};

  /** Reads the tables again. */
  initData() {
    this.wingsData = {};
    this.wingsMaxLvl = {};
    this.wingsSkillHelpData = {};
    const rows = Object.values(ConfigLoad.WingsAttributeConfigData?.getAll() ?? {});
    const visible = rows.filter(({ isHide }) => !isHide);
    for (const [group, levels] of Object.entries(groupRows(visible, "WingsGroupId"))) {
      const quality = this.getWingQuality(Number(group));
      this.wingsData[quality] ??= [];
      this.wingsData[quality].push(Number(group));
      this.wingsMaxLvl[Number(group)] = levels[levels.length - 1].WingsLevel;
      this.wingsSkillHelpData[Number(group)] = getSkillSteps(levels);
    }
    const stars = Object.values(ConfigLoad.SeniorWingConfigData?.getAll() ?? {});
    this.seniorWingData = groupRows(stars, "SeniorMountGroupId");
    this.seniorWingGroupIds = Object.keys(this.seniorWingData).map(Number);
  }

  // Wings

  getWingCfg(wingId: number): WingRow | undefined {
    return ConfigLoad.WingsAttributeConfigData.getOne(wingId);
  }

  getMaxLvl(group: number) {
    return this.wingsMaxLvl[group] || DEFAULT_MAX_LEVEL;
  }

  getTotalCnt() {
    return Object.values(this.wingsData).flat().length;
  }

  getCntByQuality(quality: number) {
    return this.wingsData[quality]?.length ?? 0;
  }

  /** Returns the visible wings by quality. */
  getShowData() {
    return this.wingsData;
  }

  getSkills(wingId: number): number[] {
    const row = this.getWingCfg(wingId);
    return row ? [row.SkillID_1, row.SkillID_2, row.SkillID_3].filter((skill) => skill > 0) : [];
  }

  getSkillHelpList(group: number): readonly SkillStep[] {
    return this.wingsSkillHelpData[group] ?? [];
  }

  getWingQuality(itemId: number) {
    return this.getItemConfig(itemId)?.quality ?? 0;
  }

  getWingName(itemId: number) {
    return this.getItemConfig(itemId)?.name ?? "";
  }

  /** Converts a bonus like "AttackProp:0.2". */
  getAddAndProp(bonus: string): WingBonus {
    const [prop, value] = bonus.split(":");
    return { prop, add: roundBonus(100 * Number(value)) };
  }

  getOwnAdd(wingId: number): WingBonus[] {
    const row = this.getWingCfg(wingId);
    if (!row) Log.e(LOG_TAG, "no such wing:", wingId);
    if (row?.OwnAttributes?.length) return row.OwnAttributes.map((bonus) => this.getAddAndProp(bonus));
    return ["AttackProp", "HpProp"].map((prop) => ({ prop, add: 0 }));
  }

  override getOwnAddById(group: number, level: number) {
    return this.getOwnAdd(100 * group + level)[0];
  }

  // Browsing: best quality first. After the last wing, the first one follows.

  /** All wings in the order in which the player browses them. */
  private getBrowsingOrder() {
    const qualities = Object.keys(this.wingsData).map(Number);
    return qualities.sort((a, b) => b - a).flatMap((quality) => this.wingsData[quality]);
  }

  private getNeighbor(group: number, step: number) {
    const all = this.getBrowsingOrder();
    const index = all.indexOf(group);
    return index < 0 ? 0 : all[(index + step + all.length) % all.length];
  }

  getPre(group: number) {
    return this.getNeighbor(group, -1);
  }

  getNext(group: number) {
    return this.getNeighbor(group, 1);
  }

  getFirstWingId() {
    return this.getBrowsingOrder()[0] ?? 0;
  }

  isFirst(group: number) {
    return this.getFirstWingId() === group;
  }

  isLast(group: number) {
    return this.getBrowsingOrder().at(-1) === group;
  }

  // Senior wings

  getSeniorWingCfg(seniorWingId: number): SeniorRow | undefined {
    return ConfigLoad.SeniorWingConfigData.getOne(seniorWingId);
  }

  /** Rows of a senior wing, one for each star. */
  getSeniorDataByGroupId(seniorGroup: number): readonly SeniorRow[] {
    return this.seniorWingData[seniorGroup] ?? [];
  }

  /** Path of a senior wing's figure; "" for none. */
  getSeniorSpinPathByWingSeniorId(seniorWingId = 0) {
    const skin = seniorWingId > 0 ? this.getSeniorWingCfg(seniorWingId)?.SkinId : undefined;
    return skin ? FIGURES_FOLDER + skin : "";
  }

  // Images

  /** Path of a wing's figure, which is the same at all levels. */
  getSpinPath(group: number) {
    const skin = group ? this.getWingCfg(100 * group)?.spineID : undefined;
    return skin ? FIGURES_FOLDER + skin : "";
  }

  getQualityPath(quality: number) {
    return `${Const.WingPath}quality_${quality}`;
  }

  getQualityLightPath(quality: number) {
    return `${Const.WingPath}quality_light_${quality}`;
  }

  getProgressDotPath(isLit: boolean) {
    return `${Const.WingPath}progress_dot_${Number(isLit)}`;
  }
}

function getSkillSteps(levels: readonly WingRow[]): SkillStep[] {
  const lastSkills = [0, 0, 0];
  return levels.flatMap((row) => {
    const skills = [
      [row.SkillID_1, row.SkillLevel_1],
      [row.SkillID_2, row.SkillLevel_2],
      [row.SkillID_3, row.SkillLevel_3],
    ];
    return skills.flatMap(([sId, sLevel], slot) => {
      if (row.WingsLevel === 0 || sId <= 0 || sId === lastSkills[slot]) return [];
      lastSkills[slot] = sId;
      return [{ sId, sLevel, unlockLevel: row.WingsLevel }];
    });
  });
}
