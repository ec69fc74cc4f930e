import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, part } from "./build";
import { bottomSheet } from "./panels";

/** Height of the fight in the upper part of the screen. */
export const FIGHT_HEIGHT = 478;

/** Height of the panel below the fight, on a screen of the design's size. */
export const BOARD_HEIGHT = DESIGN_SIZE.height - FIGHT_HEIGHT;

/** The panel below a fight. It fills the rest of the screen. */
export const fightBoard = (children: NodeData[] = []) =>
  bottomSheet(
    "board",
    { left: 0, right: 0, top: FIGHT_HEIGHT, components: [part("InputBlocker")] },
    children,
  );

/**
 * Keeps a node of the panel at a distance from its upper edge. The distance is a share of the panel's height,
 * so that everything is further apart on taller screens.
 */
export const alignOnBoard = (top: number) => part("Align", { top: `${(100 * top) / BOARD_HEIGHT}%` });
