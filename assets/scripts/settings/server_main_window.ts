import { component } from "#engine/component";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { sendMessage } from "#scripts/protocol/send_message";
import "./server_group_item";
import "./server_item";

/** All game servers by region, with the player's character on each. */
@component("server_main_window")
export class ServerMainWindow extends PopUp {
  static readonly resPath = "prefab/launch/server_main_window";

  override mask = BACKDROP_OPACITY;

  @ncg({ path: "window.regions.list", type: "common_table_view" }) regions: CommonTableView;
  @ncg({ path: "window.servers.list", type: "common_table_view" }) servers: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SERVER_LIST, this.onServerList, this);
    // Load the servers again after a login, because a request on the old connection never gets a response.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onShow, this);
  }

  override onShow() {
    sendMessage("MultiServerList", { UserId: core.UserInfo.userId });
  }

  /** Called by the cells of the regions. */
  selectRegion(id: number) {
    if (id === GameDataServer.selectRegionId) return;
    GameDataServer.selectRegionId = id;
    this.regions.refreshCells();
    this.showServers();
  }

  private onServerList() {
    const regions = GameDataServer.getRegionList();
    const isKnown = regions.some(({ ID }) => ID === GameDataServer.selectRegionId);
    // Start with the player's recent servers. Players without a character start with the newest region.
    const [recent, newest = recent] = regions;
    if (!isKnown) GameDataServer.selectRegionId = (GameDataServer.serverList.length > 0 ? recent : newest).ID;
    this.regions.setParams((id: number) => this.selectRegion(id));
    this.regions.createCellListByData(regions);
    this.showServers();
  }

  private showServers() {
    this.servers.createCellListByData(GameDataServer.getRegionServerList(GameDataServer.selectRegionId));
  }
}
