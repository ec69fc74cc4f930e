import type * as battle from "#scripts/battle/definitions/battle_types";
import type { EDamageType } from "#scripts/battle/definitions/skill_enum";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { AppConst } from "#scripts/protocol/app_const";

const BOSS_FIGHTS: readonly number[] = [AppConst.WorldBossType, AppConst.GuildBossType];

/**
 * A boss that counts the damage it takes, because the reward depends on it. In the Lamp Trial, the boss has
 * one health bar per level, and the field's level is the number of bars that it has lost.
 */
export class LampFightUnit extends FightUnit {
  private damageTaken = 0;

  override initFightProp(numbers: Readonly<Record<string, number>>) {
    super.initFightProp(numbers);
    if (this.hasBars()) this._fight_field._fight_level = 0;
  }

  /** Sums the damage of each hit, because small hits would be lost to rounding in so much health. */
  override handleDamage(
    sourceId: number,
    amount: number,
    context: battle.SkillActionContext,
    type?: EDamageType,
  ) {
    const lost = super.handleDamage(sourceId, amount, context, type);
    this.damageTaken += Math.max(0, lost);
    return lost;
  }

  override setHP(value: number) {
    if (this.hasBars()) super.setHP(this.takeNextBars(value));
    else super.setHP(value <= 0 && this.canRefill() ? this._props.HpProp : value);
  }

  override getDamagedHp() {
    return this.damageTaken;
  }

  private hasBars() {
    return this._fight_field._fight_id === AppConst.DungeonTypeLampId;
  }

  /** Bosses fought by many players refill their health instead of falling, until the time is over. */
  private canRefill() {
    return BOSS_FIGHTS.includes(this._fight_field._fight_id);
  }

  /** Applies damage beyond one health bar to the next one. */
  private takeNextBars(value: number) {
    const field = this._fight_field;
    let hp = value;
    while (hp <= 0) {
      // Levels begin at 1, and `_fight_level` counts the lost bars, so the current bar is `_fight_level` + 1.
      const next = field.getLampHp(field._fight_level + 2);
      if (next === undefined) break;
      field._fight_level++;
      this._props.HpProp = next;
      hp += next;
    }
    return hp;
  }
}
