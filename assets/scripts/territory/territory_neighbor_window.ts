import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { TerritoryManager } from "./gamedata_territory";
import { decodeMembers } from "./territory_lands";
import type { Neighbor } from "./territory_neighbor_item";
import "./territory_neighbor_item";

enum Tab {
  People = 1,
  Guild = 2,
  Ranking = 3,
}

/** Seconds until all toggles of a filter have changed. */
const TOGGLE_DELAY_SECONDS = 0.1;

const TABS = [Tab.People, Tab.Guild, Tab.Ranking].map((tab) => `toggleGroup.Toggle${tab}`);
const FILTERS = [0, 1, 2, 3].map((type) => `filterbg.filter.Toggle${type}`);

/**
 * Lists camps that the player can visit. During a visit from here, the buttons to the previous and the next
 * camp go through the list as it was last shown.
 */
@component("territory_neighbor_window")
export class TerritoryNeighborWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_neighbor_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ path: "common_table_view", type: "common_table_view" }) table: CommonTableView;
  @ncg("none") none: Node;
  @ncg({ path: "toggleGroup", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg({ path: "filterbg.filter", type: "ToggleContainer" }) filter: ToggleContainer;
  private tab = Tab.People;
  private lists: Partial<Record<Tab, Neighbor[]>> = {};

  override onShow() {
    this.getShowList();
  }

  @ccg(TABS.map((node) => ({ node, check: true })))
  onChooseTab() {
    const tab: Tab = this.tabs.index + 1;
    if (tab === this.tab || !(tab in Tab)) return;
    this.tab = tab;
    if (this.lists[tab]) this.initShowListData();
    else this.getShowList();
  }

  @ccg(FILTERS.map((node) => ({ node, check: true })))
  onChooseFilter() {
    // Refresh only once, although two toggles change.
    this.scheduleOnce(this.initShowListData, TOGGLE_DELAY_SECONDS);
  }

  @ccg("close")
  onClickClose() {
    this.close();
  }

  private async getShowList() {
    const { tab } = this;
    // Add one, because the server's first list contains the vassals.
    const { Code, Data } = await sendRequestWithRetry("DomainQueryList", { Type: tab + 1 });
    if (Code || !this.isAlive) return;
    const members = decodeMembers(Data).filter(({ BBQ }) => BBQ.State > BBQ_state.uninit);
    this.lists[tab] = members.map((member, index) =>
      Object.assign(member, { Rank: tab === Tab.Ranking ? index + 1 : 0 }),
    );
    this.initShowListData();
  }

  private initShowListData() {
    const type = Math.max(0, this.filter.index);
    const shown = this.lists[this.tab]?.filter(({ BBQ }) => !type || BBQ.Type === type) ?? [];
    TerritoryManager.showNeighborList = shown;
    this.none.active = shown.length === 0;
    this.table.createCellListByData(shown);
  }
}
