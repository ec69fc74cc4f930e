import type * as battle from "#scripts/battle/facts/battle_types";
import { EUnitResponsibility } from "#scripts/battle/facts/fight_enum";
import { learnSkillsInEffect } from "#scripts/battle/unit/hero";
import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import { ReportFightField } from "./report_fight_field";

/** Whom a player sends into a fight. */
export interface FightingSide {
  player: GamePlayer;
  /** In this order: the next one enters where the last one fell. */
  fighters: readonly number[];
  /** Use their skills from behind. Nobody can hit them, and alone they have lost. */
  helpers: readonly number[];
}

/** Per side: gloops with their health in percent. */
type HealthLeft = [gloopId: number, percent: number][];

const { Self, Opposite } = AppConst.CorpType;

/** A fight in which whole line-ups stand against each other, or one against a stage's monsters. */
export class ArrangedFightField extends ReportFightField {
  /** Kept up to date by the gloops; a guild war goes on with it. */
  readonly _substitute_unit_hp_map: [HealthLeft, HealthLeft] = [[], []];
  /** By side: how hard its gloops hit in a fight between players. */
  _fightRates: readonly [number, number] = [1, 1];
  private readonly sides: (FightingSide | undefined)[] = [];
  private readonly waiting: number[][] = [[], []];

  /** Brings in the first fighter and the helpers; nothing when nobody can fight. */
  enterSide(corp: number, side: FightingSide, position: number): battle.FightUnit | undefined {
    const [first, ...others] = side.fighters;
    if (!first) return undefined;
    this.sides[corp - 1] = side;
    this.waiting[corp - 1] = others;
    this._substitute_unit_hp_map[corp - 1] = side.fighters.map((id) => [id, this.healthBefore(side, id)]);
    const unit = this.bringIn(corp, side.player, first, position);
    for (const helper of side.helpers)
      this.bringIn(corp, side.player, helper, position, EUnitResponsibility.EUnit_Assist);
    return unit;
  }

  override recordHPChange(unit: battle.FightUnit, hp: number) {
    super.recordHPChange(unit, hp);
    const left = this._substitute_unit_hp_map[unit._corp_id - 1];
    const own = unit.isPlayer() && left?.find(([gloopId]) => gloopId === unit._unit_sid);
    if (own) own[1] = (100 * hp) / unit._props.HpProp;
  }

  protected override judgeFallen(unit: battle.FightUnit): number {
    const corp = unit._corp_id;
    return this.isDefeated(corp) && this.sendNext(corp, unit) ? 0 : super.judgeFallen(unit);
  }

  /** Here everybody sees who has fallen. */
  protected override reviveFallen() {}

  /** Only a guild war goes on with what earlier fights have left. */
  private healthBefore({ player }: FightingSide, gloopId: number) {
    if (this._fight_id !== AppConst.GuildGVGType) return 100;
    return player.GVGMgr.GVGBattleArray.values().find(({ ID }) => ID === gloopId)?.Hp ?? 100;
  }

  private sendNext(corp: number, fallen: battle.FightUnit) {
    const side = this.sides[corp - 1];
    const gloopId = this.waiting[corp - 1]?.shift();
    const unit = side && gloopId && this.bringIn(corp, side.player, gloopId, fallen._cur_pos);
    if (!unit) return false;
    unit.startUnit(true);
    unit.learnDmgHandlerSkill();
    if (corp === Self && this._fight_controller) this._fight_controller._unit = unit;
    return true;
  }

  private bringIn(
    corp: number,
    player: GamePlayer,
    gloopId: number,
    position: number,
    role = EUnitResponsibility.EUnit_Normal,
  ) {
    const unit = this.createFightUnit(this.createUnitController(), gloopId, corp, player, role);
    if (!unit) return undefined;
    const isHelper = role === EUnitResponsibility.EUnit_Assist;
    if (!isHelper) unit.addPartnerUnit();
    unit.setBornPos(corp, position);
    unit.learnSelfSkill();
    if (isHelper) return unit;
    // In effect is what the gloop in front of the main line can do; here each one has its own.
    learnSkillsInEffect(unit, player, unit.getBlopSelfSkill(unit.getPlayerBattleBlopId(player)));
    unit.learnWingSkill();
    unit.learnSeniorWingSkill();
    unit.learnMountSkill();
    return unit;
  }
}

export const [FIRST_SIDE, SECOND_SIDE] = [Self, Opposite];
