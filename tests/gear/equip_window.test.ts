import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { PersonalEquipItem } from "#scripts/gear/personal_equip_item";
import type { PersonalEquipWindow } from "#scripts/gear/personal_equip_window";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { Code } from "#server/game/request_error";
import { addGoods, type GameWithGear, openGameWithGear } from "./game_with_gear";

const TWIG_ID = 11031001;
const SPOON_ID = 11031002;
const PIN_ID = 11031003;

let game: GameWithGear;
beforeEach(async () => {
  game = await openGameWithGear();
});

async function open(sort: "weapon" | "armor" = "weapon") {
  await game.logIn(game.player);
  const window = await game.openWindow<PersonalEquipWindow>("personal_equip_window", sort);
  const getItems = () => window.node.getComponentsInChildren<PersonalEquipItem>("personal_equip_item");
  await game.waitUntil(() => getItems().length === 20);
  const find = (path: string) => window.node.find(`windowNode.${path}`) as Node;
  return {
    window,
    find,
    findItem: (id: number) => getItems().find((item) => item.getItemID() === id) as PersonalEquipItem,
    getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
    async press(name: string) {
      game.tap(find(name));
      // Wait, because buttons are disabled for a moment after two quick taps.
      await game.play(0.4);
    },
    /** Returns the names of the buttons that can be pressed. */
    getUsableButtons: () =>
      ["btn_equip", "btn_enhance", "btn_enhance_all", "btn_onekey", "btn_pub"].filter(
        (name) => find(name).active && find(name).getComponent<Button>("Button")?.interactable,
      ),
  };
}

it("starts with the first weapon if none is worn", async () => {
  const { getText, getUsableButtons, find } = await open();
  expect(getText("detail.name:lab")).toBe("Trusty Twig");
  expect(getText("detail.level:lab")).toBe("Level 1");
  expect(getText("detail.copies.text:lab")).toBe("0/2");
  expect(getText("detail.worn.line.change:lab")).toBe("36.8%");
  expect(find("detail.worn.line.up").active).toBe(true);
  expect(find("detail.worn.line.down").active).toBe(false);
  expect(getUsableButtons()).toEqual(["btn_pub"]);
});

it("compares the selected piece with the worn one, and equips it", async () => {
  const { EquipManager } = game.player;
  addGoods(EquipManager.Equips, [TWIG_ID, 1, 2], [SPOON_ID, 3]);
  EquipManager.WeaponPos = TWIG_ID;
  const { findItem, press, getText, getUsableButtons, find } = await open();
  expect(findItem(TWIG_ID).selection.active).toBe(true);
  expect(getText("detail.worn.line.change:lab")).toBe("");
  expect(findItem(SPOON_ID).redpoint.active).toBe(true);
  expect(findItem(TWIG_ID).redpoint.active).toBe(false);
  expect(getUsableButtons()).toEqual(["btn_enhance", "btn_enhance_all", "btn_onekey"]);

  game.tap(findItem(PIN_ID).node);
  await game.play(0.4);
  expect(findItem(TWIG_ID).selection.active).toBe(false);
  expect(findItem(PIN_ID).selection.active).toBe(true);
  expect(getUsableButtons()).toEqual(["btn_enhance_all", "btn_onekey"]);

  await press("btn_onekey");
  expect(findItem(SPOON_ID).selection.active).toBe(true);
  expect(game.server.takeRequests()).toEqual([{ name: "EquipWear", ItemId: SPOON_ID, Position: 1 }]);
  EquipManager.WeaponPos = SPOON_ID;
  await game.sync();
  await game.server.respond("EquipWear", { Code: 0 });
  expect(getUsableButtons()).toEqual(["btn_enhance_all", "btn_pub"]);
  expect(find("btn_onekey").active).toBe(false);
  game.tap(findItem(TWIG_ID).node);
  await game.play(0.4);
  expect(getText("detail.worn.line.change:lab")).toMatch(/^-/);
  expect(find("detail.worn.line.down").active).toBe(true);
});

it("upgrades gear, and announces new levels only if there are any", async () => {
  addGoods(game.player.EquipManager.Equips, [TWIG_ID, 1, 2]);
  const { press } = await open();
  const openedWindows: unknown[] = [];
  vi.spyOn(Notifier, "trigger").mockClear();
  await press("btn_enhance");
  await press("btn_enhance_all");
  expect(game.server.takeRequests()).toEqual([{ name: "EquipUpgrade", ItemId: TWIG_ID, itemDetailType: 1 }]);
  const getOpenings = () =>
    vi.mocked(Notifier.trigger).mock.calls.flatMap(([, request]) => {
      const { name, param } = (request ?? {}) as { name?: string; param?: unknown };
      return name === "items_upgrade_window" ? [param] : [];
    });
  await game.server.respond("EquipUpgrade", { Code: Code.TooFewItems });
  openedWindows.push(...getOpenings());
  expect(openedWindows).toEqual([]);
  const response = { Code: 0, Update: [[TWIG_ID, 1, 2]], Convert: [] } as const;
  await game.server.respond("EquipUpgrade", response);
  expect(getOpenings()).toEqual([expect.objectContaining(response)]);
  vi.restoreAllMocks();
});

it("provides the targets of the tutorial", async () => {
  addGoods(game.player.EquipManager.Equips, [SPOON_ID]);
  const { findItem, find, window } = await open();
  const getTarget = (type: string) => GuideTargetHandler.getTarget({ type });
  expect(getTarget("max_weapon")).toBe(findItem(SPOON_ID).node);
  expect(getTarget("max_armor")).toBeUndefined();
  expect(getTarget("closeEquipWind")).toBe(find("btn_close"));
  getTarget("max_weapon");
  const scroll = vi.spyOn(window.list, "scrollToIndexItem");
  Notifier.trigger(GameEventType.GUIDE_AUTO_SCROLL, { name: "personal_equip_window" });
  expect(scroll).toHaveBeenCalledOnce();
});
