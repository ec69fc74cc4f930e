import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";

const RISE_DISTANCE = 90;

/** A found item that rises out of the sand. */
@component("dig_treasure_reward_tips")
export class DigTreasureRewardTips extends BaseComponent {
  @ncg("item.icon:spr") icon: Sprite;
  @ncg("item.num:lab") count: Label;

  playAnimInWorldPos(item: number, count: number, { x, y }: Point, done: () => void) {
    const { node } = this;
    node.active = true;
    this.initParse();
    GF.setTexture(this.icon, GF.getLocalItemPath(item));
    this.count.text = `+${Util.formatNumber(count, ABBREVIATE_FROM)}`;
    node.setPosition(x, y);
    tweens.stopTarget(node);
    tween(node)
      .delay(0.1)
      .by(1, { y: RISE_DISTANCE }, { easing: "quadOut" })
      .call(() => {
        this.count.text = "";
        done();
      })
      .start();
  }
}
