import type { Node } from "#engine/node";
import type { WindowArgs } from "#scripts/global/windows/open_window";

/**
 * Functions that `launch/` and the folders it builds on need, but can't import, because they belong to
 * folders that build on `launch/` themselves.
 */
interface Providers {
  /** Returns the player's record. */
  getRecord(): { CurProgress: number; MaxProgress: number };
  /** Whether the player has enough token coins for a product. */
  hasCoinsFor(product: { price: number | string; us_price: number | string }): boolean;
  /** Whether the guide is leading the player from step to step, or is about to. */
  isTeaching(): boolean;
  /** Whether the guide is at a step, even one that leaves the player free to do something else. */
  isAtGuideStep(): boolean;
  /** Shows the details of a tapped item. */
  showItemInfo(itemId: number, node: Node, info?: WindowArgs<"items_detail_window">[0]["info"]): void;
  /** Opens the card of a player. */
  showCard(player: { playerId: number }): void;
  /**
   * Whether the player has completed a main quest. Needed by the unlock rules, which can't import the quests
   * because the quests depend on them.
   */
  isMainQuestDone(questId: number): boolean;
  getVipLevel(): number;
  /** Returns the level of the player's guild. Undefined without a guild, and until its record has loaded. */
  getGuildLevel(): number | undefined;
  /**
   * Returns the ID of the Gloop Festival's part (a row of `ActivitySubConfigData`) whose tasks are available.
   */
  getCelebrationPart(): number | undefined;
  /** Whether the player has this privilege card. */
  hasPrivilegeCard(cardId: number): boolean;
}

/**
 * Each function is set by the file that provides it. `load_list.ts` loads all of these before the game
 * starts, so callers needn't check. Tests that load less have to set the functions themselves.
 */
export const providers = {} as Providers;
