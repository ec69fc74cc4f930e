import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { RichText } from "#engine/widgets/rich_text";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataWing } from "#scripts/wings/gamedata_wing";
import { PersonalWingItem } from "#scripts/wings/personal_wing_item";
import { splitLevel } from "#scripts/wings/wing_detail_window";
import { WingList } from "#scripts/wings/wing_list";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import { seedRandom } from "#server/game/random";
import { MAGIC_FEATHER_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

const DOLLOP_ID = 19010001;
const TONK_ID = 19010002;
const LEAF_ID = 11150001;
const EAGLE_ID = 11150101;
const SENIOR_WING_ID = 11230001;
const LEAF_FRAGMENT_ID = 11151001;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  play.player.record.UgcManager.serverOpenTime = 0;
  addGloop(play.player.record, TONK_ID);
}, 90_000);

const getWings = () => play.player.record.WingsManager;
const getStack = (item: number) => getOrCreateStack(play.player.record, item);
const addWings = (group: number, Level: number) =>
  getWings().Wings.add(group, Object.assign(new GameEntity.GameGoods(), { ID: group, Level }));

async function sync() {
  play.services.service.deliver();
  await game.play(0.6);
}

beforeEach(async () => {
  await resetGame(game);
  const { Wings, WingToGloop, GloopToWing, SeniorWings, WingToSeniorWing, SeniorWingToWing } = getWings();
  for (const map of [Wings, WingToGloop, GloopToWing, SeniorWings, WingToSeniorWing, SeniorWingToWing])
    for (const key of map.keys()) map.remove(Number(key));
  for (const item of [LEAF_FRAGMENT_ID, MAGIC_FEATHER_ID, SENIOR_WING_ID]) getStack(item).Count = 0;
  await sync();
});

/** Returns functions that find a screen's nodes, read its texts and tap its nodes, all by path. */
const createFinder = (root: Node) => ({
  findNode: (path: string) => root.find(path) as Node,
  getText: (path: string) => {
    const node = root.find(path);
    return node?.getComponent(Label)?.text ?? node?.getComponent(RichText)?.text;
  },
  async tap(path: string) {
    game.tap(root.find(path) as Node);
    await game.play(0.6);
  },
});

async function open(name: string, param?: unknown) {
  const window = await game.openWindow<BaseWindow>(name as never, param);
  await game.play(0.5);
  return { window, ...createFinder(window.node) };
}

async function openBoard(gloopId: number, groupId: number) {
  const { window, findNode } = await open("personal_wing_new_window", { gloopId, groupId });
  const page = await game.waitUntil(() =>
    findNode("windowNode.contentView").getChildByName("personal_wing_view"),
  );
  await game.play(0.6);
  const getTiles = () => page.getComponentsInChildren(PersonalWingItem);
  const findTile = (group: number) =>
    getTiles().find(
      ({ nameLabel }) => nameLabel.text === I18N.getCfgString(GameDataWing.getWingName(group)),
    ) as PersonalWingItem;
  return {
    window,
    page,
    getTiles,
    findTile,
    ...createFinder(page.getChildByName("board") as Node),
  };
}

it("lets a gloop put on, change and take off its wings", async () => {
  addWings(LEAF_ID, 2);
  addWings(EAGLE_ID, 1);
  await sync();
  const { page, getTiles, findTile, getText, tap, findNode } = await openBoard(DOLLOP_ID, LEAF_ID);
  expect(getTiles().length).toBe(16);
  expect(getText("sums.count:lab")).toBe("2/16");
  expect(getText("btn_equip.face.label:lab")).toBe("Equip");
  // A quick second tap doesn't take the wings off again.
  game.tap(findNode("btn_equip") as Node);
  await game.play(0.4);
  await tap("btn_equip");
  expect(getWings().GloopToWing.get(DOLLOP_ID)).toBe(LEAF_ID);
  expect(getText("btn_equip.face.label:lab")).toBe("Unequip");
  expect(getTiles().length).toBe(16);
  expect(findTile(LEAF_ID).wearer.active).toBe(true);
  expect(findTile(EAGLE_ID).wearer.active).toBe(false);

  page.getComponentInChildren(WingList)?.scrollToQuality(4, GameDataWing.getShowData());
  game.tap(findTile(EAGLE_ID).node.find("btn") as Node);
  await game.play(0.6);
  expect(getText("btn_equip.face.label:lab")).toBe("Equip");
  expect(findTile(EAGLE_ID).selection.active).toBe(true);
  await tap("btn_equip");
  expect(getWings().GloopToWing.get(DOLLOP_ID)).toBe(EAGLE_ID);
  expect(getWings().WingToGloop.get(LEAF_ID)).toBeUndefined();
  await game.play(1);
  await tap("btn_equip");
  expect(getWings().GloopToWing.get(DOLLOP_ID)).toBeFalsy();

  const locked = getTiles().find(({ mask }) => mask.active) as PersonalWingItem;
  page.getComponentInChildren(WingList)?.scrollToQuality(7, GameDataWing.getShowData());
  game.tap(locked.node.find("btn") as Node);
  await game.play(0.6);
  await tap("btn_equip");
  expect(getWings().GloopToWing.size).toBe(0);
  expect(findNode("btn_detail.redpoint").active).toBe(false);
});

it("upgrades wings with their fragments, and shows how many are missing", async () => {
  const tip = vi.spyOn(UIUtils, "showTip").mockReturnValue(undefined as never);
  getStack(LEAF_FRAGMENT_ID).Count = 15;
  await sync();
  const { getText, tap, findNode } = await open("wing_detail_window", { groupId: LEAF_ID });
  expect(getText("windowNode.upgrade.face.title:lab")).toBe("Unlock");
  expect(getText("windowNode.upgrade.face.cost.num:lab")).toBe("15/20");
  await tap("windowNode.upgrade");
  expect(tip.mock.lastCall?.[0]).toMatch(/^i18n_10421\(5,/);
  getStack(LEAF_FRAGMENT_ID).Count = 20;
  await sync();
  expect(findNode("windowNode.upgrade.redpoint").active).toBe(true);
  await tap("windowNode.upgrade");
  expect(GameDataWing.getWingLevel(LEAF_ID)).toBe(1);
  expect(getText("windowNode.upgrade.face.title:lab")).toBe("Upgrade");
  addWings(LEAF_ID, 30);
  await sync();
  expect(findNode("windowNode.max").active).toBe(true);
  expect(findNode("windowNode.upgrade").active).toBe(false);
});

it.each([
  [0, 0, 0],
  [1, 0, 1],
  [5, 0, 5],
  [6, 5, 1],
  [30, 25, 5],
])(
  "splits level %i into %i levels of finished periods and %i of the current one",
  (level, before, reached) => {
    expect(splitLevel(level, 5)).toEqual({ before, reached });
  },
);

it("draws wings, lists them all, and offers another draw", async () => {
  seedRandom(1);
  getStack(MAGIC_FEATHER_ID).Count = 10;
  getWings().WingsDraw.NextFreeTime = 0;
  getWings().WingsDraw.Count = 0;
  await sync();
  const draw = await open("wing_draw_window", 4);
  expect(draw.getText("sheet.btn_nor.face.cost.cost:lab")).toBe("Free");
  expect(draw.getText("sheet.time_free.time:lab")).toBe("Free now!");
  const showObtainWay = vi.spyOn(UIUtils, "showObtainWay").mockReturnValue(undefined);
  await draw.tap("sheet.btn_sen");
  expect(showObtainWay).toHaveBeenCalledWith(MAGIC_FEATHER_ID);
  game.tap(draw.findNode("sheet.btn_nor"));
  // The player can't leave during the animation of the egg.
  await draw.tap("top.back:but");
  expect(draw.window.isShow).toBe(true);
  const received = await game.findWindow<BaseWindow>("wing_receive_window");
  await game.play(1);
  await createFinder(received.node).tap("window.ok:but");
  const rewardsWindow = await game.findWindow<BaseWindow>("wing_reward_show_window");
  expect(createFinder(rewardsWindow.node).getText("window.again:but.face.cost.cost:lab")).toBe("x10");
  expect(GameDataWing.getOwnCnt()).toBe(1);
  expect(getStack(MAGIC_FEATHER_ID).Count).toBe(10);
  game.tap(createFinder(rewardsWindow.node).findNode("window.again:but"));
  await game.waitUntil(() => getStack(MAGIC_FEATHER_ID).Count === 0);
  await game.play(2);
});

it("leaves the draw window usable after a refused draw", async () => {
  getWings().WingsDraw.NextFreeTime = 4_000_000_000;
  getStack(MAGIC_FEATHER_ID).Count = 10;
  await sync();
  const { window, tap } = await open("wing_draw_window", 4);
  // The tickets were spent elsewhere, which the client doesn't know yet.
  getStack(MAGIC_FEATHER_ID).Count = 0;
  await tap("sheet.btn_nor");
  await tap("help_btn");
  const help = await game.findWindow<BaseWindow>("guild_help_window");
  help.close();
  await game.play(0.6);
  await tap("top.back:but");
  expect(window.isShow).toBe(false);
});

it("turns wings into senior ones, and adds stars", async () => {
  addWings(LEAF_ID, 1);
  getStack(SENIOR_WING_ID).Count = 1;
  await sync();
  const { findNode } = await open("personal_wing_new_window", { gloopId: DOLLOP_ID, groupId: LEAF_ID });
  await createFinder(findNode("windowNode")).tap("toggleGroup.Toggle2");
  const page = await game.waitUntil(() =>
    findNode("windowNode.contentView").getChildByName("personal_wing_senior_view"),
  );
  await game.play(0.6);
  const view = createFinder(page);
  // Pieces without a star count as locked wings.
  expect(GameDataWing.WingsManager.SeniorWings.get(SENIOR_WING_ID)?.Level).toBe(0);
  expect(view.findNode("wingView.locked").active).toBe(true);
  expect(view.getText("skill_view.btnUpgrade.face.label:lab")).toBe("Unlock");
  expect(view.getText("skill_view.cost.count:lab")).toBe("1/1");
  game.tap(view.findNode("skill_view.btnUpgrade"));
  const pop = await game.findWindow<BaseWindow>("personal_wing_senior_pop_window");
  await createFinder(pop.node).tap("windowNode.close");
  expect(view.findNode("wingView.worn").active).toBe(true);
  expect(view.getText("wingView.worn.state:lab")).toBe("Not equipped");

  await view.tap("wingView.worn");
  const choice = await game.findWindow<BaseWindow>("personal_wing_senior_preview_window");
  const chooser = createFinder(choice.node);
  // A quick second tap doesn't take the wings off again.
  game.tap(chooser.findNode("windowNode.btn_detail"));
  await game.play(0.3);
  await chooser.tap("windowNode.btn_detail");
  expect(getWings().WingToSeniorWing.get(LEAF_ID)).toBe(SENIOR_WING_ID);
  expect(chooser.getText("windowNode.btn_detail.face.label:lab")).toBe("Unequip");
});

it("sends no request if there are no wings to turn into senior ones", async () => {
  const { tap, findNode } = await open("personal_wing_senior_preview_window", {
    seniorGroupId: SENIOR_WING_ID,
  });
  const tip = vi.spyOn(UIUtils, "showTip");
  await tap("windowNode.btn_detail");
  expect(findNode("windowNode.none").active).toBe(true);
  expect(tip.mock.calls).toEqual([]);
});
