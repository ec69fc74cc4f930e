import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Point } from "#engine/geometry";
import { Layout } from "#engine/widgets/layout";
import { getBoxRow } from "#scripts/global/items/item_rows";
import { type ItemTip, SevenWelfareTips } from "#scripts/global/items/seven_welfare_tips";

/**
 * Space between the bubble and the edge of the screen, and between the arrow and the center of the tapped
 * chest.
 */
const MARGIN = 10;

/** Shows the content of a tier's chest in a bubble below it, or above it near the bottom of the screen. */
@component("token_reward_tips")
export class TokenRewardTips extends SevenWelfareTips {
  static override readonly resPath = "prefab/hall/activity/token_preallocation/token_reward_tips";

  override onShow(param: ItemTip) {
    super.onShow(param);
    const box = param.isBox ? getBoxRow(param.itemId) : undefined;
    if (box) this.showTexts(box.displayName, box.des);
    this.tipBg.getComponent(Layout)?.updateLayout();
    this.positionBubble(this.node.toLocal(param.pos.x, param.pos.y));
  }

  private positionBubble({ x, y }: Point) {
    const { tipBg, tipArrow } = this;
    const { width, height } = game.visibleSize;
    const maxX = width / 2 - tipBg.width / 2 - MARGIN;
    const isAbove = tipBg.height + MARGIN - y > height / 2;
    const bubbleY = y + (isAbove ? 0.5 : -0.5) * tipBg.height;
    tipBg.setPosition(Math.max(-maxX, Math.min(maxX, x)), bubbleY + (tipBg.anchorY - 0.5) * tipBg.height);
    tipArrow.setPosition(x, y + (isAbove ? -MARGIN : MARGIN));
    tipArrow.scaleY = isAbove ? 1 : -1;
  }
}
