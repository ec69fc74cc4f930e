import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { showRewards } from "#scripts/game_data/show_rewards";
import { parseItems } from "#scripts/game_data/tables/items";
import { ActivityTimeState, FUNCID, RankId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { enterMine } from "./enter_mine";
import { MineRegionPro } from "./mine_region_pro";
import type { LandEntry } from "./mine_region_rank_cell";
import { MilestoneType, MineRegionRankData } from "./mine_region_rank_data";
import { formatNumeral } from "./numeral_word";

const SHARE_KEY = "mailshare002";
const ABBREVIATE_FROM = 100_000;
const HALL_MUSIC = "sounds/bg_music";

/** Ranking of the home regions by the number of blocks that players have dug for them. */
@component("mine_region_rank")
export class MineRegionRank extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/mine_region_rank/mine_region_rank";
  static override readonly values = ["stripPrefab"];

  override displayType = DisplayType.FullCover;

  @ncg("top.pro_1") nationHolder: Node;
  @ncg("top.pro_2") ownHolder: Node;
  @ncg({ path: "top.LeftTime", type: "Label" }) leftTime: Label;
  @ncg({ path: "top.layout.value0", type: "Label" }) todayLabel: Label;
  @ncg({ path: "top.layout.value1", type: "Label" }) ownTodayLabel: Label;
  @ncg({ path: "btm.Layout-txt.myRegion", type: "Label" }) rankLabel: Label;
  @ncg({ path: "common_table_view", type: "common_table_view" }) table: CommonTableView;
  @ncg("btm.Layout.share.tips") shareTips: Node;
  @ncg({ path: "btm.Layout.share.tips.item.icon", type: "Sprite" }) shareIcon: Sprite;
  @ncg({ path: "btm.Layout.share.tips.item.num", type: "Label" }) shareCountLabel: Label;
  declare stripPrefab: Prefab;
  historyCountry = 0;
  todayCountry = 0;
  private entries: LandEntry[] = [];
  /** Run of the event that the entries belong to. */
  private run = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MINE_REGION_RANK_UPDATE, this.onRegionChange, this);
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.showShare, this);
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.showShare, this);
  }

  override onShow() {
    void this.requestRanks();
    this.showShare();
    this.setTimer(1, this.showTime);
    const { MineRegionBGM } = SystemInfo;
    if (MineRegionBGM) AudioHelper.playMusic(`sounds/bg_mine_rank${MineRegionBGM}`);
    if (!this.homeId) void MineRegionRankData.uploadCityData();
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.showTime);
    if (SystemInfo.MineRegionBGM) AudioHelper.playMusic(HALL_MUSIC);
  }

  private get record() {
    return GameDataPlayer.getGamePlayer().RegionMgr;
  }

  private get homeId() {
    return this.record.ID;
  }

  private onRegionChange() {
    if (this.record.Version === this.run) this.redraw();
    else void this.requestRanks();
  }

  private async requestRanks() {
    this.run = this.record.Version;
    const { Code, RankInfo, MaxMineCount, TodayCount } = await sendRequestWithRetry("Get_Rank_List", {
      ID: RankId.MineRegionRank,
    });
    if (Code || !this.isAlive) return;
    this.historyCountry = Number(MaxMineCount) || 0;
    this.todayCountry = Number(TodayCount) || 0;
    this.entries = Object.values(RankInfo ?? {}).sort((a, b) => b[0] - a[0]);
    this.table.createCellListByData(this.entries, true);
    this.redraw();
  }

  private redraw() {
    const { MineCount, DayMineCount, PersonStatus, WholeNationStatus } = this.record;
    this.showStrip(this.nationHolder, MilestoneType.Nation, this.historyCountry, WholeNationStatus.keys());
    this.showStrip(this.ownHolder, MilestoneType.Own, MineCount, PersonStatus.keys());
    this.todayLabel.text = Util.formatNumber(this.todayCountry, ABBREVIATE_FROM);
    this.ownTodayLabel.text = `${DayMineCount}`;
    const rank = this.entries.findLastIndex(([, , land]) => land === this.homeId) + 1;
    this.rankLabel.text = this.entries.length > 0 ? `i18n_776(${rank})` : "i18n_498";
  }

  private showStrip(
    holder: Node,
    type: MilestoneType,
    progress: number,
    status: readonly (number | string)[],
  ) {
    if (holder.children.length === 0) {
      const node = GF.instantiate(this.stripPrefab);
      node.name = "mine_region_pro";
      holder.addChild(node);
    }
    const strip = GF.addScriptComponent<MineRegionPro>(holder.children[0], MineRegionPro);
    strip.initData({
      cfgs: ConfigLoad.KuangShanACTConfigData.getCfgByType(type),
      data: { progress, status },
    });
  }

  private showTime() {
    const { state, leftTime = 0 } = MineRegionRankData.getActTimeData()?.getTimeCmpInfo() ?? {};
    this.leftTime.text = state === ActivityTimeState.running ? TimeUtils.getFormatTime(leftTime) : "0";
  }

  // The daily share

  private get shareCounts() {
    const { cnt, maxCnt } = ButtonEventInterface.getBtnAdStatus(FUNCID.MINE_REGION_RANK);
    return { usedCount: Math.max(0, cnt), maxCount: Math.max(0, maxCnt) };
  }

  private showShare() {
    const { usedCount, maxCount } = this.shareCounts;
    this.shareTips.active = usedCount < maxCount;
    const [prize] = parseItems(ConfigLoad.ShareConfigData.getField(FUNCID.MINE_REGION_RANK, "Reward") ?? "");
    if (!prize) return;
    GF.setTexture(this.shareIcon, GF.getLocalItemPath(prize.itemId));
    this.shareCountLabel.text = `${prize.count}`;
  }

  @ccg("btm.Layout.share")
  onClickShare() {
    const { usedCount, maxCount } = this.shareCounts;
    if (!core.Frame.canShare2SNS() && usedCount >= maxCount)
      return GF.showTip(`i18n_12328(${formatNumeral(maxCount)})`);
    return runExclusively(this, () => this.share());
  }

  private async share() {
    const shared = ButtonEventInterface.btnClickEvent(FUNCID.MINE_REGION_RANK, 0, SHARE_KEY, true);
    const response = await shared.catch(showRefusal);
    if (response) showRewards(response.Rewards);
  }

  // Other buttons

  @ccg("btm.Layout.location")
  onClickLocate() {
    const index = this.entries.findIndex(([, , land]) => land === this.homeId);
    if (index >= 0) this.table.scrollToIndexItem(index);
  }

  @ccg("btm.Layout.goto")
  async onClickGoto() {
    if (!(await enterMine())) return;
    this.close();
    Jump.to(JumpTarget.TerritoryMineView);
  }

  @ccg("btm.btn_close")
  onClickClose() {
    this.close();
  }
}
