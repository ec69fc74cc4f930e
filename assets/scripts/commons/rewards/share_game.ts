import { core } from "#scripts/client_core/modules/core_module";
import { waitUntilInGame } from "#scripts/game_data/button_event_behavior";
import { sendRequest } from "#scripts/protocol/send_request";
import { SHARE_TASK } from "./offered_tasks";

/** Key of the shared message in the operators' share settings. */
const SHARE_KEY = "dfuffrywu383";

/** Shares the game and reports it to the server, which counts it for tasks. */
export function shareGame() {
  const success = async () => {
    await waitUntilInGame();
    sendRequest("Up_Task", { typeId: SHARE_TASK });
  };
  core.Share.start({ shareKey: SHARE_KEY, success, fail() {} });
}
