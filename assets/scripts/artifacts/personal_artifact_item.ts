import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ArtifactFace } from "./artifact_face";
import { selectArtifact } from "./artifact_info";
import { type ArtifactEntry, ArtifactManager } from "./gamedata_artifact";

/** One of the player's artifacts, or several copies that no gloop wears. */
@component("personal_artifact_item")
export class PersonalArtifactItem extends BaseView {
  static readonly resPath = "prefab/hall/artifact/personal_artifact_item";

  @ncg({ path: "face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;
  @ncg("count:lab") countLabel: Label;
  @ncg("select") selection: Node;
  @ncg("worn") worn: Node;
  @ncg("lent") wornByOtherMark: Node;
  @ncg("redpoint") redpoint: Node;
  entry: ArtifactEntry | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_ARTIFACT_ITEM, this.onSelected, this);
  }

  initData(entry: ArtifactEntry) {
    const { ID, Count, gloopId, openId, awakenId } = entry;
    this.entry = entry;
    this.face.show(ID);
    this.countLabel.text = Count > 1 ? `x${Count}` : "";
    this.worn.active = gloopId > 0 && gloopId === openId;
    this.wornByOtherMark.active = gloopId > 0 && gloopId !== openId;
    this.redpoint.active = !awakenId && ArtifactManager.canUpgrade(ID, gloopId);
    this.onSelected();
  }

  @ccg("btn")
  onClickSelect() {
    if (this.entry) selectArtifact(this.entry.ID, this.entry.gloopId, this.entry.awakenId);
  }

  private onSelected() {
    const { itemId, gloopId, awakenId } = ArtifactManager.selectObj;
    const { entry } = this;
    this.selection.active = entry?.ID === itemId && entry.gloopId === gloopId && entry.awakenId === awakenId;
  }
}
