import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { GuildPosition, GuildSetting, joinConditions } from "#scripts/game_data/rules/guild_rules";
import { seconds } from "../days";
import { crowdsLast, farthestFirst } from "../housemates";
import { isInhabitant, peopleOf } from "../inhabitants/people";
import { sendMail } from "../mail";
import type { Players } from "../players";
import { setting, tables } from "../tables";
import { type Guild, isFull, memberIds, openGuild, presidentOf, tellNews } from "./guild_book";

/* Coming and going: the guild's list and the player's own record always change together. */

/** With a place for the name. */
export const GuildNewsText = {
  joined: "i18n_31710001",
  left: "i18n_31710002",
  sentAway: "i18n_31710003",
  leads: "i18n_31710004",
  bossBeaten: "i18n_31710005",
  renamed: "i18n_31710006",
} as const;

/** "Somebody else has your place in the guild." */
const PLACE_GIVEN_UP = 14;
/** What whoever is here reads at once, for those who are away. */
const FAREWELLS: Partial<Record<GuildSetting, number>> = {
  [GuildSetting.WaitAfterExpulsion]: 15,
  [GuildSetting.WaitAfterClosing]: 16,
};

export const nameOf = (players: Players, id: number) => peopleOf(players).find(id)?.name ?? "";

export function meetsCondition(record: GamePlayer, { joinCondition }: Readonly<Guild>) {
  const conditions = joinConditions(tables.GlobalConfigData.getString(GuildSetting.JoinConditions));
  const stage = conditions.find(({ id }) => id === joinCondition)?.stage ?? 0;
  return record.MaxProgress > stage;
}

/** A player must not be in another guild; whether he may join is for the caller to say. */
export function admit(
  players: Players,
  guild: Guild,
  id: number,
  position = GuildPosition.Member,
  at = seconds(),
) {
  const away = whoMakesRoom(players, guild);
  if (away) makeRoom(players, guild, away, at);
  withdraw(players, guild, id);
  guild.members[id] = { joined: at, position };
  tellNews(guild, GuildNewsText.joined, nameOf(players, id), at);
  const manager = players.get(id)?.record.GuildManager;
  if (!manager) return;
  for (const other of manager.ApplyGuildIds.keys()) {
    const applied = openGuild(players, Number(other));
    if (applied) withdraw(players, applied, id);
  }
  Object.assign(manager, { GuildId: guild.id, JoinGuildTime: at });
}

/**
 * Who gives up his place in a full guild: the inhabitant who came last, for friends are to find room. Those who have always
 * lived in theirs stay. There, and wherever inhabitants have begun a guild, somebody who has been away for a week goes next,
 * for nobody else would send him away: whoever has hardly played comes first, as a veteran may only be on holiday. Leaders
 * stay.
 */
function whoMakesRoom(players: Players, guild: Readonly<Guild>) {
  if (!isFull(guild)) return undefined;
  const plain = memberIds(guild).filter((id) => guild.members[id].position === GuildPosition.Member);
  const joined = (id: number) => guild.members[id].joined;
  const [guest] = plain
    .filter((id) => peopleOf(players).get(id)?.guildId === 0)
    .sort((one, other) => joined(other) - joined(one));
  if (guest || !isInhabitant(guild.founder)) return guest;
  const lastSeen = (id: number) => Math.max(joined(id), players.faceOf(id)?.lastSeen ?? 0);
  const away = plain
    .filter((id) => !isInhabitant(id) && !players.present(id)?.isHere)
    .filter((id) => seconds() - lastSeen(id) >= TIME_ONE_WEEK_SEC)
    .sort((one, other) => lastSeen(other) - lastSeen(one));
  return farthestFirst(players, away).at(-1);
}

/** He did nothing wrong: he may join another guild at once, and hears why. */
function makeRoom(players: Players, guild: Guild, id: number, at: number) {
  dismiss(players, guild, id);
  tellNews(guild, GuildNewsText.left, nameOf(players, id), at);
  const player = players.get(id);
  if (player) sendMail(player, PLACE_GIVEN_UP);
}

export const hasRoom = (players: Players, guild: Readonly<Guild>) =>
  !isFull(guild) || whoMakesRoom(players, guild) !== undefined;

/** As whoever looks for a guild counts them. */
export const takenPlaces = (players: Players, guild: Readonly<Guild>) =>
  memberIds(guild).length - Number(whoMakesRoom(players, guild) !== undefined);

/** `wait` is the row of the time that must pass before the player may join again. */
export function dismiss(players: Players, guild: Guild, id: number, wait?: GuildSetting) {
  delete guild.members[id];
  const player = players.get(id);
  if (!player) return;
  const NextJoinTime = wait ? seconds() + setting(wait) : 0;
  Object.assign(player.record.GuildManager, { GuildId: 0, JoinGuildTime: 0, NextJoinTime });
  const letter = wait && FAREWELLS[wait];
  if (letter && !player.isHere) sendMail(player, letter);
}

/**
 * False when there is no room for him. A crowd from one address makes room for others, then who has hardly played, and of
 * two alike who came later. The president's friends always have some.
 */
export function apply(players: Players, guild: Guild, id: number) {
  const friends = players.shared.shelf("chatMembers").look(presidentOf(guild))?.friends ?? [];
  const waiting = Object.keys(guild.applicants)
    .map(Number)
    .sort((one, other) => guild.applicants[one] - guild.applicants[other]);
  const strangers = [...waiting, id].filter((applicant) => !friends.includes(applicant));
  if (strangers.length > setting(GuildSetting.MostApplications)) {
    const last = crowdsLast(players, strangers).at(-1) ?? id;
    if (last === id) return false;
    withdraw(players, guild, last);
  }
  guild.applicants[id] = seconds();
  players.get(id)?.record.GuildManager.ApplyGuildIds.add(guild.id, seconds());
  return true;
}

export function withdraw(players: Players, guild: Guild, id: number) {
  delete guild.applicants[id];
  players.get(id)?.record.GuildManager.ApplyGuildIds.remove(guild.id);
}

/** Takes in whoever has applied, or refuses him: he may have found another guild, or the last place is gone. */
export function answer(players: Players, guild: Guild, id: number, isWelcome: boolean, at = seconds()) {
  const hasGuild = (players.get(id)?.record.GuildManager.GuildId ?? 0) > 0;
  if (isWelcome && !hasGuild && hasRoom(players, guild)) admit(players, guild, id, GuildPosition.Member, at);
  else withdraw(players, guild, id);
}
