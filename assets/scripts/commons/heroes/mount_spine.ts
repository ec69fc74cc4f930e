import { component } from "#engine/component";
import { Node } from "#engine/node";
import { Skeleton } from "#engine/widgets/skeleton";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { MountFigure } from "#scripts/commons/stars/mount_facts";
import { GF } from "#scripts/global/definitions/global_functions";

/** A mount without a rider. Its node needs no other components. */
@component("MountSpine")
export class MountSpine extends BaseComponent {
  private halves: readonly Skeleton[] = [];

  /** Takes the result of `GameDataMount.getSpineInfo`; null removes the mount. */
  setSpineRes(figure: MountFigure | null) {
    if (this.halves.length === 0)
      this.halves = ["mount_back", "mount_front"].map((name) =>
        this.node.addChild(new Node(name)).addComponent(Skeleton),
      );
    const [back, front] = this.halves;
    for (const { node } of this.halves) node.scale = figure?.scale || 1;
    showMountHalf(back, figure?.back);
    showMountHalf(front, figure?.front);
  }
}

/** Shows the figure once it has loaded, unless another one was requested since. */
export function showMountHalf(skeleton: Skeleton, path?: string) {
  GF.setSpineData(skeleton, undefined);
  skeleton.enabled = false;
  GF.setSpine(skeleton, path, (_error, _figure, isWanted) => {
    if (!isWanted) return;
    skeleton.enabled = true;
    skeleton.play(skeleton.animations[0], { loop: true });
  });
}
