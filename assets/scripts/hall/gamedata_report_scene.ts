import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { sendMessage } from "#scripts/protocol/send_message";

/** Key under which the server stores how the game was opened. */
const OPENED_FROM_KEY = 3003;

/** Reports how the game was opened on its platform: through a search, a shared image or a shortcut. */
export class GameDataReportSceneClass {
  /** How the game was opened, as named by the platform; "" if unknown. */
  private scene = "";

  init() {
    const options = core.Device.getLaunchOptionsSync() as { scene?: string | number } | undefined;
    this.scene = `${options?.scene ?? ""}`;
  }

  /**
   * Reports how the game was opened, unless the server already knows it, because players return to the hall
   * often.
   */
  onEnterHallMainView() {
    const openedFrom = GameDataPlayer.getGamePlayer().PersistDataManager.get(OPENED_FROM_KEY)?.CurrString;
    if (!this.scene || this.scene === openedFrom) return;
    const report = { type: OPENED_FROM_KEY, intData: 0, strData: this.scene };
    sendMessage("PersistClientSet", report);
  }
}

bus.setModule("gamedata_report_scene", new GameDataReportSceneClass());

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_report_scene: GameDataReportSceneClass;
  }
}
