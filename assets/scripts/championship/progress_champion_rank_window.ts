import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityTimeState, ActivityType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { ServerBeginChallengeRankCell } from "./progress_champion_rank_cell";
import { ProgressChampionTopPlayer } from "./progress_champion_top_player";
import { ServerChallengeData } from "./server_challenge_data";

/** Subtracted from the ID of a division to get the number of its image. */
export const DIVISION_ID_OFFSET = 1000;

const isInZone = (zone: readonly number[] | undefined, rank: number) =>
  zone?.length === 2 && zone[0] <= rank && rank <= zone[1];

/**
 * Returns the text that tells the player how to advance to a higher division in the next round, or how to
 * avoid dropping to a lower one. Without such a division, or in the last round, returns a general text.
 */
export function getZoneText(division: number, rank: number) {
  const defaultTitle = "i18n_12793";
  const row = ServerChallengeData.getCurrStageInfo(division);
  if (!row || !ServerChallengeData.checkHasNextChampion()) return defaultTitle;
  const higherDivision = ServerChallengeData.getCurrStageInfo(division + 1)?.Dan;
  const lowerDivision = ServerChallengeData.getCurrStageInfo(division - 1)?.Dan;
  if (isInZone(row.DownLevel, rank))
    return lowerDivision ? `i18n_13069(${row.UnchangedLevel[0]},${lowerDivision})` : defaultTitle;
  if (isInZone(row.UnchangedLevel, rank))
    return higherDivision ? `i18n_12792(${row.UpLevel[1]},${higherDivision})` : defaultTitle;
  return isInZone(row.UpLevel, rank) && higherDivision ? `i18n_12791(${higherDivision})` : defaultTitle;
}

/** The ranking of a new server's race, and what the player's rank means for the next round. */
@component("progress_champion_rank_window")
export class ProgressChampionRankWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/progressChampion/progress_champion_rank_window";

  override displayType = DisplayType.FullCover;

  @ncg({ path: "content_node.common_table_view", type: "common_table_view" }) table: CommonTableView;
  @ncg({ list: "top.bg_ligh[1-3]" }) lights: Node[];
  @ncg("btm.time.txt:lab") time: Label;
  @ncg({ path: "btm.time.txtLa", type: "Label" }) timeText: Label;
  @ncg("top.division:lab") division: Label;
  @ncg("top.division:spr") divisionImage: Sprite;
  @ncg({
    list: "top.content.rank_item[0-2]",
    comp: ProgressChampionTopPlayer,
    type: ProgressChampionTopPlayer,
  })
  podium: ProgressChampionTopPlayer[];
  @ncg({ path: "content_node.rank_bg2.rank_state_des", type: "Label" }) zone: Label;
  @ncg({
    path: "content_node.rank_bg2.progress_champion_rank_cell",
    comp: ServerBeginChallengeRankCell,
    type: ServerBeginChallengeRankCell,
  })
  ownRow: ServerBeginChallengeRankCell;
  @ncg("top.top_titlebg.topTitile:lab") title: Label;
  private shownState: ActivityTimeState | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.PROGRESS_CHAMPION_UPDATE, this.onShow, this);
    Notifier.listen(GameEventType.PROGRESS_CHAMPION_BLOPID_CHANGE, this.renderTop, this);
    Notifier.listen(GameEventType.PROGRESS_CHAMPION_REWARD_STATUS_CHANGE, this.renderSelfRank, this);
    this.schedule(this.onUpdate, 1);
  }

  override onShow() {
    if (!ServerChallengeData.isOpen()) return this.close();
    this.title.text = ServerChallengeData.getRankName();
    this.requestRanks();
    if (ServerChallengeData.checkFirst())
      openWindow("mining_rank_first_window", ActivityType.SERVER_CHALLENGE);
  }

  @ccg("top.help:but")
  onClickHelp() {
    openWindow("help_list_window", { title: "i18n_813", name: "ProgressChampion" });
  }

  @ccg("btm.reward:but")
  onClickReward() {
    openWindow("progress_champion_reward_window");
  }

  @ccg("btm.close:but")
  onBtnClickClose() {
    this.close();
  }

  private requestRanks() {
    void ServerChallengeData.reqRankInfo((isDone, message) => this.onRanks(isDone, message));
  }

  private onRanks(isDone: boolean, message = "i18n_1118") {
    if (!this.isAlive) return;
    if (!isDone) {
      GF.showTip(message);
      return this.close();
    }
    this.renderTop();
    this.renderTable();
    this.renderSelfRank();
    this.onUpdate();
  }

  private renderTop() {
    const { currentStage, selfIdx } = ServerChallengeData;
    const best = ServerChallengeData.getTopPlayer();
    for (const [index, item] of this.podium.entries()) item.initData(best[index], index + 1);
    for (const [index, light] of this.lights.entries()) light.active = index === selfIdx;
    const division = ServerChallengeData.getSegmentConfig(currentStage);
    if (!division) return;
    this.division.text = division.Dan;
    GF.setTexture(this.divisionImage, GameDataConst.DivisionBgPath + (currentStage - DIVISION_ID_OFFSET));
  }

  private renderTable() {
    this.table.createCellListByData(ServerChallengeData.getNoTopRankList(), true);
  }

  private renderSelfRank() {
    const { selfIdx, selfRankData } = ServerChallengeData;
    if (!selfRankData) return;
    this.ownRow.updateView(selfIdx, selfRankData);
    this.zone.text = getZoneText(GameDataPlayer.getGamePlayer().ProgressChampionMgr.SegmentId, selfIdx + 1);
  }

  private onUpdate() {
    const moment = ServerChallengeData.getActTimeData()?.getTimeCmpInfo();
    if (!moment) return;
    const { state, leftTime } = moment;
    const isFinal = ServerChallengeData.isFinalStage();
    const isOver = state === ActivityTimeState.ended;
    const isBreakOver = isOver && leftTime < 0;
    if (state === ActivityTimeState.running) this.timeText.text = isFinal ? "i18n_12796" : "i18n_12794";
    else if (state === ActivityTimeState.notstart) this.timeText.text = "i18n_12795";
    else this.timeText.text = isFinal || isBreakOver ? "i18n_1172" : "i18n_12795";
    this.time.text = isBreakOver ? "" : TimeUtils.getFormatTime(leftTime);
    const hasJustEnded = this.shownState === ActivityTimeState.running && isOver;
    this.shownState = state;
    if (!hasJustEnded) return;
    Notifier.trigger(GameEventType.PROGRESS_CHAMPION_REWARD_STATUS_CHANGE);
    // Request the final ranking, because the reward depends on it.
    this.requestRanks();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    progress_champion_rank_window: unknown;
  }
}
