import { ClientBase, type ClientSocket, CommonBase, GameClientObj } from "#scripts/battle/client/client_base";
import { ClientCallBack, createListener } from "#scripts/battle/client/client_callback";
import { ClientCommand } from "#scripts/battle/client/client_command";
import { DataChange } from "#scripts/battle/client/data_change";
import { GameClient } from "#scripts/battle/client/game_client";
import type { FightField } from "#scripts/battle/definitions/battle_types";
import { computeChecksums } from "#scripts/battle/definitions/check_sums";
import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { core } from "#scripts/client_core/modules/core_module";
import { ReplayFight, replayFightUpdate } from "#scripts/fight/replay_fight";
import { rebuildAccessors } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import "#scripts/battle/client/developer_commands";
import "#scripts/battle/client/fight_commands";

type Callback = (...details: never[]) => unknown;

const callbacks: Record<string, Callback | undefined> = {
  /** Starts the next fight right away, because there are no graphics to wait for. */
  PrepareFight: (_client: number, field: FightField) => field.nextFight(),
  /** Always valid, because nobody can tamper with the tables here. */
  CheckMd5: () => true,
};

/**
 * Runs clients without graphics, in place of the app, for bots and load tests. There can be any number of
 * players, each with a socket. They all use the clock that is passed to `GameClient.updateScript`.
 */
export const HeadlessHost = {
  boot(tables: LoadedTables) {
    rebuildAccessors(tables);
    computeChecksums(tables);
    ClientBase.CheckBigEndian();
    ClientCallBack.client_recall = createListener(callbacks);
    CommonBase.send2Server = (playerId, messageId, fields) =>
      GameClient.sendData(ClientBase._player2client[playerId], messageId, fields);
    ClientCommand.cmd_register();
    GameClient.initScript(DataChange.InitRegister);
    GameClient.startScript();
    DataChange.registerFightPropAllCallBacks();
  },

  /** Sets the handler for an event of the fights and the clients, by name. */
  listen(name: string, callback: Callback) {
    callbacks[name] = callback;
  },

  /**
   * Adds a player's client, which sends through `socket`. The caller passes incoming data to
   * `GameClient.handleMessage`, together with the client's number.
   */
  addClient(clientId: number, socket: ClientSocket, accountId: number, authorCode: string) {
    const client = new GameClientObj();
    client._client_id = clientId;
    client._ws = socket;
    client._account_uid = accountId;
    client._auth_code = authorCode;
    ClientBase.addclient(clientId, client);
  },
};

core.setModule(
  "ReplayFight" as string,
  {
    play: (report: readonly FightInfo[]) => replayFightUpdate(new ReplayFight(report)),
  } as never,
);
