import { registerAccessor } from "#scripts/game_data/config_load";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { FieldStateConfig } from "./battle_rows";
import { FightConfigData } from "./fight_config_data";

declare module "#scripts/game_data/config_load" {
  interface ConfigLoadEntries {
    FieldStateData: FieldStateConfigData;
  }
}

type TableStage = TableRow<"FieldStateConfigData">;

const numbers = (text: string, separator: string) => (text ? text.split(separator).map(Number) : []);

/** Makes a row of its own: the loaded table stays as it is, because the accessors can be built again from it. */
function toStage(row: TableStage): FieldStateConfig {
  return {
    ...row,
    LastTime: row.LastTime * 1000,
    _unit_ids: numbers(row.UnitIDs, ";"),
    _unit_poses: numbers(row.PosesX, ","),
  };
}

/** The stages of every kind of fight. */
export class FieldStateConfigData extends FightConfigData<FieldStateConfig> {
  constructor(rows: readonly TableStage[] = []) {
    super(rows.map(toStage));
  }

  findConfigsByType(type: number): FieldStateConfig[] {
    return this.cfgs.filter((row) => row.Type === type);
  }

  findConfigsByLevelType(level: number, type: number): FieldStateConfig[] {
    return this.cfgs.filter((row) => row.Type === type && row.HighLevel <= level && level <= row.LowLevel);
  }

  getStageById(id: number): number | undefined {
    return this.getDataById(id)?.Stage;
  }
}

registerAccessor("FieldStateData", (tables) => new FieldStateConfigData(tables.FieldStateConfigData));
