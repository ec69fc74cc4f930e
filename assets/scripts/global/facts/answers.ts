import type { Node } from "#engine/node";
import type { Windows } from "#scripts/global/windows/open_window";

/** What files up to `launch/` have to know of some that load after them. */
interface Answers {
  /** The player's record. */
  record(): { CurProgress: number; MaxProgress: number };
  /** He can pay a product with token coins. */
  hasCoinsFor(product: { price: number | string; us_price: number | string }): boolean;
  /** The guide leads him from step to step, or is about to. */
  isTeaching(): boolean;
  /** The guide is at a step, also one that leaves him free to do something else. */
  isAtGuideStep(): boolean;
  /** Tells him what an item is that was tapped. */
  introduceItem(itemId: number, node: Node, info?: Windows["items_detail_window"]["info"]): void;
  /** Opens the card of a player. */
  showCard(player: { playerId: number }): void;
  /** Asked by the locks, on which the quests depend in turn. */
  isMainQuestDone(questId: number): boolean;
  vipLevel(): number;
  /** Nothing without a guild, and until its record is there. */
  guildLevel(): number | undefined;
  /** The part of the celebration that runs now. */
  celebrationPart(): number | undefined;
  /** He has this privilege card. */
  hasCard(cardId: number): boolean;
}

/**
 * Whoever knows puts his answer here when he loads. `load_list.ts` brings them all before the game starts, so nobody has
 * to look whether one is there; a test that loads less gives the answers itself.
 */
export const answers = {} as Answers;
