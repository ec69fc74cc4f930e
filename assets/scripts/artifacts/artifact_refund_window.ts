import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ArtifactFace } from "./artifact_face";
import { updateSelection } from "./artifact_info";
import { ArtifactManager } from "./gamedata_artifact";

/** Asks whether to reset the selected artifact to one star, and shows the copies that this returns. */
@component("artifact_refund_window")
export class ArtifactRefundWindow extends PopUp {
  static readonly resPath = "prefab/hall/artifact/artifact_refund_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg({ path: "window.face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;
  @ncg("window.count:lab") count: Label;
  private selected = ArtifactManager.selectObj;

  override onShow() {
    this.selected = ArtifactManager.selectObj;
    const { itemId } = this.selected;
    this.face.show(ArtifactManager.getGroupOneStarId(itemId));
    this.count.text = `x${ArtifactManager.getArtifactConfig(itemId)?.ReturnCount ?? 0}`;
  }

  @ccg("window.sure:but")
  async onClickSure() {
    const { selected } = this;
    const { itemId, gloopId } = selected;
    this.close();
    if (await ArtifactManager.artifactReset(itemId, gloopId))
      updateSelection(selected, ArtifactManager.getGroupOneStarId(itemId), gloopId, 0);
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }
}
