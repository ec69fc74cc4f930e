import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import gamedata_mastery from "#scripts/commons/talents/gamedata_mastery";
import { getTalentIconPath } from "#scripts/commons/talents/personal_mastery_point";
import { GF } from "#scripts/global/definitions/global_functions";

const MET_COLOR = "#39e005";

/**
 * A requirement of a locked talent: the current stage of a parent talent, and the stage that the parent has
 * to reach.
 */
@component("personal_mastery_need")
export class PersonalMasteryNeed extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("stage:lab") stageLabel: Label;
  @ncg("need:lab") neededLabel: Label;

  show(parent: number, neededCount: number) {
    this.initParse();
    const stage = gamedata_mastery.getMasteryPointStage(parent);
    const isMet = stage >= neededCount;
    GF.setTexture(this.icon, getTalentIconPath(parent));
    this.stageLabel.text = `${stage}`;
    this.neededLabel.text = `/${neededCount}`;
    this.stageLabel.color = isMet ? MET_COLOR : palette.lack;
    this.neededLabel.color = isMet ? MET_COLOR : palette.white;
  }
}
