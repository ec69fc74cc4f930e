import type * as battle from "#scripts/battle/facts/battle_types";
import type { EDamageType } from "#scripts/battle/facts/skill_enum";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { AppConst } from "#scripts/protocol/app_const";

const BOSSES_OF_MANY: readonly number[] = [AppConst.WorldBossType, AppConst.GuildBossType];

/**
 * A boss that counts what it takes: the reward goes by it. That of the lamp has a bar of health for each level, and
 * the field's level says how many of them it has lost.
 */
export class LampFightUnit extends FightUnit {
  private taken = 0;

  override initFightProp(numbers: Readonly<Record<string, number>>) {
    super.initFightProp(numbers);
    if (this.hasBars()) this._fight_field._fight_level = 0;
  }

  /** Added up blow by blow: beside so much health a small one would vanish in the rounding. */
  override handleDamage(
    sourceId: number,
    amount: number,
    context: battle.SkillActionContext,
    type?: EDamageType,
  ) {
    const lost = super.handleDamage(sourceId, amount, context, type);
    this.taken += Math.max(0, lost);
    return lost;
  }

  override setHP(value: number) {
    if (this.hasBars()) super.setHP(this.takeNextBars(value));
    else super.setHP(value <= 0 && this.neverFalls() ? this._props.HpProp : value);
  }

  override getDamagedHp() {
    return this.taken;
  }

  private hasBars() {
    return this._fight_field._fight_id === AppConst.DungeonTypeLampId;
  }

  /** However strong players become: bosses of many stand at full health again, until the time is up. */
  private neverFalls() {
    return BOSSES_OF_MANY.includes(this._fight_field._fight_id);
  }

  /** What is beyond one bar hurts the next. */
  private takeNextBars(value: number) {
    const field = this._fight_field;
    let hp = value;
    while (hp <= 0) {
      const next = field.getLampHp(field._fight_level + 2);
      if (next === undefined) break;
      field._fight_level++;
      this._props.HpProp = next;
      hp += next;
    }
    return hp;
  }
}
