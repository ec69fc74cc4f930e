import { expect, it } from "vitest";
import { bootOrder, GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { openGame } from "../support/open_game";

it("starts every data manager of the game before its first screen, in the defined order", async () => {
  await openGame();
  expect(GameDataManager.startedManagers).toEqual(bootOrder);
});
