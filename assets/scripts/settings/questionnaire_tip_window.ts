import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BaseWindow } from "#scripts/client_core/base_window";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { AnimationType } from "#scripts/client_core/ui_enum";
import { openWindow } from "#scripts/global/open_window";
import { RewardItemFactory } from "#scripts/global/reward_item_factory";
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
