import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import { game as engine } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { touches } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { loadingTracker } from "#scripts/client_core/screens/loading_tracker";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import type { BoxOptions } from "#scripts/global/windows/game_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { findNodeAt, getTextAt } from "../support/screen_contents";
import "#scripts/global/widgets/shared_widgets";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;

beforeEach(async () => {
  game = await openGame();
  ViewFactory.closeAllWindow();
});

const getWindows = (name: string) =>
  ViewFactory.findView(name).flatMap((proxy) => (proxy.getMainComp() as unknown as BaseWindow) ?? []);

/** Adds a node behind all windows. Returns a mock that is called when the node is touched. */
function mockTouchesBelow() {
  const touched = vi.fn();
  const scenery = new Node("scenery");
  scenery.setSize(720, 1280);
  scenery.on(NodeEvent.touchEnd, touched);
  game.roots.window.parent?.addChild(scenery, 0);
  return touched;
}

it.each<[name: ComponentName, button: string, param?: object]>([
  ["msg_box_window", "window.right:but", { showCancel: true, btns: [{ content: "" }, { content: "" }] }],
  ["select_reward_window", "windowNode.sure_btn", { boxCfg: { rewards: [] } }],
  ["mail_detail_window", "window.btn_del", new GameEntity.GameMail()],
  ["personal_artifact_window", "windowNode.buttons.btn_unequip"],
])("%s: a tap that was meant for a removed node doesn't press %s", async (name, path, param) => {
  const window = await game.openWindow<BaseWindow>(name, param);
  const button = findNodeAt(window, path);
  const clicked = vi.fn();
  button.on("click", clicked);
  for (let up: Node | undefined = button; up; up = up.parent) up.active = true;
  // Wait until the other buttons in the row have moved aside.
  await game.play(0.1);
  const { x, y, width, height } = button.worldBox;
  const before = window.node.addChild(new Node("before"));
  Object.assign(before, window.node.toLocal(x + width / 2, y + height / 2));
  before.on(NodeEvent.touchEnd, () => {});
  game.tap(before);
  before.destroy();
  game.tap(button);
  expect(clicked).not.toHaveBeenCalled();
  await game.play(1.1);
  game.tap(button);
  expect(clicked).toHaveBeenCalledOnce();
});

describe("the message box", () => {
  const getCaptions = (box: BaseWindow) =>
    ["left", "right", "sure"]
      .filter((side) => findNodeAt(box, `window.${side}:but`).active)
      .map((side) => getTextAt(box, `window.${side}:but.face.label:lab`));
  const press = (box: BaseWindow, side: string) => game.tap(findNodeAt(box, `window.${side}:but`));

  it.each<[options: BoxOptions, shown: string[], side: string, answer?: object]>([
    [{}, ["Confirm"], "right", { confirm: true, cancel: false }],
    [{ showCancel: true }, ["Cancel", "Confirm"], "left", { confirm: false, cancel: true }],
    [{ showCancel: true, confirmText: "i18n_691", cancelText: "i18n_690" }, ["Restart", "Retry"], "right"],
    [{ showCancel: true, isRedSureBtn: true }, ["Cancel", "Confirm"], "sure"],
  ])("with %o shows %o, and %s responds", async (options, shownTexts, side, response = { confirm: true }) => {
    const callback = vi.fn(() => expect(getWindows("msg_box_window")).toEqual([]));
    GF.msgBox({ ...options, callback });
    const box = await game.findWindow<BaseWindow>("msg_box_window");
    expect(getTextAt(box, "window.ribbon.title:lab")).toBe("Reminder");
    expect(getCaptions(box)).toEqual(shownTexts);
    const button = findNodeAt(box, `window.${side}:but`).getComponent(Button);
    button?.click();
    button?.click();
    expect(callback.mock.calls).toEqual([[expect.objectContaining(response)]]);
  });

  it("shows its buttons from left to right, and calls the handler of the pressed one", async () => {
    const onClose = vi.fn();
    const right = vi.fn();
    const btns = [
      { content: "i18n_136", callback: onClose },
      { content: "i18n_27", callback: right },
    ];
    const open = () => game.openWindow<BaseWindow>("msg_box_window", { title: "i18n_370", btns });
    const box = await open();
    expect(getTextAt(box, "window.ribbon.title:lab")).toBe("Age Rating Notice");
    expect(getCaptions(box)).toEqual(["Cancel", "OK"]);
    press(box, "left");
    press(await open(), "right");
    expect(onClose).toHaveBeenCalledTimes(1);
    expect(right).toHaveBeenCalledTimes(1);
  });

  it("shows all questions that are asked at the same time", async () => {
    const responses: string[] = [];
    const ask = (name: string) => GF.msgBox({ content: name, callback: () => responses.push(name) });
    for (const name of ["a", "b", "c"]) ask(name);
    await game.waitUntil(() => getWindows("msg_box_window").filter((box) => box.isFinish).length === 3);
    ask("d");
    await game.waitUntil(() => getWindows("msg_box_window").filter((box) => box.isFinish).length === 4);
    const shownTexts = getWindows("msg_box_window").map((box) => getTextAt(box, "window.content.text:lab"));
    expect(shownTexts[0]).toBe("d");
    for (const box of getWindows("msg_box_window")) press(box, "right");
    await game.play(1);
    expect(responses).toEqual(shownTexts);
    expect(getWindows("msg_box_window")).toEqual([]);
    expect([...responses].sort()).toEqual(["a", "b", "c", "d"]);
  });

  it("is as high as its text, and can have a checkbox", async () => {
    const short = await game.openWindow<BaseWindow>("msg_box_window", { content: "Sure?" });
    const checkCallBack = vi.fn();
    const content = "A long story. ".repeat(30);
    const long = await game.openWindow<BaseWindow>("msg_box_window", {
      content,
      isCheckNex: 1,
      checkCallBack,
    });
    const text = findNodeAt(long, "window.content.text:lab");
    expect(findNodeAt(long, "window").height - findNodeAt(short, "window").height).toBeGreaterThan(200);
    expect(text.worldBox.y).toBeGreaterThan(findNodeAt(long, "window.check.tick:tog").worldBox.y + 50);
    expect(findNodeAt(long, "window.ribbon").worldBox.y).toBeGreaterThan(text.worldBox.y + text.height - 1);
    game.tap(findNodeAt(long, "window.check.tick:tog"));
    press(long, "right");
    expect(checkCallBack).toHaveBeenCalledWith(true);
  });
});

describe("tips", () => {
  it("disappear by themselves, push each other up, and let touches through", async () => {
    const touched = mockTouchesBelow();
    GF.showTip("i18n_27");
    GF.showTip("A second one that is much too long for a single line, wherever you may want to break it.");
    await game.waitUntil(() => getWindows("msg_box_tip").filter((tip) => tip.isShow).length === 2);
    GF.showTip("not now", false);
    GF.showTip("i18n_27");
    await game.play(0.4);
    const [above, below] = getWindows("msg_box_tip").map((tip) => findNodeAt(tip, "panel").worldBox);
    expect([above, below].map(({ y, height }) => y + height / 2).sort()).toEqual([160, expect.any(Number)]);
    expect(Math.abs(above.y - below.y)).toBeGreaterThan(Math.min(above.height, below.height));
    touches.start(1, 0, 160);
    touches.end(1, 0, 160);
    expect(touched).toHaveBeenCalledOnce();
    // A longer text stays for longer.
    await game.play(1.7);
    expect(getWindows("msg_box_tip")).toHaveLength(1);
    await game.play(3);
    expect(getWindows("msg_box_tip")).toEqual([]);
  });

  it("stay visible when the draw that they announce opens its window", async () => {
    GF.showTip("i18n_13594");
    openWindow("zhtw_draw_reward_window", { rewards: [{ index: 0, itemId: 11031001, itemNum: 1 }] });
    const drawn = await game.findWindow<BaseWindow>("zhtw_draw_reward_window");
    const [tip] = getWindows("msg_box_tip");
    expect(tip.root?.siblingIndex).toBeGreaterThan(drawn.root?.siblingIndex as number);
    expect(findNodeAt(tip, "panel").y).toBe(160);
  });
});

describe("the loading window", () => {
  it("blocks touches immediately, appears later, and closes by itself", async () => {
    ViewFactory.popWindow(
      "loading_window",
      { text: "i18n_11188", delay: 1, showWifi: true },
      { hideTime: 3, touchEnabled: true },
    );
    const window = await game.findWindow<BaseWindow>("loading_window");
    const touched = mockTouchesBelow();
    touches.start(1, 0, 500);
    touches.end(1, 0, 500);
    expect(touched.mock.calls).toEqual([]);
    expect(findNodeAt(window, "content").active).toBe(false);
    await game.play(1.2);
    expect(findNodeAt(window, "content").active).toBe(true);
    expect(getTextAt(window, "content.title:lab")).toBe("Reconnecting...");
    expect(findNodeAt(window, "content.wifi").active).toBe(true);
    await game.play(2);
    expect(getWindows("loading_window")).toEqual([]);
  });

  it("appears even if it is requested again every second", async () => {
    const ask = () => ViewFactory.popWindow("loading_window", { delay: 1 }, { hideTime: 2 });
    ask();
    const window = await game.findWindow<BaseWindow>("loading_window");
    for (let times = 0; times < 2; times++) {
      await game.play(0.6);
      ask();
    }
    expect(findNodeAt(window, "content").active).toBe(true);
    window.close();
  });
});

describe("text windows", () => {
  it("help shows the rows of its topic, with an image or a number", async () => {
    const openHelp = (name: string) =>
      game.openWindow<BaseWindow>("help_list_window", { title: "i18n_109", name });
    const getRows = (window: BaseWindow) =>
      findNodeAt(window, "window.board.list.view.content").children.map((row) => [
        row.getChildByName("desc:ric")?.getComponent<RichText>("RichText")?.text,
        row.getChildByName("icon:spr")?.active,
      ]);
    const talents = await openHelp("mastery");
    await game.waitUntil(() => getRows(talents).length === 5);
    expect(getRows(talents)[0]).toEqual(["When the hero levels up, they earn talent points.", true]);
    talents.close();
    const journey = await openHelp("WestJourney");
    await game.waitUntil(() => getRows(journey).length === 3);
    expect(getRows(journey).map(([, picture]) => picture)).toEqual([false, false, false]);
  });

  it.each([
    ["com_text_window", "window.board.content:scroll.view.text:ric"],
    ["msg_tip_window", "window.content.text:lab"],
    ["com_help_window", "window.content.text:lab"],
  ] as const)("%s shows a title and a text, and closes", async (name, path) => {
    const window = await game.openWindow<BaseWindow>(name, {
      title: "i18n_370",
      content: "i18n_27\ni18n_27",
    });
    const content = findNodeAt(window, path).components.find((part) => "text" in part) as unknown as Label;
    expect(getTextAt(window, "window.ribbon.title:lab")).toBe("Age Rating Notice");
    expect(content.text).toBe("OK\nOK");
    game.tap(findNodeAt(window, "window.close:but"));
    await game.play(0.5);
    expect(getWindows(name)).toEqual([]);
  });
});

describe("the contents of a box", () => {
  const open = (param: unknown) => game.openWindow<BaseWindow>("com_box_tip_window", param);
  const getHeight = (window: BaseWindow) => findNodeAt(window, "window").height;

  it("take one more row for every three items", async () => {
    const item = "11011001,50;11011002,12000;11012001,3";
    const three = await open({ title: "i18n_676", item });
    expect(getTextAt(three, "window.ribbon.title:lab")).toBe("Reward Table");
    const before = getHeight(three);
    three.close();
    const four = await open({ item: [1, 2, 3, 4].map((count) => ({ itemId: 11011001, count })) });
    expect(getTextAt(four, "window.ribbon.title:lab")).toBe("Reward");
    expect(getHeight(four)).toBe(before + 130);
    const content = findNodeAt(four, "window.content_bg.list.view.content");
    await game.waitUntil(() => content.children.length === 2);
    const counts = content.children.flatMap((row) =>
      row.children
        .filter((tile) => tile.active)
        .map((tile) => tile.find("count:lab")?.getComponent<Label>("Label")?.text),
    );
    expect(counts).toEqual(["x1", "x2", "x3", "x4"]);
  });

  it("can be opened with the ID of a box, and block touches behind them", async () => {
    const touched = mockTouchesBelow();
    const box = await open(11080004);
    expect(getTextAt(box, "window.ribbon.title:lab")).not.toBe("Reward");
    touches.start(1, 0, 600);
    touches.end(1, 0, 600);
    expect(touched).not.toHaveBeenCalled();
  });
});

it("hides the loading indicator when the player taps something else", async () => {
  const tap = (x: number, y: number) => {
    touches.start(1, x, y);
    touches.end(1, x, y);
  };
  tap(0, 0);
  loadingTracker.onLateChange?.(true);
  const waitingSign = await game.waitUntil(() =>
    engine.persistentNodes.find(({ name }) => name === "waiting_sign"),
  );
  const isSeen = async () => {
    await game.play(0.1);
    return waitingSign.active;
  };
  tap(20, 10);
  expect(await isSeen(), "the waiting sign stays after a second tap").toBe(true);
  tap(0, -400);
  expect(await isSeen()).toBe(false);
  loadingTracker.onLateChange?.(true);
  expect(await isSeen()).toBe(true);
  expect(waitingSign.y).toBeLessThan(-200);
  loadingTracker.onLateChange?.(false);
});
