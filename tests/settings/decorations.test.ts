import { beforeEach, describe, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import { Label } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { setTextInput, type TextInputOptions } from "#engine/widgets/text_input";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataDecorate } from "#scripts/commons/ranks/gamedata_decorate";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { type GameWithSettings, openGameWithSettings } from "./game_with_settings";

const FIRST_GLOOP_ID = 19010001;
const PLAIN_FRAME_ID = 11141000;
const LEAF_FRAME_ID = 11141001;
const ROPE_FRAME_ID = 11141002;

let game: GameWithSettings;
beforeEach(async () => {
  game = await openGameWithSettings();
  SystemInfo.decorateOpen = 1;
});

function addDecoration(ID: number, fields: { IsNew?: number; ExpireAt?: number } = {}) {
  game.player.DecorateManager.Stats.add(
    ID,
    Object.assign(new GameEntity.DecorateRecord(), { ID, ...fields }),
  );
}

const takeRequests = () =>
  game.server.takeRequests().map(({ name, Id, GloopId }: Record<string, unknown>) => [name, Id ?? GloopId]);

describe("a player's decorations", () => {
  it("are the default ones until the player chooses others, and follow the record", async () => {
    await game.logIn(game.player);
    const readState = () => [UserInfo.userHeadFrame, UserInfo.chatTitle, UserInfo.bubble];
    expect(readState()).toEqual([PLAIN_FRAME_ID, 11142000, 11143000]);
    Object.assign(game.player.DecorateManager, { UsingAvatar: LEAF_FRAME_ID, UsingTitle: 11142003 });
    await game.sync();
    expect(readState()).toEqual([LEAF_FRAME_ID, 11142003, 11143000]);
    expect(GameDataDecorate.usingTitle()).toBe(11142003);
  });

  it("are owned until they expire", async () => {
    const now = ServerTime.getServerTimeMS();
    addDecoration(LEAF_FRAME_ID);
    addDecoration(ROPE_FRAME_ID, { ExpireAt: now - 1, IsNew: 1 });
    addDecoration(11141003, { ExpireAt: now + 60_000 });
    await game.logIn(game.player);
    const ids = [PLAIN_FRAME_ID, LEAF_FRAME_ID, ROPE_FRAME_ID, 11141003, 11141004];
    expect(ids.map((id) => GameDataDecorate.isOwned(id))).toEqual([true, true, false, true, false]);
    expect(GameDataDecorate.getIds(1).slice(0, 4)).toEqual([
      PLAIN_FRAME_ID,
      LEAF_FRAME_ID,
      11141003,
      ROPE_FRAME_ID,
    ]);
    expect(GameDataDecorate.isRed(1)).toBe(false);
  });
});

it("shows titles on ribbons that fit their length, and hides the ribbon if there is no title", () => {
  const ribbon = new Node("title").addComponent(Sprite);
  ribbon.node.height = 32;
  const readState = () => {
    const { text, fontSize, node } = ribbon.node.getComponentsInChildren(Label)[0];
    const leftEdge = node.x - node.width / 2;
    const rightEdge = node.x + node.width / 2;
    const isInside = leftEdge - ribbon.node.box.x > 30 && ribbon.node.width / 2 - rightEdge > 10;
    return [node.active, text, fontSize, isInside];
  };
  showTitle(ribbon, 11142020);
  const shortWidth = ribbon.node.width;
  expect(readState()).toEqual([true, "Pioneer", 18, true]);
  showTitle(ribbon, 11142018);
  expect(readState()).toEqual([true, "New Server Champion", 18, true]);
  expect(ribbon.node.width).toBeGreaterThan(shortWidth + 100);
  showTitle(ribbon, 11142018, 200);
  expect(ribbon.node.scale * ribbon.node.width).toBeCloseTo(200);
  showTitle(ribbon, 11142020, 200);
  expect(ribbon.node.scale, "a short title is not scaled").toBe(1);
  expect(showTitle(ribbon, 11142000)).toBe(false);
  expect(readState()[0]).toBe(false);
  expect(ribbon.frame).toBeUndefined();
});

it("shows a badge for new decorations, but not if decorations are disabled", async () => {
  addDecoration(LEAF_FRAME_ID, { IsNew: 1 });
  await game.logIn(game.player);
  await game.play(0.2);
  const getBadge = () => RedDotSystem.getInstance().getRedDot(RedDotKey.SetUpHead);
  expect(getBadge()).toBeTruthy();
  SystemInfo.decorateOpen = 0;
  await game.sync();
  addDecoration(ROPE_FRAME_ID);
  await game.sync();
  await game.play(0.2);
  expect(getBadge()).toBeFalsy();
});

it("previews a tapped decoration, and equips it only if it is owned", async () => {
  game.player.GloopManager.add(
    FIRST_GLOOP_ID,
    Object.assign(new GameEntity.GameGloop(), { ID: FIRST_GLOOP_ID }),
  );
  addDecoration(LEAF_FRAME_ID, { IsNew: 1 });
  const { find, press, getText } = await game.open("decorate_window");
  const getItems = (list: number) =>
    find(`windowNode.lists.list${list}.view.content`).children.flatMap((row) => row.children);
  const getDetail = (name: string) => getText(`windowNode.details.${name}:lab`);
  const tap = async (item: Node) => {
    game.tap(item.getChildByName("btn") as Node);
    await game.play(0.4);
  };
  await game.waitUntil(() => getItems(1).length > 8);
  game.server.takeRequests();
  // No avatar is chosen yet, so the first available one is selected.
  expect(getDetail("name")).toBe("Dollop");
  await press("windowNode.details.use");
  expect(takeRequests()).toEqual([["UseGloopAvatar", FIRST_GLOOP_ID]]);

  await press("windowNode.tabs.Toggle2");
  await game.waitUntil(() => getItems(2).length > 8);
  const [plain, leafy, rope] = getItems(2);
  const getShownMarks = (item: Node) =>
    ["lock", "redpoint", "using", "chosen"].map((mark) => item.getChildByName(mark)?.active);
  expect([plain, leafy, rope].map(getShownMarks)).toEqual([
    [false, false, true, true],
    [false, true, false, false],
    [true, false, false, false],
  ]);
  await tap(leafy);
  expect(getShownMarks(leafy)[3]).toBe(true);
  expect(takeRequests()).toEqual([["ClickDecorate", LEAF_FRAME_ID]]);
  await press("windowNode.details.use");
  expect(takeRequests()).toEqual([["UseDecorate", LEAF_FRAME_ID]]);
  await tap(rope);
  await press("windowNode.details.use");
  expect(getDetail("way")).toBe("Conquer a difficulty to get it.");
  expect(takeRequests()).toEqual([]);
});

it("exchanges a code for rewards, or reports that it is invalid", async () => {
  const tip = vi.spyOn(GF, "showTip").mockReturnValue();
  const { find, press } = await game.open("cd_key_window");
  const box = find("window.code").getComponent<EditBox>("EditBox") as EditBox;
  const redeem = async (code: string, response: object) => {
    box.text = code;
    game.takeOpenedWindows();
    await press("window.confirm");
    await press("window.confirm");
    const codes = game.server.takeRequests().map(({ Code }: Record<string, unknown>) => Code);
    if (codes.length > 0) await game.server.respond("CDK", response);
    return [codes, game.takeOpenedWindows(), tip.mock.calls.splice(0).flat()];
  };
  expect(await redeem(" ", {})).toEqual([[], [], ["i18n_606", "i18n_606"]]);
  expect(await redeem(" WRONG ", { Code: 5780 })).toEqual([["WRONG"], [], ["i18n_11459"]]);
  const rewards = [{ item: 11011001, count: 500 }];
  expect(await redeem("GLOOPS", { Code: 0, Rewards: { 11011001: 500 } })).toEqual([
    ["GLOOPS"],
    [["reward_show_window", { rewards }]],
    [],
  ]);
  expect(box.text).toBe("");
  box.text = "FIRST";
  await press("window.confirm");
  box.text = "SECO";
  await game.server.respond("CDK", { Code: 0 });
  expect(box.text, "the new input is kept").toBe("SECO");
  game.server.takeRequests();
  const debug = vi.spyOn(core.ConsoleTool, "updateDebug").mockReturnValue();
  core.ConsoleTool.$actDWP = "SESAME";
  // The Enter key does what the button does.
  let enter = () => {};
  const open = ({ onReturn }: TextInputOptions) => {
    enter = onReturn;
    return { write() {}, close() {} };
  };
  setTextInput({ open });
  box.text = "SESAME";
  box.focus();
  setTextInput();
  enter();
  expect(debug.mock.calls).toEqual([[true]]);
  expect(game.server.takeRequests()).toEqual([]);
});

it("offers a reward for the sidebar only on platforms that have one", async () => {
  const { GameDataTTSidebar } = await import("#scripts/settings/gamedata_ttsidebar");
  SystemInfo.sidebarGiftCode = "SIDE";
  await game.logIn(game.player);
  expect(GameDataTTSidebar.canShow()).toBe(false);
  const check = vi.spyOn(core.Frame, "checkTTSidebar");
  const logIn = async (isFromSidebar: boolean) => {
    check.mockImplementation(
      (callback) => void (callback as (sidebar: object) => void)({ isFromSidebar }) as undefined,
    );
    await game.logIn(game.player);
    return [GameDataTTSidebar.canShow(), GameDataTTSidebar.canClaim()];
  };
  expect(await logIn(false)).toEqual([true, false]);
  expect(await logIn(true)).toEqual([true, true]);
  const claims = [GameDataTTSidebar.claim(), GameDataTTSidebar.claim()];
  await game.server.respond("CDK", { Code: 0, Rewards: { 11011001: 1 } });
  await Promise.all(claims);
  expect(takeRequests().filter(([name]) => name === "CDK")).toHaveLength(1);
  expect(GameDataTTSidebar.canShow()).toBe(false);
});
