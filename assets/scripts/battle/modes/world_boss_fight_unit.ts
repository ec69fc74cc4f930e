import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** A gloop before the world boss. */
export class WorldBossFightUnit extends FightUnit {}
