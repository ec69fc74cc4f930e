import { beforeEach, expect, it } from "vitest";
import { getOrCreateStack } from "#server/game/bag";
import { getRelicSkillIds } from "#server/game/growth/relics";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { RELIC_DUST_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const LAST_RELIC_PRICE = 17_500_000_000_000;

let player: Player;
const getDust = () => getOrCreateStack(player.record, RELIC_DUST_ID);

beforeEach(() => {
  player = createNewPlayer();
  setMainProgress(player.record, ALL_UNLOCKED_STAGE_ID, 51010045);
  getDust().Count = 0;
});

it("finds each relic once, beginning with those of the first type", () => {
  const { Remains } = player.record.RemainsManager;
  getDust().Count = 9;
  expect(sendRequest(player, "RemainsFindNew").Code).toBe(Code.TooFewItems);
  expect(getDust().Count).toBe(9);
  expect(Remains.size).toBe(0);

  getDust().Count = 1e15;
  const found = Array.from({ length: 27 }, () => sendRequest(player, "RemainsFindNew").NewRemains as number);
  expect(found.slice(0, 4).sort()).toEqual([810010001, 810010002, 810010003, 810010004]);
  expect(new Set(found).size).toBe(27);
  // The price is subtracted exactly, although the count exceeds 32 bits.
  const before = getDust().Count;
  expect(sendRequest(player, "RemainsFindNew").Code).toBe(Code.Ok);
  expect(before - getDust().Count).toBe(LAST_RELIC_PRICE);
  expect(sendRequest(player, "RemainsFindNew").Code).toBe(Code.IllegalParameter);
  expect(Remains.size).toBe(28);
});

it("upgrades a relic by all requested levels or none, and only equips owned relics", () => {
  getDust().Count = 10;
  const id = sendRequest(player, "RemainsFindNew").NewRemains;
  const relic = player.record.RemainsManager.Remains.get(id);
  const upgrade = (Count: unknown) => sendRequest(player, "RemainsUpgrade", { ItemId: id, Count }).Code;
  const attack = player.record.AttackProp.Value;
  getDust().Count = 7;
  expect(upgrade(3)).toBe(Code.TooFewItems);
  expect(upgrade(0)).toBe(Code.IllegalParameter);
  expect(upgrade(-1)).toBe(Code.IllegalParameter);
  expect(upgrade(150)).toBe(Code.HighestLevel);
  expect(upgrade(2)).toBe(Code.Ok);
  expect(relic?.Level).toBe(3);
  expect(getDust().Count).toBe(1);
  expect(player.record.AttackProp.Value).toBeGreaterThan(attack);

  expect(sendRequest(player, "ReaminsWear", { ItemId: 810020001 }).Code).toBe(Code.IllegalParameter);
  expect(sendRequest(player, "ReaminsWear", { ItemId: id }).Code).toBe(Code.Ok);
  expect(player.record.RemainsManager.BattleRecord.get(1)).toBe(id);
  expect(getRelicSkillIds(player.record)).toEqual([916_110_001 + (id % 10) * 1000]);
});
