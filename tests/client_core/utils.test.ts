import { afterEach, describe, expect, it, vi } from "vitest";
import { ComUtils, ComUtilsAbility } from "#scripts/client_core/modules/com_utils";
import { core } from "#scripts/client_core/modules/core_module";
import { GameMap } from "#scripts/entity/game_map";
import "#scripts/client_core/debug/debug";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import "#scripts/client_core/modules/js_extents";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { Log } from "#scripts/client_core/reports/log";

afterEach(() => {
  DEBUG_MODEL = false;
  vi.restoreAllMocks();
});

it("names objects for the log", () => {
  const brokenValue = {
    get _TAG() {
      throw new Error("gone");
    },
  };
  const names = [{ _TAG: "[A]", name: "a" }, { name: "b" }, {}, undefined, brokenValue];
  expect(names.map((object) => ComUtils.getName(object))).toEqual([
    "[A]",
    "b",
    "unknow",
    "unknow",
    "unknow<error>",
  ]);
});

it("follows a path, and reports where it ends too early", () => {
  const warning = vi.spyOn(Log, "w").mockReturnValue();
  const data = { bag: { count: 0, items: ["sword"] } };
  expect(ComUtils.getDataByPaths(data, ["bag", "", "items", 0])).toBe("sword");
  expect(ComUtils.getDataByPaths(data, ["bag", "count"])).toBe(0);
  expect(ComUtils.getDataByPaths(data, ["bag", "count", "x"], false)).toBeUndefined();
  expect(warning).not.toHaveBeenCalled();
  expect(ComUtils.getDataByPaths(data, ["bag", "count", "x"])).toBeUndefined();
  expect(warning.mock.calls).toEqual([["ComUtilsAbility", "getDataByPaths fail:", 2, ["bag", "count", "x"]]]);
});

describe("addresses", () => {
  it("encode text that a player has typed, so that it stays one value", () => {
    const query = ComUtils.jsonToQuery({ inviteName: "Ann & Bo+#1", shareId: 7 });
    expect(query).toBe("inviteName=Ann%20%26%20Bo%2B%231&shareId=7");
    expect(Object.fromEntries(new URLSearchParams(query))).toEqual({
      inviteName: "Ann & Bo+#1",
      shareId: "7",
    });
    expect(ComUtils.jsonToQuery(undefined)).toBe("");
    expect(ComUtils.dataToUrlStr({})).toBe("");
  });

  it("are joined with a single slash", () => {
    for (const [base, path] of [
      ["http://x", "a/b"],
      ["http://x/", "/a/b"],
    ]) {
      expect(ComUtils.urlPathJoin(base, path)).toBe("http://x/a/b");
    }
  });
});

it("draws whole numbers including both limits", () => {
  const drawn = new Set(Array.from({ length: 300 }, () => ComUtils.getRandomInt(1, 3)));
  expect([...drawn].sort()).toEqual([1, 2, 3]);
});

it("compares numbers, and puts true first", () => {
  expect(ComUtils.compareInt(1, 9)).toBe(-1);
  expect(ComUtils.compareInt(9, 1)).toBe(1);
  expect(ComUtils.compareInt(2, 2)).toBe(0);
  expect([false, true, false].sort(ComUtils.compareBool)).toEqual([true, false, false]);
});

it("copies records at every depth, even circular ones", () => {
  const source = { list: [{ a: 1 }], self: undefined as unknown };
  source.self = source;
  const copy = ComUtils.deepCopy(source);
  expect(copy.list).toEqual([{ a: 1 }]);
  expect(copy.list[0]).not.toBe(source.list[0]);
  expect(copy.self).toBe(copy);
});

it("formats times and texts", () => {
  expect([0, 3725.9, 360000].map((time) => ComUtils.getFormatTime(time))).toEqual([
    "00:00:00",
    "01:02:05",
    "100:00:00",
  ]);
  expect("{1} of {0}, {0} {2}".vk_format("$&", 2)).toBe("2 of $&, $& {2}");
  expect("abc".vk_cut(3, "...")).toBe("abc");
  expect("abcd".vk_cut(3, "...")).toBe("abc...");
  expect("🍡🍡🍡".vk_cut(2)).toBe("🍡🍡");
});

it("distinguishes the maps of the player's record from other objects", () => {
  const found = [new GameMap(), new Map(), { _dirtys: 1 }, null].map((value) =>
    ComUtils.isGameObjectMap(value),
  );
  expect(found).toEqual([true, false, false, false]);
});

it("calculates MD5 hashes, and decodes Base64", () => {
  expect(EncodeDecode.hex_md5("é")).toBe("66ddcd97cfdeabb2f6fb8a999b4bc76f");
  expect(EncodeDecode.hex_md5("abc")).toBe("900150983cd24fb0d6963f7d28e17f72");
  expect([...EncodeDecode.base64Decode("AP+A")]).toEqual([0, 255, 128]);
});

it("keeps debug counters, but only in debug mode", () => {
  ComUtils.debugCount("obs");
  DEBUG_MODEL = true;
  vi.spyOn(console, "log").mockReturnValue();
  ComUtils.debugCount("obs", 3);
  ComUtils.debugCount("obs", -1, true);
  expect(core.Debug.getCount("obs")).toBe(2);
  ComUtils.debugCountClear("obs");
  expect(core.Debug.getCount("obs")).toBe(0);
});

it("passes its methods, and those mixed into it, to another class", () => {
  class Util extends mixins(ComUtilsAbility)(class {}) {}
  expect(new Util().formatCycleKey(1, 1010)).toBe("1_1010");
  expect(new Util().isString("")).toBe(true);
});
