import { FieldController } from "./field_controller";

/** Controller of the race. It chooses stages by score, so the next one may not be linked to the last one. */
export class ChampionFieldController extends FieldController {
  protected override isOver(_stageId: number, nextStageId: number) {
    return nextStageId !== this._cur_fight_controller_id || this._fight_field._fight_result >= 0;
  }
}
