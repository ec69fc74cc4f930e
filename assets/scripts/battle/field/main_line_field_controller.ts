import type * as battle from "#scripts/battle/definitions/battle_types";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { createHero } from "#scripts/battle/unit/hero";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FieldController } from "./field_controller";
import type { MainLineFightField } from "./main_line_fight_field";

/** Repeats the stages of a level until the player challenges its boss. */
export class MainLineFieldController extends FieldController {
  override handleNotifyEndField(result: number, stageId: number, nextStageId: number) {
    if (!this.isOver(stageId, nextStageId)) return;
    if (isBossStage(ConfigLoad.FieldStateData.getDataById(nextStageId))) {
      this._isLoop = 0;
    } else {
      if (result !== this._fight_field._fight_result) return;
      const wasBossStage = isBossStage(this.getFieldStateData());
      if (wasBossStage && result === AppConst.CorpType.Self) this._isLoop = 0;
    }
    this.enterStage(result, stageId, nextStageId);
  }

  override resetHeroes(field: battle.FightField) {
    const lead = this._unit;
    const player = lead?._player;
    const lineup = player?.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.values();
    if (!lead || !player || !lineup?.[0]) return;
    (field as MainLineFightField).initSubstituteUnitIds(lineup);
    if (lead._unit_sid === lineup[0]) return;
    field.removeFightUnit(lead);
    this._unit = createHero(field, lineup[0], player) ?? lead;
  }
}
