import { beforeEach, describe, expect, it } from "vitest";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { addGoods, setMainProgress } from "./open_gear";

const TWIG = 11031001;
const SPOON = 11031002;
const PIN = 11031003;
const APRON = 11032001;
const SUNRISE = 11032020;
const PEBBLE = 11051001;
const SPARK = 11051002;
const BUBBLE = 11051003;

let player: Player;

const setProgress = (quest: number, stage = 0) => setMainProgress(player.record, stage, quest);

beforeEach(() => {
  player = createNewPlayer();
  setProgress(51010040, 220103056);
});

describe("levels", () => {
  it("cost copies, and upgrading all items uses as many as possible", () => {
    const { Equips } = player.record.EquipManager;
    addGoods(Equips, [TWIG, 1, 6], [SPOON, 1, 1], [APRON, 1, 2]);
    const attack = player.record.AttackProp.Value;
    expect(sendRequest(player, "EquipUpgrade", { ItemId: 0, itemDetailType: 1 })).toEqual({
      Code: Code.Ok,
      Update: [[TWIG, 1, 3]],
      Convert: [],
    });
    expect(Equips.get(TWIG)).toMatchObject({ Level: 3, Count: 1 });
    expect(Equips.get(APRON)).toMatchObject({ Level: 1, Count: 2 });
    expect(player.record.AttackProp.Value).toBeGreaterThan(attack);
    const upgrade = (ItemId: unknown, itemDetailType: unknown) =>
      sendRequest(player, "EquipUpgrade", { ItemId, itemDetailType }).Code;
    expect(upgrade(TWIG, 1)).toBe(Code.TooFewItems);
    expect(upgrade(APRON, 1)).toBe(Code.TooFewItems);
    expect(upgrade(APRON, 3)).toBe(Code.IllegalParameter);
    expect(upgrade(-1, 1)).toBe(Code.IllegalParameter);
    expect(upgrade(APRON, undefined)).toBe(Code.Ok);
  });

  it("are limited, and spare copies of a maxed item turn into the next item, except for the last one", () => {
    const { Equips } = player.record.EquipManager;
    addGoods(Equips, [TWIG, 100, 111], [SPOON, 99, 300], [SUNRISE, 200, 999]);
    const { Update, Convert } = sendRequest(player, "EquipUpgrade", { ItemId: 0, itemDetailType: 1 });
    // The spoon's last level costs 149 copies. Converted copies can be converted again.
    expect([Update, Convert]).toEqual([
      [
        [SPOON, 99, 100],
        [PIN, 1, 3],
      ],
      [
        [TWIG, SPOON, 2],
        [SPOON, PIN, 10],
      ],
    ]);
    expect([TWIG, SPOON, PIN].map((id) => Equips.get(id)?.Count)).toEqual([101, 103, 4]);
    expect(sendRequest(player, "EquipUpgrade", { ItemId: SUNRISE, itemDetailType: 2 }).Code).toBe(
      Code.TooFewItems,
    );
  });
});

describe("wearing", () => {
  it("accepts owned items, each in its own slot", () => {
    addGoods(player.record.EquipManager.Equips, [TWIG], [APRON]);
    const wear = (ItemId: number, Position: number) =>
      sendRequest(player, "EquipWear", { ItemId, Position }).Code;
    expect(wear(TWIG, 1)).toBe(Code.Ok);
    expect(wear(APRON, 1)).toBe(Code.IllegalParameter);
    expect(wear(SPOON, 1)).toBe(Code.IllegalParameter);
    expect(wear(APRON, 7)).toBe(Code.IllegalParameter);
    setProgress(51010011);
    expect(wear(APRON, 2)).toBe(Code.Locked);
    expect(player.record.EquipManager).toMatchObject({ WeaponPos: TWIG, ArmorPos: 0 });
  });

  it("lets a book take only one slot, and teaches its skill", () => {
    const { Skills, WearSkillRecord, takeEffectSkills } = player.record.SkillManager;
    addGoods(Skills, [PEBBLE, 4], [SPARK]);
    const wear = (ItemId: number, Position: number) =>
      sendRequest(player, "SkillWear", { ItemId, Position }).Code;
    expect(wear(PEBBLE, 1)).toBe(Code.Ok);
    expect(wear(PEBBLE, 3)).toBe(Code.Ok);
    expect(wear(PEBBLE, 4)).toBe(Code.Locked);
    expect(wear(BUBBLE, 1)).toBe(Code.IllegalParameter);
    expect(WearSkillRecord.values()).toEqual([0, PEBBLE]);
    expect(takeEffectSkills.get(914001)?.ID).toBe(914001004);

    const all = (ItemIds: unknown) => sendRequest(player, "SkillWearMulti", { ItemIds }).Code;
    expect(all([SPARK, SPARK])).toBe(Code.IllegalParameter);
    expect(all([BUBBLE])).toBe(Code.IllegalParameter);
    expect(all(null)).toBe(Code.IllegalParameter);
    expect(all([SPARK, PEBBLE])).toBe(Code.Ok);
    expect(WearSkillRecord.values()).toEqual([SPARK, PEBBLE, 0]);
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
