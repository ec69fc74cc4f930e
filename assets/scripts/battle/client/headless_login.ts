import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { BaseLog } from "#scripts/protocol/base_log";
import { ClientBase, type FightingPlayer, type GameClientObj, getCurrentField } from "./client_base";
import { ClientCallBack } from "./client_callback";
import { host } from "./headless_globals";
import { MessageResponse } from "./message_response";

/**
 * Handles the response to a login. Creates the client's player, or updates the record after a lost
 * connection.
 */
export function handleLogin(clientId: number, response: readonly unknown[]) {
  const [code, message, , snapshot] = response as [number, string, unknown, Uint8Array];
  const name = MessageResponse._command_response[code];
  if (name) {
    MessageResponse._msg_response[name]?.(clientId, response);
    ClientCallBack.client_recall(name, clientId);
  }
  if (message !== "OK") {
    BaseLog.e(`Proto [${code}] response faild, error info: [${message}]`);
    return;
  }
  host.login_suc_num = (host.login_suc_num ?? 0) + 1;
  BaseLog.i("logins:", host.login_suc_num, "of", host.login_req_num);
  const client = ClientBase._clients[clientId];
  if (!client) BaseLog.w("login response for an unknown client:", clientId);
  else if (client._player) updatePlayer(client, client._player, code, snapshot);
  else createPlayer(client, clientId, snapshot);
}

function updatePlayer(client: GameClientObj, player: FightingPlayer, code: number, snapshot: Uint8Array) {
  if (code !== 0) {
    BaseLog.e("the login was refused:", code);
    return;
  }
  player.MsgReadFromBuffer(snapshot, true);
  ClientBase._player2client[player.PlayerUid] = client._client_id;
  client._con_state = 1;
}

function createPlayer(client: GameClientObj, clientId: number, snapshot: Uint8Array) {
  const player = new GameEntity.GamePlayer() as FightingPlayer;
  player.MsgReadFromBuffer(snapshot, true);
  player._client_id = clientId;
  player.robTheCoin = () => getStageCoins(player);
  client._player = player;
  client._player_uid = player.PlayerUid;
  ClientBase._player2client[player.PlayerUid] = clientId;
  const { AccountUid, PlayerUid, ServerId, RandomSeed } = player;
  BaseLog.i("client", clientId, AccountUid, PlayerUid, ServerId, RandomSeed, ">>> 'help' for command list");
  if (ClientBase._auto_bot) ClientBase.doAIHandle?.(player);
}

/** Returns the coins for all monsters of the current stage, because single drops aren't simulated here. */
function getStageCoins(player: FightingPlayer) {
  const stageId = getCurrentField(player)?._fight_controller?._cur_fight_controller_id;
  const stage = stageId === undefined ? undefined : ConfigLoad.FieldStateData.getDataById(stageId);
  return stage ? stage.Reward * stage._unit_ids.length : 0;
}
