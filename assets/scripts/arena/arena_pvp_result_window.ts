import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { FieldLineupInfo } from "#scripts/battle/definitions/fight_info";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getOwnLeader, showFighterName } from "#scripts/commons/fights/arena_players";
import type { FightStatistics } from "#scripts/commons/fights/fight_details";
import { Const } from "#scripts/global/definitions/const2";
import { PvpStatisticsScene } from "#scripts/global/definitions/game_enums";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ArenaFigure } from "./arena_figure";
import { getOwnFighter, toFighter } from "./fighters";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** `FightResult` of a fight that the challenger has won. */
const WON_RESULT = 1;

interface ResultOpening {
  closeCallback?(): void;
}

/** The result of the last fight, and how it changed both scores. */
@component("arena_pvp_result_window")
export class ArenaPvpResultWindow extends PopUp {
  static readonly resPath = "prefab/hall/arena/arena_pvp_result_window";

  @ncg("window.victory") victory: Node;
  @ncg("window.defeat") defeat: Node;
  @ncg({ path: "window.stage.own", comp: ArenaFigure, type: ArenaFigure }) ownFigure: ArenaFigure;
  @ncg({ path: "window.stage.other", comp: ArenaFigure, type: ArenaFigure }) otherFigure: ArenaFigure;
  @ncg("window.stage.other_name:lab") otherNameLabel: Label;
  @ncg("window.own_score:lab") ownScoreLabel: Label;
  @ncg("window.other_score:lab") otherScoreLabel: Label;
  @ncg("window.total.value:lab") total: Label;

  override onShow(_opening?: ResultOpening) {
    const { FightResult, SelfScore, EnemyScore } = arena.fightResult ?? {};
    this.victory.active = FightResult === WON_RESULT;
    if (FightResult === WON_RESULT) AudioHelper.playEffect(Const.Music.Complete);
    this.defeat.active = FightResult !== WON_RESULT;
    this.ownFigure.draw(getOwnLeader());
    this.showOpponent();
    showScoreChange(this.ownScoreLabel, Number(SelfScore) || 0);
    showScoreChange(this.otherScoreLabel, Number(EnemyScore) || 0);
    this.total.text = arena.CurrScore;
  }

  @ccg("window.details:but")
  onClickDetails() {
    const { FightResult, Statistisc, DownloadUrl } = arena.fightResult ?? {};
    const { opponent } = this;
    arena.openPvpFightDetailsWindow({
      from: PvpStatisticsScene.pvpResult,
      attack: getOwnFighter(),
      defense: opponent,
      battleURL: String(DownloadUrl ?? ""),
      result: FightResult === WON_RESULT,
      Statistisc: Statistisc as FightStatistics | undefined,
    });
  }

  @ccg("window.sure:but")
  onClickSure() {
    this.close();
  }

  /**
   * The opponent, as shown in the arena. The response to the challenge replaces missing data about an
   * opponent who has left the player's group.
   */
  private get opponent() {
    const { PlayerId = 0, NickName = "", ImgUrl = "" } = this.target;
    const entry = arena.getPlayerInfoById(PlayerId);
    return entry ? toFighter(entry) : { ID: PlayerId, NickName, url: ImgUrl, headframe: "" };
  }

  private get target(): Partial<FieldLineupInfo> {
    return (arena.fightResult?.TargetInfo ?? {}) as Partial<FieldLineupInfo>;
  }

  private showOpponent() {
    const { PlayerId = 0, LineupGloopIds = [] } = this.target;
    const entry = arena.getPlayerInfoById(PlayerId);
    if (entry) void this.otherFigure.show(entry);
    else this.otherFigure.draw({ roleId: LineupGloopIds[0] });
    const { ID = 0, NickName } = this.opponent;
    showFighterName(this.otherNameLabel, { ID, Name: NickName });
  }
}

function showScoreChange(label: Label, change: number) {
  label.text = change > 0 ? `+${change}` : `${change}`;
}
