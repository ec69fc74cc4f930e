import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";

const RISE_DISTANCE = 46;

/** Text with a mined reward, which rises from its block and fades out. */
@component("mine_reward_tips")
export class MineRewardTips extends BaseComponent {
  @ncg("line.icon:spr") icon: Sprite;
  @ncg("line.count:lab") count: Label;
  @ncg("bonus:lab") bonusLabel: Label;

  /** `bonus` is the amount added by research. */
  playTips(position: Point, itemId: number, count: number, bonus: number, onFinished: () => void) {
    this.initParse();
    const { node } = this;
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.count.text = `+${Util.formatNumber(count)}`;
    this.bonusLabel.node.active = bonus !== 0;
    this.bonusLabel.text = `+${Util.formatNumber(bonus)}`;
    tweens.stopTarget(node);
    node.worldPosition = position;
    node.scale = 0.4;
    node.opacity = 255;
    tween(node)
      .to(0.14, { scale: 1.15 }, { easing: "quadOut" })
      .to(0.08, { scale: 1 })
      .by(0.55, { y: RISE_DISTANCE }, { easing: "sineOut" })
      .to(0.25, { opacity: 0 })
      .call(onFinished)
      .start();
  }
}
