import { core } from "#scripts/client_core/core_module";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/event";

/*
 * What the message layer asks of others. Some of them load after it, and tools run without them, so each is
 * looked up when it is needed.
 */

interface GameSocket {
  connectStatus: number;
  readonly CONNECT_STATUS_OK: number;
  decodeMessage: (bytes: ArrayBuffer | Uint8Array) => unknown[];
  sendMsg(bytes: Uint8Array): void;
  regMsg(event: string, handler: (...args: never[]) => void, owner: object): void;
}

/** The part of the player's record that tells how far the main line is. */
export interface PlayerProgress {
  CurProgress?: number;
}

const service = <Service>(name: string) => core.getModule(name, false) as Service | undefined;

export const gameSocket = () => service<GameSocket>("TCP");

export function isSocketOpen() {
  const socket = gameSocket();
  return socket !== undefined && socket.connectStatus === socket.CONNECT_STATUS_OK;
}

/** Not a number until the first login. */
export const playerId = () => service<{ playerId?: number }>("UserInfo")?.playerId ?? Number.NaN;

export function sendAnalytics(event: string) {
  service<{ ga(event: string): void }>("GALog")?.ga(event);
}

export function playerProgress() {
  const business = service<{ GameDataPlayer?: { getGamePlayer(): PlayerProgress } }>("Business");
  return business?.GameDataPlayer?.getGamePlayer();
}

/** Ends the running main-line fight and goes on at the stage that the player's record names. */
export function endFightWithCurProgress(player: PlayerProgress) {
  service<{ endFightWithCurProgress(player: PlayerProgress): void }>("DataChange")?.endFightWithCurProgress(
    player,
  );
}

/** The kind of fight that a stage is for; nothing for a stage that the tables lack. */
export function stageType(stage: unknown) {
  type Stages = { getDataById(id: unknown): { Type: number } | undefined };
  const tables = (globalThis as { ConfigLoad?: { FieldStateData?: Stages } }).ConfigLoad;
  return tables?.FieldStateData?.getDataById(stage)?.Type;
}

@regEvent("message frames")
class MessageFrameEvents {
  /** Bytes that went over the game socket, either way. */
  TCP_MSG_INFO: EventName<[info: { byteLength: number; receive: boolean }]>;
}

declare module "#scripts/client_core/event" {
  interface FrameEvents extends MessageFrameEvents {}
}

type SocketEvents = Record<
  "TCP_SEND" | "TCP_OPENED" | "TCP_CLOSE" | "TCP_ERROR" | "MSG_CODE_ERROR",
  EventName
>;

/** The names of the socket and of the game, declared by their own modules. */
export const Events = FrameEvent as typeof FrameEvent & SocketEvents;
