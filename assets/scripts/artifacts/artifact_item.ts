import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ArtifactFace } from "./artifact_face";

/** The artifact that a gloop wears, among its equipment. */
@component("artifact_item")
export class ArtifactItem extends BaseView {
  static readonly resPath = "prefab/hall/artifact/artifact_item";

  @ncg({ path: "face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;

  /** Takes what the gloop wears instead of the gloop's ID, because the gloop may belong to another player. */
  initData({ artifactId, awakenId }: { artifactId: number; awakenId: number }) {
    this.face.show(awakenId > 0 ? awakenId : artifactId);
  }
}
