import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { GVGReportUnit } from "#scripts/entity/guild_war_result_records";
import { Const } from "#scripts/global/definitions/const2";
import { PvpStatisticsScene } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setNameText } from "#scripts/global/widgets/name_text";
import { unpack } from "#scripts/protocol/message_pack";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "./gamedata_gvg";
import { gvg_city_data } from "./gvg_city_data";
import type { WarFight, WarFighter } from "./gvg_fight_details";
import { getAvatarUrl, showAvatar } from "./war_appearance";

const ATTACKER_WON = 1;
const FAILED_TEXT = "i18n_31610007";

function createFighter(PlayerId: number): WarFighter {
  const player = GameDataGVG.getPlayerData(PlayerId);
  return { PlayerId, Name: player?.Name ?? "", head: player ? getAvatarUrl(player) : "" };
}

/** Loads a fight and shows its replay. Further taps are ignored while it loads. */
export const watchFight = (address: string) =>
  runExclusively(`watch${address}`, () =>
    GameDataGVG.replayBattleReport(address, undefined, () => GF.showTip(FAILED_TEXT)),
  );

/** A fight in the list of the war's fights, with a button to watch it. */
@component("gvg_pvp_report_cell")
export class GvgPvpReportCell extends CommonTableCell {
  @ncg("attack.head") attackerHead: Node;
  @ncg("attack.name:lab") attackerNameLabel: Label;
  @ncg("attack.won") attackerWonMark: Node;
  @ncg("defense.head") defenderHead: Node;
  @ncg("defense.name:lab") defenderNameLabel: Label;
  @ncg("defense.won") defenderWonMark: Node;
  @ncg("city:lab") cityLabel: Label;
  @ncg("time:lab") timeLabel: Label;
  private fight: GVGReportUnit;

  override updateView(_index: number, fight: GVGReportUnit) {
    this.fight = fight;
    const [attacker, defender] = [fight.AttackID, fight.DefendID].map(createFighter);
    showAvatar(this.attackerHead, attacker.head, 0.75);
    showAvatar(this.defenderHead, defender.head, 0.75);
    setNameText(this.attackerNameLabel, attacker.Name, Const.NameLimitLength);
    setNameText(this.defenderNameLabel, defender.Name, Const.NameLimitLength);
    this.attackerWonMark.active = fight.Result === ATTACKER_WON;
    this.defenderWonMark.active = fight.Result !== ATTACKER_WON;
    this.cityLabel.text = gvg_city_data.getCity(fight.CityID)?.CityName ?? "";
    const fightDate = ServerTime.getDate(
      ServerTime.nowTime().addSec(fight.Time / 1000 - ServerTime.getServerTime()),
    );
    this.timeLabel.text = TimeUtils.formatDate("hh:mm", fightDate);
  }

  @ccg("btn_watch")
  onClickWatch() {
    void watchFight(this.fight.URL);
  }

  @ccg("btn_details")
  onClickDetails() {
    const { AttackID, DefendID, URL, Result, Statistics } = this.fight;
    GameDataGVG.openGVGPVPFightDetailsWindow({
      Statistisc: Statistics?.length ? (unpack(Statistics) as WarFight["Statistisc"]) : [],
      scene: PvpStatisticsScene.gvgPvpRecord,
      battleURL: URL,
      attack: createFighter(AttackID),
      defense: createFighter(DefendID),
      result: Result === ATTACKER_WON,
    });
  }
}

/** Fights of this war, latest first. */
@component("gvg_pvp_report_window")
export class GvgPvpReportWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/report/gvg_pvp_report_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") none: Node;

  override onShow() {
    this.none.active = false;
    void GameDataGVG.c2sGVGBattleReport((report) => {
      if (!this.isAlive || !this.isShow) return;
      const fights = report.GameGVGReport.values().sort((a, b) => b.Time - a.Time);
      this.none.active = fights.length === 0;
      this.list.createCellListByData(fights);
    });
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
