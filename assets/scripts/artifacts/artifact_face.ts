import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItemImages } from "#scripts/commons/goods/item_images";
import { ArtifactFrame, getFrameStyle } from "./artifact_frame";
import { getArtifactInfo } from "./artifact_info";
import { ArtifactStar } from "./artifact_star";

/** The tile of an artifact, with its stars and its awakening level. */
@component("artifact_face")
export class ArtifactFace extends BaseComponent {
  @ncg("quality:spr") quality: Sprite;
  @ncg("icon:spr") icon: Sprite;
  @ncg({ path: "frame", comp: ArtifactFrame, type: ArtifactFrame }) frame: ArtifactFrame;
  @ncg({ path: "star", comp: ArtifactStar, type: ArtifactStar }) star: ArtifactStar;
  @ncg("tag") tag: Node;
  @ncg("tag.level:lab") level: Label;

  /** Shows an artifact. `id` is an item ID, or the table row of an awakened artifact. */
  show(id: number) {
    this.initParse();
    const { itemId, star, level } = getArtifactInfo(id);
    showItemImages(this.quality, this.icon, itemId);
    this.frame.show(getFrameStyle(level));
    this.star.show(star);
    this.tag.active = Boolean(level);
    this.level.text = `+${level}`;
  }
}
