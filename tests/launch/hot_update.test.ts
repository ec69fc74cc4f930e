import { zipSync } from "fflate";
import { md5 } from "js-md5";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { fileStorage, type StorageBackend } from "#engine/update/file_storage";
import { compareVersions } from "#engine/update/manifest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { NetworkType } from "#scripts/client_core/modules/enums";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { HotUpdate, needsConfirmation } from "#scripts/launch/hot_update";
import type { LaunchScreen } from "#scripts/launch/launch_screen";
import type { NativeRepairWindow } from "#scripts/launch/native_repair_window";
import {
  checkNewAppVersion,
  checkUpdateErrorAndRestart,
  clearNativeHotUpdate,
  onJSError,
} from "#scripts/launch/update_folder";
import { type OpenGame, openGame } from "../support/open_game";

const ADDRESS = "https://updates/";
const toBytes = (text: string) => new TextEncoder().encode(text);

/** Files on the device. Each start of the game opens them again. */
const deviceFiles = new Map<string, Uint8Array<ArrayBuffer>>();
const storage: StorageBackend = {
  listNames: async () => [...deviceFiles.keys()],
  read: async (name) => deviceFiles.get(name)?.slice().buffer,
  write: async (name, bytes) => void deviceFiles.set(name, bytes),
  remove: async (name) => void deviceFiles.delete(name),
  setServing: async () => {},
};

/** Files on the update server, by path. */
let serverFiles: Record<string, string | Uint8Array<ArrayBuffer>>;
let fetched: string[];

interface ManifestEntry {
  md5?: string;
  compressed?: boolean;
}

/** Publishes a package. `announced` overrides what its manifest says about a file. */
function publish(
  files: Record<string, string | Uint8Array<ArrayBuffer>>,
  announced: Record<string, ManifestEntry> = {},
) {
  const assets = Object.entries(files).map(([name, content]) => [
    name,
    { size: content.length, md5: md5(content), ...announced[name] },
  ]);
  const manifest = JSON.stringify({ version: "3.2.91", assets: Object.fromEntries(assets) });
  serverFiles = { "version.manifest": '{"version":"3.2.91"}', "project.manifest": manifest };
  for (const [name, content] of Object.entries(files)) serverFiles[`res/${name}`] = content;
}

const createLabel = () => ({ text: "" });
const screen = {
  progressBar: { setProgressTo: vi.fn() },
  progressLbl: createLabel(),
  tipLabel: createLabel(),
  showPercent: vi.fn(),
};

let game: OpenGame;
const restart = vi.fn();
const goOn = vi.fn();

beforeEach(async () => {
  game = await openGame();
  deviceFiles.clear();
  await fileStorage.open(storage);
  fetched = [];
  vi.stubGlobal("fetch", async (address: string) => {
    const name = address.slice(ADDRESS.length);
    fetched.push(name);
    return name in serverFiles ? new Response(serverFiles[name]) : new Response("", { status: 404 });
  });
  vi.spyOn(core.Device, "restartMiniProgram").mockImplementation(restart);
  vi.spyOn(GALog, "ga").mockReturnValue();
  vi.spyOn(Log, "e").mockReturnValue();
  Object.assign(SystemInfo, { androidManifestUrl: ADDRESS, loadRemoteManifest: true, version: "v3.2.90" });
  vi.clearAllMocks();
});
afterEach(async () => {
  // Wait for the restart after an update, which the next test would count.
  await game.play(2);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** Starts the game, and installs an update if there is one. */
async function startGame() {
  await fileStorage.open(storage);
  await new HotUpdate(screen as unknown as LaunchScreen).startUpd("", goOn);
  await game.play(0.2);
}

const readUpdatedFile = (name: string) => fileStorage.findText(name);

it("downloads and checks changed files, and uses them after the next start", async () => {
  const archive = zipSync({ "tables/one.json": toBytes("1") }) as Uint8Array<ArrayBuffer>;
  publish(
    { "assets/main-new.js": "new", "config/tables.zip": archive },
    { "config/tables.zip": { compressed: true } },
  );
  await startGame();
  expect(goOn).toHaveBeenCalledTimes(0);
  expect(screen.tipLabel.text).toBe("");
  expect(await readUpdatedFile("assets/main-new.js")).toBe("new");
  expect(await readUpdatedFile("config/tables/one.json")).toBe("1");
  expect(JSON.parse(core.Storage.getItem("HotUpdateSearchPaths", ""))).toEqual(fileStorage.searchPaths);
  await game.play(2);
  expect(restart).toHaveBeenCalledTimes(1);
  expect(core.Storage.getItem("NATIVE_FIX_RESTART")).toBe("1");

  // The same package isn't installed again, although its scripts still report version 3.2.90.
  await startGame();
  expect(goOn).toHaveBeenCalledOnce();

  // For a later package, only files that differ from the installed package are downloaded.
  fetched = [];
  publish({ "assets/main-new.js": "newer", "config/tables.zip": archive });
  await startGame();
  expect(fetched.filter((name) => name.startsWith("res/"))).toEqual(["res/assets/main-new.js"]);
  expect(await readUpdatedFile("assets/main-new.js")).toBe("newer");
  expect(await readUpdatedFile("config/tables/one.json")).toBe("1");

  await clearNativeHotUpdate();
  expect(await readUpdatedFile("assets/main-new.js")).toBeUndefined();
  expect([...deviceFiles.keys()]).toEqual(["search_paths.json"]);
});

describe("the game continues with its installed files", () => {
  const fine = { "main.js": "fine" };
  const publishWithFile = (name: string) => () => publish({ ...fine, [name]: "bad" });
  it.each<[string, () => void]>([
    ["when there is nothing newer", () => Object.assign(SystemInfo, { version: "v3.2.91" })],
    ["when there is no response", () => (serverFiles = {})],
    ["when the response is invalid", () => (serverFiles["version.manifest"] = "<html>")],
    ["when the address isn't encrypted", () => (SystemInfo.androidManifestUrl = "http://updates/")],
    ["for a file above the folder", publishWithFile("../main.js")],
    ["for a file above the parent folder", publishWithFile("assets/../../main.js")],
    ["for a file at the root of the device", publishWithFile("/main.js")],
    ["for a path of another system", publishWithFile("..\\main.js")],
    ["for a file from another address", publishWithFile("https://elsewhere/main.js")],
    ["for a file without a digest", () => publish({ ...fine, "a.js": "a" }, { "a.js": { md5: "" } })],
  ])("%s", async (_case, arrange) => {
    publish(fine);
    arrange();
    await startGame();
    expect(goOn).toHaveBeenCalledTimes(1);
    expect([...deviceFiles.keys()]).toEqual([]);
    expect(fetched.filter((name) => name.startsWith("res/"))).toEqual([]);
  });

  const outside = zipSync({
    "fine.js": toBytes("1"),
    "../../main.js": toBytes("2"),
  }) as Uint8Array<ArrayBuffer>;
  it.each<[string, () => void]>([
    [
      "a file that differs from the manifest",
      () => publish({ ...fine, "a.js": "a" }, { "a.js": { md5: md5("b") } }),
    ],
    [
      "an archive that writes outside its folder",
      () => publish({ ...fine, "a.zip": outside }, { "a.zip": { compressed: true } }),
    ],
    ["an invalid archive", () => publish({ ...fine, "a.zip": "a" }, { "a.zip": { compressed: true } })],
    ["a missing file", () => delete serverFiles["res/main.js"]],
  ])("after a restart because of %s", async (_case, arrange) => {
    publish(fine);
    arrange();
    await startGame();
    expect(goOn).toHaveBeenCalledTimes(0);
    expect([...deviceFiles.keys()]).toEqual([]);
    const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
    expect(box.content.text).toBe("Update failed, please restart and try again");
    box.onClickRight();
    await vi.waitFor(() => expect(restart).toHaveBeenCalledOnce());

    await startGame();
    expect(goOn).toHaveBeenCalledOnce();
    // The package may have been fixed since.
    publish(fine);
    await startGame();
    expect(await readUpdatedFile("main.js")).toBe("fine");
  });
});

it("asks before a large download, and again if the question was closed", async () => {
  vi.spyOn(core.Device, "isWifiNetworkType").mockReturnValue(false);
  publish({ "main.js": "fine" });
  serverFiles["project.manifest"] = String(serverFiles["project.manifest"]).replace(
    '"size":4',
    `"size":${12.5 * 1024 * 1024}`,
  );
  await startGame();
  const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
  expect(box.content.text).toBe("Detected game update, size 12.5MB, update now?");
  box.close();
  await game.play(0.5);
  expect(await readUpdatedFile("main.js")).toBeUndefined();
  (await game.findWindow<MsgBoxWindow>("msg_box_window")).onClickRight();
  await vi.waitFor(async () => expect(await readUpdatedFile("main.js")).toBe("fine"));
});

it.each([
  [4.99, NetworkType.G5, {}, false],
  [5, NetworkType.G5, {}, true],
  [5, NetworkType.WIFI, {}, false],
  [5, NetworkType.WIFI, { upTipNetworkTypeOpen: 0 }, true],
  [5, NetworkType.G5, { nativeSkipUpTip: 1 }, false],
])("asks before %d MB over network type %s with %o: %s", (megabytes, networkType, settings, asks) => {
  Object.assign(core.Device, { networkType });
  Object.assign(SystemInfo, settings);
  expect(needsConfirmation(megabytes)).toBe(asks);
});

it.each([
  ["3.2.90", "3.2.91", -1],
  ["3.2.9", "3.2.10", -1],
  ["3.2", "3.2.0", -1],
  ["3.2.0", "3.2", 0],
  ["3.3", "3.2.99", 1],
])("compares version %s with %s", (local, remote, sign) => {
  expect(Math.sign(compareVersions(local, remote))).toBe(sign);
});

describe("an installed update is removed", () => {
  beforeEach(async () => {
    publish({ "main.js": "fine" });
    await startGame();
    await game.play(2);
    restart.mockClear();
  });
  const waitForRemoval = () =>
    vi.waitFor(() => expect([restart.mock.calls.length, fileStorage.hasFiles("game/")]).toEqual([1, false]));

  it("once after an update of the app", async () => {
    Object.assign(SystemInfo, { appVersion: "32" });
    core.Storage.removeItem("RemoteManifestVersion");
    expect(checkNewAppVersion()).toBe(false);
    expect(checkNewAppVersion()).toBe(false);
    SystemInfo.appVersion = "33";
    expect(checkNewAppVersion()).toBe(true);
    expect(checkNewAppVersion()).toBe(false);
    await waitForRemoval();
  });

  it("when the player repairs the game, but no other files, even if the folder list names them", async () => {
    await fileStorage.write("saved/player.json", toBytes("mine"));
    core.Storage.setItem("HotUpdateSearchPaths", '["game/one/","saved/","game/../saved/","/"]');
    const window = await game.openWindow<NativeRepairWindow>("native_repair_window");
    window.onClickRepair();
    await game.play(1.9);
    expect(restart).not.toHaveBeenCalled();
    await game.play(0.2);
    await waitForRemoval();
    expect(await fileStorage.readText("saved/player.json")).toBe("mine");
    expect(core.Storage.getItem("HotUpdateSearchPaths")).toBe("");
  });

  it("at the next start after the same script error has occurred three times", async () => {
    const reported = vi.fn();
    Notifier.listen(FrameEvent.ON_REG_EXCEPTION, reported, reported);
    const error = { message: "broken", stack: "broken at main.js" };
    for (const again of [false, false, true]) {
      onJSError(error);
      onJSError({ message: `another one, ${again}` });
      expect(reported.mock.calls.length).toBe(Number(again));
      if (!again) expect(checkUpdateErrorAndRestart()).toBe(false);
    }
    Notifier.ignoreScope(reported);
    expect(checkUpdateErrorAndRestart()).toBe(true);
    expect(checkUpdateErrorAndRestart()).toBe(false);
    await waitForRemoval();
  });
});
