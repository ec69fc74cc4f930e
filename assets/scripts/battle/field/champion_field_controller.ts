import { FieldController } from "./field_controller";

/** The race chooses its stages by the score: the next one need not be linked to the one that has ended. */
export class ChampionFieldController extends FieldController {
  protected override isOver(_stageId: number, nextStageId: number) {
    return nextStageId !== this._cur_fight_controller_id || this._fight_field._fight_result >= 0;
  }
}
