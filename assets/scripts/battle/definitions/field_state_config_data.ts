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

const parseNumbers = (text: string, separator: string) => (text ? text.split(separator).map(Number) : []);

/** The stages of every kind of fight. */
export class FieldStateConfigData extends FightConfigData<FieldStateConfig, TableStage> {
  protected override parseConfig(row: TableStage): FieldStateConfig {
    return {
      ...row,
      LastTime: row.LastTime * 1000,
      _unit_ids: parseNumbers(row.UnitIDs, ";"),
      _unit_poses: parseNumbers(row.PosesX, ","),
    };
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
