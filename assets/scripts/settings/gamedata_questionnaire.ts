import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { waitUntilInGame } from "#scripts/game_data/button_event_behavior";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import { waitForLogin } from "#scripts/protocol/send_request_with_retry";

@regSysConfig("GameDataQuestionnaire")
class SurveySettings {
  /**
   * The current survey: its ID, its web page, and its rewards, such as "11011001:500". Without a page there
   * is no survey.
   */
  survey = { sid: "", url: "", rewards: [] as string[] };
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends SurveySettings {}
}

/** Asks players for their opinion, once for each survey of the operators. */
export class GameDataQuestionnaireClass {
  init() {
    // Check whether there is a survey after changes in the settings, which name it, and after a login,
    // because the record lists the surveys that the player has answered.
    const notify = () => Notifier.trigger(GameEventType.QUSETIONNAIRE_ONGEN);
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, notify, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, notify, this);
  }

  get survey() {
    return SystemInfo.survey;
  }

  canShow() {
    const { sid, url } = this.survey;
    // Only accept HTTPS, so that nobody can read the player's answers on the way.
    if (!SystemInfo.questionnaire || !sid || !/^https:\/\//i.test(url)) return false;
    return !GameDataPlayer.getGamePlayer().Questionnaire.Questionnaires.get(sid);
  }

  showWindow() {
    openWindow("questionnaire_tip_window");
  }

  /** Claims the reward when the player has finished the survey. */
  async claim(): Promise<void> {
    const { sid } = this.survey;
    const account = { AppId: `${SystemInfo.appId}`, PlatformName: $platform };
    // Wait if the connection was lost in the meantime, because the player won't fill in the survey twice.
    await waitUntilInGame();
    const { Code, Rewards } = await sendRequest("RoleQuestionnaire", { Sid: sid, ...account });
    if (Code === CONNECTION_LOST) {
      await waitForLogin();
      // Claim again, unless the reward was paid although the response was lost. In that case,
      // `lost_results.ts` shows it.
      if (this.canShow()) return this.claim();
    }
    if (Code) return;
    showRewards(Rewards);
    Notifier.trigger(GameEventType.QUSETIONNAIRE_ONANSWER);
  }
}

export const GameDataQuestionnaire = new GameDataQuestionnaireClass();

bus.setModule("gamedata_questionnaire", GameDataQuestionnaire);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_questionnaire: GameDataQuestionnaireClass;
  }
}
