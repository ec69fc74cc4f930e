import type * as battle from "#scripts/battle/definitions/battle_types";
import { MIN_ATTACK } from "#scripts/battle/unit/fight_unit_props";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import { ArenaPvpFightUnit } from "./arena_pvp_fight_unit";

type SideHp = [gloopId: number, percent: number][];

/** A gloop in the guild war, weakened by marches and by damage from earlier fights. */
export class GuildGvgFightUnit extends ArenaPvpFightUnit {
  override initFightPropValueByLocal(player: battle.GamePlayer, gloopId: number) {
    const areas = this.getBlopBattleAddPropWithArea(player, gloopId);
    const war = player.GVGMgr;
    const energy = war.Energy / 100;
    const props = this._props;
    const attack = (this.calcPvpProp("AttackProp", player, areas) * this.getRate() || MIN_ATTACK) * energy;
    props.AttackValue = attack;
    this.partnerBaseAttack = attack;
    props.HpProp = this.calcPvpProp("HpProp", player, areas) * energy;
    this.applyRecovery(player, areas);
    const hpPercent = war.GVGBattleArray.values().find(({ ID }) => ID === gloopId)?.Hp ?? 100;
    props.Hp = (hpPercent / 100) * getModifiedFightProp(this, "HpProp");
  }

  override setHP(value: number) {
    super.setHP(value);
    const { _substitute_unit_hp_map: sides } = this._fight_field as { _substitute_unit_hp_map?: SideHp[] };
    const pair = sides?.[this._corp_id - 1]?.find(([gloopId]) => gloopId === this._unit_sid);
    if (pair) pair[1] = (100 * this._props.Hp) / getModifiedFightProp(this, "HpProp");
  }
}
