import "./throw_on_record_spread";
import "#engine/widgets/all";
import { afterEach } from "vitest";
import { assets } from "#engine/assets/assets";
import type { Files } from "#engine/assets/files";
import { clock as device } from "#engine/clock";
import type { Component, ComponentKey } from "#engine/component";
import { game } from "#engine/game";
import { host } from "#engine/host";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import { tapGuard } from "#engine/tap_guard";
import { touches } from "#engine/touch";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { takeSnapshot } from "#scripts/entity/delta";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { LoadtaskLocalConfig } from "#scripts/launch/loadtask_local_config";
import { LoginManager } from "#scripts/launch/login_manager";
import { loadHallScreens, loadScreens } from "#scripts/load_list";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import { readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { writeResponse } from "#server/write_response";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";
import { clock, sockets } from "../client_core/scripted_connections";
import { openEmptyScene } from "../client_core/test_scene";

const PLAYER_ID = 4_300_000_001;
const FRAME_SECONDS = 1 / 20;
/** Maximum real time in milliseconds for which a test waits for a condition, or a frame for assets. */
const TIMEOUT_MS = 30_000;
/** Milliseconds between two frames while a test waits. */
const PAUSE_MS = 3;
/** Requests that the game sends automatically. */
const ROUTINE_REQUESTS = ["HeartBeat", "DomainCheckUpdate", "Get_Mine_Champion_rank"];
/** Lines that the game logs as errors at every start, although they aren't errors. */
const EXPECTED_ERRORS = / (I18N|LoadtaskLocalConfig) /;

/** Calls to the phone app, with their text arguments. */
const hostCalls: [method: string, ...texts: string[]][] = [];

/** Exceptions that the game caught in order to continue. A player only sees a button that does nothing. */
const exceptions: unknown[] = [];
Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, (error) => void exceptions.push(error));
afterEach(() => {
  const caught = exceptions.splice(0);
  // Vitest lists each error in a thrown array.
  if (caught.length > 0) throw caught;
});

/** For tests that cause exceptions: returns those since the last call or the start of the test. */
const takeExceptions = () => exceptions.splice(0);

// Remove `randomUUID`, because browsers only provide it on https pages, which phones in the local network
// don't use.
Object.defineProperty(crypto, "randomUUID", { value: undefined });

let pendingCount = 0;

/** Stops the game's clock until `promise` is settled. */
export async function stopClockUntil<Result>(promise: Promise<Result>) {
  pendingCount++;
  try {
    return await promise;
  } finally {
    pendingCount--;
  }
}

const withStoppedClock =
  <Arguments extends unknown[], Result>(read: (...args: Arguments) => Promise<Result>) =>
  (...args: Arguments) =>
    stopClockUntil(read(...args));

const files: Files = {
  ...diskFiles,
  readText: withStoppedClock(diskFiles.readText),
  readBytes: withStoppedClock(diskFiles.readBytes),
};

/** Lets time pass frame by frame. Responses arrive between the frames. */
async function play(seconds: number) {
  for (let passed = 0; passed < seconds - 1e-9; passed += FRAME_SECONDS) await runFrame();
}

/**
 * Runs one frame. The game's clock stops while assets load, so that a busy machine doesn't change the result.
 */
async function runFrame() {
  const start = Date.now();
  do await new Promise(setImmediate);
  while ((pendingCount > 0 || assets.isLoading) && Date.now() - start < TIMEOUT_MS);
  clock.advance(FRAME_SECONDS * 1000);
  game.step(FRAME_SECONDS);
}

/** Plays until `find` returns a truthy value, and returns it. */
async function waitUntil<Found>(find: () => Found): Promise<NonNullable<Found>> {
  const start = Date.now();
  for (;;) {
    const found = find();
    if (found) return found;
    if (Date.now() - start > TIMEOUT_MS) throw new Error(`timed out waiting for ${find}`);
    // Wait in real time, because the game's scripts load in real time while it starts.
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    await runFrame();
  }
}

/** Opens a window as the game does, and returns it when its animation has ended. */
async function openWindow<Window extends Component>(name: ComponentKey<Window>, param?: unknown) {
  // Forget the last tap. In the game, a tap in another place opens the window.
  tapGuard.forgetTap();
  ViewFactory.popWindow(name, param);
  return findWindow<Window>(`${name}`);
}

/** Waits for a window that is open or about to open, and returns it when it accepts taps. */
async function findWindow<Window extends Component>(name: string): Promise<Window> {
  const found = await waitUntil(() => {
    const window = ViewFactory.findView(name)[0]?.getMainComp() as BaseWindow | undefined;
    return window?.isShow && window.isFinish ? (window as unknown as Window) : undefined;
  });
  // Wait for two more frames, because touches may still be blocked when the animation ends.
  await play(2 * FRAME_SECONDS);
  return found;
}

const tap = (node: Node) => touches.tap(node);

/** Taps a node, and waits until the effect is visible. */
async function tapAndWait(node: Node | undefined | null) {
  tap(node as Node);
  await play(0.5);
}

const server = {
  /** Returns the requests since the last call: those with the given name, or all except automatic ones. */
  takeRequests(name?: MessageName) {
    const sent = sockets.at(-1)?.sentMessages.splice(0) ?? [];
    return sent
      .flatMap((bytes) => splitFrames(bytes as Uint8Array).frames)
      .map((bytes) => readRequest(bytes))
      .filter((request) => request !== undefined)
      .map(({ info, fields }) => ({ name: info.className, ...fields }))
      .filter((request) => (name ? request.name === name : !ROUTINE_REQUESTS.includes(request.name)));
  },

  /** Sends a response or a notification. */
  async respond<Name extends MessageName>(
    name: Name,
    fields: ResponseInput<(typeof ClientProtocols)[Name]> = {},
  ) {
    sockets.at(-1)?.receive(writeResponse(name, fields, PLAYER_ID));
    // Wait, because messages are published a moment after their arrival.
    await play(0.1);
  },
};

/** Logs a player in, with `record` if it is given, and returns when the player is in the game. */
async function logIn(record?: GamePlayer) {
  core.UserInfo.parseLoginData({ userId: 7, authorCode: "author", token: "token" });
  SystemInfo.webSocketUrl = "ws://game/";
  LoginManager.loginSuccess({ isCreate: 0 });
  LoginManager.contentTCP();
  sockets.at(-1)?.open();
  const snapshot = record && encodeSnapshot(takeSnapshot(record));
  await server.respond("Login", { Code: 0, ServerTs: device.now(), GamePlayer: snapshot, TargetTimeZone: 0 });
  server.takeRequests();
}

let bootPromise: Promise<void> | undefined;
let defaultSettings: Record<string, unknown> = {};

async function boot() {
  const { error } = console;
  console.error = (...line) => EXPECTED_ERRORS.test(String(line[0])) || error(...line);
  await openResources(files);
  host.call = (_type, method, ...texts) => void hostCalls.push([method, ...texts]);
  // Reveal screens as for a player, because queues run at another pace while a screen is covered.
  screenReveal.isEnabled = true;
  game.onFrameEnd(() => screenReveal.update(() => {}));
  hallScripts.load([loadHallScreens, loadScreens]);
  openEmptyScene();
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  I18N.setLang("en");
  new LoadtaskLocalConfig().onStart();
  await waitUntil(() => I18N.checkLanLoaded("en") && "ConfigLoad" in globalThis);
  await new Promise<void>((resolve) => hallScripts.whenLoaded(resolve));
  console.error = error;
  // Greetings and the request for a rating would cover the windows that a test taps.
  // The chat has its own connection, which only the chat's tests open.
  defaultSettings = { ...SystemInfo, popWnds: 0, markHwAPP: 0, closeChat: 1 };
}

/**
 * Starts the whole game without graphics, with English texts and all tables, in an empty scene. The test
 * controls the time, the phone app and the game server. The game starts once per test file; later calls bring
 * an empty scene and the default settings.
 */
export async function openGame() {
  bootPromise ??= boot();
  await bootPromise;
  hostCalls.length = 0;
  Object.assign(SystemInfo, defaultSettings);
  const roots = openEmptyScene();
  tapGuard.forgetTap();
  return {
    roots,
    clock,
    server,
    hostCalls,
    play,
    waitUntil,
    openWindow,
    findWindow,
    logIn,
    tap,
    tapAndWait,
    takeExceptions,
  };
}

export type OpenGame = Awaited<ReturnType<typeof openGame>>;
