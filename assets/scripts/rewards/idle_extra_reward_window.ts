import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import type { ItemStack } from "#scripts/game_data/item_stacks";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { parseRewards } from "#scripts/global/items/reward_entry";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { offerAdFreeCard } from "./ad_free_offer";
import { GameDataIdleReward } from "./gamedata_idle_reward";
import { animateRewards, splitRewards } from "./idle_rewards_flight";

const COIN_ICON_COUNT = 2;
/** Seconds until the record includes the ad. */
const RECORD_DELAY_SECONDS = 0.1;

const notifyChange = () => Notifier.trigger(GameEventType.GAME_DATA_IDLE_EXTRA);

/** Offers additional AFK Rewards for an ad. */
@component("idle_extra_reward_window")
export class IdleExtraRewardWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/idle_reward/idle_extra_reward_window";

  override mask = 204;
  override animType = AnimationType.Scale;
  override coverFight = false;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.coin_content.count", type: "Label" }) coinCountLabel: Label;
  @ncg("window.coin_content.coin") coin: Node;
  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.btn_extra.face.line.video") video: Node;
  @ncg("window.jump") jump: Node;
  private items: ItemStack[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.refreshAd, this);
  }

  override onShow(rewards: unknown) {
    this.refreshAd();
    const { coins, items } = splitRewards(rewards);
    this.items = items;
    this.coinCountLabel.text = Util.formatNumber(coins);
    this.list.createCellListByData(GF.getTableViewList(items));
    if (!ButtonEventInterface.bActivitedFreeAD()) offerAdFreeCard(this.jump, () => this.close());
  }

  @ccg("window.btn_close")
  onClickClose() {
    this.close();
  }

  @ccg("window.btn_extra")
  async onClickExtra() {
    if (await runExclusively(this, GameDataIdleReward.claimExtraReward).catch(showRefusal)) this.showReward();
  }

  private showReward() {
    const extraRewards = parseRewards(GameDataIdleReward.extraReward?.Rewards);
    const rewards = extraRewards.sort((a, b) => Number(a.item) - Number(b.item));
    openWindow("reward_show_window", { rewards, specialItem: COIN_ID, callback: () => this.onRewardSeen() });
    scheduler.once(GameDataIdleReward, notifyChange, RECORD_DELAY_SECONDS);
  }

  private onRewardSeen() {
    notifyChange();
    if (!this.isAlive) return;
    animateRewards(this.coin, COIN_ICON_COUNT, this.items);
    this.close();
  }

  /** Hides the video icon if no ad is needed. The text then moves to the middle. */
  private refreshAd() {
    this.video.active = !ButtonEventInterface.getBtnAdStatus(FUNCID.ON_HOOK_BOX).freeTag;
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    idle_extra_reward_window: SentSnapshot;
  }
}
