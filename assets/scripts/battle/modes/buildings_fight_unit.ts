import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** An obstacle that never moves. */
export class BuildingsFightUnit extends FightUnit {}
