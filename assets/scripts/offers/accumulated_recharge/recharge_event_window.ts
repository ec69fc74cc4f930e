import type { ComponentName } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { Gift } from "#scripts/commons/shop/gifts";
import type { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityTimeState, WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { ClaimRewardSingleItem } from "#scripts/global/items/claim_reward_single_item";
import { parseReward } from "#scripts/global/items/reward_entry";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import type { RechargeEvent, StepEntry } from "./recharge_event";

const BUNDLES_PAGE = 2;

interface ShownRewards {
  gift: Gift | undefined;
  steps: readonly StepEntry[];
}

/** The window of a recharge event: the money spent, the rewards for it, and the daily gift. */
export abstract class RechargeEventWindow extends Page {
  @ncg("top.ribbon.title:lab") title: Label;
  @ncg("time.time:lab") time: Label;
  @ncg("money:lab") moneyLabel: Label;
  @ncg({ path: "free", type: "claim_reward_single_item" }) freeGift: ClaimRewardSingleItem;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;

  protected abstract readonly event: RechargeEvent;
  protected abstract readonly changeEvent: EventName;
  protected abstract readonly helpName: string;
  protected abstract getShownRewards(): ShownRewards;
  protected abstract getTime(): ActTimeData | undefined;
  protected abstract formatTimeLeft(timeText: string): string;
  protected abstract formatMoneySpent(spent: number): string;

  override onLoad() {
    super.onLoad();
    Notifier.listen(this.changeEvent, this.redraw, this);
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.updateGift, this);
  }

  override onShow() {
    const { gift } = this.getShownRewards();
    this.freeGift.node.active = gift !== undefined;
    if (gift)
      this.freeGift.init({
        data: this.event,
        reward: parseReward(gift.content[0]),
        statusHandle: (event) => event.getFreeStatus(),
        claimHandle: (event) => event.takeFreeItem(),
      });
    this.redraw(false);
    this.setTimer(1, this.showTime);
  }

  @ccg("top.help:but")
  onClickHelp() {
    openWindow("welfares_help_window", { title: "i18n_281", name: this.helpName });
  }

  @ccg("shop:but")
  onClickShop() {
    this.close();
    Jump.to(JumpTarget.ShopView, { pages: BUNDLES_PAGE });
  }

  @ccg("welfare:but")
  onClickWelfare() {
    openWindow("welfares_main_window", { jumpData: { pIdx: WelfaresWindowPageIdx.DailyDiscount } });
  }

  private redraw(keepsScrollPosition = true) {
    this.moneyLabel.text = this.formatMoneySpent(this.event.progress.PeriodPay || 0);
    this.list.createCellListByData([...this.getShownRewards().steps], keepsScrollPosition);
    this.updateGift();
  }

  private updateGift() {
    if (this.freeGift.node.active) this.freeGift.updateStatus();
  }

  private showTime() {
    const time = this.getTime()?.getTimeCmpInfo();
    if (time?.state === ActivityTimeState.running) this.time.text = this.formatTimeLeft(time.leftTimeStr);
    // The event is over, so purchases no longer count toward these rewards.
    else closeEventWindows(this.className as ComponentName);
  }
}
