import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** A gloop in the coin cave, where its first blow reaches farther than elsewhere. */
export class CoinFightUnit extends FightUnit {}
