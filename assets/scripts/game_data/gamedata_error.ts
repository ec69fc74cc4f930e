import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { errorTexts } from "./error_texts";

/** An ad reward was asked for too early. */
const WAIT_FOR_AD = 1451;
/** Where rewards come without a video there is nothing to refresh, just to wait for. */
const PLEASE_WAIT = "i18n_375";

/** Declared by the ad rewards, which load later. */
const freedReceive = () => (SystemInfo as { freedReceive?: unknown }).freedReceive ?? true;

/** Tells the player why the server has refused something, and the screens which request it was. */
export class GameDataErrorClass {
  private readonly texts: Record<number, string> = { ...errorTexts };

  init() {
    messageManager.listen(ClientProtocols.ErrorMsg, this.onErrorMsg, this);
    Notifier.listen(GameEventType.MSG_CODE_ERROR, this.onCodeError, this);
  }

  onCodeError(code: number) {
    // It stays so for the rest of the run: the same refusal always reads the same.
    if (code === WAIT_FOR_AD && freedReceive()) this.texts[code] = PLEASE_WAIT;
    const text = this.texts[code];
    if (!text) return;
    // On the way into the game players send pictures of their trouble to the support team.
    const isEntering = !SystemInfo.backgroundAutoLogin;
    GF.showTip(isEntering ? `${text}\n errorcode: ${UserInfo.getEncryptUid()}` : text);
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
