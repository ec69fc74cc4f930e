import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Slider } from "#engine/widgets/slider";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardBase } from "#scripts/global/items/reward_base";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import type { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { PopUp } from "#scripts/global/windows/pop_up";

export interface Exchange {
  costItemId: number;
  /** Price of a single exchange. */
  costItemCount: number;
  exchangeItemId: number;
  exchangeItemCount: number;
  /** Maximum number of exchanges that the shop allows. */
  exchangeMaxCount: number;
  /** Receives the number of exchanges. The window stays open until the returned promise settles. */
  callback?(count: number): unknown;
}

/** Asks how many items the player wants to exchange. */
@component("common_exchange_window")
export class CommonExchangeWindow extends PopUp {
  static readonly resPath: string = "prefab/common/common_exchange_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;
  override clickHide = true;

  @ncg("window.cost") cost: Node;
  @ncg("window.gain") gain: Node;
  @ncg("window.count:lab") countLabel: Label;
  @ncg({ path: "window.slider", type: "Slider" }) slider: Slider;
  @ncg({ path: "window.less", type: "touch_count_node" }) lessButton: TouchCountNode;
  @ncg({ path: "window.more", type: "touch_count_node" }) moreButton: TouchCountNode;
  @ncg("window.sure:but") sureButton: Button;
  private exchange: Exchange;
  private count = 1;
  private maxCount = 1;
  /** Cells of the paid item and of the received one. */
  private cells: (RewardBase | undefined)[] = [];
  /** When the price was shown, in milliseconds. */
  private priceShownAt = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onNewHour, this);
    this.lessButton.setParams({ oneCall: () => this.choose(this.count - 1) });
    this.moreButton.setParams({ oneCall: () => this.choose(this.count + 1) });
    this.slider.node.on("slide", this.onSlide, this);
    this.sureButton.node.on("click-refused", this.onRefused, this);
  }

  override onShow(param: unknown) {
    const exchange = this.getExchange(param);
    if (!exchange) return this.close();
    this.exchange = exchange;
    this.priceShownAt = ServerTime.getServerTimeMS();
    const { costItemId, costItemCount, exchangeMaxCount } = exchange;
    const ownedCount = GameDataPlayer.getItemCount(costItemId);
    const affordable = costItemCount > 0 ? Math.floor(ownedCount / costItemCount) : exchangeMaxCount;
    const possible = Math.min(exchangeMaxCount, affordable);
    this.maxCount = Math.max(1, possible);
    this.sureButton.interactable = possible > 0;
    this.addCells(exchange);
    this.choose(1);
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }

  @ccg("window.max:but")
  onClickMax() {
    this.choose(this.maxCount);
  }

  @ccg("window.sure:but")
  async onClickSure() {
    if (!this.isShow) return;
    const { exchange, count } = this;
    // Keep the window open: on a slow connection, the next tap would hit the items behind it.
    this.sureButton.interactable = false;
    try {
      await exchange.callback?.(count);
    } finally {
      if (this.isAlive && this.exchange === exchange) this.close();
    }
  }

  /** Shows where to get the paid item if the player can't afford a single exchange. */
  private onRefused() {
    const { costItemId, costItemCount, exchangeMaxCount } = this.exchange;
    if (exchangeMaxCount > 0 && GameDataPlayer.getItemCount(costItemId) < costItemCount)
      GF.showObtainWay(costItemId);
  }

  /** Returns the exchange for the parameter that the window was opened with. */
  protected getExchange(param: unknown): Exchange | undefined {
    return param as Exchange;
  }

  /** Closes the window after the daily reset, because the price may have changed. */
  private onNewHour() {
    if (!TimeUtils.isSinceReset(this.priceShownAt)) this.close();
  }

  private onSlide() {
    this.choose(1 + Math.round(this.slider.progress * (this.maxCount - 1)));
  }

  private choose(count: number) {
    this.count = Math.max(1, Math.min(this.maxCount, count));
    this.lessButton.setAvailable(this.count > 1);
    this.moreButton.setAvailable(this.count < this.maxCount);
    this.slider.progress = this.maxCount > 1 ? (this.count - 1) / (this.maxCount - 1) : 1;
    this.countLabel.text = this.count;
    this.showCounts();
  }

  /** Creates the cells of both items. Called once for each exchange; afterwards only the counts change. */
  private addCells({ costItemId, exchangeItemId }: Exchange) {
    for (const [index, item] of [costItemId, exchangeItemId].entries()) {
      const parent = index === 0 ? this.cost : this.gain;
      RewardItemFactory.putFromParent(parent);
      RewardItemFactory.createItem({
        parent,
        data: { item },
        callback: (cell) => {
          this.cells[index] = cell;
          this.showCounts();
        },
      });
    }
  }

  private showCounts() {
    const { costItemId, costItemCount, exchangeItemId, exchangeItemCount } = this.exchange;
    this.cells[0]?.init({ data: { item: costItemId, count: costItemCount * this.count } });
    this.cells[1]?.init({ data: { item: exchangeItemId, count: exchangeItemCount * this.count } });
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    common_exchange_window: Exchange;
  }
}
