import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** The stars of an artifact, up to five. */
@component("artifact_star")
export class ArtifactStar extends BaseComponent {
  show(count: number) {
    this.node.children.forEach((star, index) => {
      star.active = index < count;
    });
  }
}
