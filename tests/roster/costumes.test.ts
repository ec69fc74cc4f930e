import { expect, it } from "vitest";
import { addGloop, countOf, getOrCreateStack } from "#server/game/bag";
import { GEM } from "#server/game/items";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { GLOOP_A, GLOOP_SS } from "./gloops";

const LEAFY = 11170001;
const OTHER = 11170002;
const OF_SS = 11170004;

it("costumes are unlocked once, can only be worn by their gloop, and give a bonus even if unworn", () => {
  const player = createNewPlayer();
  const { record } = player;
  const send = (
    name: "FashionUnlock" | "FashionWear" | "FashionUnwear",
    FashionId: number,
    GloopId = GLOOP_A,
  ) => sendRequest(player, name, { FashionId, GloopId }).Code;
  const wornCostume = () => record.GloopManager.get(GLOOP_A)?.FashionId;

  expect(send("FashionUnlock", LEAFY)).toBe(Code.TooFewItems);
  expect(send("FashionWear", LEAFY)).toBe(Code.Locked);
  getOrCreateStack(record, LEAFY).Count = 2;
  settle(player);
  const attack = record.AttackProp.Value;
  expect(send("FashionUnlock", LEAFY)).toBe(Code.Ok);
  expect(send("FashionUnlock", LEAFY)).toBe(Code.NotServed);
  expect(send("FashionUnlock", 5)).toBe(Code.IllegalParameter);
  // A second copy is converted to gems.
  expect([countOf(record, LEAFY), countOf(record, GEM), record.AttackProp.Value]).toEqual([
    0,
    3000,
    attack * 1.1,
  ]);

  expect([send("FashionWear", OTHER), wornCostume()]).toEqual([Code.Locked, 0]);
  expect([send("FashionWear", LEAFY), wornCostume()]).toEqual([Code.Ok, LEAFY]);
  expect([send("FashionUnwear", OTHER), wornCostume()]).toEqual([Code.Ok, LEAFY]);
  expect([send("FashionUnwear", LEAFY), wornCostume()]).toEqual([Code.Ok, 0]);
  expect(send("FashionWear", OF_SS, GLOOP_SS)).toBe(Code.GloopNotOwned);
  addGloop(record, GLOOP_SS);
  expect(send("FashionWear", LEAFY, GLOOP_SS)).toBe(Code.IllegalParameter);
});
