import { afterEach, beforeEach, describe, expect, it, type Mock, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { installFakeClock } from "#engine/clock";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { SpriteFrame } from "#engine/sprite_frame";
import { Label } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import "#scripts/commons/shop/shop_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import "#scripts/client_core/main";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";

let opened: Mock<(name?: string, param?: unknown) => void>;
let clock: ReturnType<typeof installFakeClock>;
const owner = {};

beforeEach(() => {
  clock = installFakeClock();
  opened = vi.fn();
  Notifier.listen(FrameEvent.VIEW_EVENT, ({ name, param }) => opened(name, param), owner);
  for (const level of ["e", "w"] as const) vi.spyOn(Log, level).mockReturnValue();
});

afterEach(() => {
  clock.restore();
  Notifier.ignoreScope(owner);
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const createWithNode = <Kind extends Label | Sprite>(type: new () => Kind) =>
  new Node().addComponent(type) as Kind;

it("the game's helpers are those of the framework", () => {
  expect(core.UIUtils).toBe(GF);
});

describe("numbers", () => {
  it.each([
    [12.5, "12.5"],
    [999, "999"],
    [7.001, "7"],
    [1000, "1A"],
    [1130, "1.13A"],
    [1234, "1.23A"],
    [-25_000, "-25A"],
    [999_999, "999.99A"],
    [1_000_000, "1B"],
    [4.56e80, "456Z"],
    [1e81, "1AA"],
    [1.28e84, "1.3AB"],
    [1e159, "1BA"],
  ])("%f is written as %s", (value, text) => {
    expect(Util.formatNumber(value)).toBe(text);
  });

  it("aren't abbreviated below a threshold", () => {
    expect(Util.formatNumber(1500, 10_000)).toBe("1500");
    expect(Util.formatNumber(10_000, 10_000)).toBe("10A");
  });

  it("are highlighted in the texts of skills, but not in tags", () => {
    expect(Util.formatSkillStr("<size=28>deals 12.5%</size> of 3")).toBe(
      "<outline color=#261e1d width=3><color=#ffffff><size=28>deals <color=#ffde26>12.5%</color></size> of " +
        "<color=#ffde26>3</color></color></outline>",
    );
  });
});

it.each([
  ["number", "Gloopy", 4, "Gloo..."],
  ["number", "Gloop", 5, "Gloop"],
  ["width", "大大小小", 4, "大大..."],
  ["width", "a大小b", 4, "a大小..."],
  ["width", "大小", 4, "大小"],
])("in the mode %s, %s is cut at %i to %s", (mode, text, limit, cut) => {
  expect(GF.limitString(mode, text, limit, "...")).toBe(cut);
});

it.each([
  ["https://a.b/head/0", "https://a.b/head/132", "jpeg"],
  ["https://a.b/head/10", "https://a.b/head/10", "jpg"],
  ["https://a.b/head.PNG", "https://a.b/head.PNG", "png"],
])("the avatar at %s is loaded from %s as %s", (address, url, type) => {
  expect(Util.dealHeadIconUrl(address)).toEqual({ url, type });
});

it("lists are split into rows, without their empty entries", () => {
  const visit = vi.fn();
  expect(GF.getTableViewList([1, undefined, 2, null, 3], 2, visit)).toEqual([[1, 2], [3]]);
  expect(visit.mock.calls).toEqual([[1], [2], [3]]);
});

describe("once a day", () => {
  // The server's time zone is UTC-5, so each test starts at 7:00 server time.
  const advanceHours = (count: number) => clock.advance(count * 3_600_000);

  it("a check is due if its hour has passed since the last one", () => {
    const isDue = (hour?: number) => GF.isTodayCheck("boss", hour);
    expect(isDue(9)).toBe(true);
    expect(isDue(-1)).toBe(false);
    expect(isDue(25)).toBe(false);
    GF.setTodayCheck("boss");
    expect(isDue()).toBe(false);
    expect(isDue(9)).toBe(false);
    advanceHours(2);
    expect(isDue(6)).toBe(false);
    expect(isDue(9)).toBe(true);
    expect(isDue(10)).toBe(false);
    advanceHours(20);
    expect(isDue()).toBe(true);
    expect(isDue(5)).toBe(true);
    expect(isDue(6)).toBe(false);
    advanceHours(3);
    expect(isDue(20)).toBe(true);
    core.Storage.removeItem("boss");
  });

  it("the first login of a day is reported once", () => {
    expect(GF.isFirstLoginToday()).toBe(true);
    expect(GF.isFirstLoginToday()).toBe(false);
    advanceHours(24);
    expect(GF.isFirstLoginToday()).toBe(true);
  });

  it("an event is open from its first second to its last", () => {
    const isOpen = () => GF.isOpenTimeByBeginRunTime("2026-12-23 07:00:00", 60);
    expect(isOpen()).toBe(true);
    advanceHours(1);
    expect(isOpen()).toBe(false);
    advanceHours(-1.001);
    expect(isOpen()).toBe(false);
  });
});

it("a node's position in the browser window can be converted back to the scene", () => {
  vi.stubGlobal("innerWidth", 360);
  const node = new Node();
  node.setSize(100, 40);
  node.setPosition(-310, 620);
  const frame = GF.convertNodeToFrameRect(node);
  expect(frame).toEqual({ left: 0, top: 0, width: 50, height: 20 });
  expect(GF.convertoFrameRectToCCRect(frame)).toEqual({ x: -360, y: 600, width: 100, height: 40 });
  expect(GF.convertNodeToFrameRect(undefined)).toEqual({ left: 0, top: 0, width: 0, height: 0 });
  expect(GF.isFullPhone()).toBe(false);
  game.resize(720, 1440);
  expect(GF.isFullPhone()).toBe(true);
  expect(GF.isiPhoneX()).toBe(true);
  game.resize(720, 1280);
});

it("gray labels and images get their colors back", () => {
  const label = createWithNode(Label);
  const sprite = createWithNode(Sprite);
  const style = label.style;
  sprite.node.addChild(label.node);
  GF.setNodeGray(sprite.node, true, true);
  GF.setNodeGray(sprite.node, true, true);
  expect(sprite.gray).toBe(true);
  expect(label.color).toBe("#535353");
  GF.setNodeGray(sprite.node, false);
  expect(sprite.gray).toBe(false);
  expect(label.color).toBe("#535353");
  GF.setLabelGray(label, false);
  expect(label.style).toBe(style);
});

it("saved nodes are kept in an invisible node", () => {
  const root = new Node();
  const item = root.addChild(new Node("cell"));
  GF.saveItemToRoot(item, root);
  GF.saveItemToRoot(undefined, root);
  expect(root.children.map(({ name, active }) => [name, active])).toEqual([["__assist_node", false]]);
  expect(item.parent?.name).toBe("__assist_node");
});

describe("a remote image", () => {
  const getUrl = (name: string) => `https://heads.example/${name}.png`;
  const responses = new Map<string, (frame: SpriteFrame | undefined) => void>();

  const arrive = async (address: string, found = true) => {
    responses.get(address)?.(found ? new SpriteFrame(address, 10, 10) : undefined);
    await new Promise(setImmediate);
  };

  beforeEach(() => {
    vi.spyOn(assets.remote, "loadFrame").mockImplementation(
      (address) =>
        new Promise((resolve, reject) =>
          responses.set(address, (frame) => (frame ? resolve(frame) : reject(new Error("gone")))),
        ),
    );
  });

  it("is only shown if it was requested last, and appears immediately once it was loaded", async () => {
    const sprite = createWithNode(Sprite);
    const done = vi.fn();
    GF.loadImg(getUrl("old"), sprite.node, done);
    GF.loadImg(getUrl("new"), sprite, done);
    await arrive(getUrl("new"));
    await arrive(getUrl("old"));
    expect(sprite.frame?.path).toBe(getUrl("new"));
    expect(done).toHaveBeenCalledOnce();
    GF.loadImg(getUrl("old"), sprite);
    expect(sprite.frame?.path).toBe(getUrl("old"));
  });

  it("isn't shown if the caller rejects it or if it fails to load", async () => {
    const sprite = createWithNode(Sprite);
    const done = vi.fn();
    GF.loadImg(getUrl("a"), sprite, done, () => false);
    await arrive(getUrl("a"));
    GF.loadImg(getUrl("b"), sprite, done);
    await arrive(getUrl("b"), false);
    GF.loadImg("images/head", sprite, done);
    GF.loadImg(getUrl("c"), sprite, done);
    sprite.node.destroy();
    await arrive(getUrl("c"));
    expect(sprite.frame).toBeUndefined();
    expect(done).toHaveBeenCalledTimes(0);
  });
});

describe("items", () => {
  const items: Record<number, object> = { 1: { itemIcon: "egg" }, 2: { itemIcon: "" } };
  const obtainWay = { ID: 7 };
  let isOpen: string;

  beforeEach(() => {
    isOpen = "1";
    vi.stubGlobal("ConfigLoad", {
      ItemConfigData: { getItemInfo: (id: number) => items[id] },
      GlobalConfigData: { getField: (id: number) => (id === 10029 ? isOpen : "") },
      ResourceJumpConfigData: {
        getCfgByItemId: () => undefined,
        getOne: (id: number) => (id === 7 ? obtainWay : undefined),
      },
    });
  });

  it("have their own image, or one that is named after their ID", () => {
    expect([1, 2, 3].map((id) => GF.getLocalItemPath(id))).toEqual([
      "images/item/egg",
      "images/item/item_2",
      "images/item/item_3",
    ]);
  });

  it("show where they can be obtained, if that is known and enabled", () => {
    const showTip = vi.spyOn(GF, "showTip").mockReturnValue();
    GF.showObtainWay(7);
    expect(opened).toHaveBeenCalledWith("obtain_window", obtainWay);
    GF.showObtainWay(8);
    isOpen = "0";
    GF.showObtainWay(7, "i18n_1");
    expect(showTip.mock.calls).toEqual([["i18n_729"], ["i18n_1"]]);
    expect(opened).toHaveBeenCalledOnce();
  });
});

it("a message box only receives its own options", () => {
  GF.msgBox({ title: "i18n_3", confirmText: "i18n_27", ...{ secret: 1 } });
  expect(opened).toHaveBeenCalledWith("msg_box_window", { title: "i18n_3", confirmText: "i18n_27" });
});

it("a purchase uses token coins if there are enough, and the store otherwise", () => {
  const createOrder = vi.fn();
  let coins = 0;
  core.subModules.set("SDK", { createOrder } as object);
  vi.spyOn(GameDataPlayer, "getItemCount").mockImplementation((id) =>
    id === Const.ITEMS.TokenCoin ? coins : 0,
  );
  const product = { productId: "p", displayName: "Coins", price: 7, us_price: 1.1, content: [] };
  const extra = { extraProdId: "x" };
  const pay = (itemCount: number) => {
    coins = itemCount;
    GF.gamePay(product, extra);
  };
  pay(1000);
  core.UserInfo.showTokenPay = true;
  pay(109);
  expect(createOrder.mock.calls).toEqual([
    [product, extra],
    [product, extra],
  ]);
  pay(110);
  SystemInfo.useUSDollar = false;
  pay(699);
  pay(700);
  SystemInfo.useUSDollar = true;
  expect(createOrder).toHaveBeenCalledTimes(3);
  expect(opened.mock.calls.map(([name, param]) => [name, (param as { prodInfo: object }).prodInfo])).toEqual([
    ["token_coin_pay_window", product],
    ["token_coin_pay_window", product],
  ]);
  core.UserInfo.showTokenPay = undefined;
});

it("the text key of a skill is translated", () => {
  I18N.langCfg = new Map([["i18n_1", "+5"]]);
  expect(GF.formatSkillStr("i18n_1")).toContain("+<color=#ffde26>5</color>");
});
