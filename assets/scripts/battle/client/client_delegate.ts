import { clock } from "#engine/clock";
import { computeChecksums } from "#scripts/battle/definitions/check_sums";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { PerformanceObserver } from "#scripts/client_core/reports/performance_observer";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { ConfigLoad, rebuildAccessors } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { BaseLog } from "#scripts/protocol/base_log";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols, ClientProtocolsProto } from "#scripts/protocol/client_protocols";
import { CSMessageProto, SCMessageProto } from "#scripts/protocol/message_ids";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { ClientBase, ClientBaseData, CommonBase, type FightingPlayer, GameClientObj } from "./client_base";
import { APP_CLIENT_ID, ClientCallBack, createListener } from "./client_callback";
import { ClientCommand } from "./client_command";
import { DataChange } from "./data_change";
import { GameClient } from "./game_client";
import { MessageHandler } from "./message_handler";
import { MessageResponse } from "./message_response";
import "./fight_commands";
import "./developer_commands";

type Callback = (...details: never[]) => unknown;

const DEFAULT_FRAME_RATE = 30;

/**
 * Requests for fights on the server. Each is ignored while the same one is pending, because a repeated one
 * could cost another ticket.
 */
const SERVER_FIGHT_REQUESTS = ["LampFightResult", "WorldBossFightResult"] as const;

/** Names of a client's lifecycle callbacks. */
export const ClientCbNames = {
  START: "onStart",
  CLOSE: "onClose",
  CONNECT: "onConnect",
  DISCONNECT: "onDisconnect",
  LOGIN: "on_login",
} as const;

const callbacks: Record<string, Callback | null | undefined> = Object.create(null);

/** The game's messages by number, for the developers' commands. */
export const ProtoDef = { CSMessageProto, SCMessageProto };

/** Connects the app to its fights. */
export const ClientDelegate = {
  timeScale: 1,
  isBooted: false,

  init() {
    Notifier.listen(GameEventType.CONFIG_LOADED, ClientDelegate.onBoot, ClientDelegate);
    Notifier.listen(GameEventType.CLIENT_CALLBACK, ClientDelegate.setClientCallback, ClientDelegate);
    Notifier.listen(GameEventType.CLIENT_DO_COMMAND, ClientDelegate.doConsoleCommand, ClientDelegate);
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, ClientDelegate.onSystemConfigUpadate, ClientDelegate);
    PerformanceObserver.registSnapshot("FightField", () => GameClient.doConsoleCommand(["fight_snapshot"]));
  },

  /** Called whenever tables have loaded. Later tables replace earlier ones; the clock starts once. */
  onBoot(tables: Record<string, unknown>) {
    ClientDelegate.setConfigLoad(tables as LoadedTables);
    if (ClientDelegate.isBooted) return;
    ClientDelegate.isBooted = true;
    ClientBase.initEventManager(new GameEventManager());
    ClientBase.CheckBigEndian();
    CommonBase.send2Server = sendToServer;
    GameClient.sendData = sendToServer;
    ClientCommand.cmd_register();
    GameClient.initScript(DataChange.InitRegister);
    GameClient.startScript();
    DataChange.registerFightPropAllCallBacks();
    Notifier.listen(GameEventType.TimeScaleChange, ClientDelegate.onTimeScaleChanged, ClientDelegate);
    const client = new GameClientObj();
    client._client_id = APP_CLIENT_ID;
    const player = GameDataPlayer.getGamePlayer() as FightingPlayer;
    player._auto_skill = true;
    ClientBaseData.setGamePlayer(player);
    client._player = player;
    ClientBase.addclient(APP_CLIENT_ID, client);
    startClock();
  },

  setConfigLoad(tables: LoadedTables) {
    rebuildAccessors(tables);
    computeChecksums(tables);
    Object.assign(globalThis, { ConfigLoad });
  },

  /** Sets the callback for an event; without one, the event is ignored. */
  setClientCallback(name: string, callback?: Callback | null) {
    callbacks[name] = callback;
  },

  doConsoleCommand(command: readonly unknown[]) {
    return GameClient.doConsoleCommand(command);
  },

  onSystemConfigUpadate() {
    const rates = SystemInfo.fightLogicFrameRate;
    const os = core.Engine.getOS();
    const rate = rates ? rates[os] || rates.default || DEFAULT_FRAME_RATE : 60;
    GameClient.setFightFrameTime(1000 / rate);
  },

  onTimeScaleChanged(scale: number) {
    ClientDelegate.timeScale = scale;
  },

  getSkillData: () => ConfigLoad.SkillData,
  getStateData: () => ConfigLoad.StateData,
  getUnitData: () => ConfigLoad.UnitData,
  getFieldStateData: () => ConfigLoad.FieldStateData,
  getMainPlayerData: () => ConfigLoad.MainPlayerData,
};

ClientCallBack.client_recall = createListener(callbacks);
BaseLog.logger = Log;
Object.assign(globalThis, {
  ClientBase,
  CommonBase,
  ProtoDef,
  MessageResponse,
  GameClient,
  ClientCallBack,
  MessageHandler,
  ClientCommand,
});

/** Sends a message to the server. Ignores the client's number, because the app has only one socket. */
function sendToServer(_clientId: number, requestId: number, fields: unknown) {
  const fight = SERVER_FIGHT_REQUESTS.find((name) => ClientProtocols[name].protoId === requestId);
  if (fight) void sendRequestOnce(fight);
  else ClientMessageHandle.sendTcp(ClientProtocolsProto[requestId], fields as never);
}

/**
 * Starts the clock of the fights. It begins at the device's time and advances with each frame, multiplied by
 * `timeScale`.
 */
function startClock() {
  let now = clock.now();
  Timer.setTimer(
    ClientDelegate,
    (seconds: number) => {
      const elapsedMs = seconds * 1000 * ClientDelegate.timeScale;
      now += elapsedMs;
      GameClient.updateScript(now, elapsedMs);
    },
    0,
  );
}
