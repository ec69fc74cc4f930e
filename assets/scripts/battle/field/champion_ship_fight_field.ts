import { CommonBase } from "#scripts/battle/client/client_base";
import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { FINISH_POSITION } from "#scripts/battle/definitions/fight_const";
import { createSkill } from "#scripts/battle/unit/hero";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { ChampionFieldController } from "./champion_field_controller";
import { UNDECIDED } from "./fight_field";
import { RelayFightField } from "./relay_fight_field";

const { CorpType } = AppConst;

/** Position that gloops run to. It is beyond the finish, so that rounding can't stop them short of it. */
const RUN_TARGET_POSITION = 11;

/** Skill for a gloop that takes over during the race. */
const SUBSTITUTION_SKILL_ID = 916003001;

/**
 * A race in the Rampage Championship. The gloops have to defeat the monsters on the course and then reach the
 * finish.
 */
export class ChampionShipFightField extends RelayFightField {
  /** Position at which the last gloop fell. */
  _runDistance = 0;

  override createFieldController(): battle.FieldController {
    this._fight_controller = new ChampionFieldController(this);
    return this._fight_controller;
  }

  initSubstituteUnitIds(gloopIds?: number[]) {
    if (gloopIds) this._substitute_unit_ids = gloopIds;
  }

  addSubstituteUnitIds(gloopId?: number) {
    if (gloopId) this._substitute_unit_ids.push(gloopId);
  }

  /** Returns the first stage for a player with this score; -1 if there is none. */
  getFirstZoneId(score: number): number {
    return ConfigLoad.FieldStateData.findConfigsByLevelType(score, AppConst.TournamentType)[0]?.ID ?? -1;
  }

  getRole(): battle.FightUnit | null {
    return this._fight_controller?._unit ?? null;
  }

  roleRun() {
    this.getRole()?.runMove(RUN_TARGET_POSITION);
  }

  protected override findWinnerAfterFall(unit: battle.FightUnit): number {
    if (!this.isDefeated(unit._corp_id)) return UNDECIDED;
    if (unit.isPlayer()) {
      this._runDistance = unit._cur_pos;
      return super.findWinnerAfterFall(unit);
    }
    const role = this.getRole();
    if (!role || role._cur_pos >= FINISH_POSITION) return CorpType.Self;
    this.roleRun();
    return UNDECIDED;
  }

  /** Lets the player win by reaching the finish. Races have no time limit. */
  protected override findWinnerByTime(): number {
    const role = this.getRole();
    return role && role._cur_pos >= FINISH_POSITION ? CorpType.Self : UNDECIDED;
  }

  /** Sends the race's own message, with the distance instead of coins and damage. */
  protected override sendCheck(lead: battle.FightUnit) {
    CommonBase.send2Server?.(lead._props.PlayerUid, ClientProtocols.CheckChampionFightResult.protoId, [
      this._fight_result,
      this._fight_controller?._cur_fight_controller_id,
      Math.floor(this.getRole()?._cur_pos || this._runDistance),
      lead._kill_count,
      this._fight_info.pack(),
    ]);
  }

  protected override getLeaderSkills(fallen: battle.FightUnit, player: battle.GamePlayer) {
    return fallen.getBlopSelfSkill(fallen.getPlayerBattleBlopId(player));
  }

  protected override prepareSubstitute(unit: battle.FightUnit, lead: battle.FightUnit | null) {
    const skill = createSkill(SUBSTITUTION_SKILL_ID, 1);
    if (skill.getSkillData()) unit.learnSkill(-1, skill, 0, true);
    super.prepareSubstitute(unit, lead);
  }

  protected override onSubstituteEntered(unit: battle.FightUnit) {
    const isFree = this._unit_counts[CorpType.Opposite - 1] <= 0;
    notifyView("ChangeRole", unit, isFree);
    if (isFree) this.roleRun();
  }
}
