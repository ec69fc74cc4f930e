import { ConfigData, groupRows, type Keyed } from "./config_data";
import type { TableRow } from "./table_rows";

type CropLevel = TableRow<"FarmGrowConfigData">;
type SpecialCrop = TableRow<"FarmSpclCropConfigData">;
type WheelSlot = TableRow<"FarmTurntableConfigData">;

export class FarmGrowConfigData extends ConfigData<CropLevel> {
  private readonly crops = groupRows(this.rows, "fruitID");

  getCfgByFruitID(fruitId: number | string): CropLevel[] | undefined {
    return this.crops[fruitId];
  }

  getCfgByFruitIDAndLevel(fruitId: number | string, level: number): CropLevel | undefined {
    return this.crops[fruitId]?.[level - 1];
  }

  /** Returns the experience at which a special crop is ripe. */
  getExperienceByFruitID(fruitId: number | string): number | undefined {
    return this.crops[fruitId]?.at(-1)?.experience;
  }

  getLevelCfgByFruitIDAndExp(fruitId: number | string, experience: number): CropLevel | undefined {
    return this.crops[fruitId]?.findLast((row) => row.experience <= experience);
  }
}

export class FarmSpclCropConfigData extends ConfigData<SpecialCrop> {
  private readonly crops = groupRows(this.rows, "ID");

  getCfgByFruitID(cropId: number | string): SpecialCrop[] | undefined {
    return this.crops[cropId];
  }

  /**
   * Returns how often a player can spin the wheel on a special crop per day. `relation` is a `FARMTYPE`: the
   * player's relation to the farm's owner. Players who have shared their farm can spin more often.
   */
  getTurningTimes(cropId: number | string, relation: number, isShared = false): number | undefined {
    const times = this.getField(cropId, isShared ? "shareTimes" : "turnTimes")?.split(",")[relation - 1];
    return times === undefined ? undefined : Number.parseInt(times, 10);
  }
}

export class FarmTurntableConfigData extends ConfigData<WheelSlot> {
  private readonly slots = groupRows(this.rows, "ID");

  getWheelMap(): Readonly<Keyed<WheelSlot[]>> {
    return this.slots;
  }

  getWheelByID(slotId: number | string): WheelSlot | undefined {
    return this.slots[slotId]?.[0];
  }
}
