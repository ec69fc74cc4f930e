import { vi } from "vitest";
import { clock } from "#engine/clock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataGVG } from "#scripts/guild_war/gamedata_gvg";
import { gvg_player_data } from "#scripts/guild_war/gvg_player_data";
import { getNowInSeconds } from "#server/game/days";
import { addMember } from "#server/game/guild/guild_members";
import { createGuild } from "#server/game/guild/guild_store";
import { getPhaseStart } from "#server/gvg/settings";
import { WarRobots } from "#server/gvg/war_robots";
import { getWarRoom } from "#server/gvg/war_room";
import { clock as device } from "../client_core/scripted_connections";
import type { OpenGame } from "../support/open_game";
import { playUnlockedGame } from "../support/real_services";
import { startBattleServer } from "./battle_connection";

/** Moves all clocks forward to a phase, and `secondsIntoPhase` seconds into it. */
export function goToPhase(phase: GVGTimeNodeType, secondsIntoPhase = 1) {
  const secondsLeft = getPhaseStart(phase) + secondsIntoPhase - getNowInSeconds();
  device.shiftWallClock(1000 * (secondsLeft >= 0 ? secondsLeft : secondsLeft + TIME_ONE_WEEK_SEC));
  ServerTime.setime(clock.now());
}

// Disable the inhabitants. The battle server moves them on a real timer, so the result would depend on the
// machine's speed.
WarRobots.prototype.act = () => {};

export const getOwnPlayer = () => gvg_player_data.getSelfPlayer();

/** Starts the game with a player whose guild has signed up for this week's war. */
export async function startWarGame(game: OpenGame) {
  // Use an early stage, because later ones open an offer, and the sign-up waits until it is closed.
  const { player, services } = await playUnlockedGame(game, 220101011);
  const battle = startBattleServer(services.service);
  player.record.StringPropMgr.nick = "i18n_27";
  const guild = createGuild(services.players, { icon: 1, joinType: 1, joinCondition: 1, founder: player.id });
  addMember(services.players, guild, player.id);
  goToPhase(GVGTimeNodeType.Signup);
  const getRoom = () => getWarRoom(services.players);
  getRoom().signUp(player.id);
  services.service.settleOnlinePlayers();
  await game.play(3);

  const openMap = async () => {
    const entered = vi.fn();
    void GameDataGVG.fetchEnterData(entered);
    await game.play(0.3);
    return entered;
  };
  const closeMap = async (wait = 1) => {
    Notifier.trigger(GameEventType.GVG_EXIT_GVG);
    await game.play(wait);
  };
  /** Lets the game run for a moment, so that the response can arrive. */
  const waitForResponse = async <Answer>(response: Promise<Answer>) => {
    await game.play(0.2);
    return response;
  };
  return { player, services, battle, getRoom, openMap, closeMap, waitForResponse };
}

export type WarGame = Awaited<ReturnType<typeof startWarGame>>;
