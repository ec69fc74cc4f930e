import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { net } from "#engine/net";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Launcher } from "#scripts/launch/launcher";
import "#scripts/launch/load_manager";
import type { LoadtaskBase } from "#scripts/launch/loadtask_base";
import { LoadtaskConfigdata } from "#scripts/launch/loadtask_configdata";
import { LoadtaskGetServerURL } from "#scripts/launch/loadtask_getServerUrl";
import { LoadtaskManager } from "#scripts/launch/loadtask_manager";
import { LoadtaskSDKLogin } from "#scripts/launch/loadtask_sdklogin";
import { LoadtaskSNSLogin } from "#scripts/launch/loadtask_snslogin";
import { LoginManager } from "#scripts/launch/login_manager";
import { hostCalls, messageBoxes, notices, pass, pressButton, signIn, signOut } from "./game_server";

const { SDK, Storage, UserInfo } = core;
const onComplete = vi.fn();

const runTasks = (...tasks: LoadtaskBase[]) => {
  const queue = new LoadtaskManager(
    tasks.map((task) => () => task),
    onComplete,
  );
  queue.start();
  return queue;
};

const original = { ...SystemInfo };

beforeEach(signIn);
afterEach(() => {
  onComplete.mockClear();
  const { loginUrl, isShowPrivacy, loadingJumpClientConfig, loadBalanceServerUrls, loginTest } = original;
  Object.assign(SystemInfo, {
    loginUrl,
    isShowPrivacy,
    loadingJumpClientConfig,
    loadBalanceServerUrls,
    loginTest,
  });
  for (const key of ["local_privacy", "DEBUG_LOCAL_LOGIN_URL"]) Storage.removeItem(key);
  signOut();
});

describe("the configuration task", () => {
  it("asks for the consent first, and initializes the platform's SDK before the login", () => {
    const views = vi.fn();
    Notifier.listen(FrameEvent.VIEW_EVENT, views, views);
    runTasks(new LoadtaskConfigdata(), new LoadtaskSNSLogin(), new LoadtaskSDKLogin());
    const [{ name, param }] = views.mock.calls[0];
    expect(name).toBe("children_privacy_window");
    expect(param.ignoreProtocol).toBe(true);
    expect(hostCalls).toEqual([]);
    vi.spyOn(SDK, "loginGame").mockImplementation(() => void hostCalls.push("login"));
    param.callback();
    Notifier.ignoreScope(views);
    expect(hostCalls).toEqual(["initSDK", "login"]);
  });

  it.each([{ changed: 1 }, undefined])(
    "ends once, whether or not the request brought a new configuration: %s",
    (changed) => {
      Object.assign(SystemInfo, { loadingJumpClientConfig: 0, isShowPrivacy: false });
      runTasks(new LoadtaskConfigdata());
      expect(onComplete).toHaveBeenCalledTimes(0);
      expect(vi.mocked(SystemInfo.getRemoteConfig)).toHaveBeenCalledTimes(1);
      Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, changed as never);
      Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
      expect(onComplete).toHaveBeenCalledOnce();
    },
  );

  it.each<[stored: string, button: "confirm" | "cancel" | undefined, url: string, kept: string]>([
    ["http://test/", "confirm", "http://test/", "http://test/"],
    ["http://test/", "cancel", "http://usual/", ""],
    ["ftp://test/", undefined, "http://usual/", "ftp://test/"],
    ["http://thief/", undefined, "http://usual/", "http://thief/"],
  ])("offers testers the stored login address: %s, %s", (stored, button, url, expectedUrl) => {
    Object.assign(SystemInfo, { isShowPrivacy: false, loginUrl: "http://usual/", loginTest: "http://test/" });
    Storage.setItem("DEBUG_LOCAL_LOGIN_URL", stored);
    runTasks(new LoadtaskConfigdata());
    expect(messageBoxes.length).toBe(button ? 1 : 0);
    if (button) pressButton(button);
    expect(onComplete).toHaveBeenCalledTimes(1);
    expect(SystemInfo.loginUrl).toEqual(url);
    expect(Storage.getItem("DEBUG_LOCAL_LOGIN_URL")).toBe(expectedUrl);
  });
});

describe("the account login", () => {
  it("asks the player after a failure, and tries again", () => {
    runTasks(new LoadtaskSDKLogin());
    SDK.onLoginResult({});
    expect(messageBoxes).toMatchObject([{ content: "i18n_12064" }]);
    pressButton("confirm");
    SDK.onLoginResult({ userId: 5 });
    expect(onComplete).toHaveBeenCalledOnce();
  });

  it("returns to the social login nine times before it fails", () => {
    const social = vi.spyOn(SDK, "loginSNS");
    const account = new LoadtaskSDKLogin();
    const queue = runTasks(new LoadtaskSNSLogin(), account);
    for (let errors = 1; errors <= 10; errors++) {
      account.onError(new Error("sns"), true);
      pass(1.1);
    }
    expect(social).toHaveBeenCalledTimes(10);
    expect(queue.retryTimes).toBe(9);
    expect(messageBoxes.length).toBe(1);
    expect(GALog.uploadLogTimely).toHaveBeenCalledExactlyOnceWith("sns", "err_sdk_login");
  });

  it("reports that the account can't be read at the moment, and tries again", () => {
    Storage.setSecret(SDK.storage_token, "mine");
    runTasks(new LoadtaskSDKLogin());
    SDK.onLoginResult({ unreadable: true });
    expect(messageBoxes.at(-1)?.content).toBe("i18n_31030006");
    expect(onComplete).toHaveBeenCalledTimes(0);
    expect(Storage.getSecret(SDK.storage_token)).toBe("mine");
    pressButton("confirm");
    SDK.onLoginResult({ userId: 5 });
    expect(onComplete).toHaveBeenCalledOnce();
  });

  it.each([
    ["exempts the player", { superUID: [5] }, 1],
    ["affects all players", {}, 0],
  ])("handles maintenance that %s", (_case, rules, count) => {
    const stopServer = { startTime: "", endTime: "", content: "", ...rules };
    Object.assign(SystemInfo, { stopServer });
    Launcher.isServerDown = true;
    const queue = runTasks(new LoadtaskSDKLogin());
    vi.spyOn(core.LoadManager, "stop").mockImplementation(() => queue.pause());
    vi.spyOn(core.LoadManager, "resume").mockImplementation(() => queue.resume());
    SDK.onLoginResult({ userId: 5 });
    expect(notices.length).toEqual(1 - count);
    expect(onComplete).toHaveBeenCalledTimes(count);
    // The maintenance ends while its notice is still open.
    SystemInfo.stopServer = undefined;
    LoginManager.connect();
    expect(onComplete).toHaveBeenCalledOnce();
  });
});

describe("the request for the game server's address", () => {
  const settle = () => new Promise(setImmediate);
  const tcpsrv = { ip: "10.0.0.5", port: 1, wsport: 8081 };
  let responses: unknown[];
  let requests: string[];

  beforeEach(() => {
    responses = [];
    requests = [];
    Object.assign(SystemInfo, { loginUrl: "http://lobby/", loadBalanceServerUrls: ["http://lobby/"] });
    vi.spyOn(net, "send").mockImplementation(async (address) => {
      requests.push(address);
      const response = responses.shift();
      return {
        status: 200,
        statusText: "",
        text: typeof response === "string" ? response : JSON.stringify(response),
      };
    });
  });

  it("escapes special characters in its parameters", async () => {
    UserInfo.authorCode = "a+b&user_id=1#c/d=";
    responses = [{ ret: 0, tcpsrv }];
    runTasks(new LoadtaskGetServerURL());
    await settle();
    const { pathname, searchParams } = new URL(requests[0]);
    expect([pathname, ...searchParams]).toEqual([
      "/api/gloop/lobby/v1/get_server_info",
      ["user_id", "77"],
      ["author_code", "a+b&user_id=1#c/d="],
    ]);
    expect(SystemInfo).toMatchObject({ serverId: 0, webSocketUrl: "ws://10.0.0.5:8081/" });
    expect(onComplete).toHaveBeenCalledTimes(1);
    expect(Launcher.serverSplited).toBe(true);
  });

  it("tries again automatically, then asks the player, whatever the response was", async () => {
    responses = [{ ret: 1 }, "<html>Welcome to our Wi-Fi</html>", { ret: 0 }, { ret: 0, game_id: 4, tcpsrv }];
    runTasks(new LoadtaskGetServerURL({ retryTimes: 2 }));
    for (let turn = 0; turn < 6; turn++) await settle();
    expect(requests.length).toBe(3);
    expect(messageBoxes.length).toBe(1);
    expect(onComplete).toHaveBeenCalledTimes(0);
    pressButton("confirm");
    await settle();
    expect(SystemInfo.serverId).toBe(4);
    expect(onComplete).toHaveBeenCalledTimes(1);
  });

  it("is skipped if the account login has returned the address", () => {
    SystemInfo.loadBalanceServerUrls = [];
    runTasks(new LoadtaskGetServerURL());
    expect(requests.length).toBe(0);
    expect(onComplete).toHaveBeenCalledTimes(1);
  });
});
