import type { Node } from "#engine/node";
import type { Skeleton } from "#engine/widgets/skeleton";
import { reportException } from "#scripts/client_core/events/notifier";
import { GF } from "#scripts/global/facts/global_functions";
import { WingWardrobe } from "./wing_wardrobe";

type Shown = (node: Node) => void;

/** What each skeleton was asked to show last: a load that fails late must not hide its successor. */
const wanted = new WeakMap<Skeleton, string>();

/** Draws wings. Without any, the skeleton is emptied; `done` runs once the figure moves. */
export class WingFigures extends WingWardrobe {
  setWingSpineByGroupId(skeleton: Skeleton, group?: number, done?: Shown) {
    show(skeleton, this.getSpinPath(group ?? 0), group, done);
  }

  /** With the player's stars, unless `path` names another look. */
  setSeniorWingSpineByGroupId(skeleton: Skeleton, seniorGroup?: number, path = "", done?: Shown) {
    show(skeleton, seniorGroup ? path || this.getSeniorSpinPath(seniorGroup) : "", seniorGroup, done);
  }

  /** The wings of one of the player's gloops. */
  setWingSpine(skeleton: Skeleton, gloopId: number, done?: Shown) {
    show(skeleton, this.wingPathOf(gloopId), this.WingsManager.GloopToWing.get(gloopId), done);
  }

  wingPathOf(gloopId: number) {
    const group = this.WingsManager.GloopToWing.get(gloopId) ?? 0;
    const senior = this.getSernorByWingGroupId(group);
    return senior ? this.getSeniorSpinPath(senior) : this.getSpinPath(group);
  }

  /** The wings of anybody's gloop. */
  setOhterPlayerWingSpine(skeleton: Skeleton, group: number, seniorWingId = 0, done?: Shown) {
    show(skeleton, this.wingPath(group, seniorWingId), group, done);
  }

  /** A senior wing is drawn in the place of the one that it grew out of. */
  wingPath(group: number, seniorWingId: number) {
    return this.getSeniorSpinPathByWingSeniorId(seniorWingId) || this.getSpinPath(group);
  }
}

function show(skeleton: Skeleton, path: string, group?: number, done?: Shown) {
  wanted.set(skeleton, path);
  if (!path) {
    GF.setSpineData(skeleton, undefined);
    skeleton.enabled = false;
    return;
  }
  GF.setSpine(skeleton, path, (error, _figure, isWanted) => {
    if (!skeleton.isValid || wanted.get(skeleton) !== path) return;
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
