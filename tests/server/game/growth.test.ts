import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { addGloop, getOrCreateStack, give } from "#server/game/bag";
import { AD_PLACEMENTS } from "#server/game/draws/draws";
import { COIN_ID, EXPERIENCE_CRYSTAL_ID, GEM_ID } from "#server/game/items";
import { getPropValue, refreshProperties } from "#server/game/properties";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { loadedTables, tables } from "#server/game/tables";
import { CROWN_ID } from "../../support/items";
import { createNewPlayer, openSummons, sendRequest } from "./new_player";

let clock: ReturnType<typeof installFakeClock>;
beforeEach(() => {
  clock = installFakeClock();
  seedRandom(1);
});
afterEach(() => {
  clock.restore();
  seedRandom();
});

const DOLLOP_ID = 19010001;
const TONK_ID = 19010002;

it("sells as many levels of a property as the coins allow", () => {
  const player = createNewPlayer();
  const { record } = player;
  getOrCreateStack(record, COIN_ID).Count = 20;
  const upgrade = (PropName: string, Count: number) =>
    sendRequest(player, "PropUpgrade", { PropName, Count, CoinTotal: 0 }).Code;
  // The levels cost 3, 8 and 16.
  expect(upgrade("AttackProp", 50)).toBe(Code.Ok);
  expect(record.AttackProp).toMatchObject({ Level: 3, Value: 18, BaseVal: 18 });
  expect(getOrCreateStack(record, COIN_ID).Count).toBe(9);
  expect(upgrade("AttackProp", 50)).toBe(Code.TooFewItems);
  expect(upgrade("TripleShotsProp", 1)).toBe(Code.Locked);
  expect(upgrade("BossDmgProp", 1)).toBe(Code.NoSuchProperty);
  expect(upgrade("constructor", 1)).toBe(Code.NoSuchProperty);
  expect(upgrade("AttackProp", -1)).toBe(Code.IllegalParameter);
  record.CritProp.Level = 1001;
  expect(upgrade("CritProp", 1)).toBe(Code.HighestLevel);
  expect(getOrCreateStack(record, COIN_ID).Count).toBe(9);
});

it("feeds a gloop up to its maximum level, which stars raise, and so strengthens the player", () => {
  const player = createNewPlayer();
  const { record } = player;
  addGloop(record, TONK_ID);
  getOrCreateStack(record, EXPERIENCE_CRYSTAL_ID).Count = 10_000;
  const tonk = record.GloopManager.get(TONK_ID);
  expect(getFightingPower(record)).toBeCloseTo(10 + 100);

  expect(sendRequest(player, "GloopUpgrade", { GloopId: TONK_ID, Count: 1 }).Code).toBe(Code.Ok);
  expect(tonk).toMatchObject({ Level: 2, Exp: 20 });
  sendRequest(player, "GloopUpgrade", { GloopId: TONK_ID, Count: 99_999 });
  expect(tonk?.Level).toBe(100);
  expect(getOrCreateStack(record, 11022001).Count).toBe(99);
  expect(getOrCreateStack(record, EXPERIENCE_CRYSTAL_ID).Count).toBeGreaterThan(5000);
  expect(sendRequest(player, "GloopUpgrade", { GloopId: TONK_ID, Count: 1 }).Code).toBe(Code.HighestLevel);
  // The bonuses of 20%, 40% and 80% are in the same area, so they add up.
  expect(record.AttackProp.Value).toBeCloseTo(10 * 2.4);
  expect(getFightingPower(record)).toBeCloseTo(24 * 1.2 + 120);

  expect(sendRequest(player, "GloopPromote", { GloopId: TONK_ID }).Code).toBe(Code.TooFewItems);
  getOrCreateStack(record, CROWN_ID).Count = 20;
  expect(sendRequest(player, "GloopPromote", { GloopId: TONK_ID }).Code).toBe(Code.Ok);
  expect(getOrCreateStack(record, CROWN_ID).Count).toBe(0);
  expect(record.AttackProp.Value).toBeCloseTo(10 * 2.4 * 1.35);
  expect(sendRequest(player, "GloopPromote", { GloopId: TONK_ID }).Code).toBe(Code.Locked);
  sendRequest(player, "GloopUpgrade", { GloopId: TONK_ID, Count: 99_999 });
  expect(tonk?.Level).toBe(120);
  expect(getOrCreateStack(record, 11022002).Count).toBe(20);
});

it("activates a gloop with its fragments, once", () => {
  const player = createNewPlayer();
  expect(sendRequest(player, "GloopActivate", { GloopId: TONK_ID }).Code).toBe(Code.TooFewItems);
  getOrCreateStack(player.record, 11062002).Count = 25;
  expect(sendRequest(player, "GloopActivate", { GloopId: TONK_ID }).Code).toBe(Code.Ok);
  expect(sendRequest(player, "GloopActivate", { GloopId: TONK_ID }).Code).toBe(Code.NotServed);
  expect(getOrCreateStack(player.record, 11062002).Count).toBe(15);
  // A gloop that the player already owns is converted to fragments.
  expect(give(player.record, [{ itemId: 11061002, count: 1 }])).toEqual({ 11061002: 1 });
  expect(getOrCreateStack(player.record, 11062002).Count).toBe(25);
});

it("accepts only owned gloops and unlocked slots in a line-up", () => {
  const player = createNewPlayer();
  const { record } = player;
  addGloop(record, TONK_ID);
  const setLineup = (Type: number, BlopIds: string) =>
    sendRequest(player, "SetBattleLineup", { Type, BlopIds }).Code;
  expect(setLineup(1, `${TONK_ID},${DOLLOP_ID}`)).toBe(Code.Locked);
  expect(setLineup(1, `${TONK_ID}`)).toBe(Code.Ok);
  expect(record.GloopManager.get(TONK_ID)?.isBattle).toBe(1);
  expect(record.SkillManager.takeEffectSkills.values().map((skill) => skill.ID)).toEqual([
    910001001, 913002001,
  ]);
  record.MaxProgress = 220210111;
  expect(setLineup(1, `${DOLLOP_ID},${TONK_ID}`)).toBe(Code.Ok);
  expect(setLineup(1, "")).toBe(Code.IllegalParameter);
  expect(setLineup(1, `0,${TONK_ID}`)).toBe(Code.IllegalParameter);
  expect(setLineup(1, `${TONK_ID},${TONK_ID}`)).toBe(Code.IllegalParameter);
  expect(setLineup(99, `${TONK_ID}`)).toBe(Code.IllegalParameter);
  expect(setLineup(8, "19010003")).toBe(Code.GloopNotOwned);
  expect(setLineup(13, `0,19010013,${TONK_ID}`)).toBe(Code.Ok);
  expect(sendRequest(player, "GetBattleLineup", { PlayerUid: 7, Type: 13 })).toEqual({
    Code: Code.Ok,
    GloopIds: [0, 19010013, TONK_ID],
    WingGroupIds: [0, 0, 0],
    FashionIds: [0, 0, 0],
    SeniorWingIds: [0, 0, 0],
  });
  expect(sendRequest(player, "GetBattleLineup", { PlayerUid: 7, Type: 8 }).GloopIds).toEqual([
    DOLLOP_ID,
    TONK_ID,
  ]);
});

it("summons gear for tickets first and gems for the rest", () => {
  const player = createNewPlayer();
  const { record } = player;
  const draw = (drawType: unknown, drawMode: string) =>
    sendRequest(player, "Draw_Card", { drawType, drawMode });
  expect(draw("1", "min_draw").Code).toBe(Code.Locked);
  expect(sendRequest(player, "ADSGetReward", { ADSType: 15 }).Code).toBe(Code.Locked);
  openSummons(player);
  expect(draw("1", "min_draw").Code).toBe(Code.TooFewItems);
  getOrCreateStack(record, GEM_ID).Count = 2000;
  getOrCreateStack(record, 11024102).Count = 12;

  const { Rewards } = draw("1", "min_draw");
  expect(Object.keys(Rewards)).toHaveLength(11);
  expect(getOrCreateStack(record, 11024102).Count).toBe(2);
  expect(getOrCreateStack(record, GEM_ID).Count).toBe(2000);
  draw("1", "max_draw");
  expect(getOrCreateStack(record, 11024102).Count).toBe(0);
  expect(getOrCreateStack(record, GEM_ID).Count).toBe(600);
  expect(record.DrawManager.get(1)).toMatchObject({ level: 2, exp: 11, drawCardCount: 46 });

  const pieces = record.EquipManager.Equips.values();
  expect(pieces.reduce((sum, piece) => sum + piece.Level + piece.Count, 0)).toBe(46);
  expect(record.AttackProp.Value).toBeGreaterThan(10);
  expect(draw("1", "pro_draw").Code).toBe(Code.Locked);
  expect(draw("1", "privilege_draw").Code).toBe(Code.TooFewItems);
  expect(draw("1", "constructor").Code).toBe(Code.IllegalParameter);
  record.PrivilegeMgr.add(2, Object.assign(new GameEntity.PrivilegeItem(), { ExpirtionTime: -1 }));
  settle(player);
  const drawWithCard = () => draw("1", "privilege_draw").Code;
  expect([drawWithCard(), drawWithCard()], "one draw a day with the card").toEqual([
    Code.Ok,
    Code.TooFewItems,
  ]);
  clock.advance(24 * 3_600_000);
  expect(drawWithCard()).toBe(Code.Ok);
  const books = Object.assign(record.DrawManager.get(2) ?? {}, { level: 10, exp: 49_999 });
  draw("2", "min_draw");
  expect(books).toMatchObject({ level: 10, exp: 50_000 });
  Object.assign(books, { level: 14, exp: 700 });
  getOrCreateStack(record, GEM_ID).Count = 500;
  expect(draw("2", "min_draw").Code).toBe(Code.Ok);
  expect(books, "a level of an older version").toMatchObject({ level: 14, exp: 700 });
});

it("guarantees a good item in the first free summon and the first large summon of each kind", () => {
  const player = createNewPlayer();
  openSummons(player);
  getOrCreateStack(player.record, GEM_ID).Count = 10_000;
  for (const pool of [1, 2, 3]) {
    const free = sendRequest(player, "ADSGetReward", { ADSType: AD_PLACEMENTS[pool] });
    const big = sendRequest(player, "Draw_Card", { drawType: pool, drawMode: "max_draw" });
    for (const { Rewards } of [free, big]) {
      const qualities = Object.values<[number, number]>(Rewards).map(([id]) =>
        tables.ItemConfigData.getItemQuality(id),
      );
      expect(Math.max(...qualities)).toBeGreaterThanOrEqual(4);
    }
  }
});

it("sells no pack of token coins for token coins", () => {
  const player = createNewPlayer();
  getOrCreateStack(player.record, 11011007).Count = 100_000;
  const packs = ["DB6", "DB648", "DB1998"].map((name) => `H5_P20551_${name}`);
  for (const ProductId of packs)
    expect(sendRequest(player, "GameTokenBuyProduct", { ProductId }).Code).toBe(Code.IllegalParameter);
  expect(getOrCreateStack(player.record, 11011007).Count).toBe(100_000);
});

it("opens boxes by their kind, and leaves a choice to the player", () => {
  const player = createNewPlayer();
  const { record } = player;
  const open = (itemId: number, count = 1) => give(record, [{ itemId, count }]);
  expect(open(11080211, 2)).toEqual({ 11011001: 400, 11011003: 20 });
  // Half an hour's income, with the bonus of the first VIP level.
  expect(open(11080101)).toEqual({ 11011002: 30 * 110 * 1.05 });
  const pickaxes = open(11080017, 100)[11070001];
  expect(pickaxes).toBeGreaterThan(400);
  expect(pickaxes).toBeLessThan(700);
  expect(Object.values(open(12000108)).reduce((sum, count) => sum + count)).toBe(10);
  expect(open(12000114)).toEqual({ 12000114: 1 });

  const box = { boxId: 12000114, count: 1 };
  expect(sendRequest(player, "OpenItemBox", { ...box, itemId: 11061001 }).Code).toBe(Code.BoxNotOpened);
  expect(sendRequest(player, "OpenItemBox", { ...box, itemId: 11061006 }).Code).toBe(Code.Ok);
  expect(record.GloopManager.get(19010006)).toBeDefined();
  expect(sendRequest(player, "OpenItemBox", { ...box, itemId: 11061006 }).Code).toBe(Code.TooFewItems);
});

it("adds up the bonuses of gear by area, as the client does", () => {
  const player = createNewPlayer();
  const { record } = player;
  give(record, [
    { itemId: 11031001, count: 1 },
    { itemId: 11032001, count: 1 },
    { itemId: 11051001, count: 1 },
  ]);
  record.EquipManager.WeaponPos = 11031001;
  settle(player);
  expect(record.AttackProp.MultiArea.get(1)).toBeCloseTo(0.0749 + 0.368);
  expect(record.AttackProp.MultiArea.get(2)).toBeCloseTo(0.1);
  expect(record.AttackProp.Value).toBeCloseTo(10 * 1.4429 * 1.1);
  expect(record.RecoverProp.Value / record.RecoverProp.BaseVal).toBeCloseTo(
    record.HpProp.Value / record.HpProp.BaseVal,
  );
  record.EquipManager.WeaponPos = 0;
  record.EquipManager.Equips.remove(11031001);
  settle(player);
  expect(record.AttackProp.MultiArea.get(1)).toBeUndefined();
});

it("every property bonus in the tables has an effect, even on its own", () => {
  const { record } = createNewPlayer();
  // The inhabitants' table contains their own values, not bonuses.
  const { RobotInfoConfigData: _, ...bonusTables } = loadedTables;
  const texts = JSON.stringify(bonusTables).match(/"[A-Z][A-Za-z]*Prop:\d[^"]*"/g) ?? [];
  const bonuses = new Set(texts.map((text) => text.match(/[A-Z][A-Za-z]*Prop(?=:)/g)?.join()));
  expect(bonuses.size).toBeGreaterThan(40);
  const isIdle = (bonus = "") => {
    const names = bonus.split(",");
    const getValues = () => names.map((name) => getPropValue(record, name));
    refreshProperties(record, []);
    const before = getValues();
    refreshProperties(
      record,
      names.map((prop) => ({ prop, value: 0.5, area: 1 })),
    );
    return getValues().some((value, index) => value === before[index]);
  };
  expect([...bonuses].filter(isIdle)).toEqual([]);
});
