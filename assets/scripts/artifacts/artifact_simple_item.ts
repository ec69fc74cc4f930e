import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ArtifactFace } from "./artifact_face";

/** The artifact that a gloop wears, as a small icon on the gloop's card. */
@component("artifact_simple_item")
export class ArtifactSimpleItem extends BaseView {
  static readonly resPath = "prefab/hall/artifact/artifact_simple_item";

  @ncg({ path: "face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;

  initData({ ArtifactId, AwakenArtifact }: { ArtifactId: number; AwakenArtifact: number }) {
    this.face.show(AwakenArtifact > 0 ? AwakenArtifact : ArtifactId);
  }
}
