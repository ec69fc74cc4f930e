/*
 * Tests settings that change screens and figures at run time. A remote change is stored under the
 * registered name of a screen class, activeConfig applies it to the class, and the screens created
 * afterwards show it. The tests therefore compare screens from before and after a change. Another
 * test checks which fields a change may not touch, and the last group covers the step length of
 * skeletons and the text of their errors.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { component } from "#engine/component";
import { parseFigure } from "#engine/figures/figure";
import { Node } from "#engine/node";
import { Prefab } from "#engine/prefab";
import "#engine/widgets/all";
import { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { obs } from "#scripts/client_core/binding/obs_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ConfigObject } from "#scripts/client_core/settings/config_object";
import "#scripts/client_core/assets/skeleton_extend";
import { RegisterUIProps } from "#scripts/client_core/screens/ui_props_comp";
import { UIPropsUpdater } from "#scripts/client_core/screens/ui_props_update";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

afterEach(() => vi.restoreAllMocks());

describe("a screen class", () => {
  @component("changed_base")
  class ChangedBase extends BaseView {
    /**
     * With declare, no field is created on the instance; an undefined one would hide the default
     * value that RegisterUIProps supplies.
     */
    declare coverFight?: boolean;
  }

  // Two flags are on and one is off, so a binding that is moved to "third" can be recognized by
  // its hidden node.
  const follows = { first: true, second: true, third: false };

  @component("changed_screen")
  class ChangedScreen extends ChangedBase {
    static resPath = "prefab/old";
    mask = 204;
    @ncg("title") title: Node;
    @ncg("first") @obs(follows, "first") first: Node;
    @ncg("second") @obs(follows, "second") second: Node;
  }

  const children = ["title", "new_title", "first", "second"].map((name) => ({ name }));
  const openScreen = () =>
    UIUtils.instantiate(new Prefab({ name: "screen", children }), "changed_screen").getComponent(
      ChangedScreen,
    ) as ChangedScreen;

  it("gives its screens default values that they can override", () => {
    RegisterUIProps(ChangedBase, { coverFight: true });
    @component("uncovering_screen")
    class Uncovering extends ChangedBase {
      /**
       * A real field, set on each instance, which wins over the registered default.
       */
      override coverFight = false;
    }
    expect(openScreen().coverFight).toBe(true);
    expect(UIUtils.addScriptComponent(new Node(), Uncovering).coverFight).toBe(false);
  });

  it("can be changed remotely, once for each change", () => {
    const before = openScreen();
    // Changes one thing of each kind: path, node, binding and property. replaceIdx counts from 0,
    // so 1 stands for the binding of "second", and "first" keeps its own.
    const change = {
      resPath: "prefab/new",
      nodeConfig: { title: "new_title" },
      obsConfig: { config: [{ name: "second", source: follows, key: "third", replaceIdx: 1 }] },
      uiProps: { mask: 100 },
    };
    ConfigObject.source = { UIPropsUpdater: { updateConfig: { changed_screen: change } } };
    // The updater takes the changes from ConfigObject when it is notified, so the source has to be
    // set first.
    Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
    const firstId = UIPropsUpdater.updateIds.changed_screen;
    const log = vi.spyOn(Log, "i");
    // The second call finds the change already applied and logs nothing.
    for (let time = 0; time < 2; time++) UIPropsUpdater.activeConfig(ChangedScreen, "changed_screen");
    expect(log.mock.calls.filter(([, text]) => text === "activeConfig ")).toHaveLength(1);

    const after = openScreen();
    // The screen that was already open keeps its node, value and binding.
    expect(before.title.name).toBe("title");
    expect(before.mask).toBe(204);
    expect(before.second.active).toBe(true);
    expect(after.title.name).toBe("new_title");
    expect(after.mask).toBe(100);
    expect(after.second.active).toBe(false);
    expect(after.first.active).toBe(true);
    expect(after.resPath).toBe("prefab/new");

    // A later change gets a higher number, which makes activeConfig apply it. It adds to the
    // earlier one: the mask becomes 50 and the title stays "new_title".
    UIPropsUpdater.addConfig("changed_screen", { uiProps: { mask: 50 } });
    expect(UIPropsUpdater.updateIds.changed_screen).toBeGreaterThan(firstId);
    UIPropsUpdater.activeConfig(ChangedScreen, "changed_screen");
    expect(openScreen().mask).toBe(50);
    expect(openScreen().title.name).toBe("new_title");
  });
});

it("a remote change can't replace the methods of a screen", () => {
  const error = vi.spyOn(Log, "e").mockReturnValue();
  @component("guarded_screen")
  class GuardedScreen extends BaseView {
    speed = 1;
  }
  // Parsed from text because JSON.parse makes "__proto__" an ordinary key, whereas in an object
  // literal it would set the prototype.
  const fields = '{"init": 1, "isAlive": 1, "__proto__": {"speed": 9}, "speed": 2}';
  UIPropsUpdater.addConfig("guarded_screen", {
    uiProps: JSON.parse(fields),
    nodeConfig: { start: "", params: JSON.parse(fields) },
  });
  UIPropsUpdater.activeConfig(GuardedScreen, "guarded_screen");
  const screen = UIUtils.addScriptComponent(new Node(), GuardedScreen);
  // The value is 2 from the plain field, not 9 from inside "__proto__".
  expect(screen.speed).toBe(2);
  expect(typeof screen.init).toBe("function");
  expect(typeof screen.start).toBe("function");
  expect(screen.isAlive).toBe(true);
  // The fields of nodeConfig are refused first, including those within params, then the ones of
  // uiProps. speed is accepted in both and therefore not listed.
  expect(error.mock.calls.map(([, , field]) => field)).toEqual([
    ...["start", "init", "isAlive", "__proto__"],
    ...["init", "isAlive", "__proto__"],
  ]);
});

describe("a figure", () => {
  // The node is in no scene, so the skeleton moves only when a test calls update or advance.
  const playSkeleton = () => {
    const skeleton = new Node("hero").addComponent(Skeleton);
    skeleton.play("stand", { loop: true });
    return skeleton;
  };

  it("advances in steps of the configured length, whatever the frame rate is", () => {
    const interval = SystemInfo.spineCustomInterval;
    SystemInfo.spineCustomInterval = 0.05;
    const skeleton = playSkeleton();
    // Time is collected until it fills a step of 0.05 s, and the rest is carried over. Four frames
    // give 0.064 s, so one step and a rest of 0.014 s; three more make 0.062 s, the second step.
    // The last frame brings 0.212 s, which is four steps at once, from 0.1 to 0.3.
    const times = [0.016, 0.016, 0.016, 0.016, 0.016, 0.016, 0.016, 0.2].map((seconds) => {
      skeleton.update(seconds);
      return Number(skeleton.current?.time.toFixed(3));
    });
    expect(times).toEqual([0, 0, 0, 0.05, 0.05, 0.05, 0.1, 0.3]);
    // With this switched off, update leaves the time unchanged however much has passed.
    skeleton._updateLogic$ = false;
    skeleton.update(1);
    expect(skeleton.current?.time).toBeCloseTo(0.3);
    // The interval is shared by all skeletons, so the previous value is put back.
    SystemInfo.spineCustomInterval = interval;
  });

  it("is named in an error that it causes", () => {
    const skeleton = playSkeleton();
    skeleton.data = parseFigure("<svg/>", "animation/gloop/dollop");
    // advance redraws the figure, so the failure passes through it and gets the figure's path in
    // front of its message.
    vi.spyOn(skeleton, "redraw").mockImplementation(() => {
      throw new Error("no bone");
    });
    expect(() => skeleton.advance(0.1)).toThrow("【animation/gloop/dollop】 no bone");
  });
});
