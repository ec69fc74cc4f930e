import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";

/** Where the server keeps it, among what else the client lets it keep. */
const OPENED_FROM = 3003;

/** Tells the server from where in its platform the game was opened: from a search, a shared picture, a shortcut. */
export class GameDataReportSceneClass {
  /** As the platform names it; "" where it names none. */
  private scene = "";

  init() {
    const options = core.Device.getLaunchOptionsSync() as { scene?: string | number } | undefined;
    this.scene = `${options?.scene ?? ""}`;
  }

  /** Players come back to the hall often: the server hears only what it doesn't know. */
  onEnterHallMainView() {
    const known = GameDataPlayer.getGamePlayer().PersistDataManager.get(OPENED_FROM)?.CurrString;
    if (!this.scene || this.scene === known) return;
    const report = { type: OPENED_FROM, intData: 0, strData: this.scene };
    messageManager.request(ClientProtocols.PersistClientSet, report);
  }
}

bus.setModule("gamedata_report_scene", new GameDataReportSceneClass());

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_report_scene: GameDataReportSceneClass;
  }
}
