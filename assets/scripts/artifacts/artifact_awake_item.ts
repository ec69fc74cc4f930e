import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Util } from "#scripts/global/definitions/util";
import { ArtifactFace } from "./artifact_face";
import { ArtifactManager, type ArtifactMaterial } from "./gamedata_artifact";

/** An artifact that can be melted down, with the experience that it gives. */
@component("artifact_awake_item")
export class ArtifactAwakeItem extends BaseView {
  static readonly resPath = "prefab/hall/artifact/artifact_awake_item";

  @ncg({ path: "face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;
  @ncg("exp:lab") experienceLabel: Label;
  @ncg("select") selection: Node;
  material: ArtifactMaterial | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_ARTIFACT_AWAKE_ITEM, this.onSelected, this);
  }

  initData(material: ArtifactMaterial) {
    this.material = material;
    this.face.show(material.id);
    const { ExpGain = 0 } = ArtifactManager.getArtifactConfig(material.id) ?? {};
    this.experienceLabel.text = `+${Util.formatNumber(ExpGain)}`;
    this.onSelected();
  }

  @ccg("btn")
  onClickSelect() {
    if (!this.material) return;
    this.material.select = !this.material.select;
    Notifier.trigger(GameEventType.SELECT_ARTIFACT_AWAKE_ITEM);
  }

  private onSelected() {
    this.selection.active = this.material?.select ?? false;
  }
}
