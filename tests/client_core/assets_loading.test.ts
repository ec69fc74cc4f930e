import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import type { Files } from "#engine/assets/files";
import { joinPack } from "#engine/assets/pack";
import { scheduler } from "#engine/scheduler";
import { PersistentType } from "#scripts/client_core/assets/asset_holds";
import { AssetsDownloadClass } from "#scripts/client_core/assets/assets_download";
import { AssetsLoaderClass } from "#scripts/client_core/assets/assets_loader";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { HTTP, type HttpCallbacks } from "#scripts/client_core/network/http";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { play } from "./test_scene";

beforeEach(() => {
  vi.spyOn(Log, "e").mockReturnValue();
  vi.spyOn(Log, "w").mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  DEBUG_MODEL = false;
});

describe("the asset loader", () => {
  const names = ["a", "b", "c", "d", "e", "f"];
  const files: Files = {
    readText: async () => joinPack(Object.fromEntries(names.map((name) => [name, `"${name}"`]))),
    readBytes: async () => new ArrayBuffer(0),
    getAddress: (file) => file,
  };
  let loader: AssetsLoaderClass;
  let folder: string;
  let tests = 0;

  beforeEach(() => {
    // Use a new folder for each test, because assets from another test would be available immediately.
    folder = `tables${++tests}`;
    const listed = Object.fromEntries(names.map((name) => [name, 0 as const]));
    assets.initialize(
      { packs: [{ file: "pack", folder, type: "json", names: listed }], sounds: {}, fonts: [] },
      files,
    );
    loader = new AssetsLoaderClass();
  });

  it("returns a list in its order, or the first error, and reports the progress", async () => {
    const done = vi.fn();
    const failed = vi.fn();
    const progress = vi.fn();
    const paths = ["b", "a"].map((name) => `${folder}/${name}`);
    loader.loadAssets("", paths, "json", null, progress, done);
    loader.loadAssets("", [...paths, "nowhere"], "json", failed);
    expect(done).not.toHaveBeenCalled();
    await play(0.1);
    expect(done.mock.calls).toMatchObject([[undefined, [{ json: "b" }, { json: "a" }]]]);
    expect(failed.mock.calls).toEqual([[new Error('no json at "nowhere"')]]);
    expect(progress.mock.calls.map(([arrived, total]) => [arrived, total])).toEqual([
      [1, 2],
      [2, 2],
    ]);
  });

  it("loads the other assets of a mixed set even if one fails", async () => {
    const items = [
      { path: `${folder}/a` },
      { path: "nowhere", type: "json" as const },
      { path: `${folder}/b` },
    ];
    const notifications: unknown[] = [];
    const done = vi.fn();
    loader.loads(items, done, (share, asset, item, error) =>
      notifications.push([Math.round(share * 3), Boolean(asset), items.indexOf(item), Boolean(error)]),
    );
    await play(0.1);
    expect(done).toHaveBeenCalledTimes(1);
    expect(notifications).toHaveLength(3);
    expect(notifications).toContainEqual([expect.any(Number), false, 1, true]);
  });

  it("spreads the loading of figures over several frames, unless a loading bar is shown", async () => {
    vi.spyOn(console, "warn").mockReturnValue();
    SystemInfo.Relaxs = { relaxs: { "LoadAssetRelax-SkeletonData": 2 } };
    let loaded = 0;
    const load = (name: string) => {
      for (let i = 0; i < 5; i++) loader.loadSkeleton(`${folder}/${name}${i}`, () => loaded++);
    };
    load("slow");
    const counts: number[] = [];
    for (let frame = 0; frame < 4; frame++) {
      await play(0.05);
      await new Promise(setImmediate);
      counts.push(loaded);
    }
    expect(counts).toEqual([2, 4, 5, 5]);
    Engine.loadRelaxImd = true;
    load("quick");
    Engine.loadRelaxImd = false;
    await new Promise(setImmediate);
    expect(loaded).toBe(10);
  });

  it("keeps an asset while any kind of owner holds it", async () => {
    const { LOADING, MAP, OTHER_FIGHT } = PersistentType;
    const load = (name: string, pType: PersistentType) =>
      new Promise((resolve) =>
        loader.loadAssets("", [`${folder}/${name}`], "json", pType, null, (_, loaded) => resolve(loaded)),
      );
    await load("a", LOADING);
    await load("a", MAP);
    await load("b", OTHER_FIGHT);
    await load("c", LOADING);
    const getId = (name: string) => `${folder}/${name}@json`;
    const getLoadedNames = () =>
      ["a", "b", "c"].filter((name) => loader.getRes(`${folder}/${name}`, "json")).join("");
    expect(loader.getPersistentCount(getId("a"))).toBe(2);
    expect(getLoadedNames()).toBe("abc");
    expect(loader.changePersistentType(LOADING, OTHER_FIGHT)).toEqual([getId("b")]);
    expect(getLoadedNames()).toBe("ac");
    const asset = loader.getRes(`${folder}/a`, "json");
    if (asset) loader.unkeepAsset(asset, MAP);
    expect(loader.getPersistentCount(getId("a"))).toBe(1);
    expect(getLoadedNames()).toBe("ac");
    loader.$assetsRefrence = 0;
    expect(loader.removePersistentType(OTHER_FIGHT)).toEqual([getId("a"), getId("c")]);
    // Without reference counting, nothing is released.
    expect(getLoadedNames()).toBe("ac");
    expect(loader.getBundleByUuid(getId("a"))?.findInfo(getId("a"))?.path).toBe(`${folder}/a`);
  });
});

describe("the background download", () => {
  const newUser = "res_new_user_async.json";
  const commonFile = "res_common_async.json";
  let lists: Record<string, unknown>;
  let storedValues: Map<string, string>;
  let fetched: string[];
  let logLines: string[];
  let isConnected: boolean;
  let download: AssetsDownloadClass;

  beforeEach(() => {
    [lists, storedValues, fetched, logLines, isConnected] = [{}, new Map(), [], [], true];
    SystemInfo.cdnRoot = "cdn/";
    SystemInfo.version = "v2";
    vi.spyOn(HTTP, "request").mockImplementation((address: string, { onSuccess, onFail }: HttpCallbacks) => {
      const list = address.slice("cdn/".length);
      fetched.push(list);
      queueMicrotask(() => (list in lists ? onSuccess?.(lists[list]) : onFail?.("error")));
    });
    vi.spyOn(Engine, "preloadAsset").mockImplementation(async (path: string) => {
      fetched.push(path);
      if (path.startsWith("bad")) throw new Error(path);
    });
    vi.spyOn(ConsoleTool, "print").mockImplementation((...line) => {
      logLines.push(line.join(""));
    });
    const storage = {
      getItem: (key: string) => storedValues.get(key),
      setItem: (key: string, value: string) => storedValues.set(key, value),
    };
    const device = { networkConnected: () => isConnected, highBenchMarkLevel: () => true };
    vi.spyOn(core, "getModule").mockImplementation(
      ((name: string) => ({ Storage: storage, Device: device })[name]) as typeof core.getModule,
    );
    download = new AssetsDownloadClass();
  });

  afterEach(() => {
    Notifier.ignoreScope(download);
    scheduler.unscheduleAll(download);
  });

  const createPaths = (count: number, name = "asset") =>
    Array.from({ length: count }, (_, i) => `${name}${i}`);
  const getFetchedAssets = () => fetched.filter((path) => !path.startsWith("res_"));

  it("processes one list after another, one asset at a time, and each only once per version", async () => {
    const done = vi.fn();
    Notifier.listen(FrameEvent.GAME_ASSET_DOWDLOAD_DONE, done, download);
    lists = { [newUser]: ["a", "", "b"], [commonFile]: ["c", "d"] };
    download.onModuleInitEnd();
    expect(download.needAsyncDownload()).toBe(true);
    await play(0.9);
    expect(fetched).toEqual([newUser, "a"]);
    await play(2.2);
    expect(fetched).toEqual([newUser, "a", "b", commonFile, "c"]);
    await play(4.5);
    expect(fetched.at(-1)).toBe("d");
    expect(done).toHaveBeenCalledTimes(2);
    expect(download.needAsyncDownload()).toBe(false);
    expect(Object.fromEntries(storedValues)).toEqual({ [newUser]: "v2", [commonFile]: "v2" });
    expect(logLines.at(-1)).toBe("所有[ACDL]已完成");
    fetched = [];
    logLines = [];
    new AssetsDownloadClass().onModuleInitEnd();
    expect(fetched).toEqual([]);
    expect(logLines).toEqual([`无需[ACDL]:${newUser}`, `无需[ACDL]:${commonFile}`, "所有[ACDL]已完成"]);
  });

  it.each<[string, () => void, string[], string[]]>([
    ["is switched off", () => Object.assign(download, { $asyncDownloadAssets: 0 }), [], ["[ACDL]未开启"]],
    [
      "has only disabled lists",
      () => Object.assign(download, { $closeAsyncDownloads: [newUser, commonFile] }),
      [],
      [`已关闭:${newUser}[ACDL]`, `已关闭:${commonFile}[ACDL]`, "所有[ACDL]已完成"],
    ],
    [
      "finds an empty list, and one that can't be loaded",
      () => Object.assign(lists, { [newUser]: [] }),
      [newUser, commonFile, commonFile, commonFile, commonFile],
      [
        "[ACDL]配置获取失败",
        ...[3, 2, 1, 0].map((attemptsLeft) => `检测[ACDL]失败${attemptsLeft}`),
        "所有[ACDL]已完成",
      ],
    ],
  ])("ends when it %s", async (_, prepare, requests, said) => {
    prepare();
    download.onModuleInitEnd();
    await play(0.2);
    expect(fetched).toEqual(requests);
    expect(logLines).toEqual(said);
    expect(download.needAsyncDownload()).toBe(false);
  });

  it("waits for the address of the files", () => {
    SystemInfo.cdnRoot = "";
    download.onModuleInitEnd();
    expect(fetched).toEqual([]);
    SystemInfo.loadConfig({ cdnRoot: "cdn/" });
    expect(fetched).toEqual([newUser]);
  });

  it("continues after a restart where the last run ended", async () => {
    lists = { [newUser]: createPaths(25), [commonFile]: ["other"] };
    download.onModuleInitEnd();
    await play(9.9);
    expect(JSON.parse(storedValues.get("DownLoadProgressKey") ?? "")).toEqual({
      version: "v2",
      queue: 1,
      idx: 10,
    });
    scheduler.unscheduleAll(download);
    fetched = [];
    const next = new AssetsDownloadClass();
    next.onModuleInitEnd();
    await play(14.9);
    expect(getFetchedAssets()).toEqual(createPaths(25).slice(10));
    await play(1.1);
    // The next list begins with its first asset.
    expect(fetched.slice(-2)).toEqual([commonFile, "other"]);
    scheduler.unscheduleAll(next);
  });

  it.each(["{", "null", '{"version":"v1","queue":1,"idx":10}'])(
    "starts with the first asset again if the stored progress is %s",
    async (record) => {
      storedValues.set("DownLoadProgressKey", record);
      lists = { [newUser]: ["first"] };
      download.onModuleInitEnd();
      await play(0.1);
      expect(getFetchedAssets()).toEqual(["first"]);
    },
  );

  it("pauses while a key is held, or for the longest of the requested times", async () => {
    lists = { [newUser]: createPaths(5) };
    download.asyncPause("hall");
    download.asyncPause(2);
    download.asyncPause(4);
    download.asyncPause({} as string);
    download.onModuleInitEnd();
    await play(3.9);
    expect([...download.pauseKeys]).toEqual(["hall", "time"]);
    await play(0.2);
    download.asyncContinue("nobody");
    expect([...download.pauseKeys]).toEqual(["hall"]);
    expect(getFetchedAssets()).toEqual([]);
    download.asyncContinue("hall");
    // The second pause ends before the asset has arrived, and must not request another one.
    download.asyncPause(5);
    download.asyncContinue("time");
    expect(download.resumeTime).toBe(0);
    expect(getFetchedAssets()).toEqual(["asset0"]);
    download.asyncPause("a");
    download.asyncPause("b");
    await play(2);
    expect(getFetchedAssets()).toEqual(["asset0"]);
    download.asyncContinue("forceContinue");
    expect(download.pause).toBe(false);
    expect(getFetchedAssets()).toEqual(["asset0", "asset1"]);
  });

  it("skips assets that fail, but stops without a network or after six failures in a row", async () => {
    lists = { [newUser]: ["good", ...createPaths(8, "bad")] };
    download.onModuleInitEnd();
    await play(1.5);
    expect(getFetchedAssets()).toEqual(["good", ...createPaths(6, "bad")]);
    isConnected = false;
    Notifier.trigger(FrameEvent.NETWORK_CONNECT_CHANGED);
    expect([...download.pauseKeys]).toEqual(["network"]);
    Notifier.trigger(FrameEvent.TCP_OPENED);
    await play(0.1);
    expect(getFetchedAssets().slice(-2)).toEqual(["bad5", "bad5"]);
  });
});
