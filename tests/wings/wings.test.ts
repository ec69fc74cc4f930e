import { beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import gamedata_draw_wing from "#scripts/wings/gamedata_draw_wing";
import { GameDataWing as wings } from "#scripts/wings/gamedata_wing";
import type { ItemSkinMountWingWindow } from "#scripts/wings/item_skin_mount_wing_window";
import { WingSkillInfoItem } from "#scripts/wings/wing_skill_info_item";
import { getOrCreateStack } from "#server/game/bag";
import { Code } from "#server/game/request_error";
import { type GameWithRoster, openGameWithRoster } from "../roster/game_with_roster";
import { isLit } from "../support/screen_contents";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const LEAF_ID = 11150001;
const MOTH_ID = 11150002;
const PAPER_ID = 11150003;
const BEST_WING_ID = 11150401;
const SENIOR_WING_ID = 11230001;
const DOLLOP_ID = 19010001;

let game: GameWithRoster;
const tips: unknown[] = [];

beforeEach(async () => {
  game = await openGameWithRoster();
  vi.restoreAllMocks();
  tips.length = 0;
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
});

const createItem = (ID: number, Level: number, Count = 0) =>
  Object.assign(new GameEntity.GameGoods(), { ID, Level, Count });
const addWings = (group: number, level: number) =>
  game.player.WingsManager.Wings.add(group, createItem(group, level));

function wearWings(group: number, gloop: number) {
  game.player.WingsManager.WingToGloop.add(group, gloop);
  game.player.WingsManager.GloopToWing.add(gloop, group);
}

it("sorts worn wings first, then by level, then by number of fragments", async () => {
  getOrCreateStack(game.player, 11151003).Count = 5;
  await game.logIn(game.player);
  const getOrder = () => wings.getShowData()[3];
  expect(getOrder()).toEqual([PAPER_ID, LEAF_ID, MOTH_ID]);
  expect(wings.getOwnCnt()).toBe(0);
  expect(wings.getTotalCnt()).toBe(16);
  addWings(LEAF_ID, 1);
  addWings(MOTH_ID, 30);
  await game.sync();
  expect(getOrder()).toEqual([MOTH_ID, LEAF_ID, PAPER_ID]);
  wearWings(LEAF_ID, DOLLOP_ID);
  await game.sync();
  expect(getOrder()).toEqual([LEAF_ID, MOTH_ID, PAPER_ID]);
  expect(wings.getAllOwnWingData()).toEqual({ 3: [LEAF_ID, MOTH_ID] });
  expect(wings.getCntByQuality(3)).toBe(3);
  // The order goes from the best quality to the lowest, and then starts again.
  expect(wings.getFirstWingId()).toBe(BEST_WING_ID);
  expect(wings.getPre(BEST_WING_ID)).toBe(PAPER_ID);
  expect(wings.getNext(PAPER_ID)).toBe(BEST_WING_ID);
  expect(wings.getNext(1)).toBe(0);
});

it("finds the wings even if the tables load late", async () => {
  const tables = ConfigLoad.WingsAttributeConfigData;
  ConfigLoad.WingsAttributeConfigData = undefined as never;
  await game.logIn(game.player);
  expect(wings.getTotalCnt()).toBe(0);
  ConfigLoad.WingsAttributeConfigData = tables;
  wings.initData();
  expect(wings.getTotalCnt()).toBe(16);
  expect(wings.getMaxLvl(LEAF_ID)).toBe(30);
  expect(wings.getMaxLvl(1)).toBe(99);
});

it("adds up the wings' bonuses, without rounding errors", async () => {
  addWings(LEAF_ID, 3);
  addWings(11150101, 1);
  await game.logIn(game.player);
  expect(wings.getOwnAllProperties()).toEqual({ AttackProp: 50, HpProp: 50 });
  expect(wings.getAddAndProp("HpProp:0.07")).toEqual({ prop: "HpProp", add: 7 });
  expect(wings.getSkillHelpList(11150301).slice(0, 4)).toEqual([
    { sId: 915301001, sLevel: 1, unlockLevel: 1 },
    { sId: 915331001, sLevel: 1, unlockLevel: 5 },
    { sId: 915361001, sLevel: 1, unlockLevel: 10 },
    { sId: 915301002, sLevel: 2, unlockLevel: 15 },
  ]);
});

it("treats senior wings as locked if there are only pieces of them", async () => {
  SystemInfo.unLockAll = true;
  game.player.WingsManager.SeniorWings.add(SENIOR_WING_ID, createItem(SENIOR_WING_ID, 0, 1));
  await game.logIn(game.player);
  expect(wings.getSeniorWingLevel(SENIOR_WING_ID)).toBe(0);
  expect(wings.getIdBySeniorGroupId(SENIOR_WING_ID)).toEqual(100 * SENIOR_WING_ID + 1);
  expect(wings.isSeniorRed()).toBe(false);
  getOrCreateStack(game.player, SENIOR_WING_ID).Count = 1;
  await game.sync();
  expect(wings.isSeniorRed()).toBe(true);
  game.player.WingsManager.SeniorWings.add(SENIOR_WING_ID, createItem(SENIOR_WING_ID, 5, 9));
  getOrCreateStack(game.player, SENIOR_WING_ID).Count = 9;
  await game.sync();
  expect(wings.isSeniorRed()).toBe(false);
});

it("reports the success of a request, and nothing after a refusal", async () => {
  await game.logIn(game.player);
  const response = wings.upgrade(100 * LEAF_ID);
  await game.server.respond("WingUpgrade", { Code: 0, IsUpgrade: 1 });
  expect(await response).toBe(true);
  expect(tips.splice(0)).toEqual(["i18n_10420i18n_12058"]);
  const refused = wings.wear(100 * LEAF_ID, DOLLOP_ID);
  await game.server.respond("WingWear", { Code: Code.IllegalParameter });
  expect(await refused).toBe(false);
  expect(tips).not.toContain("i18n_1018");
});

it("marks what can be unlocked as soon as the feature is unlocked", async () => {
  const getBadges = () => [isLit("JuniorWing"), isLit("SeniorWing")];
  game.player.MaxProgress = 220101015;
  for (const item of [11151001, SENIOR_WING_ID]) getOrCreateStack(game.player, item).Count = 20;
  await game.logIn(game.player);
  expect(getBadges()).toEqual([false, false]);
  game.player.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  await game.sync();
  expect(getBadges()).toEqual([true, true]);
});

it("shows a badge as soon as the free draw is available", async () => {
  SystemInfo.unLockAll = true;
  const notifications: unknown[] = [];
  Notifier.listen(
    GameEventType.DRAW_WING_FREE,
    () => void notifications.push(gamedata_draw_wing.isRed()),
    notifications,
  );
  game.player.WingsManager.WingsDraw.NextFreeTime = ServerTime.getServerTime() + 2;
  await game.logIn(game.player);
  expect(gamedata_draw_wing.isRed()).toBe(0);
  expect(gamedata_draw_wing.getWingMinimum()).toBe(100);
  await game.play(3);
  expect(notifications.at(-1)).toBe(1);
  Notifier.ignoreScope(notifications);
});

it("previews wings and mounts on a gloop", async () => {
  await game.logIn(game.player);
  const window = await game.openWindow<ItemSkinMountWingWindow>("item_skin_mount_wing_window", {
    itemId: LEAF_ID,
  });
  const dress = vi.spyOn(window.gloop, "setComp");
  const show = (itemId: number) => {
    window.onShow({ itemId });
    return [dress.mock.lastCall?.[0], window.gloop.node.scaleX, window.skill.active];
  };
  expect(show(LEAF_ID)).toEqual([{ roleId: DOLLOP_ID, WingGroupId: LEAF_ID }, 1.8, false]);
  expect(show(SENIOR_WING_ID)).toEqual([
    { roleId: DOLLOP_ID, WingGroupId: SENIOR_WING_ID, SeniorWingId: 100 * SENIOR_WING_ID + 1 },
    1.8,
    true,
  ]);
  expect(show(11180101)).toEqual([{ roleId: DOLLOP_ID, mountId: 11180101 }, 1.7, false]);
  expect(show(11180202)).toEqual([{ roleId: DOLLOP_ID, mountId: 11180202 }, 1.7, true]);
  window.onClickMagnifierBtn();
  expect(await game.findWindow("mount_senior_skill_preview_window")).toMatchObject({ mountId: 11180202 });
});

it("grays out the skills of locked wings", async () => {
  addWings(LEAF_ID, 1);
  await game.logIn(game.player);
  const item = await new Promise<WingSkillInfoItem>((resolve) => {
    GF.addView("wing_skill_info_item", game.roots.window, undefined, (node) =>
      resolve(node.getComponent(WingSkillInfoItem) as WingSkillInfoItem),
    );
    void game.play(0.5);
  });
  const readState = () => [item.lock.active, item.levelLabel.text, item.nameLabel.color];
  item.initData(LEAF_ID, 915101007);
  expect(readState()).toEqual([false, "Lv.7", "#FFe49d"]);
  item.initData(MOTH_ID, 915101007);
  expect(readState()).toEqual([true, "", "#9d9d9d"]);
  item.initSeniorData(MOTH_ID, 915901001);
  expect(readState()).toEqual([false, "", "#F72025"]);
  expect(item.descriptionLabel.text).toContain("#9d9d9d");
});
