import type { GamePlayer } from "#scripts/entity/game_player";

/**
 * Returns the stacks of an item in the player's bag, and in mails with unclaimed rewards. Claimed mails stay as they are,
 * because they show what the player has received.
 */
export function findStacks({ BagManager, MailMgr }: GamePlayer, itemId: number) {
  const unclaimedMails = MailMgr.Mails.values().filter(({ GetState }) => !GetState);
  const places = [BagManager, ...unclaimedMails.map(({ MailRewards }) => MailRewards)];
  return places.flatMap((items) => items.get(itemId) ?? []);
}
