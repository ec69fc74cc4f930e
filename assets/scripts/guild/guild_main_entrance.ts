import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { HallGuildTab } from "#scripts/commons/hall/hall_slots";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GuildManager } from "./gamedata_guild";

/** Shows the guild's own icon on the hall's guild tab, or a default icon if the player has no guild. */
@component("guild_main_entrance")
export class GuildMainEntrance extends BaseComponent implements HallGuildTab {
  @ncg("icon:spr") icon: Sprite;
  @ncg("Checkmark.icon:spr") chosenIcon: Sprite;

  initGuildMainEntrance() {
    this.initParse();
    const { GUILD_INFO_INIT, GUILD_INFO_UPDATA, GUILD_PLAYER_INFO } = GameEventType;
    for (const event of [GUILD_INFO_INIT, GUILD_INFO_UPDATA, GUILD_PLAYER_INFO])
      Notifier.listen(event, this.draw, this);
    this.draw();
  }

  private draw() {
    const guild = GuildManager.isJoinGuild() ? GuildManager.gameGuildInfo : undefined;
    for (const icon of [this.icon, this.chosenIcon]) {
      if (guild) showGuildIcon(icon, guild.GuildIcon);
      else GF.setTexture(icon, "images/icon/guild");
    }
  }
}
