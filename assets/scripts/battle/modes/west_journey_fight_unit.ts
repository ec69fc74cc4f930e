import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** Whoever fights on the journey or for a mount; its buildings are units like all others. */
export class WestJourneyFightUnit extends FightUnit {}
