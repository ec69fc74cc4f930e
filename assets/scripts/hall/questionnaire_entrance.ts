import { component } from "#engine/component";
import { GameEventType } from "#scripts/global/facts/game_event";
import { HallEntrance } from "./hall_entrance";
import { survey } from "./neighbours";

/** The way to a survey, while there is one that the player has not answered. */
@component("QuestionnaireEntrance")
export class QuestionnaireEntrance extends HallEntrance {
  protected override readonly window = "questionnaire_window";

  override init() {
    super.init([GameEventType.QUSETIONNAIRE_ONGEN, GameEventType.QUSETIONNAIRE_ONANSWER]);
  }

  protected override isOpen() {
    return survey()?.canShow() ?? false;
  }

  protected override enter() {
    survey()?.showWindow();
  }
}
