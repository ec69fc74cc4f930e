import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import type { RedDotComp } from "#scripts/commons/badges/red_dot_comp";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { openWindow } from "#scripts/global/windows/open_window";
import { DrawConst, type DrawMode, type PoolName } from "./draw_const";
import { DrawMessage } from "./draw_message";
import { GameDataDraw } from "./gamedata_draw";

/**
 * Draws after an ad, or right away for players without ads. The event `DRAW_REWARDS` then delivers the
 * result.
 */
export async function drawWithAd(drawType: string, name: PoolName): Promise<boolean> {
  const response = await DrawMessage.draw(drawType, async () => {
    const drawn = await ButtonEventInterface.btnClickEvent(DrawConst.DrawTypeFuncId[name]);
    if (drawn) Notifier.trigger(GameEventType.DRAW_REWARDS, drawn);
    return drawn;
  }).catch(showRefusal);
  return Boolean(response);
}

/** Button that draws after an ad, a few times a day and with a cooldown. */
@component("draw_ad_button")
export class DrawAdButton extends BaseComponent {
  @ncg("face.normal") normalFace: Node;
  @ncg("face.cooling") coolingFace: Node;
  @ncg({ path: "face.normal.count", type: "Label" }) countLabel: Label;
  @ncg({ path: "face.normal.left", type: "Label" }) leftLabel: Label;
  @ncg({ path: "face.cooling.time", type: "Label" }) timeLabel: Label;
  @ncg({ path: "face.cooling.time", comp: CommonCountdown, type: CommonCountdown })
  countdown: CommonCountdown;
  @ncg("face.normal.video") adIcon: Node;
  @ncg({ path: "red", type: "red_dot_comp" }) redDotComp: RedDotComp;
  drawType = "1";
  drawStringType: PoolName = "equip";
  drawMode: DrawMode = "ad_draw";
  drawCnt = 0;
  leftAdCnt = 0;
  maxAdCnt = 0;
  freeTag = false;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.DRAW_AD_UPDATE, GameEventType.FREE_ADS_RECIEVE_CHANGE])
      Notifier.listen(event, this.updateAdIcon, this);
    Notifier.listen(GameEventType.DRAW_RED_UPDATE, this.updateRedState, this);
  }

  init(drawType: string, drawStringType: PoolName, drawMode: DrawMode, drawCnt: number) {
    this.drawType = drawType;
    this.drawStringType = drawStringType;
    this.drawMode = drawMode;
    this.drawCnt = drawCnt;
    const { cnt, maxCnt, leftTime } = this.status;
    this.maxAdCnt = maxCnt;
    this.leftAdCnt = maxCnt - cnt;
    this.countLabel.text = `i18n_11735(${drawCnt})`;
    this.leftLabel.text = `${this.leftAdCnt}/${maxCnt}`;
    this.countdown.stop();
    if (this.leftAdCnt > 0 && leftTime > 0) {
      const end = Math.ceil((ServerTime.getServerTimeMS() + leftTime) / TIME_ONE_SEC);
      this.countdown.init(end, (seconds) => this.showCooldown(seconds));
    } else this.showCooldown(0);
    this.updateAdIcon();
    this.updateRedState();
  }

  updateAdIcon() {
    this.freeTag = this.status.freeTag;
    this.adIcon.active = !this.freeTag;
    // Center the text if the image is hidden.
    this.normalFace.x = this.freeTag ? -this.countLabel.node.x : 0;
  }

  updateRedState() {
    this.redDotComp.setState(GameDataDraw.getRedDotStateByType(this.drawStringType));
  }

  @ccg("")
  onClickAd() {
    const { drawCnt, drawType, drawStringType, drawMode } = this;
    if (this.freeTag) drawWithAd(drawType, drawStringType);
    else openWindow("draw_ad_window", { drawCnt, drawType, drawStringType, drawMode });
  }

  private get status() {
    return ButtonEventInterface.getBtnAdStatus(DrawConst.DrawTypeFuncId[this.drawStringType]);
  }

  private showCooldown(seconds: number) {
    this.normalFace.active = seconds <= 0;
    this.coolingFace.active = seconds > 0;
    this.timeLabel.text = seconds < 60 ? `i18n_746(${seconds})` : `i18n_735(${Math.ceil(seconds / 60)})`;
    const button = this.getComponent<Button>("Button");
    if (button) button.interactable = seconds <= 0 && this.leftAdCnt > 0;
  }
}
