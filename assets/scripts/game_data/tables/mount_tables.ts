import { ConfigData, groupRows, type Keyed } from "./config_data";
import type { TableRow } from "./table_rows";

type Level = TableRow<"BaseMountConfigData">;
type Star = TableRow<"SeniorMountConfigData">;

export class BaseMountConfigData extends ConfigData<Level> {
  private readonly tiers = groupRows(this.rows, "Rank");

  getCfgByStateAndLevel(tier: number, level: number): Level | undefined {
    return this.tiers[tier]?.[level - 1];
  }

  /** Returns all levels of the tier that an item represents. */
  getCfgByMountItemId(itemId: number | string): Level[] | undefined {
    return Object.values(this.tiers).find(([first]) => first.BaseMountItemId === Number(itemId));
  }
}

export class SeniorMountConfigData extends ConfigData<Star> {
  private readonly skins = groupRows(this.rows, "SeniorMountGroupId");

  getStarMap(): Readonly<Keyed<Star[]>> {
    return this.skins;
  }

  getCfgByGroup(groupId: number | string): Star[] | undefined {
    return this.skins[groupId];
  }

  getCfgByGroupStar(groupId: number | string, star: number): Star | undefined {
    return this.skins[groupId]?.[star - 1];
  }

  getSkinMountSkillId(groupId: number | string, star = 1): number {
    return this.getCfgByGroupStar(groupId, star)?.Skill || 0;
  }
}
