import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { reportException } from "#scripts/client_core/events/notifier";
import { GF } from "#scripts/global/definitions/global_functions";
import { OwnedWings } from "./owned_wings";

type ShownCallback = (node: Node) => void;

/** Path that each skeleton should show, so that a late failure of an earlier load is ignored. */
const wantedPaths = new WeakMap<Skeleton, string>();

/** Draws wings. Without wings, the skeleton is emptied. `done` is called once the figure is animated. */
export class WingFigures extends OwnedWings {
  setWingSpineByGroupId(skeleton: Skeleton, group?: number, done?: ShownCallback) {
    showFigure(skeleton, this.getSpinPath(group ?? 0), group, done);
  }

  /** Shows a senior wing as it looks with the player's number of stars, or the figure at `path` if given. */
  setSeniorWingSpineByGroupId(skeleton: Skeleton, seniorGroup?: number, path = "", done?: ShownCallback) {
    showFigure(skeleton, seniorGroup ? path || this.getSeniorSpinPath(seniorGroup) : "", seniorGroup, done);
  }

  /** Shows the wings of one of the player's gloops. */
  setWingSpine(skeleton: Skeleton, gloopId: number, done?: ShownCallback) {
    showFigure(skeleton, this.getWornWingPath(gloopId), this.WingsManager.GloopToWing.get(gloopId), done);
  }

  getWornWingPath(gloopId: number) {
    const group = this.WingsManager.GloopToWing.get(gloopId) ?? 0;
    const senior = this.getSernorByWingGroupId(group);
    return senior ? this.getSeniorSpinPath(senior) : this.getSpinPath(group);
  }

  /** Shows the wings of any player's gloop. */
  setOhterPlayerWingSpine(skeleton: Skeleton, group: number, seniorWingId = 0, done?: ShownCallback) {
    showFigure(skeleton, this.getWingPath(group, seniorWingId), group, done);
  }

  /** Path of the senior wing's figure, or of the wing's own if `seniorWingId` is 0. */
  getWingPath(group: number, seniorWingId: number) {
    return this.getSeniorSpinPathByWingSeniorId(seniorWingId) || this.getSpinPath(group);
  }
}

function showFigure(skeleton: Skeleton, path: string, group?: number, done?: ShownCallback) {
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
