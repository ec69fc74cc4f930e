import type { Node } from "#engine/node";
import type { Windows } from "#scripts/global/windows/open_window";

/** What the folders up to `launch/` have to know of later ones. */
interface Answers {
  /** The player's record. */
  record(): { CurProgress: number; MaxProgress: number };
  /** He can pay a product with token coins. */
  hasCoinsFor(product: { price: number | string; us_price: number | string }): boolean;
  /** The guide leads him from step to step. */
  isTeaching(): boolean;
  /** It shows him something. */
  isGuiding(): boolean;
  /** Tells him what an item is that was tapped. */
  introduceItem(itemId: number, node: Node, info?: Windows["items_detail_window"]["info"]): void;
  /** Opens the card of a player. */
  showCard(player: { playerId: number }): void;
  isMainQuestDone(questId: number): boolean;
  vipLevel(): number;
  /** Nothing without a guild, and until its record is there. */
  guildLevel(): number | undefined;
  /** The part of the celebration that runs now. */
  celebrationPart(): number | undefined;
  /** He has this privilege card. */
  hasCard(cardId: number): boolean;
}

/** Whoever knows puts his answer here when he loads. All of them are there before the hall opens. */
export const answers = {} as Answers;
