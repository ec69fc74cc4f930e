import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** Any unit, buildings included, in a fight of the Heavenly Palace or for a mount. */
export class WestJourneyFightUnit extends FightUnit {}
