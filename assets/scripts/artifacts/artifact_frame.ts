import { component } from "#engine/component";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

export type FrameStyle = "normal" | "moon" | "sun";

/** First awakening level at which the frame shows a sun instead of a moon. */
const FIRST_SUN_LEVEL = 5;

/** Returns the frame for an awakening level. `level` is undefined for an artifact that isn't awakened. */
export function getFrameStyle(level: number | undefined): FrameStyle {
  if (level === undefined) return "normal";
  return level < FIRST_SUN_LEVEL ? "moon" : "sun";
}

/** The frame around an artifact, which shows at a glance how far it is awakened. */
@component("artifact_frame")
export class ArtifactFrame extends BaseComponent {
  show(style: FrameStyle) {
    const sprite = this.node.getComponent(Sprite);
    if (sprite) sprite.frame = `images/artifact/frame_${style}`;
    this.node.active = style !== "normal";
  }
}
