import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { Assets, assets } from "#engine/assets/assets";
import { type Files, isNetworkError, Packs, WebFiles } from "#engine/assets/files";
import { joinPack, Pack } from "#engine/assets/pack";
import type { ResourceIndex } from "#engine/assets/resource_index";
import { packTable, unpackTable } from "#engine/assets/table";
import { installFakeClock } from "#engine/clock";
import { screenReveal } from "#engine/screen_reveal";
import { getFrame, prepaintQueue } from "#engine/sprite_frame";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";

const createPicture = (name: string) => `<svg viewBox="0 0 10 10"><title>${name}</title></svg>`;
const contents: Record<string, string> = {
  "ui.txt": joinPack({
    bar: createPicture("bar"),
    "10": createPicture("ten"),
    frame: createPicture("frame"),
  }),
  "english.txt": joinPack({ bar: createPicture("english bar") }),
  "tables.txt": joinPack({ Items: '[["+ID",7,2],["Name","a",""]]', Words: '["é","中"]' }),
  "figures.txt": joinPack({ hen: '<svg viewBox="0 0 10 10"><g id="body"><path d="M0 0h5v5z"/></g></svg>' }),
};
const index: ResourceIndex = {
  packs: [
    {
      file: "ui.txt",
      folder: "ui",
      type: "frame",
      names: { bar: [40, 20, 5, 6, 7, 8], "10": [9, 9], frame: [1, 1] },
    },
    { file: "english.txt", folder: "i18n_en/ui", type: "frame", names: { bar: [44, 22] } },
    { file: "tables.txt", folder: "tables", type: "json", names: { Items: 0, Words: 0 } },
    { file: "figures.txt", folder: "animation/farm", type: "skeleton", names: { hen: [10, 10] } },
  ],
  sounds: { "sounds/moo": "moo.mp3" },
  fonts: ["fonts/round"],
};

let read: string[];
let separateAssets: Assets;

beforeEach(() => {
  read = [];
  const files: Files = {
    async readText(file) {
      read.push(file);
      if (!(file in contents)) throw new Error(`cannot read ${file}`);
      return contents[file];
    },
    readBytes: async () => new ArrayBuffer(3),
    getAddress: (file) => `/files/${file}`,
  };
  separateAssets = new Assets();
  separateAssets.initialize(index, files);
  separateAssets.addBundle("i18n_en");
  separateAssets.addModules("prefab", "./", {
    "./prefab/yard/gate.ts": async () => ({
      default: () => ({ name: "gate", components: [{ type: "Sprite", values: { frame: "ui/bar" } }] }),
    }),
    "./prefab/yard/broken.ts": async () => ({ gate: 1 }),
    "./prefab/yard/mistaken.ts": async () => {
      throw new TypeError("Cannot read properties of undefined (reading 'load')");
    },
  });
});

describe("loading by path", () => {
  it("returns the data that each type of asset needs", async () => {
    expect(await separateAssets.load("ui/bar", "frame")).toMatchObject({
      path: "ui/bar",
      width: 40,
      slice: [5, 6, 7, 8],
    });
    expect(await separateAssets.load("tables/Words", "json")).toMatchObject({
      name: "Words",
      json: ["é", "中"],
    });
    const { json } = await separateAssets.load("tables/Items", "json");
    expect(json).toEqual([
      ["ID", "Name"],
      [7, "a"],
      [9, ""],
    ]);
    expect((await separateAssets.load("animation/farm/hen", "skeleton")).findPart("body")).toBeDefined();
    expect((await separateAssets.load("sounds/moo", "audio")).address).toBe("/files/moo.mp3");
    expect(await separateAssets.load("tables/Items")).toBe(separateAssets.get("tables/Items"));
  });

  it("resolves after the call has returned, and loads once for simultaneous requests", async () => {
    const events: string[] = [];
    const both = [separateAssets.load("tables/Items", "json"), separateAssets.load("tables/Items", "json")];
    both[0].then(() => events.push("answer"));
    events.push("call returned");
    const [first, second] = await Promise.all(both);
    expect(events).toEqual(["call returned", "answer"]);
    expect(first).toBe(second);
    expect(read).toEqual(["tables.txt"]);
  });

  it("loads a prefab together with its images", async () => {
    const prefab = await separateAssets.load("prefab/yard/gate", "prefab");
    expect(prefab).toMatchObject({ path: "prefab/yard/gate", data: { name: "gate" } });
    expect(read).toEqual(["ui.txt"]);
    await expect(separateAssets.load("prefab/yard/broken", "prefab")).rejects.toThrow('"prefab/yard/broken"');
  });

  it("prepares images and figures for the renderer, if there is one", async () => {
    const gate = await separateAssets.load("prefab/yard/gate", "prefab");
    for (const hasRenderer of [false, true]) {
      screenReveal.isEnabled = hasRenderer;
      separateAssets.paintAhead(gate);
      separateAssets.paintAhead(["animation/farm/hen", "no picture"]);
      await vi.waitFor(() =>
        expect(prepaintQueue.map(({ path }) => path)).toEqual(
          hasRenderer ? ["animation/farm/hen", "ui/bar"] : [],
        ),
      );
    }
    screenReveal.isEnabled = false;
    prepaintQueue.length = 0;
  });

  it("names the missing asset in its error", async () => {
    await expect(separateAssets.load("prefab/yard/well", "prefab")).rejects.toThrow(
      'no prefab at "prefab/yard/well"',
    );
    await expect(separateAssets.load("ui/bar", "frame", "ja")).rejects.toThrow('no bundle "ja"');
    await expect(separateAssets.load("", "frame")).rejects.toThrow('no frame at ""');
    expect(separateAssets.get("tables/Items", "json")).toBeUndefined();
  });

  it("distinguishes an error within a script from a script that couldn't be loaded", async () => {
    await expect(separateAssets.load("prefab/yard/mistaken", "prefab")).rejects.toThrow("reading 'load'");
    for (const sentence of [
      "Failed to fetch dynamically imported module: http://game/a.js",
      "error loading dynamically imported module: http://game/a.js",
      "Importing a module script failed.",
    ])
      expect(isNetworkError(new TypeError(sentence))).toBe(true);
  });

  it("retries a file that couldn't be read", async () => {
    const content = contents["ui.txt"];
    delete contents["ui.txt"];
    await expect(separateAssets.load("ui/bar", "frame")).rejects.toThrow("cannot read ui.txt");
    contents["ui.txt"] = content;
    await expect(separateAssets.load("ui/bar", "frame")).resolves.toBeDefined();
  });
});

describe("loading several assets", () => {
  it("keeps the order of a list, and counts the loaded assets", async () => {
    const progress: unknown[] = [];
    const [wordTable, items] = await separateAssets.loadAll(["tables/Words", "tables/Items"], "json", {
      progress: (...step) => progress.push(step),
    });
    expect(wordTable.name).toBe("Words");
    expect(items.name).toBe("Items");
    expect(progress).toEqual([
      [1, 2, "tables/Words"],
      [2, 2, "tables/Items"],
    ]);
    await expect(separateAssets.loadAll(["tables/Words", "tables/None"], "json")).rejects.toThrow(
      "tables/None",
    );
  });
});

describe("a language", () => {
  it("replaces other assets with its own", async () => {
    const bundle = await separateAssets.loadBundle("i18n_en");
    const before = getFrame("ui/bar");
    for (const { path, type, id } of bundle.list()) {
      const replaced = (await separateAssets.loadBundle("resources")).find(path, type);
      if (replaced) separateAssets.override(replaced.id, id);
    }
    expect(before.width).toBe(40);
    expect(getFrame("ui/bar").width).toBe(44);
    const frame = await separateAssets.load("ui/bar", "frame");
    expect(frame).toBe(getFrame("ui/bar"));
    expect(await separateAssets.loadSvg(frame.path)).toContain("english bar");
    expect(
      separateAssets
        .findBundleByAsset(separateAssets.getId(frame) ?? "")
        ?.findInfo(separateAssets.getId(frame) ?? "")?.path,
    ).toBe("ui/bar");
  });
});

it("releases an asset with its last use", async () => {
  const table = await separateAssets.load("tables/Items", "json");
  separateAssets.retain(table, 2);
  separateAssets.release(table);
  expect(separateAssets.get("tables/Items")).toBe(table);
  separateAssets.release(table);
  expect(separateAssets.get("tables/Items")).toBeUndefined();
  expect(await separateAssets.load("tables/Items", "json")).not.toBe(table);
});

it("notices an incomplete pack", () => {
  const pack = joinPack({ "2": "zwei", "1": "eins", a: "é中" });
  expect(new Pack(pack).getText("2") + (new Pack(pack).getText("a") ?? "")).toBe("zweié中");
  expect(() => new Pack(pack.slice(0, -1))).toThrow("wrong length");
});

describe("files from other addresses", () => {
  let requestCount = 0;
  const server = createServer((request, response) => {
    requestCount++;
    const [, type, content] = request.url?.split("/") ?? [];
    if (type === "status") response.writeHead(Number(content)).end();
    else response.setHeader("content-type", type === "png" ? "image/png" : "text/plain").end(content);
  });
  let base: string;
  beforeAll(async () => {
    await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
    base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  });
  afterAll(() => server.close());

  it("are cached, measured and cleared", async () => {
    expect(await separateAssets.remote.loadText(`${base}/text/report`)).toBe("report");
    const avatar = await separateAssets.remote.loadFrame(`${base}/png/abc`);
    expect(await separateAssets.remote.loadFrame(`${base}/png/abc`)).toBe(avatar);
    expect(await separateAssets.loadSvg(avatar.path)).toContain("data:image/png;base64,YWJj");
    expect(separateAssets.remote.fileCount).toBe(2);
    expect(separateAssets.remote.totalBytes).toBe(9);
    separateAssets.remote.clear();
    expect(separateAssets.remote.fileCount).toBe(0);
    expect(separateAssets.remote.totalBytes).toBe(0);
  });

  it("name their address in errors", async () => {
    await expect(separateAssets.remote.loadText(`${base}/status/404`)).rejects.toThrow(
      `${base}/status/404 returned status 404`,
    );
    await expect(separateAssets.remote.loadFrame(`${base}/text/x`)).rejects.toThrow("is not an image");
    // An image that the server doesn't have gets a placeholder. Other failures are errors, because the image
    // may load later.
    expect(await separateAssets.loadSvg(`${base}/status/404`)).toBeUndefined();
    await expect(separateAssets.loadSvg("http://127.0.0.1:1/x")).rejects.toThrow("cannot be reached");
    await expect(separateAssets.remote.loadText("file:///etc/hosts")).rejects.toThrow("not a web address");
    await expect(separateAssets.remote.loadText("http://127.0.0.1:1/x")).rejects.toThrow("cannot be reached");
    expect(separateAssets.remote.fileCount).toBe(0);
  });

  it("are requested again some seconds after a failure if they are images that may exist", async () => {
    const time = installFakeClock();
    onTestFinished(time.restore);
    const countRequests = async (status: number) => {
      const address = `${base}/status/${status}`;
      requestCount = 0;
      for (const seconds of [0, 9, 1]) {
        time.advance(seconds * 1000);
        await expect(separateAssets.remote.loadFrame(address)).rejects.toThrow(`returned status ${status}`);
        await separateAssets.loadSvg(address).catch(() => {});
      }
      return requestCount;
    };
    expect(await countRequests(410)).toBe(1);
    expect(await countRequests(503)).toBe(2);
    await expect(separateAssets.loadSvg(`${base}/status/503`)).rejects.toThrow("returned status 503");
  });
});

it.each([
  [
    "numbers of every kind",
    [
      ["ID", "Share", "Gap"],
      [7, 0.1, 1],
      [3, 2, null],
      [-9007199254740991, 1e21, 4],
    ],
  ],
  [
    "texts, lists and records",
    [
      ["Name", "Rewards"],
      ["ID", [[1, 2]]],
      ["", { ID: 1 }],
    ],
  ],
  ["no rows", [["ID", "Name"]]],
  ["anything but a table", { ID: [1, 2] }],
])("a table is the same after packing and unpacking: %s", (_, table) => {
  expect(unpackTable(JSON.parse(JSON.stringify(packTable(table))))).toEqual(table);
});

describe("the game's resources", () => {
  beforeEach(() => openResources(diskFiles));

  it("contain images, figures, tables, sounds and five languages", async () => {
    expect(getFrame("images/kit/button_yellow").slice).toHaveLength(4);
    const texts = ["en", "en_zh", "en_pt", "zh", "zh_tw"].map((name) => `ClientConfig/i18${name}ConfigData`);
    const tables = await assets.loadAll(texts, "json");
    expect(tables.map(({ json }) => (json as unknown[])[1])).toEqual([
      [1, "i18n_1", "Skip"],
      [1, "i18n_1", "跳过"],
      [1, "i18n_1", "Pular"],
      [1, "i18n_1", "跳过"],
      [1, "i18n_1", "跳過"],
    ]);
    expect(await assets.load("sounds/fly_reward", "audio")).toBeDefined();
    expect((await assets.loadBundle("gvg")).find("images/ui/gvg_energy_icon", "frame")).toBeDefined();
  });

  it("show a placeholder for assets without a file", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    await assets.load("ClientConfig/ItemConfigData", "json");
    const drawing = await assets.loadSvg("images/item/item_1");
    expect(drawing).toContain("scale(0.72)");
    expect(warn).toHaveBeenCalledWith('no image at "images/item/item_1", showing a placeholder');
    expect((await assets.load("animation/monster/nobody", "skeleton")).findPart("body")).toBeDefined();
    expect(await assets.load("images/nothing", "frame")).toMatchObject({
      path: "images/nothing",
      width: 100,
    });
    warn.mockRestore();
  });
});

it("reloads a damaged pack without the browser's cache", async () => {
  const whole = joinPack({ Items: "[]" });
  const requests: RequestCache[] = [];
  vi.stubGlobal("fetch", async (_address: string, { cache }: { cache: RequestCache }) => {
    requests.push(cache);
    return new Response(cache === "reload" ? whole : whole.slice(0, -1));
  });
  expect(await new Packs(new WebFiles("http://game/")).readText("tables.txt", "Items")).toBe("[]");
  expect(requests).toEqual(["default", "reload"]);
  vi.unstubAllGlobals();
});

it("waits for a file while the connection is lost, but not for one that the server refuses", async () => {
  vi.useFakeTimers();
  const responses = [undefined, new Response("", { status: 502 }), new Response("here")];
  vi.stubGlobal("fetch", async () => {
    const response = responses.shift();
    if (!response) throw new TypeError("Failed to fetch");
    return response;
  });
  const text = new WebFiles("http://game/").readText("ui.txt");
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await text).toBe("here");
  responses.push(new Response("", { status: 404 }));
  await expect(new WebFiles("http://game/").readText("old.txt")).rejects.toThrow("returned status 404");
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
