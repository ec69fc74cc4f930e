import { beforeEach, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { PACT_SCROLL_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const SEAL_ID = 11011004;

let player: Player;
beforeEach(() => {
  seedRandom(5);
  player = createNewPlayer();
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  player.record.UgcManager.serverOpenTime = 0;
  // The player's progress unlocks the first mount, which strengthens the player too.
  settle(player);
});

const signPact = (page: number) => sendRequest(player, "Quen_Ching", { ID: page, FromWindow: 0 }).Code;
const lockSlot = (page: number, slot: unknown) =>
  sendRequest(player, "Lock_Contract", { ID: page, PageIds: slot }).Code;
const getItems = (page = 1) => player.record.ContractMgr.get(page)?.ContractItems;
const countItem = (itemId: number) => player.record.BagManager.get(itemId)?.Count;

it("unlocks slots by the number of signings, and keeps locked properties", () => {
  give(player.record, [{ itemId: PACT_SCROLL_ID, count: 35 }]);
  for (let signing = 1; signing <= 4; signing++) expect(signPact(1)).toBe(Code.Ok);
  expect(getItems()?.keys()).toEqual(["101"]);
  expect(lockSlot(1, "101")).toBe(Code.NotServed);
  expect(signPact(1)).toBe(Code.Ok);
  expect(getItems()?.keys()).toEqual(["101", "102"]);

  expect(lockSlot(1, "101")).toBe(Code.Ok);
  expect(lockSlot(1, "102")).toBe(Code.NotServed);
  expect(lockSlot(1, "103")).toBe(Code.IllegalParameter);
  expect(lockSlot(1, null)).toBe(Code.IllegalParameter);
  const { attr, value } = getItems()?.get(101) ?? {};
  const before = getItems()?.get(102);
  // A lock costs as much as the signing itself, so the last ten scrolls only pay for one signing.
  expect(signPact(1)).toBe(Code.Ok);
  expect(signPact(1)).toBe(Code.TooFewItems);
  expect(countItem(PACT_SCROLL_ID)).toBe(0);
  expect(getItems()?.get(101)).toMatchObject({ attr, value, lockState: 1 });
  expect(getItems()?.get(102)).not.toBe(before);
  expect(lockSlot(1, "101")).toBe(Code.Ok);
  expect(getItems()?.get(101)?.lockState).toBe(0);
});

it("strengthens the player with rolled properties and a growing bonus", () => {
  give(player.record, [{ itemId: PACT_SCROLL_ID, count: 5 }]);
  const before = player.record.HpProp.Value;
  expect(signPact(1)).toBe(Code.Ok);
  const pact = player.record.ContractMgr.get(1);
  expect(pact?.FixContractItems.values().map(({ attr, value }) => [attr, value])).toEqual([
    ["AttackProp", 0.02],
    ["HpProp", 0.02],
  ]);
  const rolled = pact?.ContractItems.values().find(({ attr }) => attr === "HpProp")?.value ?? 0;
  expect(player.record.HpProp.Value).toBeCloseTo(before * (1.02 + rolled));
});

it("converts recovery properties of older records into effective ones", () => {
  const pact = new GameEntity.ContractManager();
  const item = Object.assign(new GameEntity.ContractItem(), { attr: "RecoverProp", value: 3 });
  pact.ContractItems.add(101, item);
  player.record.ContractMgr.add(1, pact);
  settle(player);
  expect(getItems()?.get(101)).toMatchObject({ attr: "GloopSkillDmgInProp", value: 0.1 });
  expect(player.record.OtherPropMgr.GloopSkillDmgInProp.Value).toBeCloseTo(0.1);
});

it("requires the previous page and enough items for a signing", () => {
  expect(signPact(0)).toBe(Code.IllegalParameter);
  expect(signPact(7)).toBe(Code.IllegalParameter);
  expect(signPact("1" as never)).toBe(Code.TooFewItems);
  expect(signPact(3)).toBe(Code.Locked);
  const second = Object.assign(new GameEntity.ContractManager(), { Count: 2500 });
  player.record.ContractMgr.add(2, second);
  give(player.record, [{ itemId: PACT_SCROLL_ID, count: 50 }]);
  expect(signPact(3)).toBe(Code.Ok);
  expect(signPact(3)).toBe(Code.Ok);
  expect(countItem(PACT_SCROLL_ID)).toBe(0);
  expect(getItems(3)?.keys()).toEqual(["301"]);
  expect(countItem(SEAL_ID) ?? 0).toBe(0);
});
