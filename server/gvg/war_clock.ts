import { clock } from "#engine/clock";
import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { getNowInSeconds } from "#server/game/days";
import { addMember } from "#server/game/guild/guild_members";
import { editGuild, getGuilds } from "#server/game/guild/guild_store";
import type { Player } from "#server/game/player";
import { Code, RequestError } from "#server/game/request_error";
import { getPhaseStart } from "./settings";
import { getWarRoom } from "./war_room";

/**
 * For developers: moves the server's clock forward to a phase of the guild war. If necessary, adds the player
 * to a guild and to the war. Everything else that depends on the time moves on as well, until the server
 * restarts.
 */
export function skipToPhase(player: Player, phaseName: string) {
  const phase = Object.entries(GVGTimeNodeType).find(
    ([name]) => name.toLowerCase() === phaseName.toLowerCase(),
  );
  if (!phase || typeof phase[1] === "string") throw new RequestError(Code.IllegalParameter);
  const phaseStart = getPhaseStart(phase[1]) + 1;
  moveClock(
    phaseStart >= getNowInSeconds()
      ? phaseStart - getNowInSeconds()
      : phaseStart + TIME_ONE_WEEK_SEC - getNowInSeconds(),
  );
  joinAnyGuild(player);
  if (phase[1] === GVGTimeNodeType.Signup) return;
  const warRoom = getWarRoom(player.players);
  const isFighting = warRoom.getCurrentWar()?.main.GVGPlayer.get(player.id) !== undefined;
  if (isFighting || phase[1] === GVGTimeNodeType.GVGEnd) return;
  warRoom.resetWar();
  warRoom.signUp(player.id);
}

function moveClock(secondsForward: number) {
  const before = clock.now;
  clock.now = () => before() + 1000 * secondsForward;
}

function joinAnyGuild({ id, players, record }: Player) {
  if (record.GuildManager.GuildId > 0) return;
  const guild = editGuild(players, getGuilds(players)[0].id);
  if (guild) addMember(players, guild, id);
}
