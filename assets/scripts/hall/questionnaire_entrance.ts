import { component } from "#engine/component";
import { neighbour } from "#scripts/client_core/modules/business";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";
import { GameEventType } from "#scripts/global/facts/game_event";

/** Opens a survey, while there is one that the player hasn't answered. */
@component("QuestionnaireEntrance")
export class QuestionnaireEntrance extends HallEntrance {
  override init() {
    super.init([GameEventType.QUSETIONNAIRE_ONGEN, GameEventType.QUSETIONNAIRE_ONANSWER]);
  }

  protected override isOpen() {
    return neighbour("gamedata_questionnaire").canShow();
  }

  protected override enter() {
    neighbour("gamedata_questionnaire").showWindow();
  }
}
