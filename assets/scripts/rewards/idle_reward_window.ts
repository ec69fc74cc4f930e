import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { ItemStack } from "#scripts/game_data/item_stacks";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataIdleReward, MAX_IDLE_MINUTES_ROW } from "./gamedata_idle_reward";
import { animateRewards, splitRewards } from "./idle_rewards_flight";

const COIN_ICON_COUNT = 5;
const LIMIT_REACHED_TEXT = "i18n_1177";
const EXTRA_TEXT = "i18n_1178";
const SECONDS_TEXT = "i18n_923";
const MINUTES_TEXT = "i18n_924";

interface Collection {
  Rewards: unknown;
  /** Coins per minute. */
  Count: number;
}

/** The AFK Rewards that the player has just collected, with an offer of more for an ad. */
@component("idle_reward_window")
export class IdleRewardWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/idle_reward/idle_reward_window";

  override mask = 204;
  override animType = AnimationType.Scale;
  override coverFight = false;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.time", type: "RichText" }) time: RichText;
  @ncg({ path: "window.minute.count", type: "Label" }) coinsPerMinuteLabel: Label;
  @ncg({ path: "window.coin_content.count", type: "Label" }) coinCountLabel: Label;
  @ncg("window.coin_content.coin") coin: Node;
  @ncg({ path: "window.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "window.btn_extra", type: Button }) extraButton: Button;
  @ncg({ path: "window.btn_extra.face.title", type: "Label" }) extraTitle: Label;
  private coins = 0;
  private items: ItemStack[] = [];
  private isExtraReady = false;
  private isExtraTapped = false;

  override onLoad() {
    super.onLoad();
    const { ADSINFO_UPDATE, FREE_ADS_RECIEVE_CHANGE, GAME_DATA_IDLE_EXTRA } = GameEventType;
    // Update the offer, because a new day brings new ads.
    for (const event of [ADSINFO_UPDATE, FREE_ADS_RECIEVE_CHANGE, GAME_DATA_IDLE_EXTRA])
      Notifier.listen(event, this.refreshExtraReward, this);
  }

  override onShow({ Rewards, Count }: Collection) {
    this.refreshExtraReward();
    this.isExtraTapped = false;
    this.coinsPerMinuteLabel.text = `${Util.formatNumber(Count)}/m`;
    const { coins, items } = splitRewards(Rewards);
    this.coins = coins;
    this.items = items;
    this.coinCountLabel.text = Util.formatNumber(coins);
    this.list.createCellListByData(GF.getTableViewList(items));
    this.time.text = formatIdleTime();
  }

  override onClose() {
    this.unschedule(this.tick);
  }

  @ccg("window.btn_extra")
  onClickExtra() {
    if (!this.isExtraReady) return;
    this.isExtraTapped = true;
    void GameDataIdleReward.previewExtraReward();
  }

  @ccg("window.btn_close")
  onClickClose() {
    animateRewards(this.coin, this.coins > 0 ? COIN_ICON_COUNT : 0, this.items);
    // Open the offer automatically, so that the player doesn't miss it.
    if (!this.isExtraTapped) this.onClickExtra();
    GameDataSubscribe.subSettle();
    this.close();
  }

  // Extra reward

  private refreshExtraReward() {
    this.unschedule(this.tick);
    const { cnt, maxCnt } = ButtonEventInterface.getBtnAdStatus(FUNCID.ON_HOOK_BOX);
    if (maxCnt >= 0 && cnt >= maxCnt) return this.showExtraReward(false, LIMIT_REACHED_TEXT);
    this.setTimer(1, this.tick);
  }

  private tick() {
    // Use the server's time, which goes on while the browser tab is hidden.
    const { leftTime } = ButtonEventInterface.getBtnAdStatus(FUNCID.ON_HOOK_BOX);
    if (leftTime <= 0) {
      this.unschedule(this.tick);
      return this.showExtraReward(true, EXTRA_TEXT);
    }
    const seconds = Math.floor(leftTime / 1000);
    const [count, unit] = seconds > 59 ? [Math.floor(seconds / 60), MINUTES_TEXT] : [seconds, SECONDS_TEXT];
    this.showExtraReward(false, `i18n_925(${count},${unit})`);
  }

  private showExtraReward(isReady: boolean, title: string) {
    this.isExtraReady = isReady;
    this.extraButton.interactable = isReady;
    this.extraTitle.text = title;
  }
}

/**
 * Text with the idle time. Beyond the normal maximum, it also shows the minutes added by privilege cards and
 * VIP levels.
 */
function formatIdleTime() {
  const minutes = Math.floor(GameDataIdleReward.lastRewardTime / 60);
  const defaultMinutes = ConfigLoad.GlobalConfigData.getInt(MAX_IDLE_MINUTES_ROW);
  const hasPerk = GameDataPlayer.getGamePlayerPropValue("HangUpTimeProp") !== 0;
  return hasPerk && minutes > defaultMinutes
    ? `i18n_921(${minutes},${minutes - defaultMinutes})`
    : `i18n_922(${minutes})`;
}
