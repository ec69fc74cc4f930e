import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataRemains } from "./gamedata_remains";
import { getRelicEffect, getRelicImagePath, getRelicName } from "./relic_info";

/** Shows the relic that the player has just found. */
@component("remains_show_reward")
export class RemainsShowReward extends PopUp {
  static readonly resPath = "prefab/hall/personal/remains/remains_show_reward";

  override mask = BACKDROP_OPACITY;

  @ncg("window.icon:spr") icon: Sprite;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.type:lab") typeLabel: Label;
  @ncg("window.effect:lab") effectLabel: Label;

  override onShow(id: number) {
    AudioHelper.playEffect(Const.Music.Complete);
    const type = GameDataRemains.getInfoById(id)?.MainType ?? 0;
    GF.setTexture(this.icon, getRelicImagePath(id));
    this.nameLabel.text = getRelicName(id);
    this.typeLabel.text = (Const.RemainsType as Record<number, string>)[type] ?? "";
    this.effectLabel.text = getRelicEffect(id);
  }

  @ccg("window.btn_ok")
  onClickOk() {
    this.close();
  }
}
