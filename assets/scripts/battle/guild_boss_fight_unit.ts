import { LampFightUnit } from "./lamp_fight_unit";

/** The boss that a guild fights together. */
export class GuildBossFightUnit extends LampFightUnit {}
