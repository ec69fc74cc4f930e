import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** Any unit in a fight on the journey or for a mount, buildings included. */
export class WestJourneyFightUnit extends FightUnit {}
