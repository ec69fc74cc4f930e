import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { PopUp } from "#scripts/global/windows/pop_up";
import { drawWithAd } from "./draw_ad_button";
import { DrawConst, type DrawMode, POOLS, type PoolName } from "./draw_const";
import { countAdDrawItems } from "./draw_item";

const CARD_OFFER_VIEW = "ad_privilege_card_jump_view";

interface AdDraw {
  drawCnt: number;
  drawType: string;
  drawStringType: PoolName;
  drawMode: DrawMode;
}

/** Asks whether to watch an ad, and shows the number of items that its draw grants. */
@component("draw_ad_window")
export class DrawAdWindow extends PopUp {
  static readonly resPath = "prefab/hall/draw/draw_ad_window";

  @ncg("window.altar") prizeImages: Node;
  @ncg({ path: "window.pool:lab", type: "Label" }) poolLabel: Label;
  @ncg({ path: "window.count:lab", type: "Label" }) countLabel: Label;
  @ncg({ path: "window.next:lab", type: "Label" }) nextLabel: Label;
  @ncg({ path: "window.most:lab", type: "Label" }) maxLabel: Label;
  @ncg("window.jump") cardOffer: Node;
  private draw: AdDraw;

  override onShow(draw: AdDraw) {
    this.draw = draw;
    this.poolLabel.text = POOLS.find(({ drawType }) => drawType === draw.drawType)?.title ?? "";
    for (const child of this.prizeImages.children) child.active = child.name === draw.drawStringType;
    this.countLabel.text = `X${draw.drawCnt}`;
    this.nextLabel.text = `i18n_12062(${countAdDrawItems(draw.drawStringType, 1)})`;
    this.maxLabel.text = `i18n_12063(${ConfigLoad.DrawCardConstData.getConst("adAddMaxCount") ?? 0})`;
    const hasNoAds = ButtonEventInterface.getBtnAdStatus(
      DrawConst.DrawTypeFuncId[draw.drawStringType],
    ).freeTag;
    if (!hasNoAds && this.cardOffer.children.length === 0)
      UIUtils.addView(CARD_OFFER_VIEW, this.cardOffer, { callback: () => this.close() });
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }

  @ccg("window.draw:but")
  async onClickDraw() {
    const isDrawn = await drawWithAd(this.draw.drawType, this.draw.drawStringType);
    if (isDrawn && this.isAlive) this.close();
  }
}
