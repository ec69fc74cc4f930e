import { ConfigData, groupRows, keyRows } from "./config_data";
import type { TableRow } from "./table_rows";

export class GloopGrowthData extends ConfigData<TableRow<"GloopGrowthData">> {
  /** Returns the experience needed to get from this level to the next. Undefined for the last one. */
  getNeedExpByLevel(level: number): number | undefined {
    return this.getField(level, "Process");
  }
}

export class FashionConfigData extends ConfigData<TableRow<"FashionConfigData">> {
  private readonly byGloop = groupRows(this.rows, "HeroID");
  private readonly byAppearance = keyRows(this.rows, "RoleID");

  getHeroFashion(gloopId: number | string): TableRow<"FashionConfigData">[] | undefined {
    return this.byGloop[gloopId];
  }

  /** Returns the gloop that an appearance belongs to. A gloop's own ID is returned unchanged. */
  getHeroId(lookId: number): number {
    return this.byAppearance[lookId]?.HeroID ?? lookId;
  }
}

/** Gear, pets or skill books. */
export class GoodsConfigData<Row extends { ID: number }> extends ConfigData<Row> {
  /**
   * Returns all IDs in table order. For pets and skill books, this is also the order in which copies are
   * merged into better ones.
   */
  getAllID(): number[] {
    return this.rows.map((row) => row.ID);
  }
}

class ArtifactData<Row extends { BattleAttributes: string[] }> extends ConfigData<Row> {
  /** Returns the bonuses of the artifact for the properties of the gloop that wears it. */
  getBattleAddProps(id: number | string): Record<string, number> {
    const props: Record<string, number> = {};
    for (const text of this.getOne(id)?.BattleAttributes ?? []) {
      if (!text) continue;
      const [name, value] = text.split(":");
      props[name] = Number.parseFloat(value);
    }
    return props;
  }
}

export class ArtifactConfigData extends ArtifactData<TableRow<"ArtifactConfigData">> {}

export class ArtifactAwakeConfigData extends ArtifactData<TableRow<"ArtifactAwakeConfigData">> {}
