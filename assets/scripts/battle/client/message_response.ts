import { FightLog } from "#scripts/battle/field/fight_log";
import { BaseLog } from "#scripts/protocol/base_log";

type ResponseHandler = (clientId: number, answer: readonly unknown[]) => void;

/** Which callback an answer has, by the id of its request. */
export const MessageResponse = {
  _command_response: {} as Record<number, string>,

  /** By the name of the callback. */
  _msg_response: {
    on_login(clientId, [, result, detail]) {
      BaseLog.i("on_login", clientId);
      if (result === 1) BaseLog.w("on_login", "refused");
      else BaseLog.d("on_login", detail);
    },
  } as Record<string, ResponseHandler | undefined>,

  /** A later command for the same request takes its place. */
  setCommondResponse(messageId: number, name: string) {
    FightLog.d("setCommondResponse", messageId, name);
    MessageResponse._command_response[messageId] = name;
  },
};
