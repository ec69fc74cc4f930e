import { FieldController } from "./field_controller";

/**
 * Controller of the race. The race chooses stages by score, so the next stage's `ParentID` may not be the
 * current one.
 */
export class ChampionFieldController extends FieldController {
  protected override isOver(_stageId: number, nextStageId: number) {
    return nextStageId !== this._cur_fight_controller_id || this._fight_field._fight_result >= 0;
  }
}
