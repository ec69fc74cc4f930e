import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** A gloop in the coin cave, where its normal attack has a longer range than elsewhere. */
export class CoinFightUnit extends FightUnit {}
