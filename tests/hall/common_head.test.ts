import { beforeAll, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { openGame } from "../support/open_game";

const DECORATIONS = "images/hall/decorate/";

beforeAll(async () => void (await openGame()), 60_000);

async function open() {
  const game = await openGame();
  const parent = game.roots.window.addChild(new Node("somebody"));
  const show = async (params: object) => {
    const heads: CommonHead[] = [];
    CommonHead.createHead({ parent, callback: (head) => void heads.push(head), ...params });
    return game.waitUntil(() => heads[0]);
  };
  /** Returns the visible images, which are the face and its frame. */
  const getVisibleImages = async () => {
    await game.play(0.3);
    const node = parent.children[0];
    return ["defaultHead", "head", "defaultHeadBox", "head_box"]
      .map((name) => node.getChildByName(name) as Node)
      .filter(({ active }) => active)
      .map((part) => part.getComponent<Sprite>("Sprite")?.frame?.path.replace(DECORATIONS, ""));
  };
  return { ...game, parent, show, getVisibleImages };
}

it("shows a single avatar in its parent when another player's avatar replaces the first", async () => {
  const { parent, show, getVisibleImages } = await open();
  await show({});
  expect(await getVisibleImages()).toEqual(["head", "11141000"]);
  const head = await show({ url: "19010002", urlFrame: 11141005, scale: 0.5 });
  expect(await getVisibleImages()).toEqual(["19010002", "11141005"]);
  expect(parent.children.length).toBe(1);
  expect(head.node.scale).toBe(0.5);
});

it("ignores an image that arrives after the avatar has changed to another player", async () => {
  const { show, getVisibleImages } = await open();
  let arrive = () => {};
  const picture = new Promise<never>((resolve) => {
    arrive = () => resolve({ path: "late" } as never);
  });
  vi.spyOn(assets.remote, "loadFrame").mockReturnValue(picture);
  await show({ url: "https://faces/7.png" });
  expect((await getVisibleImages())[0]).toBe("head");
  await show({ url: "19010003" });
  arrive();
  expect((await getVisibleImages())[0]).toBe("19010003");
  SystemInfo.personalHead = 0;
  await show({ url: "https://faces/8.png" });
  expect((await getVisibleImages())[0]).toBe("head");
});

it("doesn't flicker when it is shown again, nor does its frame if the face can't be loaded", async () => {
  const { parent, show, getVisibleImages } = await open();
  const getActiveNames = (node: Node) => node.children.filter(({ active }) => active).map(({ name }) => name);
  const completeHead = { url: "19010002", urlFrame: 11141005 };
  for (const params of [completeHead, { ...completeHead, url: "a face that is nowhere" }]) {
    const { node } = await show(params);
    await getVisibleImages();
    const before = getActiveNames(node);
    expect(before).toContain("head_box");
    await show(params);
    expect(getActiveNames(node)).toEqual(before);
  }
  // An image that is already in use elsewhere is available immediately.
  await assets.load(`${DECORATIONS}19010003`, "frame");
  const { node } = await show(completeHead);
  await getVisibleImages();
  CommonHead.createHead({ parent, ...completeHead, url: "19010003" });
  expect(getActiveNames(node)).not.toContain("defaultHead");
});

it("shows the local player's own face, whatever the caller passes, and calls the tap handler", async () => {
  const { show, getVisibleImages, tap } = await open();
  const errors = vi.spyOn(Log, "e").mockReturnValue();
  Object.assign(UserInfo, { playerId: 7, avatarUrl: "19010004", userHeadFrame: 11141003 });
  const clickCb = vi.fn();
  const head = await show({ url: "19010001", userInfo: { playerId: 7 }, clickCb });
  expect(await getVisibleImages()).toEqual(["19010004", "11141003"]);
  expect(errors).toHaveBeenCalledTimes(1);
  tap(head.node.getChildByName("click") as Node);
  expect(clickCb).toHaveBeenCalledOnce();
});

it("passes taps to the node behind it unless it has a tap handler", async () => {
  const { parent, show, tap } = await open();
  const behind = parent.addChild(new Node("behind"));
  Object.assign(behind, { width: 200, height: 200 });
  behind.addComponent("Button");
  const onTap = vi.fn();
  behind.on("click", onTap);
  const clickCb = vi.fn();
  for (const params of [{}, { clickCb }, {}]) tap((await show(params)).node);
  expect([onTap, clickCb].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
});
