import type { FightField } from "#scripts/battle/facts/battle_types";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";

/** What a player's record carries while his fights run. */
export interface FightingPlayer extends GamePlayer {
  /** Fights by kind, or by dungeon. */
  _fight_fields?: Record<number, FightField>;
  _cur_fight_id?: number;
  _auto_skill?: boolean;
  _client_id?: number;
}

export function currentField(player: FightingPlayer | undefined) {
  return player?._fight_fields?.[player._cur_fight_id ?? 0];
}

/** A socket as far as a client without a picture needs one. */
export interface ClientSocket {
  send(bytes: Uint8Array): void;
}

type WarAnswers =
  | "doEnterRespMsg"
  | "doRegisterRespMsg"
  | "doMarchRespMsg"
  | "doLineupRespMsg"
  | "doSpeedUpRespMsg"
  | "doBroadcastRespMsg"
  | "doPvpPlayerRespMsg"
  | "doPvpCityRespMsg";

/** Plays a client that nobody looks at. The host of such clients brings it along. */
export interface AiHandler {
  /** Takes part in guild wars. */
  _gvgStateMachine?: { doGvgConnect(): void } & Record<WarAnswers, (answer: readonly unknown[]) => void>;
}

/** Somebody who plays: in the app just the player himself. */
export class GameClientObj {
  _reconnect_id: number | false = false;
  _con_state = 1;
  /** Kept by the host of clients without a picture. */
  _state: number | undefined = undefined;
  _client_id = 0;
  _player_uid = 0;
  _response_protos: Record<number, unknown> = {};
  _account_name = "test";
  _auth_code: string | undefined = undefined;
  _code: number | undefined = undefined;
  _ip: string | undefined = undefined;
  _port: number | undefined = undefined;
  _account_uid: number | undefined = undefined;
  _ws: ClientSocket | null = null;
  /** To a guild war. */
  _gvg_ws: ClientSocket | null = null;
  _ai_handler: AiHandler | undefined = undefined;
  _player: FightingPlayer | undefined = undefined;
  /** The kind of the main fight that a command built. */
  _main_fight: number | undefined = undefined;
}

/** The clients of the logic and its clock. */
export const ClientBase = {
  _clients: {} as Record<number, GameClientObj>,
  _global_event_manager: new GameEventManager(),
  isNetwork: false,
  _time_now: 0,
  /** Player id to client id, where several clients run. */
  _player2client: {} as Record<number, number>,
  /** Whether robots play the clients, and who lets one loose on a player who has come in. */
  _auto_bot: false,
  doAIHandle: undefined as ((player: FightingPlayer) => void) | undefined,

  addclient(clientId: number, client: GameClientObj) {
    ClientBase._clients[clientId] = client;
  },

  removeclient(clientId: number) {
    delete ClientBase._clients[clientId];
  },

  initEventManager(manager: GameEventManager) {
    ClientBase._global_event_manager = manager;
  },

  /** Whether the machine stores the high byte of a number first. */
  CheckBigEndian() {
    ClientBase.isNetwork = new Uint8Array(new Uint32Array([1]).buffer)[0] === 0;
    return ClientBase.isNetwork;
  },

  DebugLogger(..._details: unknown[]) {},
  InfoLogger(..._details: unknown[]) {},
  ErrorLogger(..._details: unknown[]) {},
};

type Sender = (clientId: number, requestId: number, fields: unknown) => void;

/** Values that the whole logic shares. */
export const CommonBase = {
  /** Unset until somebody is there to send to. */
  send2Server: undefined as Sender | undefined,
  _time_now: 0,
};

/** Player records by number; the app's own has the number 0. */
export const ClientBaseData = {
  game_player_data: {} as Record<number, FightingPlayer>,

  getGamePlayer(id?: unknown): FightingPlayer | undefined {
    const number = id || 0;
    if (typeof number !== "number") return undefined;
    return ClientBaseData.game_player_data[number] ?? ClientBaseData.createGamePlayer(number);
  },

  createGamePlayer(id: number): FightingPlayer | undefined {
    if (ClientBaseData.game_player_data[id]) return undefined;
    const player = new GameEntity.GamePlayer() as FightingPlayer;
    ClientBaseData.setGamePlayer(player, id);
    return player;
  },

  setGamePlayer(player: FightingPlayer, id = 0) {
    ClientBaseData.game_player_data[id] = player;
  },

  /** Makes room for an item that the player never had, without telling anybody. */
  createItem(player: FightingPlayer | undefined, itemId: number, count: number) {
    if (!player || player.BagManager.get(itemId)) return;
    const item = new GameEntity.GameItem();
    item.ItemId = itemId;
    item.Count = count;
    player.BagManager.add(itemId, item);
    delete player.BagManager._dirty_mark[itemId];
  },
};
