import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import gamedata_research from "./gamedata_research";

/** Seconds per rotation of the light. */
const SECONDS_PER_TURN = 12;

/** Announces that a stage of research is complete. */
@component("research_complete_window")
export class ResearchCompleteWindow extends PopUp {
  static readonly resPath = "prefab/hall/research/research_complete_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.light") light: Node;
  @ncg({ list: "window.firework[1-2]" }) fireworks: Node[];
  @ncg("window.icon:spr") icon: Sprite;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.effect:lab") effectLabel: Label;

  override onShow({ techCircleId }: { techCircleId: number }) {
    const stage = gamedata_research.getTechCircleStage(techCircleId);
    GF.setTexture(this.icon, `${Const.ResearchIconPath}${techCircleId}`);
    this.nameLabel.text = gamedata_research.getTechCircleName(techCircleId);
    this.effectLabel.text = gamedata_research.getTechCircleDesc(techCircleId, stage);
  }

  override onShowFinish() {
    AudioHelper.playEffect("sounds/research_complete");
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: -360 }))
      .start();
    for (const firework of this.fireworks)
      tween(firework).to(0.25, { scale: 1.3 }).to(0.2, { scale: 1 }, { easing: "backOut" }).start();
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }
}
