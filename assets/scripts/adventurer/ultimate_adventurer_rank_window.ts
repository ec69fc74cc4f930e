import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { UltimateAdventurerData as data } from "./ultimate_adventurer_data";
import { UltimateAdventurerRankItem } from "./ultimate_adventurer_rank_item";
import { UltimateAdventurerRankReward } from "./ultimate_adventurer_rank_reward";

const RANKING_TAB = 0;
const REWARDS_TAB = 1;

/** The season's ranking, and the rewards for each rank. */
@component("ultimate_adventurer_rank_window")
export class UltimateAdventurerRankWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/ultimate_adventurer/ultimate_adventurer_rank_window";

  override mask = 150;
  override animType = AnimationType.None;

  @ncg({ list: "window.tabs.Toggle[1-2]", type: Toggle }) tabs: Toggle[];
  @ncg("window.ranking") ranking: Node;
  @ncg({ path: "window.ranking.list", type: "common_table_view" }) rankList: CommonTableView;
  @ncg({ path: "window.ranking.own", type: UltimateAdventurerRankItem, comp: UltimateAdventurerRankItem })
  ownRank: UltimateAdventurerRankItem;
  @ncg("window.ranking.empty") empty: Node;
  @ncg("window.ranking.empty.text:lab") emptyText: Label;
  @ncg("window.rewards") rewards: Node;
  @ncg({ path: "window.rewards.list", type: "common_table_view" }) rewardList: CommonTableView;
  @ncg({ path: "window.rewards.own", type: UltimateAdventurerRankReward, comp: UltimateAdventurerRankReward })
  ownReward: UltimateAdventurerRankReward;
  @ncg("window.time") time: Node;
  @ncg("window.time.time:lab") timeText: Label;
  @ncg("window.hint:lab") rankHintLabel: Label;
  private isRankingBuilt = false;
  private areRewardsBuilt = false;

  override onShow({ idx = RANKING_TAB }: { idx?: number } = {}) {
    this.isRankingBuilt = this.areRewardsBuilt = false;
    this.tabs[RANKING_TAB].node.active = !SystemInfo.hideUltimateRank;
    this.emptyText.text = getEmptyText();
    this.showTab(SystemInfo.hideUltimateRank ? REWARDS_TAB : idx);
    this.setTimer(1, this.showTime);
  }

  @ccg(
    [RANKING_TAB, REWARDS_TAB].map((tab) => ({ node: `window.tabs.Toggle${tab + 1}`, customEventData: tab })),
  )
  onClickTab(_event: unknown, tab: number) {
    this.showTab(tab);
  }

  private showTab(tab: number) {
    this.tabs[tab].setQuietly(true);
    this.ranking.active = tab === RANKING_TAB;
    this.rewards.active = tab === REWARDS_TAB;
    this.rankHintLabel.text = needsRankHint(tab) ? data.getRankHint() : "";
    if (tab === RANKING_TAB) this.buildRanking();
    else this.buildRewards();
  }

  private buildRanking() {
    if (this.isRankingBuilt) return;
    this.isRankingBuilt = true;
    const entries = data.getRankList();
    this.empty.active = entries.length === 0;
    this.ownRank.node.active = entries.length > 0;
    this.rankList.createCellListByData(entries);
    if (entries.length > 0) this.ownRank.updateMy();
  }

  private buildRewards() {
    if (this.areRewardsBuilt) return;
    this.areRewardsBuilt = true;
    this.rewardList.createCellListByData(data.getRankRewardByActId());
    this.ownReward.updateMy();
  }

  private showTime() {
    this.time.active = !data.isWarmUp();
    const secondsLeft = data.getStageStartTime(data.getOffSeasonStage()) - ServerTime.getServerTime();
    this.timeText.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
  }
}

/** Whether a tab says how to get a rank. An empty ranking already does. */
function needsRankHint(tab: number) {
  const isEmpty = tab === RANKING_TAB && data.getRankList().length === 0;
  return data.myRank < 0 && !data.isWarmUp() && !isEmpty;
}

function getEmptyText() {
  if (data.isWarmUp()) return data.isInOffSeason() ? "i18n_14104" : "i18n_12128";
  return data.getRankHint();
}
