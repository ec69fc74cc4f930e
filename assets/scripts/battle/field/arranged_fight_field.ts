import type * as battle from "#scripts/battle/definitions/battle_types";
import { EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import { learnSkillsInEffect } from "#scripts/battle/unit/hero";
import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import { UNDECIDED } from "./fight_field";
import { ReportFightField } from "./report_fight_field";

/** The gloops that a player sends into a fight. */
export interface FightingSide {
  player: GamePlayer;
  /** Gloops that fight one after another. Each enters where the last one fell. */
  fighters: readonly number[];
  /** Gloops that use their skills but can't be hit. A side with only helpers left has lost. */
  helpers: readonly number[];
}

/** Gloops of one side with their health in percent. */
type HealthLeft = [gloopId: number, percent: number][];

const { CorpType } = AppConst;

/** A fight between two whole line-ups, or between one and a stage's monsters. */
export class ArrangedFightField extends ReportFightField {
  /** Health left, by side. A guild war carries it over to the next fight. */
  readonly _substitute_unit_hp_map: [HealthLeft, HealthLeft] = [[], []];
  /** Damage factor by side, for fights between players. */
  _fightRates: readonly [number, number] = [1, 1];
  private readonly sides: (FightingSide | undefined)[] = [];
  private readonly waiting: number[][] = [[], []];

  /** Adds the first fighter and the helpers. Returns the fighter; undefined if there is none. */
  enterSide(corp: number, side: FightingSide, position: number): battle.FightUnit | undefined {
    const [firstFighter, ...others] = side.fighters;
    if (!firstFighter) return undefined;
    this.sides[corp - 1] = side;
    this.waiting[corp - 1] = others;
    this._substitute_unit_hp_map[corp - 1] = side.fighters.map((id) => [id, this.getInitialHealth(side, id)]);
    const unit = this.addFighter(corp, side.player, firstFighter, position);
    for (const helper of side.helpers)
      this.addFighter(corp, side.player, helper, position, EUnitResponsibility.EUnit_Assist);
    return unit;
  }

  override recordHPChange(unit: battle.FightUnit, hp: number) {
    super.recordHPChange(unit, hp);
    const left = this._substitute_unit_hp_map[unit._corp_id - 1];
    const remainingHp = unit.isPlayer() && left?.find(([gloopId]) => gloopId === unit._unit_sid);
    if (remainingHp) remainingHp[1] = (100 * hp) / unit._props.HpProp;
  }

  protected override findWinnerAfterFall(unit: battle.FightUnit): number {
    const corp = unit._corp_id;
    return this.isDefeated(corp) && this.sendNextFighter(corp, unit)
      ? UNDECIDED
      : super.findWinnerAfterFall(unit);
  }

  /** Doesn't revive gloops, because this kind of fight shows which ones have fallen. */
  protected override reviveFallenGloops() {}

  /**
   * Returns a gloop's health at the start of the fight, in percent. Only guild wars carry it over from
   * earlier fights.
   */
  private getInitialHealth({ player }: FightingSide, gloopId: number) {
    if (this._fight_id !== AppConst.GuildGVGType) return 100;
    return player.GVGMgr.GVGBattleArray.values().find(({ ID }) => ID === gloopId)?.Hp ?? 100;
  }

  private sendNextFighter(corp: number, fallen: battle.FightUnit) {
    const side = this.sides[corp - 1];
    const gloopId = this.waiting[corp - 1]?.shift();
    const unit = side && gloopId && this.addFighter(corp, side.player, gloopId, fallen._cur_pos);
    if (!unit) return false;
    unit.startUnit(true);
    unit.learnDmgHandlerSkill();
    if (corp === CorpType.Self && this._fight_controller) this._fight_controller._unit = unit;
    return true;
  }

  private addFighter(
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
    // Leave out the own skills of the main line's leader. They are among the player's skills in effect, but
    // in this kind of fight each gloop uses its own.
    learnSkillsInEffect(unit, player, unit.getBlopSelfSkill(unit.getPlayerBattleBlopId(player)));
    unit.learnWingSkill();
    unit.learnSeniorWingSkill();
    unit.learnMountSkill();
    return unit;
  }
}

export const FIRST_SIDE = CorpType.Self;
export const SECOND_SIDE = CorpType.Opposite;
