import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocols, ClientProtocolsProto } from "#scripts/protocol/client_protocols";
import { toLoggable } from "#scripts/protocol/message_log";
import { pack } from "#scripts/protocol/message_pack";
import { ClientBase } from "./client_base";
import { notifyHost } from "./client_callback";
import { createFrame, forEachFrame } from "./client_frames";
import { GVGMessageHandler } from "./gvg_message_handler";
import { host } from "./headless_globals";
import { MessageHandler } from "./message_handler";

const VERSION = "v0.0.0";

/** Guild war that a headless client joins if `TESTGVG` isn't set. */
const DEFAULT_WAR_ID = 2002;

/**
 * Sockets of headless clients, for load tests and bots. There can be any number of them, while the app has
 * one client, which uses its own socket.
 */
export const ClientSockets = {
  sendData(clientId: number, requestId: number, fields: unknown, isForWar = false) {
    const client = ClientBase._clients[clientId];
    if (!client) {
      const count = Object.keys(ClientBase._clients).length;
      BaseLog.w("sendData >>>", "proto_id:", requestId, "con_id:", clientId, "invalid", "length", count);
      return;
    }
    const names = ClientProtocolsProto[requestId]?.param;
    BaseLog.d("sendData >>>", requestId, clientId, toLoggable(fields as object, names));
    const frame = createFrame(requestId, client._player_uid, pack(fields));
    (isForWar ? client._gvg_ws : client._ws)?.send(frame);
  },

  /** Handles data from a client's game socket: any number of messages, back to back. */
  handleMessage(clientId: number, received: ArrayBuffer | Uint8Array) {
    forEachFrame(received, (id, body) => MessageHandler.handleMessage(clientId, id, body));
  },

  /** Handles data from a client's guild-war socket. `hostValue` isn't used. */
  handleGVGMessage(clientId: number, hostValue: unknown, received: ArrayBuffer | Uint8Array) {
    forEachFrame(received, (id, body) => GVGMessageHandler.handleGVGMessage(clientId, hostValue, id, body));
  },

  /**
   * Resumes the session of a client that already has a player. For other clients, the program that runs them
   * has to log in.
   */
  onConnect(clientId: number) {
    const client = ClientBase._clients[clientId];
    if (!client) return;
    const player = client._player;
    if (!player) {
      notifyHost("onConnect", clientId);
      return;
    }
    const fields = [player.AccountUid, player.PlayerUid, VERSION, player.Token];
    ClientSockets.sendData(clientId, ClientProtocols.Reconnect.protoId, fields);
  },

  onDisconnect(clientId: number) {
    notifyHost("onDisconnect", clientId);
  },

  onGVGConnect(clientId: number, hostValue: unknown) {
    const client = ClientBase._clients[clientId];
    if (!client) {
      BaseLog.w("onGVGConnect", clientId, "invalid");
      return;
    }
    const bot = client._ai_handler?._gvgStateMachine;
    if (bot) {
      bot.doGvgConnect();
      return;
    }
    notifyHost("onGvGConnect", clientId, hostValue);
    const fields = [client._player?.PlayerUid, host.GlobalDict?.TESTGVG ?? DEFAULT_WAR_ID];
    ClientSockets.sendData(clientId, ClientProtocols.GVGRegiser.protoId, fields, true);
  },

  removeGVGClient(clientId: number) {
    const client = ClientBase._clients[clientId];
    if (client) client._gvg_ws = null;
  },
};
