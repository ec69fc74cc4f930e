import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import type { CropLog } from "./farm/farm_events";
import { decodeFarm, GameDataFarm } from "./farm/gamedata_farm";
import { isThankDue } from "./farm/territory_farm_log_item_content";
import { TerritoryManager } from "./gamedata_territory";
import type { MarkReportRead } from "./territory_battle_report_item";
import { TerritoryFight } from "./territory_const";
import { decodeReports, outcomesByReportType, type Report } from "./territory_reports";
import "./territory_battle_report_item";

enum Tab {
  Farm = 0,
  Camp = 1,
  BBQ = 2,
}

const TABS = [1, 2, 3].map((index) => `toggleGroup.Toggle${index}`);

const getTab = ({ Type }: Report) =>
  outcomesByReportType[Type]?.fightType === TerritoryFight.BBQ ? Tab.BBQ : Tab.Camp;

/** List cell with an entry of the farm's log. */
@component("territory_farm_log_item")
export class TerritoryFarmLogItem extends CommonTableCell {
  override readonly item_name = "territory_farm_log_item_content";
}

/**
 * Shows the log of the player's farm, and reports on other players' actions against the player, their
 * barbecues and their vassals.
 */
@component("territory_battle_report_window")
export class TerritoryReportsWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_battle_report_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ path: "toggleGroup", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "farm_list", type: "common_table_view" }) farmList: CommonTableView;
  @ncg("none") none: Node;
  @ncg({ path: "btn_delete", type: "Button" }) deleteButton: Button;
  @ncg({ path: "btn_read", type: "Button" }) readButton: Button;
  @ncg("btn_thank") thankButton: Node;
  private reports: Report[] = [];
  private logs: CropLog[] = [];

  override onLoad() {
    super.onLoad();
    this.list.setParams(this.markReportRead);
    Notifier.listen(GameEventType.FARM_CROP_THANK_UPDATE, this.onThanked, this);
  }

  override async onShow() {
    this.updateThankButton();
    const [reports, land] = await Promise.all([
      sendRequestWithRetry("DomainQueryReports"),
      sendRequestWithRetry("DomainQueryMain"),
    ]);
    if (!this.isAlive) return;
    if (!reports.Code) this.reports = decodeReports(reports.Data);
    if (!land.Code && land.FarmData) this.logs = decodeFarm(land.FarmData).LogMgr.values().reverse();
    const latest = this.reports.find(({ Read }) => !Read);
    if (latest) this.tabs.index = getTab(latest);
    this.refresh();
  }

  @ccg(TABS.map((node) => ({ node, check: true })))
  onChooseTab() {
    // Refresh only once, although two toggles change.
    this.scheduleOnce(this.refresh);
  }

  @ccg("btn_delete")
  async onClickDelete() {
    const response = await sendRequestOnce("DomainReportDel", { ReportId: 0 });
    if (response?.Code === 0) this.storeReports(response.Data);
  }

  @ccg("btn_read")
  onClickReadAll() {
    this.markReportRead(0);
  }

  @ccg("btn_thank")
  onClickThankAll() {
    GameDataFarm.requestThank(0);
  }

  @ccg("close")
  onClickClose() {
    this.close();
  }

  /** Marks a report as read, or all reports if the ID is 0. */
  private readonly markReportRead: MarkReportRead = async (ReportId) => {
    const response = await sendRequestOnce("DomainReportRead", { ReportId });
    if (response?.Code !== 0) return undefined;
    const reports = this.storeReports(response.Data);
    if (reports.every(({ Read }) => Read)) TerritoryManager.reportRed = false;
    Notifier.trigger(GameEventType.TERRITORY_REPORT_READ);
    return reports.find(({ ID }) => ID === ReportId);
  };

  private storeReports(snapshot: SentSnapshot) {
    this.reports = decodeReports(snapshot);
    if (this.isAlive) this.refresh();
    return this.reports;
  }

  private onThanked({ thankedList }: { thankedList: readonly number[] }) {
    for (const log of this.logs) if (thankedList.includes(log.LogId)) log.ThankState = 1;
    this.updateThankButton();
  }

  private updateThankButton() {
    GF.setNodeGray(this.thankButton, !this.logs.some(isThankDue), true);
  }

  private refresh() {
    const tab = this.tabs.index;
    const isFarm = tab === Tab.Farm;
    const shownReports = this.reports.filter((report) => getTab(report) === tab);
    this.farmList.node.active = this.thankButton.active = isFarm;
    this.list.node.active = this.deleteButton.node.active = this.readButton.node.active = !isFarm;
    const unread = this.reports.filter(({ Read }) => !Read).length;
    setButtonReady(this.deleteButton, unread < this.reports.length, "red");
    setButtonReady(this.readButton, unread > 0);
    this.updateThankButton();
    this.none.active = (isFarm ? this.logs : shownReports).length === 0;
    if (isFarm) this.farmList.createCellListByData(this.logs.map((itemData) => [{ itemData }]));
    else this.list.createCellListByData(shownReports, true);
  }
}
