import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { getPhaseStart, getPhaseTime, getWarSetting } from "#server/gvg/settings";
import { BATTLE_PATH, getTicket } from "#server/gvg/tickets";
import { getWarRoom } from "#server/gvg/war_room";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError } from "../request_error";
import { pushGuildChanges } from "./guild_changes";
import { countSignIns } from "./guild_sign_ins";
import { findGuild, getGuildPower, getMemberIds } from "./guild_store";

const { Signup, Preview, GVGEnd } = GVGTimeNodeType;

function checkHasGuild({ record }: Player) {
  if (record.GuildManager.GuildId <= 0) throw new RequestError(Code.NoGuild);
}

/** Whether the members of the player's guild may sign up: it needs enough people, power and sign-ins. */
function canSignUp({ players, record }: Player) {
  const guild = findGuild(players, record.GuildManager.GuildId);
  if (!guild) return false;
  return (
    getMemberIds(guild).length >= getWarSetting("SIGN_MEMBER_NUM") &&
    getGuildPower(players, guild) >= getWarSetting("SIGN_FP") &&
    countSignIns(guild).SignCountWeek >= getWarSetting("SIGN_REGISTER_NUM")
  );
}

/** Handlers for signing up for the guild war and entering it. The war's map has a socket of its own. */
export const handlers: Handlers = {
  GVGSignUp(player) {
    checkHasGuild(player);
    const { startTs, endTs } = getPhaseTime(Signup);
    const warRoom = getWarRoom(player.players);
    const isOpen = startTs <= getNowInSeconds() && getNowInSeconds() < endTs;
    if (!isOpen || warRoom.hasSignedUp(player.id) || !canSignUp(player))
      throw new RequestError(Code.WarSignUpClosed);
    warRoom.signUp(player.id);
    advanceQuests(player.record, "gvg_sign");
    pushGuildChanges(player.players, player.record.GuildManager.GuildId);
  },

  /** Does nothing, because browsers get no notifications. */
  GVGSubScribe() {},

  /**
   * Enters the war's map. Players with an army on the map may enter even if they have left their guild since,
   * or if it was closed.
   */
  GVGEnter(player) {
    const isOpen = getPhaseStart(Preview) <= getNowInSeconds() && getNowInSeconds() <= getPhaseStart(GVGEnd);
    const war = isOpen ? getWarRoom(player.players).getCurrentWar() : undefined;
    if (!war) throw new RequestError(Code.JustEnded);
    if (!war.main.GVGPlayer.get(player.id)) throw new RequestError(Code.Locked);
    return { Data: getTicket(player), Url: player.host + BATTLE_PATH };
  },

  /** Returns the guilds that take part in this week's war. */
  GVGGetEnemy({ players }) {
    const war = getWarRoom(players).getCurrentWar();
    if (!war) throw new RequestError(Code.NotServed);
    const { 3: guilds, 4: warId } = war.main.MsgWriteAll();
    return { Data: encodeSnapshot({ 3: guilds, 4: warId }) };
  },

  GVGGetLastTimeRank({ players }) {
    const warRoom = getWarRoom(players);
    // Update the room, because the war may have ended this very second.
    warRoom.getCurrentWar();
    const { results } = warRoom;
    if (!results) throw new RequestError(Code.NotServed);
    return { Data: results };
  },
};
