import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getOwnLeader, showFighterName } from "#scripts/commons/fights/arena_players";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ArenaFigure } from "./arena_figure";
import type { OpponentChoice } from "./arena_pvp_challenge_item";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** The opponents to choose from. The selected one is shown facing the player. */
@component("arena_pvp_challenge_window")
export class ArenaPvpChallengeWindow extends PopUp {
  static readonly resPath = "prefab/hall/arena/arena_pvp_challenge_window";

  @ncg({ path: "window.stage.own", comp: ArenaFigure, type: ArenaFigure }) ownFigure: ArenaFigure;
  @ncg({ path: "window.stage.other", comp: ArenaFigure, type: ArenaFigure }) otherFigure: ArenaFigure;
  @ncg("window.stage.own_fp:lab") ownPowerLabel: Label;
  @ncg("window.stage.other_fp:lab") otherPowerLabel: Label;
  @ncg("window.stage.other_name:lab") otherNameLabel: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") none: Node;
  @ncg("window.refresh:but") refreshButton: Button;
  @ncg("window.refresh:but.face.cost") costLine: Node;
  @ncg({ path: "window.refresh:but.face.cost.costIcon:spr", type: "Sprite" }) costIcon: Sprite;
  @ncg("window.refresh:but.face.cost.cost:lab") cost: Label;
  private readonly choice: OpponentChoice = { chosenId: 0, choose: (id) => this.choose(id) };

  override onLoad() {
    super.onLoad();
    this.list.setParams(this.choice);
    const { ARENA_PVP_CHALLENGE_UPDATE, ARENA_PVP_INFO, ARENA_PVP_REDPOINT_UPDATE } = GameEventType;
    for (const event of [ARENA_PVP_CHALLENGE_UPDATE, ARENA_PVP_INFO])
      Notifier.listen(event, this.refresh, this);
    Notifier.listen(ARENA_PVP_REDPOINT_UPDATE, this.onCounted, this);
  }

  override onShow() {
    this.ownFigure.draw(getOwnLeader());
    this.ownPowerLabel.text = Util.formatNumber(GameDataPlayer.getFP());
    GF.setTexture(this.costIcon, GF.getLocalItemPath(arena.RefreshListItemInfo.itemId));
    this.refresh();
  }

  @ccg("window.refresh:but")
  onClickRefresh() {
    // Sell no new opponents at night, because the daily reset may remove them before the next fight.
    if (!arena.isCanChallengeTime()) return GF.showTip("i18n_814");
    const cost = arena.getRefreshCost();
    if (cost === undefined) return GF.showTip("i18n_31460018");
    if (arena.RefreshListItemInfo.count < cost) return GF.showTip("i18n_729");
    void arena.c2sRefreshArenaList();
  }

  private refresh() {
    const ids = arena.getChallengeList();
    this.none.active = ids.length === 0;
    if (!ids.includes(this.choice.chosenId)) this.choice.chosenId = ids[0] ?? 0;
    this.list.createCellListByData(ids, true);
    this.showChosenOpponent();
    this.showCost();
  }

  private choose(id: number) {
    if (id === this.choice.chosenId) return;
    this.choice.chosenId = id;
    this.list.refreshCells();
    this.showChosenOpponent();
  }

  private showChosenOpponent() {
    const opponent = arena.getCommonRankScoreByKey(this.choice.chosenId);
    void this.otherFigure.show(opponent);
    for (const { node } of [this.otherPowerLabel, this.otherNameLabel]) node.active = opponent !== undefined;
    if (!opponent) return;
    this.otherPowerLabel.text = Util.formatNumber(opponent.fp);
    showFighterName(this.otherNameLabel, opponent);
  }

  private onCounted() {
    this.showCost();
    this.list.refreshCells();
  }

  private showCost() {
    const cost = arena.getRefreshCost();
    this.costIcon.node.active = this.refreshButton.pays = Boolean(cost);
    this.cost.text = cost === 0 ? "i18n_325" : (cost ?? "0");
  }
}
