import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { openPrize } from "#scripts/commons/ranks/rank_prize";
import type { RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { formatSeasonTime } from "#scripts/commons/ranks/season_text";
import { ActivityTimeState, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { startRace } from "./race";
import { RunChampionshipRankCell } from "./run_championship_rank_cell";
import run_championship_rank_data from "./run_championship_rank_data";
import { GloopPage } from "./run_championship_rank_role_window";
import { RunChampionshipRankTopPlayerItem } from "./run_championship_rank_top_player_item";
import { runPrizes } from "./run_prizes";

interface RankOpening {
  ranklist: RunRankRow[];
  /** The player's 0-based rank. */
  idx: number;
  count: number;
}

const PODIUM_SIZE = 3;

/** The player's division in the Rampage Championship, and the button that starts a race. */
@component("run_championship_rank_window")
export class RunChampionshipRankWindow extends Page {
  static readonly resPath = "prefab/hall/activity/run_championship_rank/run_championship_rank_window";

  @ncg("league.name:lab") division: Label;
  @ncg("league.time:lab") seasonLabel: Label;
  @ncg({
    list: "podium.rank_item[0-2]",
    comp: RunChampionshipRankTopPlayerItem,
    type: RunChampionshipRankTopPlayerItem,
  })
  podium: RunChampionshipRankTopPlayerItem[];
  @ncg({ path: "sheet.list", type: "common_table_view" }) list: CommonTableView;
  @ncg({
    path: "sheet.own.run_championship_rank_cell",
    comp: RunChampionshipRankCell,
    type: RunChampionshipRankCell,
  })
  ownRow: RunChampionshipRankCell;
  @ncg("sheet.run:but") runButton: Button;
  @ncg("sheet.claim:but") claimButton: Button;
  @ncg("sheet.rest") breakNotice: Node;
  private rows: RunRankRow[] = [];
  private idx = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RUNCHAMPION_REWARD_UPDATE, this.showSeason, this);
    run_championship_rank_data.onSeasonChange(this.reload, this);
    this.schedule(this.showSeason, 1);
  }

  override onShow({ ranklist, idx }: RankOpening) {
    this.rows = ranklist;
    this.idx = idx;
    this.division.text = run_championship_rank_data.getMyDivisionCfgData()?.Dan ?? "";
    for (const [index, item] of this.podium.entries()) item.updateData(ranklist[index]);
    this.list.createCellListByData(ranklist.slice(PODIUM_SIZE), true);
    this.ownRow.node.active = this.ownData !== undefined;
    if (this.ownData) this.ownRow.updateView(idx, this.ownData);
    this.showSeason();
    if (run_championship_rank_data.checkIsNewSeason(true))
      openWindow("run_championship_rank_begion_window", { idx, isNew: true });
  }

  @ccg("sheet.run:but")
  onClickRun() {
    void startRace(this.rows);
  }

  @ccg("sheet.claim:but")
  onClickClaim() {
    if (this.ownData) openPrize(runPrizes, this.ownData);
  }

  @ccg("sheet.runners.inner:but")
  onClickRunners() {
    openWindow("run_championship_rank_role_window", { pageType: GloopPage.Runners });
  }

  @ccg("sheet.star.inner:but")
  onClickStar() {
    openWindow("run_championship_rank_role_window", { pageType: GloopPage.Podium });
  }

  @ccg(["sheet.reward.inner:but", "league"])
  onClickReward() {
    openWindow("run_championship_rank_begion_window", { idx: this.idx });
  }

  private get ownData() {
    const row = this.rows[this.idx];
    return row?.isSelf ? row : undefined;
  }

  private reload() {
    void run_championship_rank_data.requestRankList((ranklist, idx, count) => {
      if (this.isShow && ranklist.length > 0) this.onShow({ ranklist, idx, count });
    });
  }

  private showSeason() {
    const time = run_championship_rank_data.getActTimeData()?.getTimeCmpInfo();
    if (!time) return;
    const isRunning = time.state === ActivityTimeState.running;
    const isClaimable =
      Boolean(this.ownData) && run_championship_rank_data.getRewardStatus() === RewardStatus.CanRecevie;
    this.runButton.node.active = isRunning;
    this.claimButton.node.active = isClaimable;
    this.breakNotice.active = !isRunning && !isClaimable;
    this.seasonLabel.text = formatSeasonTime(time);
  }
}
