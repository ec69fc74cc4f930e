import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { TabsPageView } from "#scripts/global/lists/tabs_page_view";
import { BattlePassData } from "./battlepass_data";
import { EXTRA_REWARD } from "./battlepass_reward_cell";

/** Tab with the rewards of all levels, and the extra reward after them. */
@component("battlepass_reward_page")
export class BattlepassRewardPage extends TabsPageView {
  static readonly resPath = "prefab/battlepass/battlepass_reward_page";

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("titles.tracks2") twoTrackTitles: Node;
  @ncg("titles.tracks3") threeTrackTitles: Node;

  override onLoad() {
    super.onLoad();
    const {
      BATTLEPASS_REWARD_UPDATE,
      BATTLEPASS_LOCK_ITEM_UPDATE,
      BATTLEPASS_NEXTPASS,
      BATTLEPASS_BUY_ITEM,
    } = GameEventType;
    for (const event of [
      BATTLEPASS_REWARD_UPDATE,
      BATTLEPASS_LOCK_ITEM_UPDATE,
      BATTLEPASS_NEXTPASS,
      BATTLEPASS_BUY_ITEM,
    ])
      Notifier.listen(event, this.onChange, this);
  }

  override onEnable() {
    super.onEnable();
    this.redraw();
    this.list.scrollToIndexItem(this.startIndex);
  }

  /** One delta triggers several events, so redraw only once. */
  private onChange() {
    this.scheduleOnce(this.redraw);
  }

  /** Redraws the rewards, and keeps the scroll position. */
  private redraw() {
    const rewards = BattlePassData.getBpRewardDataList();
    this.threeTrackTitles.active = BattlePassData.isSenorBattlePass();
    this.twoTrackTitles.active = !this.threeTrackTitles.active;
    this.list.createCellListByData(rewards.length > 0 ? [...rewards, EXTRA_REWARD] : [], true);
  }

  /** Index of the first claimable reward, or else of the player's current level. */
  private get startIndex() {
    const rewards = BattlePassData.getBpRewardDataList();
    const claimableIndex = rewards.findIndex((state) => BattlePassData.countClaimableRewards(state) > 0);
    return Math.max(0, claimableIndex < 0 ? BattlePassData.getBpLevel() - 1 : claimableIndex);
  }
}
