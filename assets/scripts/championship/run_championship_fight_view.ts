import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { applyScore, type RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { showHallBars } from "#scripts/fight/hall_bars";
import { returnToMainLine } from "#scripts/fight/main_line";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { continueRace } from "./race";
import { RunChampionshipRankCell } from "./run_championship_rank_cell";
import run_championship_rank_data from "./run_championship_rank_data";

interface Race {
  rows: readonly RunRankRow[];
  /** The player's score at the start. */
  score: number;
  /** Starts the race. Called once the view is shown. */
  callback(): void;
}

/** Seconds between the result of the last stage and the end of the race. */
const END_DELAY_SECONDS = 1;
/** Rate at which the displayed distance catches up with the real one, per second. */
const CATCH_UP_RATE = 3;
/** Number of rows above the player's own, except near the ends of the ranking. */
const ROWS_AHEAD = 2;

/** Overlay during a race: the player's distance, and the players next to them in the ranking. */
@component("run_championship_fight_view")
export class RunChampionshipFightView extends GameView {
  static readonly resPath = "prefab/hall/activity/run_championship_rank/run_championship_fight_view";
  override displayType = DisplayType.FreeFloat;
  /** Keep the hall's open page, because the player returns to it after the race. */
  override hideOther = false;

  @ncg("board.way:lab") hintLabel: Label;
  @ncg({ list: "board.runner[1-4]", comp: RunChampionshipRankCell, type: RunChampionshipRankCell })
  runners: RunChampionshipRankCell[];
  @ncg("board.leave:but") leaveButton: Button;
  private race: Race;
  private score = 0;
  private shownScore = 0;

  override onShow(race: Race) {
    // Move above pages that were created since the last race, because this view is reused.
    this.root?.setTopZorder();
    this.race = race;
    this.score = this.shownScore = race.score;
    this.unschedule(this.finish);
    this.leaveButton.node.active = true;
    messageManager.listen(ClientProtocols.CheckChampionFightResult, this.onStretchResult, this);
    messageManager.listen(ClientProtocols.ErrorMsg, this.onRefused, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
    showHallBars(false);
    this.showDistance();
    this.showRunners();
    race.callback();
  }

  /** Also called when a page of the hall replaces this view. */
  override onClose() {
    Notifier.ignoreScope(this);
    this.unschedule(this.finish);
    showHallBars(true);
    returnToMainLine();
    run_championship_rank_data.openNewRecordWindow(this.score, this.score > this.race.score);
  }

  override update(seconds: number) {
    if (!this.isShow || this.shownScore === this.score) return;
    const remaining = this.score - this.shownScore;
    this.shownScore =
      remaining < 0.5 ? this.score : this.shownScore + remaining * Math.min(1, CATCH_UP_RATE * seconds);
    this.showDistance();
  }

  @ccg("board.leave:but")
  onClickLeave() {
    this.finish();
  }

  private onStretchResult({
    Pass,
    NextId,
    CurrScore,
  }: ResponseFields<typeof ClientProtocols.CheckChampionFightResult>) {
    this.score = Math.max(this.score, Number(CurrScore) || 0);
    this.showRunners();
    if (Pass && NextId) return continueRace(Number(NextId));
    this.leaveButton.node.active = false;
    this.scheduleOnce(this.finish, END_DELAY_SECONDS);
  }

  private onRefused({ Err_ProtoId }: ResponseFields<typeof ClientProtocols.ErrorMsg>) {
    if (Err_ProtoId === ClientProtocols.CheckChampionFightResult.protoId) this.finish();
  }

  /**
   * Ends the race after a new login. Takes the score from the player's record, because the last response may
   * have been lost with the connection.
   */
  private onLogin() {
    this.score = Math.max(this.score, run_championship_rank_data.getDiamondNum());
    this.finish();
  }

  private readonly finish = () => this.close();

  private showDistance() {
    this.hintLabel.text = `${Math.floor(this.shownScore)}M`;
  }

  private showRunners() {
    const rows = applyScore(this.race.rows, this.score);
    const ownIndex = rows.findIndex(({ isSelf }) => isSelf);
    const first = Math.max(0, Math.min(ownIndex - ROWS_AHEAD, rows.length - this.runners.length));
    for (const [i, cell] of this.runners.entries()) {
      const row = rows[first + i];
      cell.node.active = row !== undefined;
      if (row) cell.updateView(i, row);
    }
  }
}
