import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ArtifactFace } from "./artifact_face";

/** What a gloop wears, in its place among the gear. */
@component("artifact_item")
export class ArtifactItem extends BaseView {
  static readonly resPath = "prefab/hall/artifact/artifact_item";

  @ncg({ path: "face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;

  /** The gloop's `ArtifactId` and `AwakenArtifact`: they alone tell it all, as they may be another player's. */
  initData({ artifactId, awakenId }: { artifactId: number; awakenId: number }) {
    this.face.show(awakenId > 0 ? awakenId : artifactId);
  }
}
