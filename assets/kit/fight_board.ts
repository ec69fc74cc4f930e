import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, part } from "./build";
import { bottomSheet } from "./panels";

/** Height of a fight in the upper part of the screen, including its skill bar. */
export const FIGHT_HEIGHT = 574;
/** Height of a fight that the player only watches. It has no skill bar. */
export const WATCHED_FIGHT_HEIGHT = 478;

/** The panel that fills the screen below a fight. */
export const fightBoard = (fightHeight: number, children: NodeData[] = []) =>
  bottomSheet("board", { left: 0, right: 0, top: fightHeight, components: [part("InputBlocker")] }, children);

/** Height of the panel below a watched fight, on a screen of the design's size. */
export const BOARD_HEIGHT = DESIGN_SIZE.height - WATCHED_FIGHT_HEIGHT;

/**
 * Keeps a node at a distance from the upper edge of the panel below a watched fight. The distance is a share
 * of the panel's height, so that everything is further apart on taller screens.
 */
export const alignOnBoard = (top: number) => part("Align", { top: `${(100 * top) / BOARD_HEIGHT}%` });
