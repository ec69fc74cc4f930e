import { component } from "#engine/component";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

export type FrameLook = "normal" | "moon" | "sun";

/** From this awakening level on, the moon gives way to the sun. */
const SUNRISE = 5;

/** `level` is that of an awakened artifact. */
export function frameOf(level: number | undefined): FrameLook {
  if (level === undefined) return "normal";
  return level < SUNRISE ? "moon" : "sun";
}

/** The rim around an artifact: it tells from afar how far that is awakened. */
@component("artifact_frame")
export class ArtifactFrame extends BaseComponent {
  show(look: FrameLook) {
    const sprite = this.node.getComponent(Sprite);
    if (sprite) sprite.frame = `images/artifact/frame_${look}`;
    this.node.active = look !== "normal";
  }
}
