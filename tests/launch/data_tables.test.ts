import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { JsonAsset } from "#engine/assets/kinds";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { LoadtaskLocalConfig } from "#scripts/launch/loadtask_local_config";
import { loadTablesFromFolder } from "#server/load_tables";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";
import { hostCalls, messageBoxes, pass, pressButton, signIn, signOut } from "./game_server";

const owner = {};
const onLoaded = vi.fn();
const EXTRA_TABLE_PATH = "ClientConfig/StoreConfigData";
/** Reading all tables takes a while on a busy machine. */
const TIMEOUT = { timeout: 30_000 };
let task: LoadtaskLocalConfig;

beforeAll(() => openResources(diskFiles));

beforeEach(() => {
  signIn();
  Notifier.listen(FrameEvent.CONFIG_LOADED, onLoaded, owner);
  const addStore = () => Notifier.trigger(FrameEvent.COLLECT_CONFIG_END, [EXTRA_TABLE_PATH]);
  Notifier.listen(FrameEvent.COLLECT_CONFIG_START, addStore, owner);
  Notifier.listen(
    FrameEvent.COLLECT_CONFIG_START,
    () => Notifier.trigger(FrameEvent.COLLECT_CONFIG_END),
    owner,
  );
  task = new LoadtaskLocalConfig();
});

afterEach(() => {
  task.drop();
  Notifier.ignoreScope(owner);
  onLoaded.mockClear();
  signOut();
});

it("publishes all tables of the game and its features as rows", async () => {
  task.onStart();
  expect(AssetsDownload.pauseKeys).toContain("loadLocalConfig");
  await vi.waitUntil(() => onLoaded.mock.calls.length > 0, TIMEOUT);
  const [tables] = onLoaded.mock.calls[0];
  expect(Object.keys(tables).sort()).toEqual(Object.keys(loadTablesFromFolder()).sort());
  expect(tables.VersionUpdateConfigData[0]).toMatchObject({
    ID: expect.any(Number),
    reward: expect.anything(),
  });
  expect(tables.StoreConfigData.length).toBeGreaterThan(0);
  expect(AssetsDownload.pauseKeys).not.toContain("loadLocalConfig");
});

describe("tables that can't be loaded", () => {
  type Done = (error?: Error, tables?: JsonAsset[]) => void;
  let loads: { paths: readonly string[]; done: Done }[];

  beforeEach(() => {
    loads = [];
    vi.spyOn(AssetsLoader, "loadAssets").mockImplementation((...args: unknown[]) => {
      loads.push({ paths: args[1] as string[], done: args.at(-1) as Done });
    });
  });

  it("are requested again at growing intervals, and reported once", () => {
    task.onStart();
    const times: number[] = [];
    for (let tick = 0; tick < 150; tick++) {
      if (loads.length > times.length) {
        times.push(tick / 10);
        loads.at(-1)?.done(new Error("offline"));
      }
      pass(0.1);
    }
    expect(times.map(Math.round)).toEqual([0, 0, 1, 3, 7, 11]);
    expect(loads.at(-1)?.paths.filter((path) => path === EXTRA_TABLE_PATH).length).toBe(1);
    expect(vi.mocked(GALog.ga).mock.calls).toEqual([
      ["c_loadtask", { name: "local_config", stage: "failed", err_msg: "offline" }],
    ]);
  });

  it("lead to a question after 50 seconds, and are published once even if two requests succeed", () => {
    task.onStart();
    pass(50.1);
    expect(messageBoxes.map(({ content }) => content)).toEqual(["i18n_689"]);
    pressButton("confirm");
    expect(loads.length).toBe(2);
    const table = new JsonAsset("ClientConfig/MailConfigData", [["ID"], [7]]);
    for (const { done } of loads) done(undefined, [table]);
    pressButton("confirm");
    pressButton("cancel");
    pass(60);
    expect(loads.length).toBe(2);
    expect(hostCalls).toEqual([]);
    expect(messageBoxes.length).toBe(1);
    expect(onLoaded.mock.calls).toEqual([[{ MailConfigData: [{ ID: 7 }] }]]);
  });
});

describe("tables from the operators' address", () => {
  const original = { ...SystemInfo };

  let refused: string;

  beforeEach(() => {
    core.Engine.clearCacheAssets();
    Object.assign(SystemInfo, { downConfig: "http://tables/", ignoreDownConfig: 0 });
    vi.stubGlobal("fetch", async (address: string) =>
      address.endsWith(refused) ? new Response("", { status: 404 }) : new Response(`[["ID"],["${address}"]]`),
    );
    refused = "/ItemConfigData.json";
  });

  afterEach(() => {
    const { downConfig, ignoreDownConfig, newestVersion } = original;
    Object.assign(SystemInfo, { downConfig, ignoreDownConfig, newestVersion });
    vi.unstubAllGlobals();
  });

  it("replace the game's own tables, if necessary after another attempt", async () => {
    task.onStart();
    await vi.waitUntil(() => messageBoxes.length > 0);
    const address = "http://tables/ClientConfig/ItemConfigData.json";
    expect(messageBoxes[0].content).toBe(`i18n_687\ni18n_688${address} returned status 404`);
    refused = "none";
    pressButton("confirm");
    await vi.waitUntil(() => onLoaded.mock.calls.length > 0, TIMEOUT);
    expect(onLoaded.mock.calls[0][0].ItemConfigData).toEqual([{ ID: address }]);
  });

  it("make the player restart a game that is too old for them", async () => {
    SystemInfo.newestVersion = "v9";
    core.I18N.langCfg = new Map([["i18n_698", "Too old: %s"]]);
    task.onStart();
    await vi.waitUntil(() => messageBoxes.length > 0);
    expect(messageBoxes[0].content).toBe("i18n_687\ni18n_688Too old: v9");
    pressButton("confirm");
    pass(1.1);
    expect(hostCalls).toContain("exitGameProgram");
  });
});
