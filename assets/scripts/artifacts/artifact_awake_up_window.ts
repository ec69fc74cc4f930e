import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ArtifactEffects } from "./artifact_effects";
import { ArtifactFace } from "./artifact_face";
import { getArtifactInfo } from "./artifact_info";

/** Shown when an artifact reaches a new awakening level. */
@component("artifact_awake_up_window")
export class ArtifactAwakeUpWindow extends PopUp {
  static readonly resPath = "prefab/hall/artifact/artifact_awake_up_window";

  override mask = BACKDROP_OPACITY;

  @ncg({ path: "window.face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg({ path: "window.take", comp: ArtifactEffects, type: ArtifactEffects }) sharedBonuses: ArtifactEffects;
  @ncg({ path: "window.battle", comp: ArtifactEffects, type: ArtifactEffects })
  wearerBonuses: ArtifactEffects;

  /** `artifactId` is the ID of the table row for the new level. */
  override onShow({ artifactId = 0 } = {}) {
    AudioHelper.playEffect(Const.Music.Complete);
    const { name, level, sharedBonuses, wearerBonuses } = getArtifactInfo(artifactId);
    this.face.show(artifactId);
    this.nameLabel.text = `${name} +${level}`;
    this.sharedBonuses.show(sharedBonuses);
    this.wearerBonuses.show(wearerBonuses);
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }
}
