import { FightUnit } from "#scripts/battle/unit/fight_unit";

/** A boss that counts what it takes: the reward goes by it. */
export class LampFightUnit extends FightUnit {
  private taken = 0;

  override setHP(value: number) {
    const before = this._props.Hp;
    super.setHP(value);
    this.taken += Math.max(0, before - this._props.Hp);
  }

  override getDamagedHp() {
    return this.taken;
  }
}
