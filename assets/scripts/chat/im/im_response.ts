/** The result of any chat operation, successful or not. An operation that fails rejects with it. */
export interface IMResponse<Data = unknown> {
  /** Name of the message; empty if no message was involved. */
  msgId: string;
  /** 0 for success, a small number for an error code of the server, or one of `IMErrorCode`. */
  errCode: number;
  errMsg: string;
  data: Data;
  /** Request ID. */
  operationID: string;
}

/** Errors of the client. */
export enum IMErrorCode {
  ChatSDK_Ws_Close = 100_001,
  ChatSDK_Ws_Error,
  ChatSDK_Not_Connect,
  ChatSDK_Not_Init,
  Chat_Invalid_Proto,
  Chat_Invalid_Args,
  ChatLimit_Level_Error,
  ChatLimit_Empty_Error,
  ChatLimit_Length_Error,
  ChatLimit_Frequency_Error,
  ChatLimit_Not_In_Alliance,
  ChatLimit_Param_Type_Error,
  ChatLimit_Param_Data_Error,
  ChatLimit_NOHistory_Error,
}

/** Error code for a response that this client can't decode, for example because it doesn't know its type. */
export const UNKNOWN_RESPONSE_CODE = 112;

export const createResponse = (fields: Partial<IMResponse> = {}): IMResponse => ({
  msgId: "",
  errCode: 0,
  errMsg: "",
  data: "",
  operationID: "",
  ...fields,
});

const { ChatSDK_Not_Init, ChatSDK_Not_Connect, ChatLimit_NOHistory_Error, Chat_Invalid_Args } = IMErrorCode;

/** Errors that the client finds itself, without an error code from the server. */
export const ResponseError = {
  sdkNotInitError: createResponse({ errCode: ChatSDK_Not_Init, errMsg: "the chat is not initialized" }),
  sdkNotLoginError: createResponse({ errCode: ChatSDK_Not_Connect, errMsg: "the chat is not logged in" }),
  sdkNoHistoryError: createResponse({
    errCode: ChatLimit_NOHistory_Error,
    errMsg: "there is no more history",
  }),
  sdkGroupMembersCountError: createResponse({
    errCode: Chat_Invalid_Args,
    errMsg: "a group needs three members",
  }),
  sdkGroupPermissionError: createResponse({
    errCode: Chat_Invalid_Args,
    errMsg: "not allowed in this group",
  }),
};
