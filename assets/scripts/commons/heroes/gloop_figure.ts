import type { Skeleton } from "#engine/widgets/skeleton";
import { neighbour } from "#scripts/client_core/modules/business";
import { GF } from "#scripts/global/facts/global_functions";
import { GameDataRole } from "./gamedata_role";

/** Draws a gloop, or the look that it wears; `start` runs once the figure is there, if it is still wanted. */
export function showFigure(
  skeleton: Skeleton,
  viewRoleId: number,
  start: () => void = () => void skeleton.play("stand", { loop: true }),
) {
  const path = GameDataRole.getRoleSpinePath(viewRoleId);
  if (path) GF.setSpine(skeleton, path, (_error, _figure, isWanted) => isWanted && start());
}

/** The figures of one of the player's gloops as it looks now, and of its wings. */
export const ownFigures = (gloopId: number) => [
  GameDataRole.getRoleSpinePath(GameDataRole.getSelfViewRoleId(gloopId)) ?? "",
  neighbour("GameDataWing").wingPathOf(gloopId),
];

/**
 * Draws a gloop no larger than its place: some are twice as tall as others. `largest` is the scale of a small one;
 * `facing` -1 turns it to the left.
 */
export function fitFigure(
  skeleton: Skeleton,
  viewRoleId: number,
  room: { width: number; height: number },
  largest: number,
  { facing = 1, animation = "stand" }: { facing?: 1 | -1; animation?: string } = {},
) {
  showFigure(skeleton, viewRoleId, () => {
    const { top, side } = reachOf(skeleton);
    const scale = Math.min(largest, room.height / top, room.width / 2 / side);
    skeleton.node.setScale(facing * scale, scale);
    skeleton.play(animation, { loop: true });
  });
}

/** On the cards of a list. A tall hat must not cover what the card above says. */
export const CARD_ROOM = { width: 240, height: 124 };

/** How far a figure reaches up from the ground, and to the sides. */
export function reachOf(skeleton: Skeleton) {
  const boxes = (skeleton.data?.parts ?? []).flatMap(({ box, hidden, animation }) =>
    box && !hidden && !animation ? [box] : [],
  );
  return {
    top: Math.max(1, ...boxes.map(({ y, height }) => y + height)),
    side: Math.max(1, ...boxes.flatMap(({ x, width }) => [-x, x + width])),
  };
}
