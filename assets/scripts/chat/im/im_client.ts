import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import {
  type ChatFields,
  type ChatMessage,
  type ChatMessageName,
  type ChatRequestName,
  type ChatResponse,
  decodeChat,
  encodeChatFrame,
  isChatMessage,
} from "#scripts/protocol/chat_codec";
import type { IMAddress } from "./im_config";
import { Emitter } from "./im_emitter";
import { IMLog } from "./im_log";
import { createResponse, IMErrorCode, type IMResponse, UNKNOWN_RESPONSE_CODE } from "./im_response";
import { type IMSocketBase, IMWebsocketWeb } from "./im_socket_base";

export const IM = {
  RequestFunc: { CONNECT: "Connect" },
  /** Names of the events that are emitted in addition to one for each type of message. */
  CbEvents: {
    ONCONNECTSUCCESS: "OnConnectSuccess",
    ONCONNECTFAILED: "OnConnectFailed",
    ONSENDTIMEOUT: "OnSendTimeOut",
  },
} as const;

/** Maximum number of seconds between two heartbeats. */
const MAX_HEARTBEAT_SECONDS = 290;
/** Seconds without a frame after which sent data counts as lost. */
const SEND_TIMEOUT_SECONDS = 10;
/** Seconds between a timeout of sent data and the new connection that the client opens then. */
const EXTRA_TIMEOUT_SECONDS = 3;
/** Default delay before reconnecting, in milliseconds. */
const FAST_RECONNECT_DELAY_MS = 500;
/** Delay before reconnecting after the connection was lost, in milliseconds. */
const RECONNECT_DELAY_MS = 1000;

export interface ConnectParams extends IMAddress {
  roleId: number | string;
}

interface PendingRequest {
  msgId: string;
  resolve(response: IMResponse): void;
  reject(failure: IMResponse): void;
}

/** Connection to the chat server. Sends requests, receives responses and pushes, and reconnects itself. */
export class IMClient extends Emitter {
  ws?: IMSocketBase;
  /** Address of the chat server. It contains a signature, so it must never be logged. */
  wsUrl = "";
  isConnecting = false;
  /** Requests without a response, by request ID. The connection being opened counts as one of them. */
  readonly ws2promise = new Map<string, PendingRequest>();
  /** Milliseconds between two heartbeats. */
  readonly heartbeatDelta: number;
  private _requestId = 0;
  private isReconnectScheduled = false;
  private dgtOnRevPush?: (push: IMResponse) => void;
  private dgtGetNow?: () => number;
  private delegateReconnect?: () => void;
  private delegateSendHeartBeat?: () => void;

  /** `heartbeat` is the number of seconds between two heartbeats. */
  constructor(heartbeat: number) {
    super();
    this.heartbeatDelta = Math.min(heartbeat, MAX_HEARTBEAT_SECONDS) * 1000;
  }

  getNow() {
    return this.dgtGetNow?.() ?? clock.now();
  }

  getRequestId() {
    this._requestId += 1;
    return this._requestId;
  }

  connect(
    params: ConnectParams,
    onPush: (push: IMResponse) => void,
    onReconnect: () => void,
    onHeartBeat: () => void,
    getNow?: () => number,
  ): Promise<IMResponse> {
    const msgId = IM.RequestFunc.CONNECT;
    if (this.isConnecting) return Promise.reject(createResponse({ msgId }));
    this.isConnecting = true;
    this.dropSocket();
    if (getNow) this.dgtGetNow = getNow;
    this.dgtOnRevPush = onPush;
    this.delegateReconnect = onReconnect;
    this.delegateSendHeartBeat = onHeartBeat;

    const id = this.getRequestId();
    this.wsUrl = this.getSignedUrl(params, id);
    const ws = new IMWebsocketWeb(SEND_TIMEOUT_SECONDS);
    this.ws = ws;
    const responsePromise = this.waitForResponse(msgId, id);
    ws.connect(
      this.wsUrl,
      () => this.onOpen(id),
      () => this.onClose(id),
      () => this.onError(id),
      (bytes) => this.onFrame(bytes),
      // Tied to this socket, so that a new socket cancels the timeout.
      () => scheduler.once(ws, () => this.onTimeOut(id), EXTRA_TIMEOUT_SECONDS),
    );
    return responsePromise;
  }

  /** Resolves with the response. Errors are of type `IMResponse` as well. */
  sendRequest<Name extends ChatRequestName>(
    fields: ChatFields<Name>,
    msgId: Name,
  ): Promise<IMResponse<ChatMessage<ChatResponse<Name>>>> {
    const id = this.getRequestId();
    const fail = (errCode: IMErrorCode, errMsg: string, data?: unknown) =>
      Promise.reject(createResponse({ msgId, errCode, errMsg, data: data ?? "", operationID: `${id}` }));
    if (!isChatMessage(msgId)) {
      return fail(IMErrorCode.Chat_Invalid_Proto, `发送消息ID不支持，请检查proto定义:${msgId}`);
    }
    if (!this.ws?.isOpen()) {
      this.reconnect();
      return fail(IMErrorCode.ChatSDK_Not_Connect, "ws conecting...", this.ws?.wsReadyState);
    }
    const responsePromise = this.waitForResponse(msgId, id);
    this.ws.send(encodeChatFrame(msgId, fields, id));
    return responsePromise as Promise<IMResponse<ChatMessage<ChatResponse<Name>>>>;
  }

  /** Reconnects after a delay in milliseconds. Further calls are ignored until then. */
  reconnect(delay = FAST_RECONNECT_DELAY_MS) {
    if (this.isReconnectScheduled) return;
    this.isReconnectScheduled = true;
    scheduler.once(this, this.connectAgain, delay / 1000);
  }

  /** Sends a heartbeat, which shows whether the connection is still alive. */
  checkConnection() {
    if (this.ws?.isOpen()) this.delegateSendHeartBeat?.();
  }

  startHeartbeat() {
    scheduler.schedule(this, this.sendHeartbeat, { interval: this.heartbeatDelta / 1000 });
  }

  resetHeartbeat() {
    this.stopHeartbeat();
    this.startHeartbeat();
  }

  stopHeartbeat() {
    scheduler.unschedule(this, this.sendHeartbeat);
  }

  /** Closes the connection for good. Only `connect` opens a new one. */
  clear() {
    scheduler.unscheduleAll(this);
    this.isReconnectScheduled = false;
    // Reset the flag. Otherwise `connect` would refuse to work if the player left while a connection was
    // being opened.
    this.isConnecting = false;
    this.dgtGetNow = undefined;
    this.dgtOnRevPush = undefined;
    this.delegateReconnect = undefined;
    this.dropSocket(1000, "clear");
  }

  private getSignedUrl({ url, ...who }: ConnectParams, id: number) {
    const signTime = String(this.getNow());
    const { hex_md5 } = EncodeDecode;
    const sign = hex_md5(hex_md5(`${who.appId}${who.roleId}`) + signTime);
    const query = new URLSearchParams({
      appId: `${who.appId}`,
      roleId: `${who.roleId}`,
      serverId: who.serverId,
      appVersion: who.appVersion,
      sdkVersion: who.sdkVersion,
      pf: who.pf,
      // The server uses this spelling.
      reqestId: `${id}`,
      signTime,
      sign,
    });
    return `${url}/?${query}`;
  }

  private waitForResponse(msgId: string, id: number) {
    return new Promise<IMResponse>((resolve, reject) => {
      this.ws2promise.set(`${id}`, { msgId, resolve, reject });
    });
  }

  private takePendingRequest(id: string) {
    const pending = this.ws2promise.get(id);
    this.ws2promise.delete(id);
    return pending;
  }

  /** Rejects all pending requests, because those sent through a closed socket get no response. */
  private rejectPendingRequests() {
    const errCode = IMErrorCode.ChatSDK_Ws_Close;
    for (const id of [...this.ws2promise.keys()]) {
      const pending = this.takePendingRequest(id);
      const { msgId = "" } = pending ?? {};
      pending?.reject(createResponse({ msgId, errCode, errMsg: "ws connect close...", operationID: id }));
    }
  }

  private dropSocket(code?: number, reason?: string) {
    this.rejectPendingRequests();
    this.ws?.release();
    this.ws?.close(code, reason);
    this.ws = undefined;
  }

  private onOpen(id: number) {
    this.isConnecting = false;
    const success = createResponse({ msgId: IM.RequestFunc.CONNECT, operationID: `${id}` });
    this.emit(IM.CbEvents.ONCONNECTSUCCESS, success);
    this.resetHeartbeat();
    this.takePendingRequest(`${id}`)?.resolve(success);
  }

  private onClose(id: number) {
    this.isConnecting = false;
    this.rejectPendingRequests();
    this.notifyFailure(id, IM.CbEvents.ONCONNECTFAILED, IMErrorCode.ChatSDK_Ws_Close, "ws connect close...");
    this.reconnect(RECONNECT_DELAY_MS);
  }

  private onError(id: number) {
    this.isConnecting = false;
    this.notifyFailure(id, IM.CbEvents.ONCONNECTFAILED, IMErrorCode.ChatSDK_Ws_Error, "ws connect error...");
    this.reconnect(RECONNECT_DELAY_MS);
  }

  private onTimeOut(id: number) {
    this.isConnecting = false;
    this.notifyFailure(id, IM.CbEvents.ONSENDTIMEOUT, IMErrorCode.ChatSDK_Ws_Error, "ws connect error...");
    this.rejectPendingRequests();
    this.delegateReconnect?.();
  }

  private notifyFailure(id: number, event: string, errCode: IMErrorCode, errMsg: string) {
    const failure = createResponse({ msgId: IM.RequestFunc.CONNECT, errCode, errMsg, operationID: `${id}` });
    this.emit(event, failure);
    this.takePendingRequest(`${id}`)?.reject(failure);
  }

  private onFrame(bytes: Uint8Array) {
    let frame: ChatMessage<"NetMsg">;
    try {
      frame = decodeChat("NetMsg", bytes);
    } catch (error) {
      return IMLog.error("a message cannot be decoded:", error);
    }
    const msgId = frame.msgId as ChatMessageName;
    const operationID = String(frame.reqId);
    const pendingRequest = this.takePendingRequest(operationID);
    const message = decodeMessage(msgId, frame.msgData);
    if (!message) {
      const errMsg = `接受的proto协议不支持,请检查proto文件->${msgId}`;
      return pendingRequest?.reject(
        createResponse({ msgId, errCode: UNKNOWN_RESPONSE_CODE, errMsg, operationID }),
      );
    }
    const { result } = message as Partial<ChatMessage<"SendMessageRet">>;
    if (result && !result.success) {
      return pendingRequest?.reject(
        createResponse({ msgId, errCode: result.opCode, data: result, operationID }),
      );
    }
    this.emit(msgId, message);
    const received = createResponse({ msgId, data: message, operationID });
    if (!pendingRequest) return this.dgtOnRevPush?.(received);
    pendingRequest.resolve(received);
    // Don't restart the timer for the response to a ping, because that would delay the next ping.
    if (msgId !== "WSPingRet") this.resetHeartbeat();
  }

  private sendHeartbeat() {
    if (this.ws?.isOpen()) this.delegateSendHeartBeat?.();
    else this.reconnect();
  }

  private connectAgain() {
    if (this.ws && !this.ws.isOpen()) this.delegateReconnect?.();
    this.isReconnectScheduled = false;
  }
}

/** Decodes a message. Returns undefined if its type is unknown or its data is invalid. */
function decodeMessage(msgId: ChatMessageName, bytes: Uint8Array): object | undefined {
  if (!isChatMessage(msgId)) return undefined;
  try {
    return decodeChat(msgId, bytes);
  } catch {
    return undefined;
  }
}
