import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { AnimLib } from "./anim_utils";

type Pose = Pick<Node, "x" | "y" | "scaleX" | "scaleY" | "opacity">;

export function getPose({ x, y, scaleX, scaleY, opacity }: Node): Pose {
  return { x, y, scaleX, scaleY, opacity };
}

/** Stops the opening or closing animation of a panel, and restores its previous state. */
export function restorePose(panel: Node, pose: Pose) {
  AnimLib.stop(panel);
  Object.assign(panel, pose);
}

/** Whether the device is fast enough for the scale animation of windows. */
export function isFastDevice() {
  const rate = core.getModule("Device", false)?.getLocalFrameRate() ?? Number.POSITIVE_INFINITY;
  return rate > SystemInfo.windowScaleAniFrame;
}
