import { ConfigLoad } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";

declare module "#scripts/game_data/config_load" {
  interface ConfigLoadEntries {
    /** Checksum of each skill's row, by skill ID. The presentation compares them after a victory. */
    SkillDataSum: Record<number, number>;
    PartnerDataSum: number;
    NpcDataSum: number;
  }
}

/** Sums all numbers in a value, nested ones included, in the order of its members. */
export function sumObject(value: unknown): number {
  if (typeof value !== "object" || value === null) return 0;
  let sum = 0;
  for (const member of Object.values(value)) sum += typeof member === "number" ? member : sumObject(member);
  return sum;
}

/** Computes checksums of the rows in the accessors, so call it after these are built. */
export function computeChecksums(_tables: LoadedTables) {
  const skills: Record<number, number> = Object.create(null);
  for (const row of ConfigLoad.SkillData.cfgs) skills[row.ID] = sumObject(row);
  let partners = 0;
  for (const row of Object.values(ConfigLoad.PartnerData._cfgs)) partners += sumObject(row);
  let npcs = 0;
  for (const row of ConfigLoad.NpcAttributeData.cfgs) npcs += sumObject(row);
  Object.assign(ConfigLoad, { SkillDataSum: skills, PartnerDataSum: partners, NpcDataSum: npcs });
}
