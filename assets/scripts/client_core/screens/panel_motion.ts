import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { AnimLib } from "./anim_utils";

const LANDING = "landing";

type Pose = Pick<Node, "x" | "y" | "scaleX" | "scaleY" | "opacity">;

export function poseOf({ x, y, scaleX, scaleY, opacity }: Node): Pose {
  return { x, y, scaleX, scaleY, opacity };
}

/** Ends all that moves a panel, and undoes what it left behind. */
export function restorePose(panel: Node, pose: Pose) {
  AnimLib.stop(panel);
  tweens.stopTag(LANDING, panel);
  Object.assign(panel, pose);
}

/** Lets a panel that appeared at once land softly. That is only for the eye: its window is open already. */
export function landSoftly(panel: Node) {
  if (panel.scale !== 1 || !isFastDevice()) return;
  panel.scale = 0.8;
  tween(panel).withTag(LANDING).to(0.28, { scale: 1 }, { easing: "backOut" }).start();
}

/** Slow devices open their windows without growing panels. */
export function isFastDevice() {
  const rate = core.getModule("Device", false)?.getLocalFrameRate() ?? Number.POSITIVE_INFINITY;
  return rate > SystemInfo.windowScaleAniFrame;
}
