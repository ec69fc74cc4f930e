import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataQuestionnaire } from "./gamedata_questionnaire";

/** Shows the rewards of a survey before the player starts it. */
@component("questionnaire_tip_window")
export class QuestionnaireTipWindow extends PopUp {
  static readonly resPath = "prefab/settings/questionnaire_tip_window";

  @ncg("window.rewards") rewards: Node;

  override onShow() {
    showItems(this.rewards, GameDataQuestionnaire.survey.rewards);
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("window.go")
  onClickGo() {
    this.close();
    openWindow("questionnaire_window");
  }
}
