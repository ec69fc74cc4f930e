import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { I18N } from "#scripts/client_core/texts/i18n";
import { fillPlaceholders } from "#scripts/client_core/texts/i18n_text";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { GameDataFarm } from "./farm/gamedata_farm";
import { TerritoryManager } from "./gamedata_territory";
import { drawAvatar } from "./territory_avatars";
import { outcomesByReportType, type Report, watchReport } from "./territory_reports";

/** Marks a report as read, and returns its updated version. */
export type MarkReportRead = (id: number) => Promise<Report | undefined>;

/** A report on what another player did. The fight can be watched, and the other player can be visited. */
@component("territory_battle_report_item")
export class TerritoryBattleReportItem extends BaseComponent {
  @ncg("head") avatar: Node;
  @ncg("text:lab") sentenceLabel: Label;
  @ncg("time:lab") time: Label;
  @ncg("won") wonMark: Node;
  @ncg("lost") lostMark: Node;
  @ncg("redpoint") newMark: Node;
  @ncg("btn_watch") watchButton: Node;
  private report: Report;
  private markRead: MarkReportRead;

  updateView(_index: number, report: Report, list: CommonTableView) {
    this.report = report;
    this.markRead = list.getParams() as MarkReportRead;
    const { text = "", isWon = false } = outcomesByReportType[report.Type] ?? {};
    drawAvatar(this.avatar, report);
    this.sentenceLabel.notI18n$ = true;
    this.sentenceLabel.text = fillPlaceholders(I18N.getCfgString(text), [getNameForSentence(report.Name)]);
    this.time.text = GameDataFarm.getTimeStr(report.ReportTime);
    this.wonMark.active = isWon;
    this.lostMark.active = !isWon;
    this.newMark.active = !report.Read;
    // Without a line-up, there was no fight or its replay is no longer stored.
    this.watchButton.active = report.GloopIds.size > 0;
  }

  @ccg("back")
  onClick() {
    if (!this.report.Read) this.markRead(this.report.ID);
  }

  @ccg("btn_watch")
  async onClickWatch() {
    const report = await this.markRead(this.report.ID);
    if (report?.Content) watchReport(report);
  }

  @ccg("btn_go")
  onClickGo() {
    this.onClick();
    TerritoryManager.gotoOtherTerritory(this.report.PlayerUid);
  }
}
