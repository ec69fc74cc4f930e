import { core } from "#scripts/client_core/modules/core_module";
import { untilInGame } from "#scripts/game_data/button_event_behavior";
import { ask } from "#scripts/protocol/ask";
import { SHARE_GAME } from "./offered_tasks";

/** Identifies this share to the operators. */
const SHARE_KEY = "dfuffrywu383";

/** Shares the game and reports it to the server, which counts it for tasks. */
export function shareGame() {
  const success = async () => {
    await untilInGame();
    ask("Up_Task", { typeId: SHARE_GAME });
  };
  core.Share.start({ shareKey: SHARE_KEY, success, fail() {} });
}
