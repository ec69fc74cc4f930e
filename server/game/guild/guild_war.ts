import { encodeImage } from "#scripts/entity/image_codec";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { startOf, warSetting, warTime } from "#server/gvg/settings";
import { BATTLE_PATH, ticketFor } from "#server/gvg/tickets";
import { warRoomOf } from "#server/gvg/war_room";
import { seconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { happened } from "../quest_book";
import { Code, Refusal } from "../refusal";
import { findGuild, memberIds, powerOf } from "./guild_book";
import { tellGuild } from "./guild_image";
import { signInsOf } from "./guild_sign_ins";

const { Signup, Preview, GVGEnd } = GVGTimeNodeType;

function checkGuild({ record }: Player) {
  if (record.GuildManager.GuildId <= 0) throw new Refusal(Code.NoGuild);
}

/** Whether the members of the player's guild may sign up: it needs enough people, power and sign-ins. */
function isReady({ players, record }: Player) {
  const guild = findGuild(players, record.GuildManager.GuildId);
  if (!guild) return false;
  return (
    memberIds(guild).length >= warSetting("SIGN_MEMBER_NUM") &&
    powerOf(players, guild) >= warSetting("SIGN_FP") &&
    signInsOf(guild).SignCountWeek >= warSetting("SIGN_REGISTER_NUM")
  );
}

/** The way into the guild war. Its map has a socket of its own. */
export const handlers: Handlers = {
  GVGSignUp(player) {
    checkGuild(player);
    const { startTs, endTs } = warTime(Signup);
    const room = warRoomOf(player.players);
    const isOpen = startTs <= seconds() && seconds() < endTs;
    if (!isOpen || room.hasSignedUp(player.id) || !isReady(player)) throw new Refusal(Code.WarSignUpClosed);
    room.signUp(player.id);
    happened(player.record, "gvg_sign");
    tellGuild(player.players, player.record.GuildManager.GuildId);
  },

  /** Browsers get no notifications. */
  GVGSubScribe() {},

  /** Players on the map stay there, whatever happens to them and their guild. */
  GVGEnter(player) {
    const isOpen = startOf(Preview) <= seconds() && seconds() <= startOf(GVGEnd);
    const war = isOpen ? warRoomOf(player.players).current() : undefined;
    if (!war) throw new Refusal(Code.JustEnded);
    if (!war.main.GVGPlayer.get(player.id)) throw new Refusal(Code.Locked);
    return { Data: ticketFor(player), Url: player.host + BATTLE_PATH };
  },

  /** Returns the guilds that the player's guild meets this week. */
  GVGGetEnemy({ players }) {
    const war = warRoomOf(players).current();
    if (!war) throw new Refusal(Code.NotServed);
    const { 3: guilds, 4: warId } = war.main.MsgWriteAll();
    return { Data: encodeImage({ 3: guilds, 4: warId }) };
  },

  GVGGetLastTimeRank({ players }) {
    const room = warRoomOf(players);
    // The war may have ended this very second.
    room.current();
    const { results } = room;
    if (!results) throw new Refusal(Code.NotServed);
    return { Data: results };
  },
};
