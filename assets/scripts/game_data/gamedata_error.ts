import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { errorTexts } from "./error_texts";

/** Error code: an ad reward was requested too early. */
const WAIT_FOR_AD_CODE = 1451;
/**
 * Replaces the text for `WAIT_FOR_AD_CODE` if rewards are given without videos, because the player can only wait.
 */
const WAIT_TEXT = "i18n_375";

/** Shows the player why the server has refused a request, and notifies the screens of the refused request. */
export class GameDataErrorClass {
  private readonly texts: Record<number, string> = { ...errorTexts };

  init() {
    messageManager.listen(ClientProtocols.ErrorMsg, this.onErrorMsg, this);
    Notifier.listen(GameEventType.MSG_CODE_ERROR, this.onCodeError, this);
  }

  onCodeError(code: number) {
    // Keep this text until the game restarts, so that the same refusal always has the same text.
    // The setting is missing until the ad rewards, which declare it, have loaded.
    if (code === WAIT_FOR_AD_CODE && (SystemInfo.freedReceive ?? true)) this.texts[code] = WAIT_TEXT;
    const text = this.texts[code];
    if (!text) return;
    // During login, players send screenshots of problems to the support team, so include the player's ID.
    // The hall turns this setting on, so until then the player is still logging in.
    const isLoggingIn = !SystemInfo.backgroundAutoLogin;
    GF.showTip(isLoggingIn ? `${text}\n errorcode: ${UserInfo.getEncryptUid()}` : text);
  }

  onErrorMsg({ Err_ProtoId }: { Err_ProtoId?: number }) {
    Notifier.trigger(GameEventType.GAME_DATA_ERROR, Err_ProtoId ?? 0);
  }
}

export const GameDataError = new GameDataErrorClass();

bus.setModule("GameDataError", GameDataError);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataError: GameDataErrorClass;
  }
}
