import { EventEmitter } from "node:events";
import { afterAll, afterEach, vi } from "vitest";
import { game as engine } from "#engine/game";
import { net } from "#engine/net";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { pendingNotices } from "#scripts/global/windows/pending_notices";
import type { HallScene } from "#scripts/hall/hall_scene";
import { LoginManager } from "#scripts/launch/login_manager";
import { Accounts } from "#server/accounts";
import { getOrCreateStack } from "#server/game/bag";
import { GameService } from "#server/game/game_service";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { Code } from "#server/game/request_error";
import { Store } from "#server/store";
import { VIP_EXPERIENCE_ID } from "./items";
import type { OpenGame } from "./open_game";
import { ALL_UNLOCKED_STAGE_ID } from "./stages";
import { createTemporaryFolder } from "./temporary_folder";

/** The client's end of a connection that never leaves the process. */
class LocalConnection {
  onopen?: () => void;
  onclose?: (event: { type: string }) => void;
  onmessage?: (event: { data: ArrayBuffer }) => void;
  binaryType = "";
  /** Messages that a slow connection holds back; undefined if it isn't slow. */
  delayed: Uint8Array[] | undefined;
  readonly server = Object.assign(new EventEmitter(), {
    send: (bytes: Uint8Array) => (this.delayed ? this.delayed.push(bytes) : this.deliver(bytes)),
    ping: () => this.delayed || this.server.emit("pong"),
    close: () => this.close(),
    terminate: () => this.close(),
  });

  send(bytes: Uint8Array) {
    this.server.emit("message", Buffer.from(bytes), true);
  }

  deliver(bytes: Uint8Array) {
    this.onmessage?.({ data: new Uint8Array(bytes).buffer });
  }

  close() {
    this.server.emit("close");
    this.onclose?.({ type: "close" });
  }
}

const runningServices: GameService[] = [];
afterAll(() => {
  for (const service of runningServices.splice(0)) service.close();
});

/** Codes with which the server has refused requests during the current test. */
const refusalCodes: number[] = [];
Notifier.listen(GameEventType.MSG_CODE_ERROR, (code) => void refusalCodes.push(code));
afterEach(({ task }) => {
  const codes = refusalCodes.splice(0).map((code) => Code[code] ?? code);
  if (task.result?.state === "fail" && codes.length > 0)
    console.warn(`During this test, the server refused requests: ${codes.join(", ")}.`);
});

/** Starts the real server, connected to the opened game without a network. */
export function startServices(folder = createTemporaryFolder()) {
  const store = new Store(folder);
  const accounts = new Accounts(store);
  const players = new Players(store);
  const service = new GameService(accounts, players);
  runningServices.push(service);
  let connection: LocalConnection;
  net.openSocket = () => {
    connection = new LocalConnection();
    service.connect(connection.server as never);
    return connection as never;
  };

  /** Logs in as this user. Creates the account and the player if they don't exist yet. */
  function signIn(userId = 1001) {
    core.TCP.close();
    core.UserInfo.parseLoginData(accounts.login(userId, "secret") as never);
    SystemInfo.webSocketUrl = "ws://game/";
    LoginManager.loginSuccess({ isCreate: 0 });
    LoginManager.contentTCP();
    connection.onopen?.();
    return players.get(userId);
  }

  /** Opens the new connection that the game requests by itself. */
  const reconnect = () => connection.onopen?.();

  /** Holds all responses back until `work` is done. */
  async function delayResponses(work: () => Promise<unknown>) {
    connection.delayed = [];
    await work();
    const { delayed } = connection;
    connection.delayed = undefined;
    for (const bytes of delayed) connection.deliver(bytes);
  }

  return {
    folder,
    players,
    service,
    signIn,
    disconnect: () => connection.close(),
    reconnect,
    delayResponses,
  };
}

export type RealServices = ReturnType<typeof startServices>;

/**
 * For tests of screens: logs a player in, unlocks all features, and enters the hall. `maxProgress` is the
 * player's furthest stage, on which most features depend on the server.
 */
export async function playUnlockedGame(game: OpenGame, maxProgress = ALL_UNLOCKED_STAGE_ID) {
  const services = startServices();
  const player = services.signIn() as Player;
  player.record.MaxProgress = maxProgress;
  // Set the highest VIP level, so that no announcement of a new level can cover the windows.
  getOrCreateStack(player.record, VIP_EXPERIENCE_ID).Count = 10_000_000;
  // Disable the tutorial, which would catch the taps.
  Object.assign(SystemInfo, { unLockAll: true, guideOpen: 0 });
  /** Changes the player's record on the server, and sends the change. */
  async function change(work: () => unknown) {
    work();
    services.service.deliver();
    await game.play(0.5);
  }
  const setItemCount = (item: number, count: number) =>
    change(() => {
      getOrCreateStack(player.record, item).Count = count;
    });
  return { services, player, change, setItemCount, hall: await enterHall(game) };
}

export type Play = Awaited<ReturnType<typeof playUnlockedGame>>;

/**
 * Resets the game between tests of screens: closes all windows, and removes all mocks. Dialogs that ask the
 * player a question stay disabled.
 */
export async function resetGame(game: OpenGame) {
  vi.restoreAllMocks();
  vi.spyOn(core.UIUtils, "showModal").mockReturnValue(undefined);
  // Clear unread notices, which would appear again.
  pendingNotices.clear();
  closeAllWindows();
  await game.play(0.5);
}

/** Enters the hall after the login, and returns its scene when the main view exists. */
export async function enterHall(game: OpenGame) {
  await game.play(0.5);
  SceneManager.run("hall_scene");
  const scene = await game.waitUntil(() => engine.scene.getComponentInChildren<HallScene>("hall_scene"));
  await game.waitUntil(() => scene.mainView);
  return scene;
}
