import type * as battle from "#scripts/battle/definitions/battle_types";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import {
  type AreaOverrides,
  applyArea,
  copyPlayerProps,
  copyRegisteredProps,
  getBonusName,
  MIN_ATTACK,
} from "#scripts/battle/unit/fight_unit_props";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { ConfigLoad } from "#scripts/game_data/config_load";

const DEFAULT_RECOVERY_RATE = 0.07;

/**
 * A gloop in a fight between players. Its attack, health and recovery are the logarithms of those in other
 * fights, which reduces the advantage of strong accounts.
 */
export class ArenaPvpFightUnit extends FightUnit {
  readonly pvpSpecialMultiArea = 18;
  readonly logBase = 1.00001;

  logWithBase(x: number, base: number) {
    return Math.log(x) / Math.log(base);
  }

  /** Leaves out the artifact's bonus, because `calcPvpProp` applies it after the logarithm. */
  calcPvpFightPropValue(name: string, player: battle.GamePlayer, overrides: AreaOverrides = {}) {
    return this.calcFightPropValue(name, player, { ...overrides, [this.pvpSpecialMultiArea]: {} });
  }

  calcPvpProp(name: string, player: battle.GamePlayer, overrides?: AreaOverrides): number {
    // Use at least 1, because the logarithm of smaller values is negative or infinite.
    const baseValue = Math.max(1, this.calcPvpFightPropValue(name, player, overrides));
    const plain = this.logWithBase(baseValue, this.logBase);
    const bonus = overrides?.[this.pvpSpecialMultiArea];
    const value = bonus ? applyArea(name, plain, bonus[getBonusName(name)] || 0) : plain;
    return Math.floor(value * (this._fight_field._prop_coefficients[name] ?? 1));
  }

  override initFightPropValueByLocal(player: battle.GamePlayer, gloopId: number) {
    const areas = this.getBlopBattleAddPropWithArea(player, gloopId);
    const props = this._props;
    const attack = this.calcPvpProp("AttackProp", player, areas) * this.getRate();
    this.partnerBaseAttack = attack;
    props.AttackValue = attack || MIN_ATTACK;
    props.HpProp = this.calcPvpProp("HpProp", player, areas);
    this.applyRecovery(player, areas);
    props.Hp ||= getModifiedFightProp(this, "HpProp");
  }

  /** Sets the recovery, and the properties that are the same as in other fights. */
  protected applyRecovery(player: battle.GamePlayer, areas: AreaOverrides) {
    const getValue = (name: string) => this.calcFightPropValue(name, player, areas);
    const recovery = ConfigLoad.ArenaCommonData.getOne(1)?.RecoverRate ?? DEFAULT_RECOVERY_RATE;
    this._props.RecoverProp = this.calcPvpProp("RecoverProp", player, areas) * recovery;
    copyPlayerProps(this._props, getValue);
    // These gloops don't move.
    this._props.MoveSpeed = 0;
    copyRegisteredProps(this._props, getValue);
  }

  protected getRate() {
    const { _fightRates } = this._fight_field as { _fightRates?: readonly number[] };
    return _fightRates?.[this._corp_id - 1] ?? 1;
  }
}
