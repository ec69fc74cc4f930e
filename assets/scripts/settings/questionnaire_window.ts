import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { type OpenWebPage, webPages } from "#engine/web_page";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataQuestionnaire } from "./gamedata_questionnaire";

/** Message that the survey's page posts after the last question. */
const FINISHED_MESSAGE = "survey-finished";

/** Seconds until the panel has stopped moving, so that the web page can be placed on it. */
const PANEL_OPENING_SECONDS = 0.35;

/** Shows the web page of a survey over the game. */
@component("questionnaire_window")
export class QuestionnaireWindow extends PopUp {
  static readonly resPath = "prefab/settings/questionnaire_window";

  override animType = AnimationType.None;

  @ncg("window.page") pageHolder: Node;
  private page: OpenWebPage | undefined = undefined;

  override onShowFinish() {
    this.scheduleOnce(this.openPage, PANEL_OPENING_SECONDS);
  }

  private openPage() {
    const { pageHolder } = this;
    this.page ??= webPages.open({
      address: GameDataQuestionnaire.survey.url,
      // Read again in every frame, because the page follows the panel.
      get box() {
        return pageHolder.worldBox;
      },
      onMessage: (message) => message === FINISHED_MESSAGE && this.finish(),
    });
  }

  override onClose() {
    this.unschedule(this.openPage);
    this.page?.close();
    this.page = undefined;
  }

  /** Also closes the web page here, because the hall may remove all windows without closing them. */
  override onDestroy() {
    super.onDestroy();
    this.page?.close();
  }

  private finish() {
    this.close();
    void GameDataQuestionnaire.claim();
  }
}
