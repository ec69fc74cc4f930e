/*
 * Checks the logger: the format of its lines, the hiding of secrets, the levels, and the
 * differences between debug and release mode. Each test gets a new `Logger` whose output functions
 * write to `printed`, so what would reach the console can be compared. The last test uses the
 * shared `Log` instead, because that is what modules set their levels on.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { Log, LogAbility, Logger, LogLevel } from "#scripts/client_core/reports/log";

let log: Logger;
let printed: [level: string, line: string][];

beforeEach(() => {
  DEBUG_MODEL = true;
  log = new Logger();
  printed = [];
  // The index of a function is its level, from errors at 0 to debug lines at 3.
  log.logFuncs = ["error", "warn", "info", "plain"].map((name) => (line) => printed.push([name, line]));
});

afterEach(() => {
  DEBUG_MODEL = false;
  vi.restoreAllMocks();
});

describe("a line", () => {
  it("has its level, the local time with unpadded milliseconds, and the arguments", () => {
    // Built from local time, where month 0 is January, so the result doesn't depend on the time
    // zone.
    const time = installFakeClock(new Date(2026, 0, 2, 9, 5, 3, 7).getTime());
    log.d("[TCPClient]", "start", 3);
    time.restore();
    expect(printed).toEqual([["plain", "【D】【09:05:03:7】 [TCPClient] start 3"]]);
  });

  it("shows every kind of value", () => {
    const cycle: Record<string, unknown> = { list: [1, "a"] };
    // `JSON.stringify` throws on a cycle, so such values are written in a second format, without
    // quotes. It stops after a fixed depth and then shows type names such as "$Array".
    cycle.self = cycle;
    const many = Object.fromEntries(Array.from({ length: 60 }, (_, i) => [`k${i}`, i]));
    expect(log.dump(null, undefined, true, { a: [1] }, () => 1)).toBe(
      ' null undefined true {"a":[1]} $function',
    );
    expect(log.dump(cycle)).toBe(` {${"list:[1,a,],self:{".repeat(4)}list:$Array,self:$Object,},},},},}`);
    // The cycle forces the second format, which breaks off with "..." after 52 of the 60 keys.
    expect(log.dump({ ...many, cycle }).match(/k\d+:/g)).toHaveLength(52);
    expect(log.dump({ ...many, cycle })).toMatch(/\.\.\.}$/);
    const error = new RangeError("too far");
    expect(log.dump(error)).toBe(` RangeError\ntoo far\n${error.stack}`);
    // The tag may even be an object that can't be converted to a string.
    log.e(Object.assign(Object.create(null), { a: 1 }));
    expect(printed[0][1]).toMatch(/ {"a":1}$/);
  });
});

it("hides the tokens and passwords of a record, however it is written", () => {
  const login: Record<string, unknown> = {
    userId: 7,
    token: "s3cret",
    info: { jwttoken: "s3cret", userPwd: 123456 },
  };
  expect(log.dump(login)).toBe(' {"userId":7,"token":"***","info":{"jwttoken":"***","userPwd":"***"}}');
  // The cycle switches to the second format, which has to hide the same fields.
  login.self = login;
  expect(log.dump(login)).not.toContain("s3cret");
});

describe("release mode", () => {
  it("prints only errors, and passes everything except info lines to the hook", () => {
    DEBUG_MODEL = false;
    const events: unknown[][] = [];
    log.setCustomFunc((args) => events.push(args));
    log.d("[A]", 1);
    log.i("[A]", 2);
    log.w("[A]", 3);
    log.e("[A]", 4);
    expect(events).toEqual([
      ["[A]", 1],
      ["[A]", 3],
      ["[A]", 4],
    ]);
    expect(printed).toEqual([["error", expect.stringMatching(/^【E】.* \[A\] 4$/)]]);
    // Tags aren't remembered in release mode.
    expect(log.tagLevels.size).toBe(0);
  });

  it("continues if the hook fails", () => {
    vi.spyOn(console, "error").mockReturnValue();
    log.setCustomFunc(() => {
      throw new Error("host gone");
    });
    // The line must still be printed although the hook throws.
    log.e("[A]", "still here");
    expect(printed).toHaveLength(1);
  });
});

describe("levels", () => {
  it("apply the stricter one of the global and the tag's level", () => {
    // Global Warn drops the debug line of "[A]" despite its own, looser level. "[ViewFactory]" is
    // allowed by the global level but held to Error by its tag. The warning of "[A]" passes both.
    log.setLevel(LogLevel.Warn);
    log.setTagLevel("[A]", LogLevel.Debug);
    log.setTagLevel("%[View", LogLevel.Error);
    log.i("[other]");
    log.d("[A]");
    log.w("[ViewFactory]");
    expect(printed).toEqual([]);
    log.w("[A]");
    expect(printed).toHaveLength(1);
  });

  // A "%" in front matches tags that begin with the rest, and one at the end matches tags that end
  // with it, the reverse of SQL's LIKE. With both, the rest may stand anywhere.
  it.each([
    ["%[View", "[ViewFactory]", "x[View"],
    ["View]%", "[MyView]", "[View]x"],
    ["%View%", "[MyViewFactory]", "[Vie]"],
  ])("apply to the tags that match %s", (pattern, match, other) => {
    log.setTagLevel(pattern, LogLevel.Warn);
    expect(log.getTagLevel(match)).toBe(LogLevel.Warn);
    expect(log.getTagLevel(other)).toBeUndefined();
  });

  it("can be forced for a tag, so that its lines are visible in a quiet console", () => {
    log.setLevel(LogLevel.Error);
    // A forced level replaces that of the line, so this debug line is printed as an error and
    // passes the quiet global level. -1 removes it.
    log.setTagForceLevel("[A]", LogLevel.Error);
    log.d("[A]", "seen");
    log.d("[B]", "not seen");
    log.setTagForceLevel("[A]", -1);
    log.d("[A]", "not seen");
    expect(printed).toEqual([["error", expect.stringMatching(/^【E】.* \[A\] seen$/)]]);
  });

  it("wrap around at both ends", () => {
    // A new logger in debug mode starts at Debug, so one step up wraps to Error, and one step down
    // returns.
    log.promote();
    expect(log.getLevelText()).toBe("Error");
    log.demote();
    expect(log.getLevelText()).toBe("Debug");
  });

  it("are remembered for tags, not for messages", () => {
    // At 25 characters, the first argument is taken for a message and not stored. Setting a level
    // for another tag of that length raises the limit, so the same text then counts as a tag.
    const long = "x".repeat(25);
    log.d("[A]");
    log.d(long);
    expect([...log.tagLevels.keys()]).toEqual(["[A]"]);
    log.setTagLevel("y".repeat(25));
    log.d(long);
    expect(log.tagLevels.has(long)).toBe(true);
  });
});

it("a module mutes its own lines together with those of its members", () => {
  const module = new LogAbility();
  module._TAG = "Group";
  module.addIncludeTags(["Member", "Other"]);
  module.addIncludeTags("Member");
  expect(module._logTags).toEqual(["Member", "Other"]);
  // Sets the level of the module's own tag and of its members to Error; `true` sets them to Debug.
  module.updateLog(false);
  expect(["Group", "Member"].map((tag) => Log.getTagLevel(tag))).toEqual([LogLevel.Error, LogLevel.Error]);
  module.updateLog(true);
  expect(Log.getTagLevel("Other")).toBe(LogLevel.Debug);
});
