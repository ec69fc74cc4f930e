import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { openGame } from "../support/open_game";

export const SEAL_ID = 11011004;

/**
 * Starts the game with a player who has unlocked the first two pages of pacts. The test changes the record in
 * place of the server.
 */
export async function openGameWithPacts() {
  const game = await openGame();
  const player = new GameEntity.GamePlayer();
  player.PlayerUid = 4_300_000_001;
  player.MaxProgress = 220500000;

  function setItemCount(itemId: number, Count: number) {
    const item = player.BagManager.get(itemId);
    if (item) item.Count = Count;
    else player.BagManager.add(itemId, Object.assign(new GameEntity.GameItem(), { ItemId: itemId, Count }));
  }

  /**
   * Sets the result of signing a pact: the property, value and lock of each slot. `Count` is the number of
   * signings.
   */
  function setPact(
    page: number,
    Count: number,
    slots: Record<number, [attr: string, value: number, lockState?: number]>,
  ) {
    const pact = player.ContractMgr.get(page) ?? new GameEntity.ContractManager();
    if (!player.ContractMgr.get(page)) player.ContractMgr.add(page, pact);
    pact.Count = Count;
    for (const [slot, [attr, value, lockState = 0]] of Object.entries(slots))
      pact.ContractItems.add(slot, Object.assign(new GameEntity.ContractItem(), { attr, value, lockState }));
  }

  /** Sends all changes to the client. */
  const sync = () => game.server.respond("SynData", { Buff: takeDelta(player) });

  return { ...game, player, setItemCount, setPact, sync };
}

export type GameWithPacts = Awaited<ReturnType<typeof openGameWithPacts>>;
