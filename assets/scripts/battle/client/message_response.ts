import { FightLog } from "#scripts/battle/field/fight_log";
import { BaseLog } from "#scripts/protocol/base_log";

type ResponseHandler = (clientId: number, response: readonly unknown[]) => void;

/** Callbacks for the responses to requests that commands send. */
export const MessageResponse = {
  /** Callback names by request ID. */
  _command_response: {} as Record<number, string>,

  /** Callbacks by name. */
  _msg_response: {
    on_login(clientId, [, result, detail]) {
      BaseLog.i("on_login", clientId);
      if (result === 1) BaseLog.w("on_login", "refused");
      else BaseLog.d("on_login", detail);
    },
  } as Record<string, ResponseHandler | undefined>,

  /** Sets the callback for a request and replaces an earlier one. */
  setCommondResponse(messageId: number, name: string) {
    FightLog.d("setCommondResponse", messageId, name);
    MessageResponse._command_response[messageId] = name;
  },
};
