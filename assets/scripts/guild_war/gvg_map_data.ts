import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GVGMain } from "#scripts/entity/guild_war_records";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";

/** Views of the players, the cities or the guilds on the map. */
interface Views {
  initAllData(): void;
  reset(): void;
}

/** The map as sent by the battle server. */
export class WarMapData {
  /** The map's record; undefined while the player isn't on the map. */
  gvgMain?: GVGMain;

  constructor(private readonly views: readonly Views[]) {}

  init() {
    messageManager.listen(ClientProtocols.GVGBroadcast, this.onBroadcast, this);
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
    for (const view of this.views) view.initAllData();
  }

  clearLocalData() {
    for (const view of this.views) view.reset();
  }

  /** Replaces the map with a full snapshot. If that can't be read, the old map stays. */
  loadSnapshot(snapshot: SentSnapshot) {
    const main = new GameEntity.GVGMain();
    main.MsgReadFromBuffer(snapshot, true);
    this.gvgMain = main;
    this.initLocalData();
  }

  /** Called when the player leaves the map. */
  clear() {
    this.clearLocalData();
    this.gvgMain = undefined;
  }

  /** Updates the cities, players and guilds that the message contains. All others keep their state. */
  private onBroadcast({ Data }: { Data?: SentSnapshot }) {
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
