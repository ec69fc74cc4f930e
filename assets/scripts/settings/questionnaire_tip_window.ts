import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataQuestionnaire } from "./gamedata_questionnaire";

/** Tells what a survey pays before the player begins it. */
@component("questionnaire_tip_window")
export class QuestionnaireTipWindow extends BaseWindow {
  static readonly resPath = "prefab/settings/questionnaire_tip_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.rewards") rewards: Node;

  override onShow() {
    RewardItemFactory.putFromParent(this.rewards);
    RewardItemFactory.createItems(GameDataQuestionnaire.survey.rewards, { parent: this.rewards });
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("window.go")
  onClickGo() {
    this.close();
    openWindow("questionnaire_window");
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
