import { expect, it } from "vitest";
import { Contract } from "#scripts/pacts/gamedata_contract";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { seedRandom } from "#server/game/random";
import { PACT_SCROLL_ID } from "../support/items";
import { openGame } from "../support/open_game";
import { startServices } from "../support/real_services";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

it("signs a page repeatedly until the scrolls are used up", { timeout: 60_000 }, async () => {
  const game = await openGame();
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);
  seedRandom(1);
  record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  record.UgcManager.serverOpenTime = 0;
  give(record, [{ itemId: PACT_SCROLL_ID, count: 32 }]);
  service.deliver();
  await game.play(0.3);

  Contract.beginAutoTask({ qualityId: 1, attrs: [] }, 1);
  for (let step = 0; step < 20 && Contract.hasAutoTask(); step++) {
    Contract.doUpdate();
    await game.play(0.5);
  }
  expect(Contract.hasAutoTask()).toBe(false);
  expect(record.ContractMgr.get(1)?.Count).toBe(6);
  const shownSlots = Contract.getContractViewListDataByPageIdx(1);
  expect(shownSlots.map(({ attrData }) => attrData?.attr)).toEqual([
    ...(record.ContractMgr.get(1)
      ?.ContractItems.values()
      .map(({ attr }) => attr) ?? []),
    undefined,
    undefined,
    undefined,
  ]);

  Contract.lockContract(1, "101");
  await game.play(0.3);
  expect(Contract.getLockCharacerCnt(1)).toBe(1);
  service.close();
});
