/*
 * Checks the base on which the game's modules are built: holders that register modules by name,
 * the boot sequence, settings, mixins, delegation to parts, handlers, IDs and page globals.
 * Modules register themselves in a holder or in `core`, and `Notifier` events then drive their
 * boot hooks and settings. `core`, `Notifier`, `ConfigObject.source` and the globals are shared by
 * the tests, so several tests remove their listeners or put old values back. Errors and warnings
 * are caught by spies on `Log`, whose calls some tests compare.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type CoreServices, core } from "#scripts/client_core/modules/core_module";
import { HandlerAbility } from "#scripts/client_core/modules/handler_ability";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { ModuleBaseClass } from "#scripts/client_core/modules/module_base";
import { CoreModuleGenerate, Generate } from "#scripts/client_core/modules/module_generate";
import { delegateToParts, type Methods } from "#scripts/client_core/modules/parts";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigObject } from "#scripts/client_core/settings/config_object";
import { CoreConfig } from "#scripts/client_core/settings/default_config";

let error: ReturnType<typeof vi.spyOn>;
let warning: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  error = vi.spyOn(Log, "e").mockReturnValue();
  warning = vi.spyOn(Log, "w").mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
});

describe("a module holder", () => {
  it("returns each module by its name, and keeps the first one of a name", () => {
    const holder = new ModuleBaseClass<{ Sound: object }>({ name: "Holder" });
    const sound = {};
    holder.setModule("Sound", sound);
    // Both wrong registrations are reported and otherwise ignored: the first "Sound" stays, and
    // "Nothing" is never stored.
    holder.setModule("Sound", {});
    holder.setModule("Nothing", undefined as unknown as object);
    expect((holder as unknown as { Sound: object }).Sound).toBe(sound);
    expect(holder.getModule("Sound")).toBe(sound);
    expect(error.mock.calls).toEqual([
      ["Holder", "setModule fail, already exist", "Sound"],
      ["Holder", "setModule fail, mod is undefined", "Nothing"],
    ]);
  });

  it("warns about a missing module only once", () => {
    const holders = ["A", "B"].map((name) => new ModuleBaseClass({ name }));
    // With `false`, a missing module gives no warning at all.
    holders[0].getModule("Quiet", false);
    // Four lookups through two holders give one warning, under the name of the holder that asked
    // first. The names already warned about are therefore shared between holders.
    for (const holder of [...holders, ...holders]) holder.getModule("Optional");
    expect(warning.mock.calls).toEqual([["A", "缺少弱依赖模块：", "Optional"]]);
  });
});

it("a generated module class has one instance, whose name is also its tag and its settings key", () => {
  class GroupClass extends CoreModuleGenerate<{ Member: object }>("TestGroup") {}
  const group = GroupClass.initInstance(GroupClass);
  // The third argument is the holder in which the module registers itself. `GroupClass` registers
  // in `core` instead.
  class MemberClass extends Generate("Member", undefined, group) {}
  const member = MemberClass.initInstance(MemberClass);
  expect(MemberClass.initInstance(MemberClass)).toBe(member);
  expect(core.getModule("TestGroup" as keyof CoreServices)).toBe(group);
  expect(group.getModule("Member")).toBe(member);
  expect(member._TAG).toBe("Member");
  expect(member._sysConfigKey).toBe("Member");
  expect(member.getConfig()).toEqual({ name: "Member" });
  // A member adds its tag to its group, so that the group's log switch can reach the member's
  // lines too.
  expect(group._logTags).toEqual(["Member"]);
});

it("the boot calls every module's start hook, then every end hook, even if one fails", () => {
  const steps: string[] = [];
  const failure = new Error("broken");
  // Registers a module in `core` that records its hooks. A broken one records the step before it
  // throws, so the list shows that the hook was called.
  const addModule = (name: string, broken = false) => {
    const step = (text: string) => () => {
      steps.push(`${name} ${text}`);
      if (broken) throw failure;
    };
    core.setModule(name, { onModuleInitStart: step("start"), onModuleInitEnd: step("end") });
  };
  addModule("Broken", true);
  addModule("Sound");
  const listener = { booted: () => steps.push("booted"), failed: vi.fn() };
  Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, listener.booted, listener);
  Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, listener.failed, listener);
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  // A second start signal must change nothing: the expected list has each hook once and a single
  // "booted".
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  // `Notifier` outlives the test, so the listeners have to be removed by their scope.
  Notifier.ignoreScope(listener);
  expect(steps).toEqual(["Broken start", "Sound start", "Broken end", "Sound end", "booted"]);
  // The same error arrives twice, once from the start hook and once from the end hook. Neither
  // keeps "Sound" from being called.
  expect(listener.failed.mock.calls).toEqual([[failure], [failure]]);
});

describe("settings", () => {
  // The source is static and thus seen by each settings object, so the tests put this one back.
  const source = ConfigObject.source;
  afterEach(() => {
    ConfigObject.source = source;
  });

  class SoundClass extends ModuleBaseClass {
    $volume = 5;
    $list = ["a"];
    updates: unknown[][] = [];

    override onFirstUpdateConfig(changed: readonly string[]) {
      this.updates.push(["first", ...changed]);
    }

    override onConfigUpdate(changed: readonly string[]) {
      super.onConfigUpdate(changed);
      this.updates.push([...changed]);
    }
  }

  it("fill the fields that begin with $, report changes, and are reset when no layer names them any more", () => {
    const sound = new SoundClass({ name: "Sound" });
    ConfigObject.source = { Sound: { volume: 7 } };
    // Sets $volume from 5 to 7 and leaves $list alone. The first update calls
    // `onFirstUpdateConfig` and then `onConfigUpdate`, both with ["$volume"].
    Notifier.trigger(FrameEvent.SYS_INIT_CONFIG);
    expect(sound.$volume).toBe(7);
    expect(sound.$list).toEqual(["a"]);
    // This source no longer names the volume, so it falls back from 7 to the 5 of the class. The
    // reset counts as a change and is reported along with $list and $openLog.
    ConfigObject.source = { Sound: { list: [], openLog: false } };
    Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
    expect(sound.$volume).toBe(5);
    expect(sound.$list).toEqual([]);
    expect(sound.updates).toEqual([["first", "$volume"], ["$volume"], ["$volume", "$list", "$openLog"]]);
    // A setting can be asked for with or without its "$".
    expect(sound.isChanged("volume", ["$volume"]) && sound.isChanged("$volume", ["$volume"])).toBe(true);
    // `openLog: false` reaches the logger as level 0 for the module's tag.
    expect(Log.getTagLevel("Sound")).toBe(0);
    Notifier.ignoreScope(sound);
  });

  it("of an object that isn't a module start with its own defaults", () => {
    ConfigObject.source = { FightTestConfig: { effects: 1 } };
    const preset = new ConfigObject() as ConfigObject & Record<string, unknown>;
    // The argument holds defaults, which the source overrides: `effects` is 0 here and 1 there, so
    // 1 wins, while `roles` is named here alone and stays 2.
    preset.initConfig({ FightTestConfig: { effects: 0, roles: 2 } });
    expect(preset.$effects).toBe(1);
    expect(preset.$roles).toBe(2);
    Notifier.ignoreScope(preset);
  });
});

it("adds mixins in the given order, and lets the class override them", () => {
  class First {
    name() {
      return "first";
    }
    only() {
      return this.name();
    }
  }
  class Second {
    name() {
      return "second";
    }
  }
  class Plain extends mixins(First, Second)(class {}) {}
  class Own extends mixins(First, Second)(class {}) {
    override name() {
      return "own";
    }
  }
  // `only` comes from `First`, but it calls `this.name()`, which the later mixin `Second` has
  // replaced.
  expect(new Plain().only()).toBe("second");
  expect(new Own().only()).toBe("own");

  @mixins(First)
  class Decorated {}
  // The decorator adds the methods at run time without changing the declared type, hence the cast.
  expect((new Decorated() as First).only()).toBe("first");
});

it("gives an object the methods of its parts, unless two of them have the same name", () => {
  class Purse {
    private coins = 0;
    earn(coins: number) {
      this.coins += coins;
      return this.coins;
    }
    /**
     * Isn't passed on to the owner, as the check with `in` below shows, although `earn` is.
     */
    clear() {}
  }
  class Player {
    readonly purse = new Purse();
  }
  delegateToParts(Player, { purse: Purse });
  // The methods are added to `Player` at run time, so the cast has to tell the compiler about
  // them.
  const [firstPlayer, secondPlayer] = [new Player(), new Player()] as (Player & Methods<Purse>)[];
  firstPlayer.earn(2);
  expect(firstPlayer.earn(3)).toBe(5);
  // 2 + 3 coins were earned through the player, and the purse itself reports 5. The method
  // therefore runs on the player's own part, and the second player starts from 0.
  expect(firstPlayer.purse.earn(0)).toBe(5);
  expect(secondPlayer.earn(1)).toBe(1);
  expect("clear" in firstPlayer).toBe(false);
  // `Player` already has `earn` from the first call. A clash throws and names the part and the
  // method instead of replacing one silently.
  expect(() => delegateToParts(Player, { purse: Purse })).toThrow("purse.earn");
});

it("keeps handlers by key", () => {
  const module = new HandlerAbility();
  const calls: unknown[] = [];
  // Without a key, a handler goes to a default place, which a call without a key uses. The
  // arguments come as an array and are spread, and a call with an unknown key does nothing.
  module.regHandler((text: string) => calls.push(text));
  module.regHandler((text: string, count: number) => calls.push([text, count]), "key");
  module.callHandler(["a"]);
  module.callHandler(["b", 2], "key");
  module.callHandler(["c"], "none");
  expect(calls).toEqual(["a", ["b", 2]]);
});

it("counts IDs separately for each prefix", () => {
  expect(IDGenerate.getID("a")).toBe(1);
  expect(IDGenerate.getID("a")).toBe(2);
  expect(IDGenerate.getID("b")).toBe(1);
});

it("changes single UI names, and keeps the others", () => {
  CoreConfig.$Load({ UI: { Scene: { MainUIPath: "window" } } });
  // The settings are merged down to the single name: `CanvasPath` keeps its default although the
  // loaded object doesn't mention it.
  expect(core.Config.UI.Scene).toEqual({ MainUIPath: "window", CanvasPath: "Canvas" });
});

// Without a platform, "and" is used. Without a debug mode, "webTest" turns it on and the default
// platform leaves it off. A debug mode set by the page wins in both directions.
it.each([
  [undefined, undefined, "and", false],
  ["webTest", undefined, "webTest", true],
  [undefined, true, "and", true],
  ["webTest", false, "webTest", false],
])("starts with platform %s and debug mode %s as set by the page", async (platform, debug, word, on) => {
  vi.spyOn(console, "info").mockReturnValue();
  const before = { $platform, DEBUG_MODEL, $Global };
  Object.assign(globalThis, { $platform: platform, DEBUG_MODEL: debug, $Global: undefined });
  // The module does its work while it loads, so the cached copy has to be dropped. Otherwise the
  // import would run nothing after the first case.
  vi.resetModules();
  await import("#scripts/client_core/modules/macro");
  const after = [$platform, DEBUG_MODEL, $Global];
  // Restored before the check, so that a failing case can't leave its globals to later tests.
  Object.assign(globalThis, before);
  expect(after).toEqual([word, on, {}]);
});
