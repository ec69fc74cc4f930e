import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataHandbook, HandbookType } from "#scripts/personal/collection/gamedata_handbook";
import { HandbookCell } from "#scripts/personal/collection/handbook_cell";
import { HandbookGuardCell } from "#scripts/personal/collection/handbook_guard_cell";
import { HandbookGuardHole } from "#scripts/personal/collection/handbook_guard_hole";
import { PersonalRoleHandbookItem } from "#scripts/personal/collection/personal_role_handbook_item";
import type { PersonalRoleHandbookOverview } from "#scripts/personal/collection/personal_role_handbook_overview";
import type { PersonalRoleHandbookWindow } from "#scripts/personal/collection/personal_role_handbook_window";
import { type GameWithRoster, openGameWithRoster } from "../roster/game_with_roster";
import { addGloop, GLOOP_S_ID, GLOOP_SS_ID, setItem } from "../roster/gloops";

/** A unit (set of items) of the collection book: three swords, with a bonus of 2% per level. */
const SWORDS_UNIT_ID = 1001;
/** The bond between the gloops Tonk and Clink. */
const BELLS_BOND_ID = 2;
const BOOK_UNLOCK_STAGE_ID = 220102056;

let game: GameWithRoster;
beforeEach(async () => {
  game = await openGameWithRoster();
  game.player.MaxProgress = BOOK_UNLOCK_STAGE_ID;
});

/** Adds the unit of swords to the record. `UnitLevelUp` is the level to which the player can raise it. */
function setUnit(UnitLevel: number, UnitLevelUp: number, levels = [40, 30, 20]) {
  const unit = Object.assign(new GameEntity.Unit(), { UnitID: SWORDS_UNIT_ID, UnitLevel, UnitLevelUp });
  levels.forEach((Level, index) => {
    const ID = 11031001 + index;
    unit.UnitItems.add(ID, Object.assign(new GameEntity.UnitItem(), { ID, Level, LevelNeed: 20 }));
  });
  game.player.CollectionMgr.EquipUnits.add(SWORDS_UNIT_ID, unit);
}

describe("the collection book", () => {
  async function open() {
    await game.logIn(game.player);
    const page = new Promise<Node>((resolve) =>
      GF.addView("handbook_equip", game.roots.window, undefined, resolve),
    );
    const findCell = () => game.roots.window.getComponentInChildren(HandbookCell);
    await game.waitUntil(findCell);
    return { page: await page, cell: findCell() as HandbookCell };
  }

  const readState = ({ nameLab, addLab, btnEnhance, upNode, redPoint, lockNode }: HandbookCell) => ({
    name: nameLab.text,
    bonus: addLab.text.replace(/<[^<>]*>/g, ""),
    button: btnEnhance.node.active,
    signs: [upNode.active, redPoint.active, lockNode.active],
  });

  it.each([
    ["that is ready", [1, 3], "Level 1", "ATK +2% +4%", [true, true, false]],
    ["that has to grow", [2, 2], "Level 2", "ATK +4%", [false, false, false]],
    ["that is complete", [10, 10], "Level 10(Max)", "ATK +20%", [false, false, false]],
  ] as const)("shows a unit %s", async (_name, [level, reachable], name, bonus, signs) => {
    setUnit(level, reachable);
    const { cell } = await open();
    const shown = readState(cell);
    expect(shown.name.endsWith(name)).toBe(true);
    expect(shown.bonus).toEqual(bonus);
    expect(shown.signs).toEqual(signs);
    expect(shown.button).toBe(level < 10);
    expect(GameDataHandbook.isBagUpgrade(HandbookType.equip)).toBe(reachable > level);
  });

  it("locks a unit with a missing item, and sends no request for it", async () => {
    setUnit(0, 0, [40, 30]);
    const { cell } = await open();
    expect(readState(cell).signs).toEqual([false, false, true]);
    game.tap(cell.btnEnhance.node);
    expect(game.server.takeRequests()).toEqual([]);
  });

  it("upgrades a unit, and shows the new level as soon as the record has it", async () => {
    setUnit(1, 3);
    const { cell } = await open();
    game.tap(cell.btnEnhance.node);
    expect(game.server.takeRequests()).toEqual([
      { name: "CollectionEnhance", UnitType: "equip", UnitID: SWORDS_UNIT_ID },
    ]);
    const unit = game.player.CollectionMgr.EquipUnits.get(SWORDS_UNIT_ID);
    if (unit) unit.UnitLevel = 3;
    await game.sync();
    expect(readState(cell)).toMatchObject({ bonus: "ATK +6%", signs: [false, false, false] });
    await game.server.respond("CollectionEnhance", { Code: 0 });
  });
});

describe("the guards of the collection book", () => {
  const GUARD_ID = 1;
  const CAPTAIN_ID = 19010001;

  /** Adds a guard with two stat bonuses. */
  function addGuard() {
    const rule = Object.assign(new GameEntity.GuardRule(), { RuleId: 1 });
    for (const HoleId of [1, 2]) {
      const hole = Object.assign(new GameEntity.GuardHole(), { HoleId });
      Object.assign(hole.Attr, { Quality: HoleId, AttrId: "AttackProp", AttrValue: 0.04 * HoleId });
      rule.Holes.add(HoleId, hole);
    }
    const guard = Object.assign(new GameEntity.GuardItem(), { GuardId: GUARD_ID });
    guard.Rules.add(1, rule);
    game.player.GuardMgr.Guards.add(GUARD_ID, guard);
    return rule.Holes.values();
  }

  it.each([
    ["GuardSetHoleLock", "owned.holes.hole1.lock"],
    ["GuardWear", "owned.wear"],
  ] as const)("a quick second tap doesn't undo %s", async (name, path) => {
    const [gift] = addGuard();
    addGloop(game.player, CAPTAIN_ID);
    await game.logIn(game.player);
    GF.addView("handbook_guard", game.roots.window);
    const { node } = await game.waitUntil(() => game.roots.window.getComponentInChildren(HandbookGuardCell));
    game.tap(node.find(path) as Node);
    expect(game.server.takeRequests()).toMatchObject([{ name, GuardId: GUARD_ID }]);
    gift.State = 1;
    Object.assign(game.player.GuardMgr.Guards.get(GUARD_ID) ?? {}, { GloopId: CAPTAIN_ID });
    await game.sync();
    await game.server.respond(name, { Code: 0 });
    game.tap(node.find(path) as Node);
    expect(game.server.takeRequests()).toEqual([]);
  });

  it("shows what a guard requires, then trains it without changing locked bonuses", async () => {
    setUnit(2, 2);
    setItem(game.player, 11011003, 10);
    await game.logIn(game.player);
    GF.addView("handbook_guard", game.roots.window);
    const cell = await game.waitUntil(() => game.roots.window.getComponentInChildren(HandbookGuardCell));
    expect(cell.requirementLabel.text).toBe("Blueprint levels 2/3");
    expect(cell.requirement.active).toBe(true);
    expect(cell.ownedNode.active).toBe(false);

    const [first, second] = addGuard();
    first.State = 1;
    await game.sync();
    const getHoles = () => cell.node.getComponentsInChildren(HandbookGuardHole);
    expect(cell.requirement.active).toBe(false);
    expect(cell.replaceNode.active).toBe(false);
    expect(cell.costLabel.text).toBe("10/10");
    expect(getHoles().map(({ giftLabel }) => giftLabel.text)).toEqual(["ATK +4%", "ATK +8%"]);
    setItem(game.player, 11011003, 12);
    await game.sync();
    expect(cell.costLabel.text, "scrolls received in the meantime count").toBe("12/10");
    const tip = vi.spyOn(GF, "showTip").mockReturnValue();
    game.tap(getHoles()[1].lock.node);
    expect(tip.mock.calls).toEqual([["i18n_31110013"]]);
    expect(game.server.takeRequests()).toEqual([]);
    game.tap(cell.node.find("owned.train") as Node);
    const target = { GuardId: GUARD_ID, RuleId: 1 };
    expect(game.server.takeRequests()).toEqual([{ name: "GuardComprehend", ...target, LockHoles: "1" }]);

    Object.assign(second.NewAttr, { Quality: 5, AttrId: "HpProp", AttrValue: 0.2 });
    await game.sync();
    await game.server.respond("GuardComprehend", { Code: 0 });
    expect(getHoles().map(({ newGiftNode }) => newGiftNode.active)).toEqual([false, true]);
    game.tap(cell.replaceNode);
    expect(game.server.takeRequests()).toEqual([{ name: "GuardReplace", ...target }]);
    await game.server.respond("GuardReplace", { Code: 0 });
  });
});

describe("the bonds between gloops", () => {
  beforeEach(() => {
    addGloop(game.player, GLOOP_SS_ID, { Level: 30 });
    const bond = { UnitID: BELLS_BOND_ID, CurLevel: 0, CanToLevel: 0, GloopCount: 1, TotalLevel: 30 };
    game.player.CollectionMgr.GloopUnits.add(BELLS_BOND_ID, Object.assign(new GameEntity.GloopUnit(), bond));
  });

  it("lists the bonds of a given gloop first, and unlocks with the third gloop", async () => {
    const { window } = await game.open("personal_role_handbook_overview", { gloopId: GLOOP_SS_ID });
    const list = (window as unknown as PersonalRoleHandbookOverview).list as CommonTableView;
    expect(list.getCellDatalist()?.[0]).toMatchObject({ ID: BELLS_BOND_ID });
    expect(list.getCellDatalist()).toHaveLength(14);
    expect(GameDataHandbook.unlockRole).toBe(false);
    addGloop(game.player, GLOOP_S_ID);
    addGloop(game.player, 19010001);
    await game.sync();
    expect(GameDataHandbook.unlockRole).toBe(true);
  });

  it("upgrades a bond, and closes when the player taps one of its gloops", async () => {
    setItem(game.player, 11062004, 50);
    const { window } = await game.open("personal_role_handbook_window", { id: BELLS_BOND_ID });
    const bond = window as unknown as PersonalRoleHandbookWindow;
    const getGloopItems = () => bond.node.getComponentsInChildren(PersonalRoleHandbookItem);
    await game.waitUntil(() => getGloopItems()[1]);
    expect(bond.count.text).toBe("1/2");
    expect(bond.total.text).toBe("Total level 30");
    expect(bond.enhanceButton.interactable).toBe(false);
    expect(getGloopItems().map(({ activateMark }) => activateMark.active)).toEqual([false, true]);

    addGloop(game.player, GLOOP_S_ID, { Level: 10 });
    Object.assign(game.player.CollectionMgr.GloopUnits.get(BELLS_BOND_ID) ?? {}, {
      CanToLevel: 3,
      GloopCount: 2,
    });
    await game.sync();
    game.tap(bond.enhanceButton.node);
    expect(game.server.takeRequests()).toEqual([{ name: "GloopCollectionEnhance", UnitID: BELLS_BOND_ID }]);
    await game.server.respond("GloopCollectionEnhance", { Code: 0 });
    game.tap(getGloopItems()[1].node.find("btn") as Node);
    expect(ViewFactory.findView("personal_role_handbook_window")[0]?.getMainComp()?.isShow).toBeFalsy();
  });
});
