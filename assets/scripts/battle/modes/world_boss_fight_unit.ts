import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** A gloop that fights the world boss. */
export class WorldBossFightUnit extends FightUnit {}
