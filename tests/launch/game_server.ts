import { vi } from "vitest";
import { clock } from "#engine/clock";
import { host } from "#engine/host";
import "#scripts/client_core/main";
import "#scripts/game_data/gamedata_player";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { Launcher } from "#scripts/launch/launcher";
import "#scripts/launch/load_manager";
import { LoginManager } from "#scripts/launch/login_manager";
import { stopServerNotices } from "#scripts/launch/stop_server_notices";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import { readRequest, splitFrames } from "#scripts/protocol/frame_codec";
import { Message } from "#scripts/protocol/message";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { writeResponse } from "#server/write_response";
import { advanceTime, sockets } from "../client_core/scripted_connections";
import { openEmptyScene } from "../client_core/test_scene";

export { advanceTime as pass, sockets };

const PLAYER = 4_300_000_001;

Message.onModuleInitEnd();
SystemInfo.onModuleInitStart();
export const shareModule = { wxQuery: {}, isShare: false, startTime: 0, handleSNSShare: vi.fn() };
core.setModule("Share", shareModule);
LoginManager.init();

// These lists record what the player sees, and the calls that the phone app receives.

interface Box {
  content: string;
  callback?(choice: { confirm?: boolean; cancel?: boolean }): void;
}

export const messageBoxes: Box[] = [];
export const windows: [name: string, param: unknown][] = [];
export const notices: { title: string; callback?: () => void }[] = [];
export const hostCalls: string[] = [];
export const errors: unknown[][] = [];

/** Presses a button of the last message box. */
export const pressButton = (button: "confirm" | "cancel") =>
  messageBoxes.at(-1)?.callback?.({ [button]: true });

const texts: [key: string, text: string][] = [
  ["i18n_697", "\\nThe latest version is %s."],
  ["i18n_698", "Too old! %s"],
];

/** Signs in a player who is about to connect. Call it before each test. */
export function signIn() {
  for (const list of [messageBoxes, windows, notices, hostCalls, errors]) list.length = 0;
  for (const report of ["ga", "stat", "uploadLogTimely"] as const) vi.spyOn(GALog, report).mockReturnValue();
  vi.spyOn(Log, "e").mockImplementation((...line) => void errors.push(line));
  vi.spyOn(GF, "msgBox").mockImplementation((box) => void messageBoxes.push(box as Box));
  vi.spyOn(host, "call").mockImplementation((_type, method) => void hostCalls.push(method));
  vi.spyOn(ViewFactory, "popWindow").mockImplementation(
    (name, param) => void windows.push([`${name}`, param]),
  );
  vi.spyOn(SystemInfo, "getRemoteConfig").mockResolvedValue(undefined);
  vi.spyOn(stopServerNotices, "open").mockImplementation((notice) => void notices.push(notice));
  openEmptyScene("hall_scene");
  core.I18N.langCfg = new Map(texts);
  core.UserInfo.parseLoginData({ userId: 77, authorCode: "secret code", token: "secret token" });
  SystemInfo.webSocketUrl = "ws://game/";
  LoginManager.loginSuccess({ isCreate: 0 });
}

export function signOut() {
  Launcher.isServerDown = false;
  LoginManager.isSwitchServer = false;
  // Play over a working connection for a moment. Otherwise, a question about a lost one would stay open, and
  // the server could be silent for longer in the next test.
  connect();
  playWithHeartBeats(1);
  LoginManager.logoutGame();
  core.UserInfo.gameEnter = undefined;
  Object.assign(shareModule, { wxQuery: {}, isShare: false, startTime: 0 });
  // Wait until failures in one test no longer count in the next.
  advanceTime(40);
  sockets.length = 0;
  vi.restoreAllMocks();
}

export const getConnection = () => sockets[sockets.length - 1];

/** Returns the requests on the current connection since the last call, without heartbeats. */
export function takeRequests() {
  return getConnection()
    .sentMessages.splice(0)
    .flatMap((bytes) => splitFrames(bytes as Uint8Array).frames)
    .map((frame) => readRequest(frame))
    .filter((request) => request?.info.className !== "HeartBeat")
    .map((request) => ({ name: request?.info.className, ...request?.fields }));
}

/** Sends one or more responses, which arrive together. */
export function respond<Name extends MessageName>(
  name: Name,
  ...responses: ResponseInput<(typeof ClientProtocols)[Name]>[]
) {
  getConnection().receive(...responses.map((fields) => writeResponse(name, fields, PLAYER)));
  // Wait, because messages are published a moment after their arrival.
  advanceTime(0.1);
}

/** Lets time pass with a server that responds to heartbeats. */
export function playWithHeartBeats(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    respond("HeartBeat", { ServerTs: clock.now() });
    advanceTime(0.9);
  }
}

export function connect() {
  LoginManager.contentTCP();
  getConnection().open();
}

export function enterGame() {
  connect();
  respond("Login", { Code: 0, ServerTs: clock.now() });
  takeRequests();
}
