import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { core } from "#scripts/client_core/modules/core_module";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { Launcher } from "#scripts/launch/launcher";
import { LoadManager } from "#scripts/launch/load_manager";
import { LoginManager } from "#scripts/launch/login_manager";
import { stopServerNotices } from "#scripts/launch/stop_server_notices";
import type { StopServerWindow } from "#scripts/launch/stop_server_window";
import { sockets } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
  // The operators' daily notice hasn't been shown yet.
  core.Storage.setItem("myFirstLoginToday", -1);
});
afterEach(async () => {
  core.UserInfo.userId = 0;
  Launcher.checkStopServer({});
  await closeNotices();
  vi.restoreAllMocks();
});

const isNoticeOpen = () => ViewFactory.findView("stop_server_window").length > 0;
const findNotice = () => game.findWindow<StopServerWindow>("stop_server_window");

async function closeNotices() {
  while (isNoticeOpen()) {
    (await findNotice()).onClickClose();
    await game.play(0.5);
  }
}

/** A period that contains the time on the test's clock, in the server's time zone. */
const today = { startTime: "2026-12-23 00:00:00", endTime: "2026-12-24 00:00:00" };
const yesterday = { startTime: "2026-12-21 00:00:00", endTime: "2026-12-22 00:00:00" };

describe("maintenance", () => {
  it.each([
    ["during its period", { ...today, content: "" }, true],
    ["without a period", { startTime: "", endTime: "", content: "" }, true],
    ["that is over", { ...yesterday, content: "" }, false],
    ["for a listed player", { ...today, content: "", superUID: [7] }, false],
    ["with another player on the list", { ...today, content: "", superUID: [8] }, true],
    ["that the operators have lifted", { ...today, content: "", isSuper: true }, false],
  ])("keeps out the right players, and only while it lasts: %s", (_case, stopServer, isDown) => {
    core.UserInfo.userId = 7;
    Launcher.checkStopServer({ stopServer });
    expect(Launcher.isServerDown).toBe(isDown);
    // Each call checks again whether there is maintenance.
    Launcher.checkStopServer({});
    expect(Launcher.isServerDown).toBe(false);
  });

  it("disconnects the player until it is over, and restarts the game when its notice is closed", async () => {
    const restart = vi.spyOn(core.Device, "restartMiniProgram").mockReturnValue();
    const resume = vi.spyOn(LoadManager, "resume");
    await game.logIn();
    Launcher.checkStopServer({ stopServer: { ...today, content: "Back at <b>noon</b>" } });
    expect(core.TCP.isOpened()).toBe(false);
    const window = await findNotice();
    expect(window.title.text).toBe("Server Maintenance");
    expect(window.content.text).toBe("Back at <b>noon</b>");
    window.onClickClose();
    expect(restart).toHaveBeenCalledOnce();

    await game.play(1);
    Launcher.checkStopServer({ stopServer: { ...today, content: "" } });
    expect((await findNotice()).content.text).toBe(
      "We are looking after the servers. Please come back a little later!",
    );
    const connect = vi.spyOn(LoginManager, "connect");
    Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
    await game.play(1);
    expect(isNoticeOpen()).toBe(false);
    expect(resume).toHaveBeenCalledTimes(1);
    expect(connect).toHaveBeenCalledTimes(1);
  });
});

it("a maintenance notice replaces the question about the connection", async () => {
  await game.logIn();
  sockets.at(-1)?.fail();
  await game.findWindow("msg_box_window");
  Launcher.checkStopServer({ stopServer: { ...today, content: "" } });
  await findNotice();
  await game.play(1);
  expect(ViewFactory.findWindow("msg_box_window")).toEqual([]);
  const before = sockets.length;
  Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
  expect(sockets.length).toBe(before + 1);
});

describe("notices", () => {
  it("are shown one after the other, even across a change of scenes", async () => {
    const goOn = vi.fn();
    Launcher.onStopGame({ title: "i18n_3", desc: "Play <i>less</i>" });
    // Each new configuration runs all checks again.
    for (let round = 0; round < 3; round++) Launcher.checkNotice(goOn, { gameNotice: { content: "Party!" } });
    expect((await findNotice()).content.text).toContain("Play <i>less</i>");
    await openGame();
    const first = await findNotice();
    first.onClickClose();
    await game.play(1);
    const second = await findNotice();
    expect(second.content.text).toBe("Party!");
    expect(goOn).toHaveBeenCalledTimes(0);

    // A notice that something else has closed is shown again.
    ViewFactory.closeAllWindow();
    await game.play(1);
    (await findNotice()).onClickClose();
    await game.play(1);
    expect(goOn).toHaveBeenCalledTimes(1);
    expect(isNoticeOpen()).toBe(false);
  });

  it("that were withdrawn can be shown again, even over another window", async () => {
    const maintenance = { title: "i18n_11186", content: "Back soon" };
    stopServerNotices.open(maintenance);
    await findNotice();
    stopServerNotices.withdraw(maintenance);
    await game.play(1);
    await game.openWindow("msg_box_window", { content: "Connection lost" });
    stopServerNotices.open(maintenance);
    expect((await findNotice()).content.text).toBe("Back soon");
  });

  it("don't hold up the launch outside their period, and the daily one appears once a day", async () => {
    const goOn = vi.fn();
    Launcher.checkNotice(goOn, { gameNotice: { ...yesterday, content: "old" } });
    Launcher.checkNotice(goOn, {});
    Launcher.checkNotice(goOn);
    expect(goOn).toHaveBeenCalledTimes(3);
    Launcher.onStopGame({ title: "i18n_3", desc: "once" });
    expect(isNoticeOpen()).toBe(true);
    await closeNotices();
    Launcher.onStopGame({ title: "i18n_3", desc: "again" });
    expect(isNoticeOpen()).toBe(false);
  });
});

describe("the hall", () => {
  it("opens when the login, the load tasks and the screens are all complete, whichever is last", async () => {
    const run = vi.spyOn(SceneManager, "run").mockReturnValue();
    let arrive = () => {};
    const chunk = new Promise<void>((resolve) => {
      arrive = resolve;
    });
    let tries = 0;
    hallScripts.load([() => (tries++ ? chunk : Promise.reject(new Error("no network")))]);
    vi.spyOn(console, "warn").mockReturnValue();
    LoginManager.completed = true;
    LoadManager.completed = false;
    Launcher.checkLaunchComplete();
    LoadManager.completed = true;
    Launcher.checkLaunchComplete();
    await game.play(2);
    expect(run).not.toHaveBeenCalled();
    arrive();
    await game.play(0.1);
    expect(run.mock.calls).toEqual([["hall_scene"]]);

    engine.scene.name = "hall_scene";
    Launcher.checkLaunchComplete();
    expect(run).toHaveBeenCalledOnce();
  });
});
