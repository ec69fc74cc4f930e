import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** What stands in the way and never walks. */
export class BuildingsFightUnit extends FightUnit {}
