import { FightUnit } from "./fight_unit";

/** A gloop in the coin cave, where its first blow reaches farther than elsewhere. */
export class CoinFightUnit extends FightUnit {}
