import type { ChatFields, ChatMessage, ChatRequestName, ChatResponse } from "#scripts/protocol/chat_codec";
import type { CommonOpCode } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import type { ChatService } from "./chat_service";

/**
 * Handles a request and returns the fields of the response; `result` may be left out. Refuses by throwing a
 * `ChatRequestError`, preferably before anything has changed.
 */
export type ChatHandlers = {
  readonly [Name in ChatRequestName]?: (
    client: ChatClient,
    request: ChatMessage<Name>,
    chat: ChatService,
    // biome-ignore lint/suspicious/noConfusingVoidType: handlers without a response return nothing
  ) => ChatFields<ChatResponse<Name>> | void;
};

export class ChatRequestError extends Error {
  constructor(readonly code: CommonOpCode) {
    super(`chat request refused with code ${code}`);
  }
}

export const createSuccess = (opCode = 0) => ({ success: true, opCode });
export const createFailure = (opCode: CommonOpCode) => ({ success: false, opCode });
