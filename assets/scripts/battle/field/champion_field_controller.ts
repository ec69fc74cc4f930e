import { FieldController } from "./field_controller";

/**
 * Sets up the stages of a race in the Rampage Championship. Doesn't compare the ended stage with the current
 * one, because the server chooses the next stage by score and only that stage's `ParentID` is known.
 */
export class ChampionFieldController extends FieldController {
  protected override isOver(_stageId: number, nextStageId: number) {
    return nextStageId !== this._cur_fight_controller_id || this._fight_field._fight_result >= 0;
  }
}
