import { component } from "#engine/component";
import { getFeature } from "#scripts/client_core/modules/business";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Opens a survey, while there is one that the player hasn't answered. */
@component("QuestionnaireEntrance")
export class QuestionnaireEntrance extends HallEntrance {
  override init() {
    super.init([GameEventType.QUSETIONNAIRE_ONGEN, GameEventType.QUSETIONNAIRE_ONANSWER]);
  }

  protected override isOpen() {
    return getFeature("gamedata_questionnaire").canShow();
  }

  protected override enter() {
    getFeature("gamedata_questionnaire").showWindow();
  }
}
