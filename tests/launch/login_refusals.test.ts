import "#scripts/client_core/main";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { hostEvents } from "#engine/host";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { Launcher } from "#scripts/launch/launcher";
import { LoginManager } from "#scripts/launch/login_manager";
import { type OpenGame, openGame } from "../support/open_game";
import { type RealServices, startServices } from "../support/real_services";

let game: OpenGame;
let services: RealServices;
const restart = vi.fn();

beforeAll(async () => {
  game = await openGame();
}, 60_000);

beforeEach(async () => {
  game = await openGame();
  services = startServices();
  vi.spyOn(core.Device, "restartOrExitMiniProgram").mockImplementation(restart);
});

afterEach(() => {
  core.TCP.close();
  LoginManager.logoutGame();
  Launcher.isServerDown = false;
  restart.mockClear();
  vi.restoreAllMocks();
});

const isGone = (window: string) => () => ViewFactory.findWindow(window).length === 0;

it("a full server shows its queue, and then admits the player", async () => {
  services.service.closedResponse = { Code: 16, Seconds: 3 };
  services.signIn();
  await game.findWindow("login_waiting_window");
  expect(LoginManager.completed).toBe(false);
  services.service.closedResponse = undefined;
  await game.waitUntil(() => LoginManager.completed);
  await game.waitUntil(isGone("login_waiting_window"));
});

it("maintenance shows its notice, and removes it when it is over", async () => {
  services.service.closedResponse = { Code: 7 };
  services.signIn();
  await game.findWindow("stop_server_window");
  services.service.closedResponse = undefined;
  LoginManager.connect();
  services.reconnect();
  await game.waitUntil(() => LoginManager.completed);
  await game.waitUntil(isGone("stop_server_window"));
});

it("an outdated client shows the version that it needs, and restarts", async () => {
  services.service.closedResponse = { Code: 8, Msg: "3.2.99,more" };
  services.signIn();
  const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
  expect(box.content.text).toContain("3.2.99");
  box.onClickRight();
  await game.waitUntil(() => restart.mock.calls.length > 0);
  services.service.closedResponse = undefined;
  services.signIn();
  await game.waitUntil(() => LoginManager.completed);
});

it("asks a player who has logged in on another device, and continues here after a restart", async () => {
  const player = services.signIn();
  await game.waitUntil(() => LoginManager.completed);
  // The same player logs in with another client.
  services.service.enter(player as never, { player, send() {}, flush() {}, disconnect() {} } as never);
  const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
  // The player only continues here after a tap in the message box. Returning to the app isn't enough.
  const connect = vi.spyOn(core.TCP, "connect");
  for (const event of ["hide", "show"]) hostEvents.emit(event);
  await game.play(20);
  expect(LoginManager.completed).toBe(false);
  expect(connect).toHaveBeenCalledTimes(0);
  expect(box.isShow).toBe(true);
  box.onClickRight();
  await game.waitUntil(() => restart.mock.calls.length > 0);
  services.signIn();
  await game.waitUntil(() => LoginManager.completed);
});
