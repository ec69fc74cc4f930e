import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { ArenaEntry } from "#scripts/commons/fights/arena_lists";
import { showFighterAvatar, showFighterName } from "#scripts/commons/fights/arena_players";
import type { FightStatistics } from "#scripts/commons/fights/fight_details";
import type { GameArenaRecord } from "#scripts/entity/contest_records";
import { ATTACKER_CORP } from "#scripts/game_data/rules/arena_rules";
import { PvpStatisticsScene } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { unpack } from "#scripts/protocol/message_pack";
import { getOwnFighter, toFighter } from "./fighters";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

const WON_COLOR = "#39E005";
const LOST_COLOR = "#F72025";

/** One of the player's fights, with the opponent and the result. */
@component("arena_pvp_record_item")
export class ArenaPvpRecordItem extends CommonTableCell {
  @ncg("attack") attack: Node;
  @ncg("defence") defense: Node;
  @ncg("head") head: Node;
  @ncg("score:lab") scoreLabel: Label;
  @ncg("name:lab") nameLabel: Label;
  @ncg("fp:lab") fp: Label;
  @ncg("time:lab") timeLabel: Label;
  @ncg("btn_revenge") revenge: Node;
  @ncg("btn_details") details: Node;
  private key = 0;
  private record: GameArenaRecord;
  private opponent: ArenaEntry;

  override updateView(_index: number, key: number) {
    const record = arena.getRecord(key);
    const opponent = record && arena.getPlayerInfoById(record.TargetId);
    if (!record || !opponent) return;
    this.key = key;
    this.record = record;
    this.opponent = opponent;
    const { Score, Corp, RevengeFlag } = record;
    showFighterName(this.nameLabel, opponent);
    this.fp.text = Util.formatNumber(opponent.fp);
    this.scoreLabel.text = Score > 0 ? `+${Score}` : `${Score}`;
    this.scoreLabel.color = Score > 0 ? WON_COLOR : LOST_COLOR;
    this.timeLabel.text = formatTimeAgo(ServerTime.getServerTime() - key);
    this.attack.active = Corp === ATTACKER_CORP;
    this.defense.active = Corp !== ATTACKER_CORP;
    this.revenge.active = RevengeFlag === 0 && Score < 0;
    showFighterAvatar(this.head, opponent, 0.9);
  }

  @ccg("btn_revenge")
  onBtnRevenge() {
    if (!arena.isCanChallengeTime()) return GF.showTip("i18n_814");
    void arena.c2sChallengeTarget({ RevengeRecordId: this.key, TargetPlayerId: 0 }, () => {
      arena.enterPvpFightView = "arena_pvp_record_window";
    });
  }

  @ccg("btn_details")
  onBtnDetails() {
    const { Corp, Score, BattleURL, Statistics } = this.record;
    const isAttacker = Corp === ATTACKER_CORP;
    const fighter = getOwnFighter();
    const other = toFighter(this.opponent);
    arena.openPvpFightDetailsWindow({
      // Show the same details as for a fight in the guild war.
      from: PvpStatisticsScene.gvgPvpRecord,
      attack: isAttacker ? fighter : other,
      defense: isAttacker ? other : fighter,
      battleURL: BattleURL,
      result: isAttacker ? Score > 0 : Score < 0,
      Statistisc: Statistics?.length ? (unpack(Statistics) as FightStatistics) : undefined,
    });
  }
}

function formatTimeAgo(seconds: number) {
  const minutes = Math.max(1, Math.floor(seconds / 60));
  if (minutes < 60) return `${minutes}i18n_12051`;
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? `${hours}i18n_12052` : `${Math.floor(hours / 24)}i18n_12053`;
}
