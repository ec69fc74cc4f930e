import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataRemains } from "./gamedata_remains";
import { getRelicEffect, getRelicImagePath, getRelicName } from "./relic_info";

/** A relic in the collection. */
@component("remains_illustration_item")
export class RemainsIllustrationItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("effect:lab") effectLabel: Label;
  @ncg("state:lab") stateLabel: Label;

  clearData() {
    this.initParse();
    GF.setSpriteFrame(this.icon, undefined);
    for (const label of [this.nameLabel, this.effectLabel, this.stateLabel]) label.text = "";
  }

  initData(id: number) {
    this.initParse();
    const relic = GameDataRemains.getBagInfoById(id);
    GF.setTexture(this.icon, getRelicImagePath(id));
    GF.setSpriteGray(this.icon, !relic);
    this.nameLabel.text = getRelicName(id);
    this.effectLabel.text = getRelicEffect(id);
    if (GameDataRemains.isBattleById(id)) this.stateLabel.text = "i18n_15711";
    else this.stateLabel.text = relic ? `i18n_748(${relic.Level})` : "i18n_73";
  }
}
