import type { Skeleton } from "#engine/widgets/skeleton";
import { getFeature } from "#scripts/client_core/modules/business";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataRole } from "./gamedata_role";

/**
 * Shows the figure of a gloop or a fashion. `onLoaded` runs when the figure has loaded, unless another one
 * was requested in the meantime.
 */
export function showFigure(
  skeleton: Skeleton,
  viewRoleId: number,
  onLoaded: () => void = () => void skeleton.play("stand", { loop: true }),
) {
  const path = GameDataRole.getRoleSpinePath(viewRoleId);
  if (path) GF.setSpine(skeleton, path, (_error, _figure, isWanted) => isWanted && onLoaded());
}

/** Returns the paths of the figure and the wings that one of the player's gloops has now. */
export const getOwnFigurePaths = (gloopId: number) => [
  GameDataRole.getRoleSpinePath(GameDataRole.getSelfViewRoleId(gloopId)) ?? "",
  getFeature("GameDataWing").getWornWingPath(gloopId),
];

/**
 * Shows a gloop at `maxScale`, or smaller if it doesn't fit into `space`, because some gloops are twice as
 * tall as others. `facing` -1 turns the gloop to the left.
 */
export function fitFigure(
  skeleton: Skeleton,
  viewRoleId: number,
  space: { width: number; height: number },
  maxScale: number,
  { facing = 1, animation = "stand" }: { facing?: 1 | -1; animation?: string } = {},
) {
  showFigure(skeleton, viewRoleId, () => {
    const { top, side } = measureFigure(skeleton);
    const scale = Math.min(maxScale, space.height / top, space.width / 2 / side);
    skeleton.node.setScale(facing * scale, scale);
    skeleton.play(animation, { loop: true });
  });
}

/** Space for a gloop on the cards of a list. A tall hat must not cover the text of the card above. */
export const CARD_GLOOP_SPACE = { width: 240, height: 124 };

/** Returns how far a figure extends above the ground and to the sides. */
export function measureFigure(skeleton: Skeleton) {
  const boxes = (skeleton.data?.parts ?? []).flatMap(({ box, hidden, animation }) =>
    box && !hidden && !animation ? [box] : [],
  );
  return {
    top: Math.max(1, ...boxes.map(({ y, height }) => y + height)),
    side: Math.max(1, ...boxes.flatMap(({ x, width }) => [-x, x + width])),
  };
}
