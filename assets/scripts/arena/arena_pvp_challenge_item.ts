import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { ArenaEntry } from "#scripts/commons/fights/arena_lists";
import { showFighterAvatar, showFighterName } from "#scripts/commons/fights/arena_players";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** The selected opponent, which the list shares with its cells. */
export interface OpponentChoice {
  chosenId: number;
  choose(playerId: number): void;
}

/** An opponent in the list from which the player chooses one. */
@component("arena_challenge_item")
export class ArenaPvpChallengeItem extends CommonTableCell {
  @ncg("head") head: Node;
  @ncg("score:lab") scoreLabel: Label;
  @ncg("name:lab") nameLabel: Label;
  @ncg("fp:lab") fp: Label;
  @ncg("btn.free") free: Node;
  @ncg("btn.layout") ticket: Node;
  @ncg("btn.layout.expend:lab") costLabel: Label;
  /** Shown if the player is stronger than this opponent. */
  @ncg("heigh_icon") stronger: Node;
  @ncg("low_icon") weaker: Node;
  @ncg("eq_icon") equalIcon: Node;
  @ncg("chosen") chosenMark: Node;
  private entry: ArenaEntry;
  private choice: OpponentChoice | undefined = undefined;

  override updateView(_index: number, playerId: number, list?: CommonTableView) {
    const entry = arena.getCommonRankScoreByKey(playerId);
    if (!entry) return;
    this.entry = entry;
    this.choice = list?.getParams() as OpponentChoice | undefined;
    this.chosenMark.active = this.choice?.chosenId === playerId;
    showFighterName(this.nameLabel, entry);
    this.scoreLabel.text = `${entry.Score}`;
    this.fp.text = Util.formatNumber(entry.fp);
    const ownPower = GameDataPlayer.getFP();
    this.stronger.active = entry.fp < ownPower;
    this.weaker.active = entry.fp > ownPower;
    this.equalIcon.active = entry.fp === ownPower;
    this.free.active = arena.isHaveFreeFIghtTimes();
    this.ticket.active = !this.free.active;
    this.costLabel.text = arena.costItemInfo[1];
    showFighterAvatar(this.head, entry, 0.8);
  }

  @ccg("row")
  onChoose() {
    this.choice?.choose(this.entry.ID);
  }

  @ccg("btn")
  onClick() {
    if (!arena.isCanChallengeTime()) return GF.showTip("i18n_814");
    void arena.c2sChallengeTarget({ TargetPlayerId: this.entry.ID, RevengeRecordId: 0 });
  }
}
