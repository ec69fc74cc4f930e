import type { Skeleton } from "#engine/widgets/skeleton";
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
