import { expect, it } from "vitest";
import { addGloop, countItem, getOrCreateStack } from "#server/game/bag";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { GLOOP_A_ID, GLOOP_SS_ID } from "./gloops";

const COSTUME_ID = 11170001;
const OTHER_COSTUME_ID = 11170002;
const SS_COSTUME_ID = 11170004;

it("costumes are unlocked once, can only be worn by their gloop, and give a bonus even if unworn", () => {
  const player = createNewPlayer();
  const { record } = player;
  const send = (
    name: "FashionUnlock" | "FashionWear" | "FashionUnwear",
    FashionId: number,
    GloopId = GLOOP_A_ID,
  ) => sendRequest(player, name, { FashionId, GloopId }).Code;
  const getWornCostume = () => record.GloopManager.get(GLOOP_A_ID)?.FashionId;

  expect(send("FashionUnlock", COSTUME_ID)).toBe(Code.TooFewItems);
  expect(send("FashionWear", COSTUME_ID)).toBe(Code.Locked);
  getOrCreateStack(record, COSTUME_ID).Count = 1;
  settle(player);
  const attack = record.AttackProp.Value;
  expect(send("FashionUnlock", COSTUME_ID)).toBe(Code.Ok);
  expect(send("FashionUnlock", COSTUME_ID)).toBe(Code.NotServed);
  expect(send("FashionUnlock", 5)).toBe(Code.IllegalParameter);
  expect(countItem(record, COSTUME_ID)).toBe(0);
  expect(record.AttackProp.Value).toEqual(attack * 1.1);

  expect(send("FashionWear", OTHER_COSTUME_ID)).toBe(Code.Locked);
  expect(getWornCostume()).toBe(0);
  expect(send("FashionWear", COSTUME_ID)).toBe(Code.Ok);
  expect(getWornCostume()).toBe(COSTUME_ID);
  expect(send("FashionUnwear", OTHER_COSTUME_ID)).toBe(Code.Ok);
  expect(getWornCostume()).toBe(COSTUME_ID);
  expect(send("FashionUnwear", COSTUME_ID)).toBe(Code.Ok);
  expect(getWornCostume()).toBe(0);
  expect(send("FashionWear", SS_COSTUME_ID, GLOOP_SS_ID)).toBe(Code.GloopNotOwned);
  addGloop(record, GLOOP_SS_ID);
  expect(send("FashionWear", COSTUME_ID, GLOOP_SS_ID)).toBe(Code.IllegalParameter);
});
