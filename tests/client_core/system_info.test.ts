import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ModuleBaseClass } from "#scripts/client_core/modules/module_base";
import { Log } from "#scripts/client_core/reports/log";
import type { ConfigUpdateType } from "#scripts/client_core/settings/config_object";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import { regSysConfig, SystemInfo, SystemInfoClass } from "#scripts/client_core/settings/system_info";

let info: SystemInfoClass;
let error: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  info = new SystemInfoClass();
  error = vi.spyOn(Log, "e").mockReturnValue();
});

afterEach(() => {
  DEBUG_MODEL = false;
  Notifier.throttleEnable = false;
  vi.restoreAllMocks();
});

describe("the layers of settings", () => {
  it("override the defaults: first the page's, then the platform's, each key as a whole", () => {
    const started = { hear: vi.fn() };
    Notifier.listen(FrameEvent.SYS_INIT_CONFIG, started.hear, started);
    expect(info.version).toBeUndefined();
    expect(info.svnVersion).toBeUndefined();
    expect(info.useCdnConfig).toBeUndefined();
    $Global.PlatformConfig = { intClientId: 1, Relaxs: { relaxs: { TableCellRelax: 5 } } };
    CoreConfig.$LoadSys("and", { intClientId: 2, version: "v3", svnVersion: "77" });
    info.onModuleInitStart();
    info.onModuleInitStart();
    $Global.PlatformConfig = undefined;
    CoreConfig.SYS = {};
    Notifier.ignoreScope(started);
    expect(info.intClientId).toBe(2);
    expect(info.Relaxs).toEqual({ relaxs: { TableCellRelax: 5 } });
    expect(info.getVersionInfo()).toBe("v3_77");
    expect(Notifier.throttleEnable).toBe(true);
    expect(started.hear).toHaveBeenCalledOnce();
  });

  it("can't change the app's identity if it is protected, but everything else", () => {
    info.loadJson({ appId: 5, gaLimitDay: 9 }, true);
    expect(info.appId).toBe(9999);
    expect(info.gaLimitDay).toBe(9);
    expect(error.mock.calls).toEqual([["SystemInfo", "not allow parse const key :", "appId"]]);
    info.loadJson({ appId: 5 });
    expect(info.appId).toBe(5);
  });

  it("don't change the login address in debug mode, because the tester chooses it", () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    DEBUG_MODEL = true;
    info.loadJson({ loginUrl: "http://x/" });
    expect(info.loginUrl).toBe("");
    expect(warning).toHaveBeenCalledOnce();
  });

  it("are merged with existing objects instead of replacing them if `MergeIncrKeys` lists the keys", () => {
    info.loadJson({ MergeIncrKeys: ["chatHistoryConfig", "superLogin"] });
    info.loadJson(
      { chatHistoryConfig: { historyCount: 80 }, superLogin: { userId: 1 }, chatConfig: {} },
      true,
    );
    expect(info.chatHistoryConfig).toEqual({
      historyRefreshCount: 30,
      historyCount: 80,
      privateHistoryCount: 50,
      activityHistoryCount: 50,
    });
    expect(info.superLogin).toEqual({ userId: 1 });
    expect(info.chatConfig).toEqual({});
  });

  it("notify a module of what they have merged into its settings", () => {
    const changes: unknown[] = [];
    class Painter extends ModuleBaseClass {
      $look = {};
      override onConfigUpdate(changed: ConfigUpdateType) {
        changes.push([...changed], this.$look);
      }
    }
    const painter = new Painter({ name: "Painter" });
    SystemInfo.MergeIncrKeys = ["Painter"];
    for (const look of [{ hat: 1 }, { coat: 2 }]) SystemInfo.loadConfig({ Painter: { look } });
    SystemInfo.MergeIncrKeys = [];
    Notifier.ignoreScope(painter);
    expect(changes).toEqual([["$look"], { hat: 1 }, ["$look"], { hat: 1, coat: 2 }]);
  });

  it("can't replace methods or prototypes", () => {
    const layer = JSON.parse(`{
      "MergeIncrKeys": ["chatConfig"],
      "dump": 1, "constructor": {"x": 1}, "__proto__": {"hacked": 1},
      "chatConfig": {"__proto__": {"hacked": 1}, "constructor": {"prototype": {"hacked": 1}}}
    }`);
    info.loadJson(layer, true);
    expect(info.dump).toBeTypeOf("function");
    expect(info).toBeInstanceOf(SystemInfoClass);
    expect(({} as { hacked?: number }).hacked).toBeUndefined();
    expect((info.chatConfig as { hacked?: number }).hacked).toBeUndefined();
    expect(error).toHaveBeenCalledTimes(5);
  });
});

describe("a feature's switches", () => {
  it("become settings with their defaults", () => {
    regSysConfig("Test")(
      class {
        testSwitch = 1;
        testUnset = undefined;
      },
    );
    expect(SystemInfo).toMatchObject({ testSwitch: 1, testUnset: undefined });
    expect("testUnset" in SystemInfo).toBe(true);
  });

  it("override an earlier default, with an error", () => {
    info.define("Test", { gaLimitDay: 4 });
    expect(info.gaLimitDay).toBe(4);
    expect(error.mock.calls).toEqual([["SystemInfo", "DefineConfig", "gaLimitDay", "已存在", 2]]);
  });

  it("keep what the operators have set before the feature loaded", () => {
    info.loadJson({ lateSwitch: 0 }, true);
    info.define("Late", { lateSwitch: 1 });
    expect(info).toMatchObject({ lateSwitch: 0 });
    expect(error).not.toHaveBeenCalled();
  });
});

it("calculates the time between two frames of a figure from the configured frame rate", () => {
  info.spineFrameRateAndHigh = 20;
  info.onConfigUpdate();
  expect(info.spineCustomInterval).toBe(0.05);
  info.spineFrameRateAndHigh = 0;
  info.onConfigUpdate();
  expect(info.spineCustomInterval).toBe(0.01);
  vi.stubGlobal("navigator", { userAgent: "Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X)" });
  info.spineFrameRateIOS = 40;
  info.onConfigUpdate();
  vi.unstubAllGlobals();
  expect(info.spineCustomInterval).toBe(0.025);
});

it("distinguishes the live service and the simulation by the login address", () => {
  const kinds = ["https://online.x/", "https://sim.x/", "online"].map((url) => {
    info.loginUrl = url;
    return [info.isOnline(), info.isSim()];
  });
  expect(kinds).toEqual([
    [true, false],
    [false, true],
    [false, false],
  ]);
});

it("shows its settings without secrets", () => {
  const cycle: Record<string, unknown> = {};
  cycle.self = cycle;
  info.loadJson({
    onlineErrReportToken: "s3cret",
    superLogin: { userId: 7, password: "s3cret" },
    ConsoleTool: { actDWP: "s3cret" },
    broken: cycle,
  });
  const text = info.dump();
  expect(text).not.toContain("s3cret");
  expect(JSON.parse(text)).toMatchObject({ superLogin: { userId: 7 }, broken: "[Object]", gaLimitDay: 2 });
  expect(JSON.parse(text)).not.toHaveProperty("privacyContent");
});
