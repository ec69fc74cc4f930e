/*
 * Keeps the gloop rows by ID and answers questions about single gloops, with 0 or an empty list as
 * the usual fallback. Skills are stored as group numbers, from which the ID of the group's first
 * level is computed. Passive and extra skills share one numbering, which the constructor and
 * `getExtraSkillData` must build in the same way.
 */
import { type Keyed, keyRows } from "#scripts/game_data/tables/config_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";

export type GloopRow = TableRow<"GloopHandBookData">;

/**
 * Leaves the last three digits for the level: group 12 gives 12001.
 */
const getFirstLevelId = (group: number) => group * 1000 + 1;

/** All gloops that a player can own. For an unknown ID, the getters return empty values. */
export class GloopHandBookData {
  readonly _cfgs: Keyed<GloopRow>;
  readonly allId: number[];
  /**
   * IDs of extra skills, by gloop ID, then by index. Indexes begin at 1 and count the passive skills first.
   */
  readonly extraIndex2SkillId = new Map<number, Map<number, number>>();

  constructor(rows: readonly GloopRow[] = []) {
    this._cfgs = keyRows(rows, "ID");
    this.allId = rows.map(({ ID }) => ID);
    for (const { ID, selfextraSkillID, selfpassiveSkillID } of rows) {
      if (!selfextraSkillID?.length) continue;
      // With two passive skills and the extra groups [30, 31], the map holds 3 → 30001 and 4 →
      // 31001.
      const first = selfpassiveSkillID.length + 1;
      this.extraIndex2SkillId.set(
        ID,
        new Map(selfextraSkillID.map((group, i) => [first + i, getFirstLevelId(group)])),
      );
    }
  }

  /**
   * Returns the shared array itself, so callers must not change it.
   */
  getAllRoleId(): number[] {
    return this.allId;
  }

  getDataById(id: number): GloopRow | undefined {
    return this._cfgs[id];
  }

  /** Returns the gloop that an item represents. */
  getDataByItemId(itemId: number | string): GloopRow | undefined {
    // The ID may be text, hence `Number`. Text that isn't a number becomes NaN, which equals no
    // ID, so nothing is found.
    return Object.values(this._cfgs).find(({ noumenonId }) => noumenonId === Number(itemId));
  }

  getSkillData(id: number) {
    const row = this.getDataById(id);
    return (row?.skill ?? []).map((text, i) => {
      // "HpProp : 5" becomes "HpProp:5", then `prop` "HpProp" and `add` "5", still a string.
      // Without a colon, `add` is empty.
      const skillProp = text.replaceAll(/\s/g, "");
      const [prop = "", add = ""] = skillProp.split(":");
      return { prop, add, skillProp, unlock: row?.skillUnlock[i] ?? 0 };
    });
  }

  getSelfSkillData(id: number) {
    const row = this.getDataById(id);
    return { skillId: row?.selfSkill ?? 0, unlockLevel: row?.selfSkillUnlockLevel ?? 0 };
  }

  getExtraSkillData(id: number) {
    const row = this.getDataById(id);
    // Passive skills must come first to match the indexes in `extraIndex2SkillId`.
    const groups = [...(row?.selfpassiveSkillID ?? []), ...(row?.selfextraSkillID ?? [])];
    return groups.map((group, i) => ({ skillId: getFirstLevelId(group), extraIndex: i + 1 }));
  }

  getMaxLevel(id: number) {
    return this.getDataById(id)?.maxLevel ?? 0;
  }

  getCostItem(id: number) {
    return this.getDataById(id)?.upLevelItemId ?? 0;
  }

  getNoumenonId(id: number) {
    return this.getDataById(id)?.noumenonId ?? 0;
  }

  getAddExp(id: number) {
    return this.getDataById(id)?.upLevelAddExp ?? 0;
  }

  getFragmentId(id: number) {
    return this.getDataById(id)?.fragmentID ?? 0;
  }

  /**
   * Finds extra skills only: the index of a passive skill gives 0.
   */
  getExtraSkillIdByIndex(id: number, extraIndex: number) {
    return this.extraIndex2SkillId.get(id)?.get(extraIndex) ?? 0;
  }
}
