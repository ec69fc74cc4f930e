import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { RegServerUint } from "#scripts/entity/server_records";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { saveDrafts } from "#scripts/global/windows/drafts";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { ConfigLoad } from "./config_load";

/** Region that is shown before all others. Contains the servers where the player has characters. */
const RECENT_REGION = { ID: 0, Name: "i18n_1157" };

const DEFAULT_REGION_SIZE = 20;

/** Storage key for the images that the player's fights need. They differ between servers. */
const PLAYER_ASSETS_KEY = "PlayerAssetsKey";

/** The game servers by region, and the player's characters on them. */
export class GameDataServerClass {
  /** Number of the newest server. */
  curOpenServerId = 0;
  /** Servers on which the account has a character, by number. */
  serverMap = createServerMap();
  /** Servers on which the account has a character, the one played last first. */
  serverList: RegServerUint[] = [];
  /** Region selected in the server windows; -1: none yet. */
  selectRegionId = -1;

  init() {
    messageManager.listen(ClientProtocols.MultiServerList, this.onServerList, this);
    messageManager.listen(ClientProtocols.MultiServerSwitch, this.onSwitch, this);
    Notifier.listen(GameEventType.SERVER_SWITCHED, this.onSwitchedByServer, this);
  }

  getServerCountPerRegion() {
    const defaultCount = ConfigLoad.MultiServerLogicConfigData?.getField(1, "ServerCountPerPartition");
    return Number(SystemInfo.serverCountPerRegion) || defaultCount || DEFAULT_REGION_SIZE;
  }

  /** Returns `RECENT_REGION`, followed by the other regions, newest first. */
  getRegionList() {
    const count = Math.ceil(this.curOpenServerId / this.getServerCountPerRegion());
    const regions = ConfigLoad.MultiServerPartitionConfigData?.getArray() ?? [];
    return [RECENT_REGION, ...regions.slice(0, count).reverse()];
  }

  /**
   * Returns the servers of a region, newest first. For `RECENT_REGION`, returns those where the player has
   * characters, the one played last first.
   */
  getRegionServerList(regionId: number): Pick<RegServerUint, "ServerId">[] {
    if (regionId === RECENT_REGION.ID) return this.serverList;
    const size = this.getServerCountPerRegion();
    const servers: { ServerId: number }[] = [];
    const last = Math.min(regionId * size, this.curOpenServerId);
    for (let ServerId = last; ServerId > (regionId - 1) * size; ServerId--) servers.push({ ServerId });
    return servers;
  }

  /** Returns the player's character on a server; undefined if there is none. */
  getServer(serverId: number): RegServerUint | undefined {
    return this.serverMap.get(serverId);
  }

  /**
   * Updates the list of servers. A refused request has no new data, but callers waiting for the list have to
   * continue.
   */
  private onServerList(response?: ResponseFields<typeof ClientProtocols.MultiServerList>) {
    if (!response) return;
    this.curOpenServerId = response.CurOpenServerId ?? this.curOpenServerId;
    if (response.ServerList) {
      this.serverMap = createServerMap();
      this.serverMap.MsgReadFromBuffer(response.ServerList);
      this.serverList = this.serverMap.values().sort((a, b) => b.PlayerLastLoginTime - a.PlayerLastLoginTime);
    }
    Notifier.trigger(GameEventType.SERVER_LIST);
  }

  /** Asks the player to restart the game after they have chosen another server. */
  private onSwitch(response?: { Code?: number }) {
    if (response?.Code === 0) askForRestart(() => core.Device.restartMiniProgram());
  }

  /**
   * Asks the player to restart the game after they were moved to another server, and therefore logged out.
   */
  private onSwitchedByServer() {
    askForRestart(() => {
      saveDrafts();
      if (!SystemInfo.serverPlayerAssetsKeyFlag) core.Storage.setItem(PLAYER_ASSETS_KEY, "");
      if (SystemInfo.multiServerExit) core.Device.restartOrExitMiniProgram();
      else core.Device.restartMiniProgram();
    });
  }
}

const createServerMap = () => new GameObjectMap<RegServerUint>(GameEntity.RegServerUint);

function askForRestart(okCallback: () => void) {
  const texts = { title: "i18n_1155", content: "i18n_1156" };
  openWindow("server_confirm_window", { showCancel: false, showBlock: true, ...texts, okCallback });
}

export const GameDataServer = new GameDataServerClass();

bus.setModule("gamedata_server", GameDataServer);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_server: GameDataServerClass;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig {
    /** Number of servers per region. Overrides the tables. */
    serverCountPerRegion?: number;
    /** Whether to keep the list of images for fights when the server changes. */
    serverPlayerAssetsKeyFlag?: boolean | number;
  }
}
