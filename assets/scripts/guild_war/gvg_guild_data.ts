import type { GameGVGGuild } from "#scripts/entity/guild_war_records";
import { getWar, gvg_data_prop, ViewMap } from "./gvg_data_prop";
import { gvg_player_data } from "./gvg_player_data";

export class gvg_guild_data extends gvg_data_prop<GameGVGGuild> {
  private static readonly guilds = new ViewMap((id) => new gvg_guild_data(id));

  constructor(readonly guildId: number) {
    super();
  }

  static initAllData() {
    gvg_guild_data.guilds.createMissingEntries(getWar().getGvgMainData()?.GVGGuild.keys());
  }

  static reset() {
    gvg_guild_data.guilds.clear();
  }

  static getGuild(id: number) {
    return gvg_guild_data.guilds.getOrCreate(id);
  }

  static getSelfGuild() {
    return gvg_guild_data.getGuild(gvg_player_data.getSelfPlayer().GuildId);
  }

  override getData() {
    return getWar().getGuildData(this.guildId);
  }
}
