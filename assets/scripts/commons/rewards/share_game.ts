import { core } from "#scripts/client_core/modules/core_module";
import { untilInGame } from "#scripts/game_data/button_event_behavior";
import { ask } from "#scripts/protocol/ask";
import { SHARE_GAME } from "./offered_tasks";

/** Which of the operators' shares this is. */
const SHARE_KEY = "dfuffrywu383";

/** Shares the game; the server counts it for the tasks. */
export function shareGame() {
  const success = async () => {
    await untilInGame();
    ask("Up_Task", { typeId: SHARE_GAME });
  };
  core.Share.start({ shareKey: SHARE_KEY, success, fail() {} });
}
