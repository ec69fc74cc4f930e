import { component } from "#engine/component";
import type { GameGuild } from "#scripts/entity/guild_records";
import { GuildInfoWindow } from "./guild_info_window";

/** Details of a guild, opened from the rankings. */
@component("guild_rank_details_window")
export class GuildRankDetailsWindow extends GuildInfoWindow {
  static readonly resPath = "prefab/hall/guild/guild_rank_details_window";

  override onShow(guild: GameGuild) {
    this.showGuild(guild);
  }
}
