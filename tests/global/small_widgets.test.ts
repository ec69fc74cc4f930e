import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { component, getComponentName } from "#engine/component";
import { game } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { instantiate, Prefab } from "#engine/prefab";
import { touches } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { Label } from "#engine/widgets/label";
import { Particles } from "#engine/widgets/particles";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { scrollArea } from "#kit/windows";
import "#scripts/client_core/main";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PoolManager } from "#scripts/global/lists/pool_manager";
import { ScrollComponent } from "#scripts/global/lists/scroll_component";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { CountDownType, CountdownComp } from "#scripts/global/widgets/com_countdown";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";
import { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { ShakeAnim } from "#scripts/global/widgets/shake_anim";
import { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { addPrefabs, openEmptyScene, play } from "../client_core/test_scene";

let node: Node;
/** The server's time, in seconds. */
let now: number;

function advanceSeconds(count: number) {
  for (let i = 0; i < count; i++) {
    now++;
    game.step(1);
  }
}

beforeEach(() => {
  node = openEmptyScene().window.addChild(new Node("node"));
  node.setSize(100, 100);
  now = 1000;
  vi.spyOn(ServerTime, "getServerTime").mockImplementation(() => now);
});

afterEach(() => vi.restoreAllMocks());

describe("countdowns", () => {
  it.each([
    [3725, "i18n_858(1Hours)"],
    [300, "i18n_858(05:00)"],
    [59, "i18n_858(00:59)"],
  ])("with %s seconds left the label shows %s", (left, text) => {
    vi.spyOn(I18N, "getCfgString").mockImplementation((key) => (key === "i18n_732" ? "Hours" : key));
    const label = node.addComponent(Label);
    node.addComponent(CountdownComp).init(CountDownType.Dungeon, now + left, "i18n_858");
    expect(label.wording).toBe(text);
  });

  it("reports its type once when it ends, and can be restarted by the listener", () => {
    const countdown = node.addComponent(CountdownComp);
    const over = vi.fn(() => over.mock.calls.length === 1 && countdown.init(2, now + 3, "i18n_858"));
    Notifier.listen(GameEventType.COUNT_DOWN_OVER, over, node);
    countdown.init(CountDownType.GuildBoss, now + 2, "i18n_858");
    advanceSeconds(9);
    expect(over.mock.calls).toEqual([[2], [2]]);
    Notifier.ignoreScope(node);
  });

  it.each([
    ["stops the countdown", [3, 2, 1, 0], 3, true],
    ["doesn't stop it", [3, 2, 1, 0], 3, false],
    ["is set too late", [-5], -5, false],
  ])("a callback that %s is called with %o", (_, argument, remainingSeconds, stops) => {
    const countdown = node.addComponent(CommonCountdown);
    const calls: number[] = [];
    countdown.init(now + remainingSeconds, (rest) => {
      calls.push(rest);
      if (stops && rest <= 0) countdown.stop();
    });
    advanceSeconds(9);
    expect(calls).toEqual(argument);
  });

  it("a new countdown replaces the previous one", () => {
    const first = vi.fn();
    const second = vi.fn();
    const countdown = node.addComponent(CommonCountdown);
    countdown.init(now + 9, first);
    countdown.init(now + 1, second);
    advanceSeconds(5);
    expect(first).toHaveBeenCalledTimes(1);
    expect(second.mock.calls).toEqual([[1], [0]]);
  });
});

describe("a button that can be held down", () => {
  it("acts once for a tap, and repeatedly while it is held", () => {
    const oneCall = vi.fn();
    const endCall = vi.fn();
    const button = node.addComponent(TouchCountNode);
    button.setParams({ interval: 0.1, delay: 0.4, oneCall, endCall });
    touches.tap(node);
    expect(oneCall).toHaveBeenCalledTimes(1);
    expect(endCall.mock.calls).toEqual([[1]]);
    touches.start(1, 0, 0);
    for (let i = 0; i < 10; i++) game.step(0.1);
    touches.end(1, 0, 0);
    game.step(1);
    // The calls come immediately, and then every 0.1 s from 0.4 s to 1 s.
    expect(oneCall).toHaveBeenCalledTimes(1 + 8);
    expect(endCall.mock.calls.at(-1)).toEqual([8]);
  });

  it("buys nothing with a tap that was meant for a node on top of it", () => {
    node.addComponent(Button).pays = true;
    const oneCall = vi.fn();
    node.addComponent(TouchCountNode).setParams({ oneCall });
    const over = node.parent?.addChild(new Node("over")) as Node;
    over.on(NodeEvent.touchEnd, () => over.destroy());
    touches.tap(over);
    touches.tap(node);
    expect(oneCall).not.toHaveBeenCalled();
  });

  it("stops on request, and when it is disabled or hidden", () => {
    const endCall = vi.fn();
    const button = node.addComponent(TouchCountNode);
    const oneCall = vi.fn(() => button.onBtnTouchEnd());
    button.setParams({ oneCall, endCall });
    touches.start(1, 0, 0);
    game.step(2);
    expect(oneCall).toHaveBeenCalledTimes(1);
    expect(endCall.mock.calls).toEqual([[1]]);
    oneCall.mockImplementation(() => {});
    touches.start(2, 0, 0);
    button.setAvailable(false, true);
    touches.start(3, 0, 0);
    expect(oneCall).toHaveBeenCalledTimes(2);
    expect(endCall).toHaveBeenCalledTimes(2);
    button.setAvailable(true, false);
    touches.start(4, 0, 0);
    node.active = false;
    game.step(2);
    expect(oneCall).toHaveBeenCalledTimes(3);
    expect(endCall).toHaveBeenCalledTimes(3);
  });
});

describe("small animations", () => {
  it("breathing and shaking restore a node, even if it was moved in the meantime", () => {
    node.scale = 0.8;
    const breath = node.addComponent(BreatheAnim);
    const shake = node.addComponent(ShakeAnim);
    breath.play();
    shake.play(10, 0.3, 15);
    const positions = new Set<number>();
    for (let i = 0; i < 20; i++) {
      game.step(1 / 60);
      positions.add(Math.round(node.x));
    }
    expect(positions.size).toBeGreaterThan(4);
    expect(node.scale).toBeGreaterThan(0.8);
    shake.play(10, 0.3, 15);
    game.step(1 / 60);
    node.x += 50;
    breath.stop();
    game.step(1);
    expect(node.x).toBe(50);
    expect(node.scale).toBe(0.8);
  });

  it("a reward has a single glow behind its image, in the requested color", () => {
    node.addChild(new Node("icon"));
    const hand = vi.fn((glow: GlowRotateAnim) => {
      glow.loadFalse = false;
      glow.play("glow_color_red5e");
    });
    GlowRotateAnim.createGlow(node);
    const [glow] = node.children;
    expect(glow.active).toBe(false);
    GlowRotateAnim.createGlow(node, hand);
    expect(glow.active).toBe(true);
    expect(glow.getComponent(Sprite)?.color).toEqual(palette.red);
    expect(node.children.length).toBe(2);
    game.step(1);
    expect(glow.angle).not.toBe(0);
  });

  it("fireworks throw the requested number of pieces", () => {
    const fireworks = node.addComponent(GravityComp);
    fireworks.setCount("2:4;3:3;0:0");
    fireworks.create({ x: 10, y: 20 });
    const countFlying = () =>
      node
        .getComponentsInChildren(Particles)
        .reduce((sum, { liveParticles }) => sum + liveParticles.length, 0);
    expect([5, 6, 7]).toContain(countFlying());
    fireworks.stop();
    expect(countFlying()).toBe(0);
  });
});

describe("pools", () => {
  it("return undefined until their prefab has loaded, and then as many nodes as needed", async () => {
    addPrefabs({ "prefab/test/bullet": { name: "bullet" } });
    const pool = PoolManager.createPoolByName("bullets", "prefab/test/bullet", 2);
    expect(pool.get()).toBeUndefined();
    await vi.waitUntil(async () => {
      await play(0.1);
      return pool.size === 2;
    });
    const takenNodes = [pool.get(), pool.get(), pool.get()];
    expect(new Set(takenNodes.map((takenNode) => takenNode?.name))).toEqual(new Set(["bullet"]));
    expect(new Set(takenNodes).size).toBe(3);
    node.addChild(takenNodes[0] as Node);
    pool.put(takenNodes[0]);
    pool.put(takenNodes[0]);
    takenNodes[1]?.destroy();
    pool.put(takenNodes[1]);
    expect(pool.size).toBe(1);
    expect(node.children).toEqual([]);
    expect(PoolManager.createPoolByName("bullets", "prefab/test/bullet", 2)).toBe(pool);
    PoolManager.delPoolByName("bullets");
    expect(takenNodes[0]?.isValid).toBe(false);
  });
});

describe("cells", () => {
  const shownValues: unknown[] = [];

  @component("test_item")
  class TestItem extends CommonTableCell {
    static resPath = "prefab/test/item";
    numH = 120;
    initData(entry: unknown) {
      shownValues.push(entry);
    }
  }

  const ITEM = getComponentName(TestItem);

  class TestRow extends CommonTableCell {
    override readonly item_name = ITEM;
  }

  beforeEach(() => {
    shownValues.length = 0;
  });

  it("of a row show all entries, even if the row changed while they were loading and hidden", async () => {
    addPrefabs({ "prefab/test/item": { name: "test_item" } });
    const cell = node.addComponent(TestRow);
    const update = (row: unknown[]) => cell.updateView(0, row, {} as CommonTableView);
    update([1, 2, 3]);
    update([4, 5]);
    node.active = false;
    await vi.waitUntil(async () => {
      await play(0.1);
      return AssetsLoader.getRes(TestItem.resPath, "prefab");
    });
    await play(0.1);
    expect(shownValues).toEqual([]);
    node.active = true;
    expect(new Set(shownValues)).toEqual(new Set([4, 5]));
    update([6]);
    expect(node.children.map((item) => item.active)).toEqual([true, false]);
  });

  it("of several kinds are placed below each other, each with its own height", () => {
    const area = node.addChild(instantiate(scrollArea("list", { width: 400, height: 300 })));
    const list = area.addComponent(ScrollComponent);
    list.prefabDic = {
      0: { itemPrefab: new Prefab({ name: "title", height: 60 }), itemScript: "common_table_cell" },
      1: { itemPrefab: new Prefab({ name: "row", height: 100 }), itemScript: ITEM },
    };
    for (const kind of [0, 1, 1, 1]) list.createCellOne(`data ${kind}`, kind);
    list.createCellAll();
    const content = area.find("view.content") as Node;
    expect(content.height).toBe(60 + 3 * 120);
    expect(content.children.map(({ y }) => y)).toEqual([-30, -110, -230, -350]);
    expect(shownValues[0]).toEqual({ itemData: "data 1" });
    list.moveToIndex(1);
    expect(content.y).toBe(150 + 60);
    list.resetData();
    expect(content.children).toEqual([]);
    expect(content.height).toBe(0);
  });
});
