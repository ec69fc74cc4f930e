import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { Sprite } from "#engine/widgets/sprite";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { providers } from "#scripts/global/definitions/providers";
import type { GiftCommonItem } from "#scripts/global/items/gift_common_item";
import { CommonHead } from "#scripts/global/widgets/common_head";
import type { CommonLabBtnContainer } from "#scripts/global/widgets/common_labBtn_container";
import { COIN_ID, GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import { type OpenGame, openGame } from "../support/open_game";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const WINGS_ID = 11150001;
const CHEST_ID = 12060007;
const SWORD_ID = 11031001;
/** A box that lets the player choose one of four items. */
const BOX_OF_FOUR_ID = 12000104;
/** A box that lets the player choose one of ten items. */
const BOX_OF_TEN_ID = 11180301;

let game: OpenGame;
let holder: Node;
const openedWindows: [name: string, param: unknown][] = [];
Notifier.listen(FrameEvent.VIEW_EVENT, ({ name, param }: ViewRequest) =>
  openedWindows.push([`${name}`, param]),
);

beforeEach(async () => {
  game = await openGame();
  ViewFactory.closeAllWindow();
  holder = game.roots.window.addChild(new Node("holder"));
  openedWindows.length = 0;
});

/** Adds a part of a screen by its name. */
async function addView<View>(name: ComponentName) {
  GF.addView(name, holder);
  return game.waitUntil(
    () => holder.getChildByName(name)?.getComponent(name) as unknown as View & { node: Node },
  );
}

describe("the avatar of a player", () => {
  const getImageName = (node: Node, name: string) => {
    const child = node.getChildByName(name);
    return child?.active ? child.getComponent<Sprite>("Sprite")?.frame?.path.split("/").at(-1) : undefined;
  };
  const getVisibleParts = async (node: Node) => {
    await game.waitUntil(() => getImageName(node, "head") && getImageName(node, "head_box"));
    return [getImageName(node, "head"), getImageName(node, "head_box")];
  };
  const create = async (params: object) => {
    const made = new Promise<CommonHead>((callback) => {
      CommonHead.createHead({ parent: holder, callback, ...params });
    });
    await game.waitUntil(() => holder.children.length > 0);
    return (await made).node;
  };

  it("is created once for its parent, and shows the player that was requested last", async () => {
    CommonHead.createHead({ parent: holder, url: 19010002 });
    const node = await create({ url: 19010001, urlFrame: 11141002 });
    expect(holder.children).toEqual([node]);
    expect(await getVisibleParts(node)).toEqual(["19010001", "11141002"]);
    node.getComponent(CommonHead)?.loadHeadImg({ url: 19010003 });
    node.getComponent(CommonHead)?.loadHeadImg({ url: "" });
    expect(await getVisibleParts(node)).toEqual(["head", "11141000"]);
  });

  it("of the local player follows their own settings, whatever the caller passes", async () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    Object.assign(UserInfo, { playerId: 5, avatarUrl: "19010004", userHeadFrame: 11141003 });
    const node = await create({ url: "19010001", userInfo: { playerId: 5 } });
    expect(await getVisibleParts(node)).toEqual(["19010004", "11141003"]);
    expect(error.mock.calls[0].slice(1)).toEqual([
      "自己头像与传入头像不一致！传入=>",
      "19010001",
      "自己=>",
      "19010004",
    ]);
    error.mockRestore();
  });

  it("loads nothing from the web if that is disabled", async () => {
    SystemInfo.personalHead = 0;
    const load = vi.spyOn(GF, "loadImg");
    expect(
      await getVisibleParts(await create({ url: "https://faces/1.png", userInfo: { playerId: 6 } })),
    ).toEqual(["head", "11141000"]);
    expect(load).not.toHaveBeenCalled();
  });

  it("opens the player's card, or calls the screen's own handler", async () => {
    const showCard = vi.spyOn(providers, "showCard").mockReturnValue();
    const clickCb = vi.fn();
    const node = await create({ userInfo: { playerId: 6, click: true }, clickCb });
    const tap = () => game.tap(node.getChildByName("click") as Node);
    tap();
    expect(showCard.mock.calls).toEqual([[{ playerId: 6, click: true }]]);
    expect(clickCb.mock.calls).toEqual([]);
    await game.play(1);
    node.getComponent(CommonHead)?.init({ userInfo: { playerId: 6 }, clickCb });
    tap();
    expect(clickCb).toHaveBeenCalledOnce();
  });
});

it("a counter is updated with the player's items, and hides a currency that can't be used", async () => {
  const view = holder.addChild(new Node("counter"));
  for (const [name, part] of [
    ["num", "Label"],
    ["spr_item", "Sprite"],
  ] as const)
    view.addChild(new Node(name)).addComponent(part);
  const counter = view.addComponent("common_item_view") as unknown as CommonItemView & { node: Node };
  vi.spyOn(GameDataPlayer, "getItemCount").mockImplementation((id) => (id === GEM_ID ? 9999 : 12_345));
  counter.initParams({ itemId: GEM_ID });
  expect(getTextAt(counter, "num")).toBe("9999");
  counter.initParams({ itemId: COIN_ID });
  expect(getTextAt(counter, "num")).toBe("12.34A");
  GameDataPlayer.addCoinCount = 1_000_000;
  Notifier.trigger(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, { itemId: COIN_ID });
  await game.play(0.2);
  expect(getTextAt(counter, "num")).toBe("1.01B");
  GameDataPlayer.addCoinCount = 0;
  UserInfo.showTokenPay = false;
  counter.initParams({ itemId: TOKEN_COIN_ID });
  expect(view.active).toBe(false);
  vi.restoreAllMocks();
});

describe("an item of a gift", () => {
  it.each([
    [GEM_ID, 999_999, "x999999"],
    [GEM_ID, 1_000_000, "x1B"],
    [COIN_ID, 1500, "x1.5A"],
  ])("%i with the count %i shows %s", async (itemId, count, text) => {
    const item = await addView<GiftCommonItem>("gift_common_item");
    item.init(itemId, count);
    expect(getTextAt(item, "num")).toBe(text);
    expect(findNodeAt(item, "item_type").opacity).toBe(0);
  });

  it("opens the matching tip, and disappears if its ID is unknown", async () => {
    const item = await addView<GiftCommonItem>("gift_common_item");
    for (const itemId of [GEM_ID, CHEST_ID, WINGS_ID, BOX_OF_FOUR_ID]) {
      item.init(itemId, 1);
      item.onClickQuality();
    }
    expect(openedWindows.map(([name, param]) => [name, (param as { isBox?: boolean }).isBox])).toEqual([
      ["gift_item_tips", false],
      ["gift_item_tips", true],
      ["wing_gift_item_tips", false],
      ["select_reward_window", undefined],
    ]);
    item.init(1, 1);
    expect(item.node.isValid).toBe(false);
  });
});

describe("the tip of an item", () => {
  const open = (itemId: number, x: number, y: number) =>
    game.openWindow<BaseWindow>("gift_item_tips", { itemId, pos: { x, y } });

  it.each([
    [GEM_ID, 300, 270, "below"],
    [GEM_ID, -300, -270, "above"],
    [CHEST_ID, 0, -270, "above"],
  ])("%i appears next to its position and within the screen", async (itemId, x, y, side) => {
    const tip = await open(itemId, x, y);
    const { x: left, y: bottom, width, height } = findNodeAt(tip, "tip_bg").worldBox;
    expect(left).toBeGreaterThanOrEqual(-360);
    expect(left + width).toBeLessThanOrEqual(360);
    expect(side === "below" ? bottom + height : bottom).toBeCloseTo(y + (side === "below" ? -30 : 30));
    expect(findNodeAt(tip, "tip_arrow").worldPosition).toEqual({ x, y });
    expect(findNodeAt(tip, "tip_arrow").scaleY).toBe(side === "below" ? -1 : 1);
  });

  it("describes the item, or lists the contents of a box, and closes on any touch", async () => {
    const gems = await open(GEM_ID, 0, 0);
    expect(getTextAt(gems, "tip_bg.layout.labs.name:lab")).toBe("Gems");
    expect(getTextAt(gems, "tip_bg.layout.labs.typeNd")).toBe("Type: Currency");
    expect(findNodeAt(gems, "tip_bg.btnDetails").active).toBe(false);
    touches.start(1, 100, 600);
    touches.end(1, 100, 600);
    await game.waitUntil(() => !gems.isValid);
    const chest = await open(CHEST_ID, 0, 0);
    const contents = findNodeAt(chest, "tip_bg.item_view").children.filter(({ active }) => active);
    expect(contents.map((node) => node.find("num")?.getComponent<Label>("Label")?.text)).toHaveLength(7);
    expect(findNodeAt(chest, "tip_bg.des:lab").active).toBe(false);
    chest.close();
    await game.waitUntil(() => !chest.isValid);
    game.tap(findNodeAt(await open(WINGS_ID, 0, 0), "tip_bg.btnDetails"));
    expect(openedWindows.at(-1)).toEqual(["item_skin_mount_wing_window", { itemId: WINGS_ID }]);
  });

  it("reports an unknown item", async () => {
    ViewFactory.popWindow("gift_item_tips", { itemId: 1, pos: { x: 0, y: 0 } });
    await game.waitUntil(() => openedWindows.some(([name]) => name === "msg_box_tip"));
    expect(openedWindows).toContainEqual(["msg_box_tip", expect.objectContaining({ text: "i18n_985" })]);
  });
});

it("the tip of a skill stays on the screen, and points at what was touched", async () => {
  const skill = { data: 910014001, pos: { x: 200, y: -100 } };
  const tip = await game.openWindow<BaseWindow>("common_skill_tip", skill);
  expect(findNodeAt(tip, "windowNode").position).toEqual({ x: 87, y: 30 });
  expect(findNodeAt(tip, "windowNode.arrow").x).toBe(113);
  ViewFactory.closeAllWindow();
  await game.play(0.5);
  ViewFactory.popWindow("common_skill_tip", { ...skill, data: "1" });
  await game.play(1);
  expect(ViewFactory.findView("common_skill_tip")).toEqual([]);
});

it("text buttons are set up and react to taps, and a shorter list removes the others", async () => {
  const buttons = await addView<CommonLabBtnContainer>("common_labBtn_container");
  const initHandler = vi.fn();
  const touchHandler = vi.fn();
  const entry = { initHandler, touchHandler };
  buttons.initView({ list: [entry, entry, entry] });
  buttons.initView({ list: [entry, entry] });
  const activeButtons = buttons.node.children.filter(({ active }) => active);
  expect(activeButtons).toHaveLength(2);
  game.tap(activeButtons[1]);
  expect(touchHandler.mock.calls).toEqual([[activeButtons[1], 1]]);
});

describe("the details of an item", () => {
  const goods = {
    getBagInfoById: () => ({ Level: 7, Count: 3 }),
    isBattleById: vi.fn(() => false),
    getOwnAddById: (_id: number, level: number) => ({ prop: "AttackProp", add: level / 100 }),
    getUpgradeByLevel: () => 8,
    isGoodsCanUpgrade: () => true,
    selectItemEquip: vi.fn(),
    unloadItem: vi.fn(),
    upgradeItem: vi.fn(),
    equipWear: vi.fn(),
  };

  it("describe the tapped item, without buttons", async () => {
    bus.subModules.set("gamedata_equip", goods as object);
    const info = { count: 2, level: 4 };
    const window = await game.openWindow<BaseWindow>("items_detail_window", {
      item: SWORD_ID,
      showBtn: false,
      info,
    });
    expect(getTextAt(window, "window.content.head.level:lab")).toBe("Level 4");
    expect(getTextAt(window, "window.content.own.value:lab")).toBe("ATK +4%");
    const isSeen = (part: string) => findNodeAt(window, `window.content.${part}`).active;
    expect(isSeen("buttons")).toBe(false);
    expect(isSeen("skill")).toBe(false);
  });

  it("describe the effect of a book at its level", async () => {
    const window = await game.openWindow<BaseWindow>("items_detail_window", {
      item: 11051001,
      info: { level: 7 },
    });
    const { active, height } = findNodeAt(window, "window.content.skill");
    const text = findNodeAt(window, "window.content.skill.text").getComponent<RichText>("RichText")?.text;
    expect(active).toBe(true);
    expect(text).toEqual(expect.stringMatching(/^Throws .*pebbles at a foe\.\nEach hit deals .*137%/));
    expect(height).toBeGreaterThan(2 * 34);
  });

  it("let the player equip and upgrade an owned item", async () => {
    bus.subModules.set("gamedata_equip", goods as object);
    const window = await game.openWindow<BaseWindow>("items_detail_window", {
      item: SWORD_ID,
      showBtn: true,
    });
    expect(getTextAt(window, "window.content.head.copies:pro.text:lab")).toBe("3/8");
    game.tap(findNodeAt(window, "window.content.buttons.upgrade:but"));
    game.tap(findNodeAt(window, "window.content.buttons.wear:but"));
    expect(goods.upgradeItem.mock.calls).toEqual([[SWORD_ID, 1]]);
    expect(goods.equipWear.mock.calls).toEqual([[SWORD_ID, 1]]);
    expect(window.isShow).toBe(false);
  });
});

describe("a box with a choice", () => {
  const getCells = (window: BaseWindow) => findNodeAt(window, "windowNode.ScrollView.view.content").children;
  const press = (window: BaseWindow, name: string) => game.tap(findNodeAt(window, `windowNode.${name}`));

  it("returns the player's choices, box after box, unless one is canceled", async () => {
    const done = vi.fn();
    const findNextWindow = () => game.findWindow<BaseWindow>("select_reward_window");
    GameDataGoods.getOptionalBoxIdx([`${BOX_OF_FOUR_ID}:1`, `${GEM_ID}:5`, { item: BOX_OF_TEN_ID }], done);
    const first = await findNextWindow();
    game.tap(getCells(first)[2]);
    expect(getTextAt(first, "windowNode.chosen_name:lab")).toBe("Lava Hammer");
    press(first, "sure_btn");
    const second = await findNextWindow();
    expect(getCells(second)).toHaveLength(10);
    // Wait, because shortly after the window has opened, its button ignores taps in the same spot as the last
    // one.
    await game.play(1);
    press(second, "sure_btn");
    const box = GameDataGoods.getOptionBoxRewards(BOX_OF_FOUR_ID);
    const other = GameDataGoods.getOptionBoxRewards(BOX_OF_TEN_ID);
    expect(done.mock.calls).toEqual([[{ selectIdx: [2, 0], selectItemId: [box[2], other[0]] }]]);
    await game.play(0.5);
    GameDataGoods.getOptionalBoxIdx([`${BOX_OF_FOUR_ID}:1`, `${BOX_OF_TEN_ID}:1`], done);
    press(await findNextWindow(), "cancel_btn");
    await game.play(0.5);
    expect(done).toHaveBeenCalledTimes(1);
    expect(ViewFactory.findView("select_reward_window")).toEqual([]);
  });

  it("shows details of the selected item when it is tapped again", async () => {
    GameDataGoods.getOptionalBoxIdx([`${BOX_OF_FOUR_ID}:1`], vi.fn());
    const window = await game.findWindow<BaseWindow>("select_reward_window");
    game.tap(getCells(window)[2]);
    expect(openedWindows).toHaveLength(1);
    game.tap(getCells(window)[2]);
    const item = GameDataGoods.getOptionBoxRewards(BOX_OF_FOUR_ID)[2];
    expect(openedWindows.slice(1)).toMatchObject([["items_detail_window", { item }]]);
  });

  it("can be shown without a choice, and scrolls if there are many items", async () => {
    const open = (id: number) => {
      const boxCfg = GameDataGoods.getItemOptionalBox(id);
      return game.openWindow<BaseWindow>("select_reward_window", { boxCfg, showGet: false });
    };
    const canScroll = (window: BaseWindow) =>
      (
        findNodeAt(window, "windowNode.ScrollView").getComponent("ScrollView") as ScrollView
      ).getMaxScrollOffset().x > 0;
    const window = await open(BOX_OF_FOUR_ID);
    expect(
      ["sure_btn", "cancel_btn", "close_btn"].map((name) => findNodeAt(window, `windowNode.${name}`).active),
    ).toEqual([false, false, true]);
    expect(canScroll(window)).toBe(false);
    expect(canScroll(await open(BOX_OF_TEN_ID))).toBe(true);
  });
});
