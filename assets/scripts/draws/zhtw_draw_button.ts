import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import { palette } from "#kit/palette";
import { core } from "#scripts/client_core/modules/core_module";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { DrawButton } from "./draw_button";
import type { DrawMode } from "./draw_const";
import { DrawMessage } from "./draw_message";
import { DollarCoinSpin, zhtw_DrawConst } from "./zhtw_draw";

/**
 * Storage key for the day of the month on which the game replaces missing tickets with gems without asking; 0
 * for none.
 */
const HINT_DATE_KEY = "zhtw_draw_hint_date";

const getDayOfMonth = () => LocalTime.getDate().getDate();

const isHintOff = () => Number(core.Storage.getItem(HINT_DATE_KEY, 0)) === getDayOfMonth();

export function setHintOff(isOff: boolean) {
  core.Storage.setItem(HINT_DATE_KEY, isOff ? getDayOfMonth() : 0);
}

/** Draws for tickets while the player has any, otherwise for gems. */
@component("zhtw_draw_button")
export class Zhtw_DrawButton extends DrawButton {
  drawCnt = 0;

  override init(drawType: string, drawMode: DrawMode, itemId: number, price: number, count: number) {
    this.drawCnt = count;
    super.init(drawType, drawMode, itemId, price, count);
  }

  /**
   * Price in tickets. It is the number of items rounded down to its first digit, such as 10 for 11, because
   * the additional items are free.
   */
  get newDrawCnt() {
    const digits = `${this.drawCnt}`;
    return Number(digits[0]) * 10 ** (digits.length - 1);
  }

  /** Whether the player can pay for the draw. Gems can replace missing tickets. */
  override get canPay() {
    const missingCount = Math.max(0, this.newDrawCnt - this.ticketCount);
    return GameDataPlayer.getItemCount(this.itemId) * this.newDrawCnt >= this.price * missingCount;
  }

  override checkEnough() {
    const canPay = super.checkEnough();
    // Ignore a tap right after the last ticket was spent, because the next draw costs gems.
    (this.getComponent("Button") as Button).actionKey = this.ticketCount > 0;
    if (this.ticketCount <= 0) return canPay;
    GF.setTexture(this.priceIcon, GF.getLocalItemPath(zhtw_DrawConst.getIdByType(this.drawType)));
    this.priceLabel.text = this.newDrawCnt;
    this.priceLabel.color = palette.white;
    GF.setNodeGray(this.node, false);
    return true;
  }

  override draw() {
    if (!DollarCoinSpin.drawSwitch) return;
    const { drawType, drawMode, ticketCount, newDrawCnt } = this;
    const canDrawDirectly = ticketCount <= 0 || ticketCount >= newDrawCnt || isHintOff();
    if (!this.checkEnough()) GF.showObtainWay(this.itemId);
    else if (canDrawDirectly) DrawMessage.reqDrawCard(drawType, drawMode);
    else openWindow("zhtw_draw_hint_window", { drawType, drawMode, buyCount: newDrawCnt - ticketCount });
  }

  private get ticketCount() {
    return zhtw_DrawConst.getCountByType(this.drawType);
  }
}
