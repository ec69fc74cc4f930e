import { expect, it } from "vitest";
import { addGloop, countOf, stackOf } from "#server/game/bag";
import { settle } from "#server/game/upkeep";
import { ask, newcomer } from "../server/game/newcomer";
import { A, SS } from "./gloops";

const GEM = 11011001;
const [LEAFY, OTHER, OF_SS] = [11170001, 11170002, 11170004];

it("costumes are unlocked once, can only be worn by their gloop, and give a bonus even if unworn", () => {
  const player = newcomer();
  const { record } = player;
  const send = (name: "FashionUnlock" | "FashionWear" | "FashionUnwear", FashionId: number, GloopId = A) =>
    ask(player, name, { FashionId, GloopId }).Code;
  const worn = () => record.GloopManager.get(A)?.FashionId;

  expect(send("FashionUnlock", LEAFY)).toBe(501);
  expect(send("FashionWear", LEAFY)).toBe(500);
  stackOf(record, LEAFY).Count = 2;
  settle(player);
  const attack = record.AttackProp.Value;
  expect(send("FashionUnlock", LEAFY)).toBe(0);
  expect([send("FashionUnlock", LEAFY), send("FashionUnlock", 5)]).toEqual([9999, 3]);
  // A second copy is converted to gems.
  expect([countOf(record, LEAFY), countOf(record, GEM), record.AttackProp.Value]).toEqual([
    0,
    3000,
    attack * 1.1,
  ]);

  expect([send("FashionWear", OTHER), worn()]).toEqual([500, 0]);
  expect([send("FashionWear", LEAFY), worn()]).toEqual([0, LEAFY]);
  expect([send("FashionUnwear", OTHER), worn()]).toEqual([0, LEAFY]);
  expect([send("FashionUnwear", LEAFY), worn()]).toEqual([0, 0]);
  expect(send("FashionWear", OF_SS, SS)).toBe(1011);
  addGloop(record, SS);
  expect(send("FashionWear", LEAFY, SS)).toBe(3);
});
