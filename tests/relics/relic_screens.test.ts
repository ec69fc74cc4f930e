import { beforeEach, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GF } from "#scripts/global/definitions/global_functions";
import type { PersonalRemainsView } from "#scripts/relics/personal_remains_view";
import { getOrCreateStack } from "#server/game/bag";
import { addGoods, type GameWithGear, openGameWithGear } from "../gear/game_with_gear";
import { RELIC_DUST_ID } from "../support/items";

const LADLE_ID = 810010001;

let game: GameWithGear;
let shownWindows: unknown[];
beforeEach(async () => {
  game = await openGameWithGear();
  shownWindows = [];
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ name, param }: { name?: unknown; param?: unknown }) => void shownWindows.push([name, param]),
    shownWindows,
  );
});

async function openPage() {
  await game.logIn(game.player);
  const container = new Node("pages");
  container.setSize(720, 936);
  engine.scene.addChild(container);
  UIUtils.addView("personal_remains_view", container);
  const view = await game.waitUntil(() =>
    container.children[0]?.getComponent<PersonalRemainsView>("personal_remains_view"),
  );
  await game.play(0.2);
  const find = (path: string) => view.node.find(path) as Node;
  return {
    view,
    find,
    getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
    async press(path: string) {
      game.tap(find(path));
      await game.play(0.4);
    },
  };
}

it("shows the price of finding the next relic, and where to get missing material", async () => {
  const showObtainWay = vi.spyOn(GF, "showObtainWay").mockImplementation(() => undefined);
  addGoods(game.player.RemainsManager.Remains, [LADLE_ID]);
  getOrCreateStack(game.player, RELIC_DUST_ID).Count = 15;
  const page = await openPage();
  const isGray = () => page.find("btn_find").getComponent<Sprite>("Sprite")?.gray;
  expect(isGray()).toBe(true);
  expect(page.getText("btn_find.face.cost.cost:lab")).toBe("24");
  await page.press("btn_find");
  expect(showObtainWay).toHaveBeenCalledWith(RELIC_DUST_ID);

  // The relic is owned but not equipped, so its slot has a badge, but no image and no level.
  expect(page.view.items.map((item) => item.isUnlock)).toEqual([true, ...Array(6).fill(false)]);
  expect(page.getText("relics.item1.level:lab")).toBe("");
  expect(page.find("relics.item1.redpoint").active).toBe(true);
  expect(page.find("open_time").active).toBe(false);

  getOrCreateStack(game.player, RELIC_DUST_ID).Count = 24;
  await game.sync();
  expect(isGray()).toBe(false);
  page.view.onFindNew({ Code: 0, NewRemains: LADLE_ID });
  expect(shownWindows).toContainEqual(["remains_show_reward", LADLE_ID]);
});

it("ignores a quick second tap after a relic was found", async () => {
  getOrCreateStack(game.player, RELIC_DUST_ID).Count = 10;
  const showObtainWay = vi.spyOn(GF, "showObtainWay").mockReset();
  const page = await openPage();
  // Wait, because the first tap would otherwise count as a double tap with the last one of another test.
  await game.play(1);
  await page.press("btn_find");
  addGoods(game.player.RemainsManager.Remains, [LADLE_ID]);
  getOrCreateStack(game.player, RELIC_DUST_ID).Count = 0;
  await game.sync();
  await game.server.respond("RemainsFindNew", { Code: 0, NewRemains: LADLE_ID });
  await page.press("btn_find");
  expect(showObtainWay).not.toHaveBeenCalled();
  await game.play(1);
  await page.press("btn_find");
  expect(showObtainWay).toHaveBeenCalledWith(RELIC_DUST_ID);
});

it("unlocks a type when its time has come", async () => {
  const tip = vi.spyOn(GF, "showTip").mockImplementation(() => undefined);
  const midnight = ServerTime.getCurDayStartTime().sec;
  game.player.ServerId = 16;
  game.player.UgcManager.serverOpenTime = midnight * 1000;
  addGoods(game.player.RemainsManager.Remains, [LADLE_ID], [LADLE_ID + 1], [LADLE_ID + 2], [LADLE_ID + 3]);
  getOrCreateStack(game.player, RELIC_DUST_ID).Count = 100;
  const page = await openPage();
  const isOverlayShown = () => page.find("open_time.item2.overlay").active;
  const hasBadge = () => page.find("btn_find.redpoint").active;
  expect(hasBadge()).toBe(false);
  expect(page.find("open_time").active).toBe(true);
  expect(isOverlayShown()).toBe(true);
  expect(page.view.items[1].isUnlock).toBe(false);
  await page.press("relics.item2");
  expect(tip).toHaveBeenCalledWith("i18n_942，i18n_8000293");
  vi.spyOn(ServerTime, "getServerTime").mockReturnValue(midnight + 24 * 3600);
  await game.play(1.1);
  expect(isOverlayShown()).toBe(false);
  expect(page.view.items[1].isUnlock).toBe(true);
  expect(hasBadge()).toBe(true);
});

it("equips and upgrades the relics of a type", async () => {
  addGoods(game.player.RemainsManager.Remains, [LADLE_ID]);
  getOrCreateStack(game.player, RELIC_DUST_ID).Count = 7;
  await game.logIn(game.player);
  Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "personal_remains_window", param: 1 });
  const panel = await game.waitUntil(
    () => engine.scene.getComponentsInChildren("personal_remains_window")[0]?.node,
  );
  await game.play(0.5);
  const press = async (name: string) => {
    game.tap(panel.find(`window.${name}`) as Node);
    await game.play(0.4);
  };
  await press("btn_equip");
  await press("btn_upgrade");
  await press("btn_upgrade");
  expect(game.server.takeRequests()).toEqual([
    { name: "ReaminsWear", ItemId: LADLE_ID },
    { name: "RemainsUpgrade", ItemId: LADLE_ID, Count: 2 },
  ]);
  await game.server.respond("RemainsUpgrade", { Code: 0 });
  expect(game.server.takeRequests()).toEqual([]);
});
