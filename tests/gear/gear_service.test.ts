import { beforeEach, describe, expect, it } from "vitest";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { addGoods, setMainProgress } from "./game_with_gear";

const TWIG_ID = 11031001;
const SPOON_ID = 11031002;
const PIN_ID = 11031003;
const APRON_ID = 11032001;
const SUNRISE_ID = 11032020;
const PEBBLE_ID = 11051001;
const SPARK_ID = 11051002;
const BUBBLE_ID = 11051003;

let player: Player;

const setProgress = (quest: number, stage = 0) => setMainProgress(player.record, stage, quest);

beforeEach(() => {
  player = createNewPlayer();
  setProgress(51010040, 220103056);
});

describe("levels", () => {
  it("cost copies, and upgrading all items uses as many as possible", () => {
    const { Equips } = player.record.EquipManager;
    addGoods(Equips, [TWIG_ID, 1, 6], [SPOON_ID, 1, 1], [APRON_ID, 1, 2]);
    const attack = player.record.AttackProp.Value;
    expect(sendRequest(player, "EquipUpgrade", { ItemId: 0, itemDetailType: 1 })).toEqual({
      Code: Code.Ok,
      Update: [[TWIG_ID, 1, 3]],
      Convert: [],
    });
    expect(Equips.get(TWIG_ID)).toMatchObject({ Level: 3, Count: 1 });
    expect(Equips.get(APRON_ID)).toMatchObject({ Level: 1, Count: 2 });
    expect(player.record.AttackProp.Value).toBeGreaterThan(attack);
    const upgrade = (ItemId: unknown, itemDetailType: unknown) =>
      sendRequest(player, "EquipUpgrade", { ItemId, itemDetailType }).Code;
    expect(upgrade(TWIG_ID, 1)).toBe(Code.TooFewItems);
    expect(upgrade(APRON_ID, 1)).toBe(Code.TooFewItems);
    expect(upgrade(APRON_ID, 3)).toBe(Code.IllegalParameter);
    expect(upgrade(-1, 1)).toBe(Code.IllegalParameter);
    expect(upgrade(APRON_ID, undefined)).toBe(Code.Ok);
  });

  it("are limited, and spare copies of a maxed item turn into the next item, except for the last one", () => {
    const { Equips } = player.record.EquipManager;
    addGoods(Equips, [TWIG_ID, 100, 111], [SPOON_ID, 99, 300], [SUNRISE_ID, 200, 999]);
    const { Update, Convert } = sendRequest(player, "EquipUpgrade", { ItemId: 0, itemDetailType: 1 });
    // The spoon's last level costs 149 copies. Converted copies can be converted again.
    expect(Update).toEqual([
      [SPOON_ID, 99, 100],
      [PIN_ID, 1, 3],
    ]);
    expect(Convert).toEqual([
      [TWIG_ID, SPOON_ID, 2],
      [SPOON_ID, PIN_ID, 10],
    ]);
    expect([TWIG_ID, SPOON_ID, PIN_ID].map((id) => Equips.get(id)?.Count)).toEqual([101, 103, 4]);
    expect(sendRequest(player, "EquipUpgrade", { ItemId: SUNRISE_ID, itemDetailType: 2 }).Code).toBe(
      Code.TooFewItems,
    );
  });
});

describe("wearing", () => {
  it("accepts owned items, each in its own slot", () => {
    addGoods(player.record.EquipManager.Equips, [TWIG_ID], [APRON_ID]);
    const wear = (ItemId: number, Position: number) =>
      sendRequest(player, "EquipWear", { ItemId, Position }).Code;
    expect(wear(TWIG_ID, 1)).toBe(Code.Ok);
    expect(wear(APRON_ID, 1)).toBe(Code.IllegalParameter);
    expect(wear(SPOON_ID, 1)).toBe(Code.IllegalParameter);
    expect(wear(APRON_ID, 7)).toBe(Code.IllegalParameter);
    setProgress(51010011);
    expect(wear(APRON_ID, 2)).toBe(Code.Locked);
    expect(player.record.EquipManager).toMatchObject({ WeaponPos: TWIG_ID, ArmorPos: 0 });
  });

  it("lets a book take only one slot, and teaches its skill", () => {
    const { Skills, WearSkillRecord, takeEffectSkills } = player.record.SkillManager;
    addGoods(Skills, [PEBBLE_ID, 4], [SPARK_ID]);
    const wear = (ItemId: number, Position: number) =>
      sendRequest(player, "SkillWear", { ItemId, Position }).Code;
    expect(wear(PEBBLE_ID, 1)).toBe(Code.Ok);
    expect(wear(PEBBLE_ID, 3)).toBe(Code.Ok);
    expect(wear(PEBBLE_ID, 4)).toBe(Code.Locked);
    expect(wear(BUBBLE_ID, 1)).toBe(Code.IllegalParameter);
    expect(WearSkillRecord.values()).toEqual([0, PEBBLE_ID]);
    expect(takeEffectSkills.get(914001)?.ID).toBe(914001004);

    const wearAll = (ItemIds: unknown) => sendRequest(player, "SkillWearMulti", { ItemIds }).Code;
    expect(wearAll([SPARK_ID, SPARK_ID])).toBe(Code.IllegalParameter);
    expect(wearAll([BUBBLE_ID])).toBe(Code.IllegalParameter);
    expect(wearAll(null)).toBe(Code.IllegalParameter);
    expect(wearAll([SPARK_ID, PEBBLE_ID])).toBe(Code.Ok);
    expect(WearSkillRecord.values()).toEqual([SPARK_ID, PEBBLE_ID, 0]);
    expect(wear(0, 1)).toBe(Code.Ok);
    expect(takeEffectSkills.get(914002)).toBeUndefined();
  });

  it("equips several pets in one go, but none of them twice", () => {
    const { Partners, BattleRecord } = player.record.PartnerManager;
    addGoods(Partners, [11041001], [11041002]);
    expect(sendRequest(player, "PartnerWearMulti", { ItemIds: [11041002, 11041001] }).Code).toBe(Code.Ok);
    expect(sendRequest(player, "PartnerWear", { ItemId: 11041001, Position: 1 }).Code).toBe(Code.Ok);
    expect(BattleRecord.values().slice(0, 2)).toEqual([11041001, 0]);
    expect(sendRequest(player, "PartnerUpgrade", { ItemId: 0 }).Code).toBe(Code.TooFewItems);
  });
});
