import type { FightField } from "#scripts/battle/definitions/battle_types";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";

/** A player's record, with the fields that it has while fights run. */
export interface FightingPlayer extends GamePlayer {
  /** The player's fights, by kind of fight or by dungeon ID. */
  _fight_fields?: Record<number, FightField>;
  _cur_fight_id?: number;
  _auto_skill?: boolean;
  _client_id?: number;
}

export function getCurrentField(player: FightingPlayer | undefined) {
  return player?._fight_fields?.[player._cur_fight_id ?? 0];
}

/** The part of a socket that a headless client needs. */
export interface ClientSocket {
  send(bytes: Uint8Array): void;
}

type WarResponseMethod =
  | "doEnterRespMsg"
  | "doRegisterRespMsg"
  | "doMarchRespMsg"
  | "doLineupRespMsg"
  | "doSpeedUpRespMsg"
  | "doBroadcastRespMsg"
  | "doPvpPlayerRespMsg"
  | "doPvpCityRespMsg";

/** A bot that plays for a headless client. The program that runs the clients provides it. */
export interface AiHandler {
  /** The part of the bot that plays guild wars. */
  _gvgStateMachine?: { doGvgConnect(): void } & Record<
    WarResponseMethod,
    (response: readonly unknown[]) => void
  >;
}

/** A client of the battle logic. The app has only one. */
export class GameClientObj {
  _reconnect_id: number | false = false;
  _con_state = 1;
  /** Connection state, set by the program that runs headless clients. */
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
  /** Connection to a guild war. */
  _gvg_ws: ClientSocket | null = null;
  _ai_handler: AiHandler | undefined = undefined;
  _player: FightingPlayer | undefined = undefined;
  /**
   * `MainFieldType` or `TournamentType`, whichever fight a command has started last. Fights in dungeons don't
   * change it. Undefined after `stop_fight`.
   */
  _main_fight: number | undefined = undefined;
}

/** The clients of the battle logic, and its clock. */
export const ClientBase = {
  _clients: {} as Record<number, GameClientObj>,
  _global_event_manager: new GameEventManager(),
  isNetwork: false,
  _time_now: 0,
  /** Client ID by player ID. Only filled for headless clients. */
  _player2client: {} as Record<number, number>,
  /** Whether bots play for the headless clients. */
  _auto_bot: false,
  /** Lets a bot play for a player who has logged in. */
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

  /** Whether the machine is big-endian. Also stores the result in `isNetwork`. */
  CheckBigEndian() {
    ClientBase.isNetwork = new Uint8Array(new Uint32Array([1]).buffer)[0] === 0;
    return ClientBase.isNetwork;
  },

  DebugLogger(..._details: unknown[]) {},
  InfoLogger(..._details: unknown[]) {},
  ErrorLogger(..._details: unknown[]) {},
};

type Sender = (clientId: number, requestId: number, fields: unknown) => void;

/** Values shared by the whole battle logic. */
export const CommonBase = {
  /** Sends a message to the server. Undefined until the client has booted. */
  send2Server: undefined as Sender | undefined,
  _time_now: 0,
};

/** Numbered player records. Number 0 is the app's own player. */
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

  /** Adds an item that isn't in the bag yet, without notifying watchers. */
  createItem(player: FightingPlayer | undefined, itemId: number, count: number) {
    if (!player || player.BagManager.get(itemId)) return;
    const item = new GameEntity.GameItem();
    item.ItemId = itemId;
    item.Count = count;
    player.BagManager.add(itemId, item);
    delete player.BagManager._dirty_mark[itemId];
  },
};
