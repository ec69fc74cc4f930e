import type { ComponentName } from "#engine/component";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { type Gift, isGiftLeft } from "#scripts/commons/shop/gifts";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { RecordName } from "#scripts/entity/record";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { AccumulateStatus } from "../welfare/gamedata_welfares";

type Step = TableRow<"AccumulateRechargeConfigData">;

export interface StepEntry {
  cfg: Step;
  state: AccumulateStatus;
}

/** The event's part of the player's record. */
interface Progress {
  ReceiveInfos: { get(id: number): unknown };
  PeriodPay: number;
  lastGetFree: number;
}

const { canTake, notCompelte, hasTaken } = AccumulateStatus;
const stateOrder = [canTake, notCompelte, hasTaken];

/** Event that rewards the money spent within some days, and gives a small free gift each day. */
export abstract class RechargeEvent extends ActivityData {
  protected abstract readonly recordName: RecordName;
  protected abstract readonly changeEvent: EventName;
  protected abstract readonly windowName: ComponentName;
  /** The event's ID in the tables. */
  protected abstract readonly actId: number;
  protected steps: StepEntry[] = [];
  protected freeItem: Gift | undefined = undefined;

  abstract get progress(): Progress;

  override init() {
    super.init();
    const refresh = () => this.refresh();
    for (const field of ["ReceiveInfos", "PeriodPay", "lastGetFree"])
      register_handler(this.recordName, field as never, refresh);
    // The daily gift is an exchange offer, so this event also reports when it is available again.
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, refresh, this);
  }

  refresh() {
    Notifier.trigger(this.changeEvent);
  }

  onActOpenStateChange() {
    this.refresh();
  }

  showWindow() {
    ViewFactory.closeWindow("banner_list_window");
    openWindow(this.windowName);
  }

  // Steps

  initCfg() {
    const rows = Object.values(ConfigLoad.AccumulateRechargeConfigData.getAll());
    this.steps = rows
      .filter(({ activetyID }) => activetyID === this.actId)
      .map((cfg) => ({ cfg, state: this.getRecordedState(cfg) }))
      .sort((a, b) => stateOrder.indexOf(a.state) - stateOrder.indexOf(b.state) || a.cfg.ID - b.cfg.ID);
    const offers = Object.values(ConfigLoad.ExchangeItemsConfigData.getAll());
    this.freeItem = offers.findLast(({ pos }) => pos === this.activityType);
  }

  /**
   * State for display: `notCompelte` until the step's price is reached, even if the record already has an
   * entry for it.
   */
  getState(step: Step) {
    return this.progress.PeriodPay < ShopData.getAccumulatePrice(step)
      ? notCompelte
      : this.getRecordedState(step);
  }

  claim({ ID }: Step) {
    return claim("RechargeActGetReward", { ActId: this.actId, TaskId: ID });
  }

  /** Whether the daily gift or the reward of a reached step can be claimed. */
  override isRed() {
    if (!this.isOpen()) return false;
    const { ReceiveInfos, PeriodPay } = this.progress;
    const isClaimable = ({ cfg }: StepEntry) =>
      !ReceiveInfos.get(cfg.ID) && PeriodPay >= ShopData.getAccumulatePrice(cfg);
    this.initCfg();
    return this.getFreeStatus() === RewardStatus.CanRecevie || this.steps.some(isClaimable);
  }

  // Daily gift

  getFreeStatus() {
    const { lastGetFree } = this.progress;
    const isTaken = lastGetFree > 0 && TimeUtils.isSinceReset(lastGetFree);
    return isTaken || this.isGiftUsedUp() ? RewardStatus.HasRecevie : RewardStatus.CanRecevie;
  }

  takeFreeItem() {
    return this.freeItem && GameDataExchange.exchangeIem(this.freeItem.ID);
  }

  /** Whether the gift's exchange limit is used up. It resets at the reset hour, not at midnight. */
  private isGiftUsedUp() {
    return this.freeItem !== undefined && !isGiftLeft(this.freeItem);
  }

  private getRecordedState({ ID }: Step) {
    const claimRecord = this.progress.ReceiveInfos.get(ID);
    if (claimRecord === undefined) return notCompelte;
    return claimRecord ? hasTaken : canTake;
  }
}
