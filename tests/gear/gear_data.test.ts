import { beforeEach, describe, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataEquip } from "#scripts/gear/gamedata_equip";
import { GameDataPartner } from "#scripts/gear/gamedata_partner";
import { GameDataSkill } from "#scripts/gear/gamedata_skill";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Code } from "#server/game/request_error";
import { addGoods, type GameWithGear, openGameWithGear } from "./game_with_gear";

const TWIG_ID = 11031001;
const SPOON_ID = 11031002;
const PIN_ID = 11031003;
const APRON_ID = 11032001;
const VEST_ID = 11032002;
const PEBBLE_ID = 11051001;
const SPARK_ID = 11051002;
const BUBBLE_ID = 11051003;
const BOOMERANG_ID = 11051004;
const FLAPKIN_ID = 11041001;
const CLUCKLES_ID = 11041002;
const SPLASHLING_ID = 11041003;
const CHIRPET_ID = 11041004;

/** A stage where the third book slot is unlocked, but not the fourth. */
const THIRD_BOOK_STAGE_ID = 220103056;

let game: GameWithGear;
let tips: string[];
beforeEach(async () => {
  game = await openGameWithGear();
  tips = [];
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(`${text}`));
});

/** Logs in with a changed record. */
async function logInWith(change: (player: GameWithGear["player"]) => void) {
  change(game.player);
  await game.logIn(game.player);
}

function recordEvents(...names: (keyof typeof GameEventType)[]) {
  const events: unknown[] = [];
  for (const name of names)
    Notifier.listen(
      GameEventType[name] as never,
      (...args: unknown[]) => void events.push([name, ...args]),
      events,
    );
  return events;
}

it("describes each book with the numbers of its level, in every language", async () => {
  await game.logIn(game.player);
  const descriptions = new Set<string>();
  for (const [main, sub, expectedText] of [
    ["en", "", "Language"],
    ["en", "zh", "语言"],
    ["zh", "tw", "語言"],
    ["en", "pt", "Idioma"],
  ]) {
    I18N.setLang(main, sub);
    await game.waitUntil(() => I18N.getCfgString("i18n_13681") === expectedText);
    for (const id of GameDataSkill.allIds.map(Number)) {
      const { MaxLevel = 0 } = GameDataSkill.getInfoById(id) ?? {};
      for (const level of [1, MaxLevel]) {
        const description = GameDataSkill.getDescription(id, level).replace(/<[^>]*>/g, "");
        expect(description).toMatch(/^\S.{7,}\n.*\d%.*\d.*\S$/);
        expect(description).not.toMatch(/i18n|%s|NaN|undefined|[{}]/);
        descriptions.add(description);
      }
    }
  }
  // All 20 books have different texts, at both levels and in all four languages.
  expect(descriptions.size).toBe(4 * 20 * 2);
  I18N.setLang("en");
  await game.waitUntil(() => I18N.getCfgString("i18n_13681") === "Language");
  expect(GameDataSkill.getDescription(PEBBLE_ID, 2)).toContain("Throws <color=");
});

describe("equipment", () => {
  it("adds up the bonuses of owned pieces, and finds the best ones to wear", async () => {
    await logInWith(({ EquipManager }) => {
      addGoods(EquipManager.Equips, [TWIG_ID, 11], [SPOON_ID], [APRON_ID, 1, 2]);
      EquipManager.WeaponPos = SPOON_ID;
    });
    expect(GameDataEquip.getEquipAddById(TWIG_ID, 11).add).toBeCloseTo(1.0514, 4);
    expect(GameDataEquip.getEquipAddById(TWIG_ID, 100)).toEqual({
      add: expect.closeTo(5.12, 2),
      prop: "AttackProp",
    });
    expect(GameDataEquip.getAllOwnAdd(1)).toBeCloseTo((0.015 * 10 + 0.0749) / 1.05 + 0.086135);
    expect(GameDataEquip.getMaxWeapon()).toBe(TWIG_ID);
    expect(GameDataEquip.canEquipBetterWeapon()).toBe(true);
    expect(GameDataEquip.getMaxArmor()).toBe(APRON_ID);
    expect(GameDataEquip.canEquipBetterArmor()).toBe(true);
    expect(GameDataEquip.isBagUpgradeGoods(1)).toBe(false);
    expect(GameDataEquip.isBagUpgradeGoods(2)).toBe(true);
    expect([TWIG_ID, SPOON_ID, 0].map((id) => GameDataEquip.isBattleById(id))).toEqual([false, true, true]);
    // A new player can't use the slots yet.
    game.setProgress(0, 51010001);
    await game.sync();
    expect(GameDataEquip.canEquipBetterWeapon()).toBe(false);
    expect(GameDataEquip.isBagUpgradeGoods(2)).toBe(false);
    game.setProgress();

    game.player.EquipManager.WeaponPos = TWIG_ID;
    addGoods(game.player.EquipManager.Equips, [VEST_ID, 1]);
    await game.sync();
    expect(GameDataEquip.canEquipBetterWeapon()).toBe(false);
  });

  it("prefers the first of two equally good pieces, and ignores those without a bonus", async () => {
    await logInWith(() => {});
    const createPiece = (ID: number, Level = 1) => ({ ID, Level }) as never;
    vi.spyOn(GameDataEquip, "getEquipAddById").mockReturnValue({ add: 1 });
    expect(GameDataEquip.getMaxAddEquip([createPiece(PIN_ID), createPiece(SPOON_ID)])).toBe(PIN_ID);
    vi.restoreAllMocks();
    expect(GameDataEquip.getMaxAddEquip([])).toBe(0);
    vi.spyOn(console, "error").mockReturnValue();
    expect(GameDataEquip.getEquipAddById(PEBBLE_ID, 1)).toEqual({ add: 0 });
  });

  it("hides the developers' items", async () => {
    await logInWith(({ EquipManager }) => addGoods(EquipManager.Equips, [12000001, 100]));
    vi.stubGlobal("DEBUG_MODEL", false);
    expect(GameDataEquip.getAllWeapon().length).toBe(20);
    expect(GameDataEquip.getAllArmor().length).toBe(20);
    expect(GameDataEquip.getMaxWeapon()).toBe(0);
    expect(GameDataEquip.getEquipItemType(12000001).type).toBe(1);
    vi.stubGlobal("DEBUG_MODEL", true);
    expect(GameDataEquip.getMaxWeapon()).toBe(12000001);
    vi.unstubAllGlobals();
  });

  it("reports what is worn, and requests one upgrade at a time", async () => {
    await logInWith(({ EquipManager }) => addGoods(EquipManager.Equips, [TWIG_ID, 1, 9]));
    const events = recordEvents("GAME_DATA_EQUIP");
    game.player.EquipManager.WeaponPos = TWIG_ID;
    await game.sync();
    expect(events).toEqual([["GAME_DATA_EQUIP"]]);

    const upgrade = { name: "EquipUpgrade", ItemId: 0, itemDetailType: 1 };
    GameDataEquip.upgradeItem(0, 1);
    GameDataEquip.upgradeItem(0, 1);
    await game.play(0.1);
    expect(game.server.takeRequests()).toEqual([upgrade]);
    await game.server.respond("EquipUpgrade", { Code: 0 });
    GameDataEquip.upgradeItem(0, 1);
    expect(game.server.takeRequests()).toEqual([upgrade]);
    await game.server.respond("EquipUpgrade", { Code: Code.TooFewItems });
  });
});

describe("skill books", () => {
  const wear = (slots: Record<number, number>) => {
    for (const [slot, id] of Object.entries(slots)) game.player.SkillManager.WearSkillRecord.add(slot, id);
  };

  it("go to the first free slot that is unlocked", async () => {
    await logInWith((player) => {
      game.setProgress(THIRD_BOOK_STAGE_ID);
      addGoods(player.SkillManager.Skills, [PEBBLE_ID], [SPARK_ID], [BUBBLE_ID], [BOOMERANG_ID]);
      wear({ 1: PEBBLE_ID });
    });
    const events = recordEvents("SELECT_SKILL_ITEM");
    expect([1, 2, 3, 4, 5, 6].map((slot) => GameDataSkill.isSkillPosUnlock(slot))).toEqual([
      ...[true, true, true],
      ...[false, false, false],
    ]);
    GameDataSkill.selectItemEquip(SPARK_ID);
    expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: SPARK_ID, Position: 2 }]);
    expect(GameDataSkill.selectID).toBe(null);
    expect(events.splice(0)).toEqual([["SELECT_SKILL_ITEM", false]]);
    await game.server.respond("SkillWear", { Code: 0 });

    wear({ 2: SPARK_ID, 3: BUBBLE_ID });
    await game.sync();
    GameDataSkill.selectItemEquip(BOOMERANG_ID);
    expect(game.server.takeRequests()).toEqual([]);
    expect(GameDataSkill.selectID).toBe(BOOMERANG_ID);
    expect(events.splice(0)).toEqual([["SELECT_SKILL_ITEM", true]]);
    GameDataSkill.skillWear(3);
    expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: BOOMERANG_ID, Position: 3 }]);
    await game.server.respond("SkillWear", { Code: 0 });
  });

  it("that are equipped in quick succession take a slot each, without duplicates", async () => {
    await logInWith((player) => {
      game.setProgress(THIRD_BOOK_STAGE_ID);
      addGoods(player.SkillManager.Skills, [PEBBLE_ID], [SPARK_ID], [BUBBLE_ID]);
    });
    for (const skillBook of [BUBBLE_ID, BUBBLE_ID]) GameDataSkill.selectItemEquip(skillBook);
    for (const slot of [2, 2, 3]) GameDataSkill.wearBestItem(slot);
    for (const [index, ItemId] of [BUBBLE_ID, SPARK_ID, PEBBLE_ID].entries()) {
      expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId, Position: index + 1 }]);
      await game.server.respond("SkillWear", { Code: 0 });
    }
    expect(game.server.takeRequests()).toEqual([]);
  });

  it("can be unequipped, with a message if a change isn't possible", async () => {
    await logInWith((player) => {
      addGoods(player.SkillManager.Skills, [PEBBLE_ID], [SPARK_ID]);
      wear({ 1: 0, 2: SPARK_ID });
    });
    expect([SPARK_ID, PEBBLE_ID].map((id) => GameDataSkill.isBattleById(id))).toEqual([true, false]);
    GameDataSkill.unloadItem(SPARK_ID);
    expect(game.server.takeRequests()).toEqual([{ name: "SkillWear", ItemId: 0, Position: 2 }]);
    await game.server.respond("SkillWear", { Code: 0 });
    GameDataSkill.unloadItem(PEBBLE_ID);
    game.setProgress(0, 51010001);
    await game.sync();
    GameDataSkill.selectItemEquip(PEBBLE_ID);
    expect(game.server.takeRequests()).toEqual([]);
    expect(tips).toEqual(["i18n_1158", GameDataSkill.getLockDes(1)]);
    expect(GameDataSkill.getLockDes(1)).not.toBe("");
  });

  it("are equipped in one go, those with the highest damage per second first", async () => {
    await logInWith((player) => {
      game.setProgress(THIRD_BOOK_STAGE_ID);
      addGoods(player.SkillManager.Skills, [PEBBLE_ID], [SPARK_ID], [BUBBLE_ID], [BOOMERANG_ID]);
    });
    expect(GameDataSkill.getOneKeyWear(0)).toEqual([BOOMERANG_ID, SPARK_ID, PEBBLE_ID, BUBBLE_ID]);
    const getState = () => [
      GameDataSkill.canOneKeyWear(),
      GameDataSkill.isOneKeyRed(),
      GameDataSkill.isEquipSkillRed(),
    ];
    expect(getState()).toEqual([true, true, true]);
    GameDataSkill.partnerOneKeyWear();
    expect(game.server.takeRequests()).toEqual([
      { name: "SkillWearMulti", ItemIds: [BOOMERANG_ID, SPARK_ID, PEBBLE_ID] },
    ]);
    await game.server.respond("SkillWearMulti", { Code: 0 });

    const states: unknown[] = [];
    const steps: Record<number, number>[] = [
      { 1: PEBBLE_ID, 2: BOOMERANG_ID, 3: SPARK_ID },
      { 3: BUBBLE_ID },
      { 3: 0 },
    ];
    for (const slots of steps) {
      wear(slots);
      await game.sync();
      states.push(getState());
    }
    expect(states).toEqual([
      [false, false, false],
      [true, true, false],
      [true, true, true],
    ]);
    game.player.MaxProgress = 220610105;
    await game.sync();
    expect(getState()).toEqual([true, false, true]);
    game.setProgress(0, 51010001);
    await game.sync();
    expect(getState()).toEqual([false, false, false]);
  });

  it("notify the screens of changes", async () => {
    await logInWith(({ SkillManager }) => addGoods(SkillManager.Skills, [PEBBLE_ID, 7], [BUBBLE_ID]));
    expect([PEBBLE_ID, SPARK_ID].map((id) => GameDataSkill.getSkillIdByItemID(id))).toEqual([
      914001007, 914002001,
    ]);
    expect(GameDataSkill.getMaxSkill()).toBe(BUBBLE_ID);
    expect(GameDataSkill.hasWornSkill()).toBe(false);
    expect(GameDataSkill.getLastItems()).toEqual([11051020]);
    // Wait until the events of the login are over.
    await game.play(0.5);
    const events = recordEvents("GAME_DATA_SKILL_RECODE", "SKILL_EQUIP_RED", "GAME_DATA_GOODS");
    wear({ 1: BUBBLE_ID });
    await game.sync();
    expect(events.flat().sort()).toEqual(["GAME_DATA_GOODS", "GAME_DATA_SKILL_RECODE", "SKILL_EQUIP_RED"]);
    expect(GameDataSkill.hasWornSkill()).toBe(true);
  });
});

describe("pets", () => {
  it("are sorted by their attack, which grows with the player's", async () => {
    await logInWith((player) => {
      player.AttackProp.Value = 50;
      addGoods(player.PartnerManager.Partners, [FLAPKIN_ID, 3], [CLUCKLES_ID], [SPLASHLING_ID], [CHIRPET_ID]);
    });
    expect(GameDataPartner.getPartnerAttack(FLAPKIN_ID, 1)).toEqual({ Attack: 10, AttackSpeed: 1 });
    expect(GameDataPartner.getOneKeyWear(2)).toEqual([FLAPKIN_ID, CHIRPET_ID]);
    expect(GameDataPartner.getPartnerByType(2)).toEqual([11041002, 11041016]);
    GameDataPartner.selectItemEquip(CHIRPET_ID);
    expect(game.server.takeRequests()).toEqual([{ name: "PartnerWear", ItemId: CHIRPET_ID, Position: 1 }]);
    await game.server.respond("PartnerWear", { Code: 0 });
  });

  it("light no badge before the player has unlocked them", async () => {
    await logInWith((player) => {
      game.setProgress(0, 51010031);
      addGoods(player.PartnerManager.Partners, [FLAPKIN_ID, 1, 50]);
    });
    const getBadges = () => [
      GameDataPartner.isBagUpgradeGoods(),
      GameDataPartner.isEquipPartnerRed(),
      GameDataPartner.canOneKeyWear(),
    ];
    expect(getBadges()).toEqual([false, false, false]);
    game.setProgress();
    await game.sync();
    expect(getBadges()).toEqual([true, true, true]);
    GameDataPartner.unloadItem(FLAPKIN_ID);
    expect(tips).toEqual(["i18n_1154"]);
  });
});
