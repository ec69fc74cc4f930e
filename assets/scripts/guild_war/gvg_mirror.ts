import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GVGMain } from "#scripts/entity/guild_war_records";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { gvg_city_data } from "./gvg_city_data";
import { gvg_guild_data } from "./gvg_guild_data";
import { gvg_player_data } from "./gvg_player_data";
import { WarSchedule } from "./gvg_schedule";

const views = [gvg_player_data, gvg_city_data, gvg_guild_data];

/** The map as the battle server tells it. */
export abstract class WarMirror extends WarSchedule {
  /** Only while the player is on the map. */
  gvgMain?: GVGMain;

  protected initMirror() {
    messageManager.listen(ClientProtocols.GVGBroadcast, this.onBroadcast, this);
  }

  getGvgMainData() {
    return this.gvgMain;
  }

  getCityData(id: number) {
    return this.gvgMain?.GVGCity.get(id);
  }

  getPlayerData(id: number) {
    return this.gvgMain?.GVGPlayer.get(id);
  }

  getGuildData(id: number) {
    return this.gvgMain?.GVGGuild.get(id);
  }

  initLocalData() {
    for (const view of views) view.initAllData();
  }

  clearLocalData() {
    for (const view of views) view.reset();
  }

  /** Takes a whole map in; one that cannot be read leaves the old one in place. */
  protected readMap(image: unknown) {
    const main = new GameEntity.GVGMain();
    main.MsgReadFromBuffer(image, true);
    this.gvgMain = main;
    this.initLocalData();
  }

  /** Brings some cities, players and guilds; the others stay as they are. */
  private onBroadcast({ Data }: { Data?: unknown }) {
    if (!this.gvgMain || !Data) return;
    this.gvgMain.MsgReadFromBuffer(Data, true);
    const { 1: cities, 2: players, 3: guilds } = Data as Record<number, object | undefined>;
    for (const [event, records] of [
      [GameEventType.GVG_CITY_DATA_UPDATE, cities],
      [GameEventType.GVG_PLAYER_DATA_UPDATE, players],
      [GameEventType.GVG_GUILD_DATA_UPDATE, guilds],
    ] as const) {
      const ids = Object.keys(records ?? {});
      if (ids.length > 0) Notifier.trigger(event, ids);
    }
    this.initLocalData();
    Notifier.trigger(GameEventType.GVG_DATA_UPDATE);
  }
}
