import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Component } from "#engine/component";
import type { Node } from "#engine/node";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { MountSpine } from "#scripts/commons/heroes/mount_spine";
import { GameEntity } from "#scripts/entity/game_entity";
import type { PersonalMountSeniorPopWindow } from "#scripts/mounts/personal_mount_senior_pop_window";
import { PersonalMountSeniorView } from "#scripts/mounts/personal_mount_senior_view";
import type { PersonalMountWindow } from "#scripts/mounts/personal_mount_window";
import { getOrCreateStack } from "#server/game/bag";
import { MOUNT_FEED_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const BREAKTHROUGH_ITEM_ID = 11016002;
const ALPACA_ID = 11180101;
const TAPIR_ID = 11180102;
/** A mount whose skill is of the first type. */
const WHALE_ID = 11180202;
/** A mount whose skill is of another type. */
const HONEY_BEAR_ID = 11180203;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  play.player.record.UgcManager.serverOpenTime = 0;
}, 90_000);

const getMounts = () => play.player.record.MountMgr;
const createItem = (ID: number, Level: number, Count = 0) =>
  Object.assign(new GameEntity.GameGoods(), { ID, Level, Count });

async function sync() {
  play.services.service.deliver();
  await game.play(0.5);
}

beforeEach(async () => {
  await resetGame(game);
  Object.assign(getMounts(), { MountTier: 1, MountLevel: 1, MountLevelExp: 0, BattleMountId: 0 });
  for (const map of [getMounts().MountSkins, getMounts().BattleSkillMountGroupIds])
    for (const key of map.keys()) map.remove(Number(key));
  for (const item of [MOUNT_FEED_ID, BREAKTHROUGH_ITEM_ID])
    getOrCreateStack(play.player.record, item).Count = 0;
  await sync();
});

async function open(param?: number) {
  const window = await game.openWindow<PersonalMountWindow>("personal_mount_window" as never, param);
  const waitForPage = (name: string) => game.waitUntil(() => window.contentView.getChildByName(name));
  return {
    window,
    waitForPage,
    getShownPages: () => window.contentView.children.filter(({ active }) => active).map(({ name }) => name),
    async turnTo(tab: number, name: string) {
      game.tap(window.toggles[tab].node);
      const shown = await waitForPage(name);
      await game.play(0.6);
      return shown;
    },
  };
}

async function tap(page: Node, path: string) {
  game.tap(findNodeAt(page, path));
  await game.play(0.6);
}

it("opens on the page of the given mount, and reuses its pages", async () => {
  const { window, waitForPage, getShownPages, turnTo } = await open(WHALE_ID);
  const senior = await waitForPage("personal_mount_senior_view");
  expect(getShownPages()).toEqual(["personal_mount_senior_view"]);
  expect(window.itemsBar.active).toBe(false);
  await turnTo(0, "personal_mount_junior_view");
  expect(getShownPages()).toEqual(["personal_mount_junior_view"]);
  expect(window.itemsBar.active).toBe(true);
  expect(await turnTo(1, "personal_mount_senior_view")).toBe(senior);
  window.close();
  await game.play(0.5);
  // Mount food isn't a mount, so the window opens on its default page.
  const reopened = await open(MOUNT_FEED_ID);
  await reopened.waitForPage("personal_mount_junior_view");
  expect(reopened.getShownPages()).toEqual(["personal_mount_junior_view"]);
});

it("feeds the first mounts level by level, until the next one is unlocked", async () => {
  const showObtainWay = vi.spyOn(UIUtils, "showObtainWay").mockReturnValue(undefined);
  const { waitForPage } = await open(ALPACA_ID);
  const junior = await waitForPage("personal_mount_junior_view");
  await game.play(0.5);
  await tap(junior, "btn_upgrade_once");
  expect(showObtainWay).toHaveBeenCalledWith(MOUNT_FEED_ID);
  getOrCreateStack(play.player.record, MOUNT_FEED_ID).Count = 3;
  await sync();
  expect(getTextAt(junior, "cur.level:lab")).toBe("Lv.1");
  expect(findNodeAt(junior, "btn_upgrade_once.redpoint").active).toBe(true);
  await tap(junior, "btn_upgrade_once");
  await tap(junior, "btn_upgrade_once");
  expect(getMounts().MountLevel).toBe(2);
  expect(getTextAt(junior, "progress.text:lab")).toBe("1/5");

  Object.assign(getMounts(), { MountLevel: 10, MountLevelExp: 0 });
  getOrCreateStack(play.player.record, BREAKTHROUGH_ITEM_ID).Count = 10;
  await sync();
  expect(findNodeAt(junior, "break").active).toBe(true);
  expect(getTextAt(junior, "next.level:lab")).toBe("Tier 2");
  const tips = vi.spyOn(UIUtils, "showTip");
  // This tap still belongs to the feeding: the player can't have noticed the breakthrough yet.
  await tap(junior, "btn_upgrade_once");
  expect(getMounts().MountTier).toBe(1);
  game.tap(findNodeAt(junior, "btn_upgrade_once"));
  await tap(junior, "btn_upgrade_once");
  expect(getMounts().MountTier).toBe(2);
  expect(getTextAt(junior, "mountView.tier:lab")).toBe("Tier 2");
  // The second tap didn't request the breakthrough again.
  expect(tips).not.toHaveBeenCalled();
  game.tap(findNodeAt(junior, "mountView.onMount"));
  await game.play(0.4);
  await tap(junior, "mountView.onMount");
  expect(getMounts().BattleMountId).toBe(TAPIR_ID);
  expect(getTextAt(junior, "mountView.onMount.face.label:lab")).toBe("Dismount");
  await tap(junior, "mountView.btn_next");
  expect(findNodeAt(junior, "mountView.locked").active).toBe(true);
  expect(findNodeAt(junior, "mountView.onMount").active).toBe(false);

  Object.assign(getMounts(), { MountTier: 7, MountLevel: 10 });
  await sync();
  expect(findNodeAt(junior, "btn_upgrade_once").active).toBe(false);
  expect(findNodeAt(junior, "max").active).toBe(true);
  expect(findNodeAt(junior, "next").active).toBe(false);
});

it("rides the new mount, even if the player has selected another one in the meantime", async () => {
  getMounts().MountSkins.add(WHALE_ID, createItem(WHALE_ID, 0, 1));
  getMounts().MountSkins.add(HONEY_BEAR_ID, createItem(HONEY_BEAR_ID, 0, 0));
  await sync();
  const { waitForPage } = await open(WHALE_ID);
  const senior = await waitForPage("personal_mount_senior_view");
  await game.play(0.6);
  expect(PersonalMountSeniorView.MountId).toBe(WHALE_ID);
  expect(getTextAt(senior, "upgrade.btnUpgrade.face.label:lab")).toBe("Get");
  expect(findNodeAt(senior, "mountView.locked").active).toBe(true);
  expect(getTextAt(senior, "infoContent.attr0.propValue:lab")).toBe("+0%");
  game.tap(findNodeAt(senior, "upgrade.btnUpgrade"));
  game.tap(findNodeAt(senior, "mountView.btn_next"));
  const pop = await game.findWindow<PersonalMountSeniorPopWindow>("personal_mount_senior_pop_window");
  await game.play(0.6);
  expect(getMounts().BattleMountId).toBe(WHALE_ID);
  expect(getMounts().MountSkins.get(WHALE_ID)?.Level).toBe(1);
  expect(pop.skill.active).toBe(true);
  expect(pop.skillTitleLabel.text).toBe("Unlock new skill");
  expect(pop.stars.children.filter(({ active }) => active).length).toBe(1);
  expect(pop.nextItem.count.text).toBe("0/1");
  expect(PersonalMountSeniorView.MountId).not.toBe(WHALE_ID);
});

it("shows a mount with all stars, and opens the shop for a missing one", async () => {
  getMounts().MountSkins.add(WHALE_ID, createItem(WHALE_ID, 5));
  getMounts().BattleMountId = WHALE_ID;
  await sync();
  const { waitForPage } = await open(WHALE_ID);
  const senior = await waitForPage("personal_mount_senior_view");
  await game.play(0.6);
  expect(findNodeAt(senior, "upgrade.btnUpgrade").active).toBe(false);
  expect(findNodeAt(senior, "upgrade.maxLevel:lab").active).toBe(true);
  expect(findNodeAt(senior, "infoContent.attr0.up_arrow").active).toBe(false);
  expect(findNodeAt(senior, "mountView.btn_prev").active).toBe(false);
  expect(senior.getComponentsInChildren(MountSpine as never) as Component[]).toHaveLength(1);
  await tap(senior, "mountView.btn_equip");
  expect(getMounts().BattleMountId).toBe(0);
  expect(getTextAt(senior, "mountView.btn_equip.face.label:lab")).toBe("Ride");
  await tap(senior, "mountView.btn_next");
  await tap(senior, "upgrade.btnUpgrade");
  expect(ViewFactory.findView("personal_mount_window")).toHaveLength(0);
  // The mount is bought with saddles.
  const { node: shop } = await game.findWindow("guild_shop_window");
  await game.waitUntil(() => shop.getComponentInChildren("guild_shop_item"));
  expect(getTextAt(shop, "window.ribbon.title:lab")).toBe("Saddle Shop");
});

it("equips and unequips the skills of mounts", async () => {
  getMounts().MountSkins.add(WHALE_ID, createItem(WHALE_ID, 2));
  await sync();
  const { turnTo } = await open(ALPACA_ID);
  const slots = await turnTo(2, "personal_mount_equip_view");
  await game.play(0.5);
  const getButtonStates = () =>
    ["btn_equip", "btn_unequip", "btn_get"].map((name) => findNodeAt(slots, name).active);
  const isFirstSlotPartShown = (part: string) =>
    findNodeAt(slots, `battle_content.battle_item1.${part}`).active;
  expect(getButtonStates()).toEqual([true, false, false]);
  expect(isFirstSlotPartShown("redpoint")).toBe(true);
  expect(isFirstSlotPartShown("add")).toBe(true);
  await tap(slots, "btn_equip");
  expect(getMounts().BattleSkillMountGroupIds.get(1)).toBe(WHALE_ID);
  expect(getButtonStates()).toEqual([false, true, false]);
  expect(isFirstSlotPartShown("redpoint")).toBe(false);
  expect(isFirstSlotPartShown("quality")).toBe(true);
  expect(isFirstSlotPartShown("add")).toBe(false);
  await tap(slots, "battle_content.battle_item2.btn");
  expect(getButtonStates()).toEqual([false, false, true]);
  expect(getTextAt(slots, "infoContent.attr0.propValue:lab")).toBe("+0%");
  await tap(slots, "battle_content.battle_item1.sub");
  expect(getMounts().BattleSkillMountGroupIds.get(1)).toBeFalsy();

  // A quick second tap in the same place never undoes the first one.
  await tap(slots, "battle_content.battle_item1.btn");
  const tile = slots.getComponentInChildren("personal_mount_equip_item")?.node as Node;
  const tapTwice = async (node: Node, first: string, second: string) => {
    game.tap(findNodeAt(node, first));
    await game.play(0.3);
    expect(findNodeAt(node, second).active).toBe(true);
    await tap(node, second);
    return getMounts().BattleSkillMountGroupIds.get(1) || undefined;
  };
  expect(await tapTwice(tile, "add", "sub")).toBe(WHALE_ID);
  expect(await tapTwice(slots, "btn_unequip", "btn_equip")).toBeUndefined();
  expect(await tapTwice(slots, "btn_equip", "btn_unequip")).toBe(WHALE_ID);
  expect(await tapTwice(tile, "sub", "add")).toBeUndefined();
});
