import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { GVGState } from "#scripts/entity/server_constants";
import { hasHomeIn } from "#scripts/game_data/rules/guild_war_rules";
import { getOwnId, getWar } from "../gvg_data_prop";
import { gvg_guild_data } from "../gvg_guild_data";
import { gvg_player_data } from "../gvg_player_data";

const { DIE, Relive } = GVGState;
/** Duration of fading in and of fading out, in seconds. */
const FADE_SECONDS = 0.8;

/** Blinks while enemies are in the home of the player's guild, or on their way there. */
export class HomeAlarm {
  private readonly _stayPlayers = new Set<number>();

  constructor(private readonly light: Node) {}

  onStateChange(playerId: number) {
    const map = getWar().getGvgMainData();
    const guild = gvg_guild_data.getSelfGuild().getData();
    // Contrary to its name, `Alive` is 1 for a defeated guild, which has no home.
    if (!map || !guild || guild.Alive) return this._stayPlayers.clear();
    const player = gvg_player_data.getPlayer(playerId);
    const isAtHome = player.getData()?.StayCityId === guild.HomeId;
    if (!isAtHome || player.State === DIE || player.State === Relive) this._stayPlayers.delete(playerId);
    else if (playerId !== getOwnId() && !hasHomeIn(map, player.GuildId, guild.HomeId))
      this._stayPlayers.add(playerId);
  }

  refresh() {
    const { light, _stayPlayers } = this;
    // Check all players again, because a sleeping phone misses when enemies leave.
    for (const playerId of _stayPlayers) this.onStateChange(playerId);
    if (light.active === _stayPlayers.size > 0) return;
    light.active = _stayPlayers.size > 0;
    light.opacity = 0;
    tweens.stopTarget(light);
    if (!light.active) return;
    const blink = tween(light).to(FADE_SECONDS, { opacity: 255 }).to(FADE_SECONDS, { opacity: 0 });
    tween(light).forever(blink).start();
  }
}
