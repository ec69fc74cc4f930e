import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { reportException } from "#scripts/client_core/events/notifier";
import { GF } from "#scripts/global/definitions/global_functions";

export type ShownCallback = (node: Node) => void;

/** Path that each skeleton should show, so that a late failure of an earlier load is ignored. */
const wantedPaths = new WeakMap<Skeleton, string>();

/** Shows the figure at `path`, or empties the skeleton if it is "". Calls `done` once the figure is animated. */
export function showFigure(skeleton: Skeleton, path: string, group?: number, done?: ShownCallback) {
  wantedPaths.set(skeleton, path);
  if (!path) {
    GF.setSpineData(skeleton, undefined);
    skeleton.enabled = false;
    return;
  }
  GF.setSpine(skeleton, path, (error, _figure, isWanted) => {
    if (!skeleton.isValid || wantedPaths.get(skeleton) !== path) return;
    if (error) {
      skeleton.enabled = false;
      reportException("[GameDataWing]", `load wing res failed, spinPath:${path} wingGroupId:${group}`, error);
      return;
    }
    if (!isWanted) return;
    skeleton.enabled = true;
    skeleton.play(skeleton.animations[0] ?? "animation", { loop: true });
    done?.(skeleton.node);
  });
}
