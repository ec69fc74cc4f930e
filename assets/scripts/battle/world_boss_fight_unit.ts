import { FightUnit } from "./fight_unit";

/** A gloop before the world boss. */
export class WorldBossFightUnit extends FightUnit {}
