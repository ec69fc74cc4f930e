import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showRewards } from "#scripts/game_data/show_rewards";
import { ActivityTimeState, ActivityType, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { enterMine } from "./enter_mine";
import mining_rank_data, { DivisionBgPath, DivisionVec } from "./mining_rank_data";
import { MiningRankTopPlayer } from "./mining_rank_top_player";

const PODIUM_SIZE = 3;
const EXTRA_REWARD_TYPE = 2;
/**
 * Mined rewards that give points, in order of the lines: copper, silver, gold, gems, experience crystals,
 * chests.
 */
const MINED_REWARD_TEXTS = ["i18n_782", "i18n_783", "i18n_784", "i18n_308", "i18n_785", "i18n_443"];
/** Shown until the server has put the player into a division. */
const FIRST_DIVISION = { ID: 1001, Dan: "i18n_786" };

/** The player's division in the mining championship. */
@component("mining_rank_view")
export class MiningRankView extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/mining_rank/mining_rank";

  override displayType = DisplayType.FullCover;

  @ncg({ list: "top.bg_ligh[1-3]" }) lights: Node[];
  @ncg({ list: "top.content.rank_item[0-2]", comp: MiningRankTopPlayer, type: MiningRankTopPlayer })
  podium: MiningRankTopPlayer[];
  @ncg("top.division:lab") division: Label;
  @ncg("top.division:spr") divisionImage: Sprite;
  @ncg("top.time") topTime: Node;
  @ncg({ path: "top.time.txt", type: "Label" }) timeLeftLabel: Label;
  @ncg("btm.time") breakNode: Node;
  @ncg({ path: "btm.time.txt", type: "Label" }) breakTimeLeftLabel: Label;
  @ncg({ path: "content_node.common_table_view", type: "common_table_view" }) table: CommonTableView;
  @ncg("btm.goto") gotoButton: Node;
  @ncg("btm.reward") extraReward: Node;
  @ncg("btm.tips") tips: Node;
  @ncg({ list: "btm.tips.lab.[1-6]", type: "Label" }) counts: Label[];
  @ncg({ list: "btm.tips.lab.score[1-6]", type: "Label" }) scores: Label[];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MiningSegmentIdChange, this.showDivision, this);
    Notifier.listen(GameEventType.MiningRankVersionChange, this.introduceSeason, this);
    mining_rank_data.onSeasonChange(this.reload, this);
  }

  override onShow() {
    this.tips.active = false;
    if (!mining_rank_data.isValid) return;
    this.introduceSeason();
    const best = mining_rank_data.getTopPlayer();
    for (const [index, card] of this.podium.entries()) card.initData(best[index], index + 1);
    for (const [index, light] of this.lights.entries()) light.active = index === mining_rank_data.selfIdx;
    this.table.createCellListByData(mining_rank_data.getNormalPlayerList(), true);
    this.showDivision();
    // Not every season has an extra reward.
    this.extraReward.active = Boolean(mining_rank_data.rankData?.Count);
    this.setTimer(1, this.showTimeLeft);
  }

  private reload() {
    void mining_rank_data.requestRankInfo(() => this.isShow && this.onShow());
  }

  private introduceSeason() {
    if (mining_rank_data.checkFirst()) openWindow("mining_rank_first_window", ActivityType.MININGRANKACT);
  }

  private showDivision() {
    const { ID, Dan } = mining_rank_data.getMyDivisionCfgData() ?? FIRST_DIVISION;
    this.division.text = Dan;
    GF.setTexture(this.divisionImage, DivisionBgPath + (ID - DivisionVec));
  }

  private showTimeLeft() {
    const moment = mining_rank_data.getActTimeData()?.getTimeCmpInfo();
    if (!moment) return;
    const isRunning = moment.state === ActivityTimeState.running;
    this.topTime.active = this.gotoButton.active = isRunning;
    this.breakNode.active = !isRunning;
    (isRunning ? this.timeLeftLabel : this.breakTimeLeftLabel).text = TimeUtils.getFormatTime(
      Math.max(0, moment.leftTime),
    );
  }

  private showMinedRewards() {
    for (const [line, kind] of MINED_REWARD_TEXTS.entries()) {
      const minedReward = mining_rank_data.getMiningNumByDan(kind);
      if (!minedReward) continue;
      this.counts[line].text = `${minedReward.num}`;
      this.scores[line].text = `${minedReward.score || 0}`;
    }
  }

  @ccg("btm.location")
  onClickLocate() {
    this.table.scrollToIndexItem(Math.max(0, mining_rank_data.selfIdx - PODIUM_SIZE));
  }

  @ccg("btm.box")
  onClickBox() {
    this.tips.active = !this.tips.active;
    if (this.tips.active) this.showMinedRewards();
  }

  @ccg("btm.tips.tipsBtn")
  onClickTips() {
    this.tips.active = false;
  }

  @ccg("btm.reward.click")
  onClickReward() {
    if (mining_rank_data.getRewardStatus(EXTRA_REWARD_TYPE) !== RewardStatus.CanRecevie) return;
    void mining_rank_data.getReward(({ Code, Rewards }) => {
      if (!Code && Rewards) showRewards(Rewards);
    }, EXTRA_REWARD_TYPE);
  }

  @ccg("btm.goto")
  async onClickGoto() {
    if (!(await enterMine())) return;
    this.close();
    Jump.to(JumpTarget.TerritoryMineView);
  }

  @ccg("top.help_btn")
  onClickHelp() {
    openWindow("help_list_window", { title: "i18n_281", name: "MineChampionships" });
  }

  @ccg("btm.close")
  onClickClose() {
    this.close();
  }
}
