import { FightUnit } from "./fight_unit";
import { getModifiedFightProp } from "./modified_props";

/** A boss that counts what it takes: the reward goes by it. */
export class LampFightUnit extends FightUnit {
  private healed = 0;

  override setHP(value: number) {
    const before = this._props.Hp;
    super.setHP(value);
    this.healed += Math.max(0, this._props.Hp - before);
  }

  override getDamagedHp() {
    return getModifiedFightProp(this, "HpProp") + this.healed - this._props.Hp;
  }
}
