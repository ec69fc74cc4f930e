import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { GuildPosition, GuildSetting, parseJoinConditions } from "#scripts/game_data/rules/guild_rules";
import { getNowInSeconds } from "../days";
import { getPlayerDirectory, isInhabitant } from "../inhabitants/player_directory";
import { sendMail } from "../mail";
import type { Players } from "../players";
import { sortByProgress, sortCrowdsLast } from "../shared_address";
import { getSetting, tables } from "../tables";
import { addGuildLog, editGuild, type Guild, getMemberIds, getPresidentId, isFull } from "./guild_store";

/* Joining and leaving a guild. Its list of members and the player's record always change together. */

/** Text keys of the guild's log, with a placeholder for the name. */
export const GuildNewsText = {
  joined: "i18n_31710001",
  left: "i18n_31710002",
  sentAway: "i18n_31710003",
  leads: "i18n_31710004",
  bossBeaten: "i18n_31710005",
  renamed: "i18n_31710006",
} as const;

/** ID of the mail for members whose slot was given to another player. */
const SLOT_TAKEN_MAIL_ID = 14;
/**
 * IDs of the mails to dismissed members who are away, by the settings row with the time before they may join
 * a guild again.
 */
const DISMISSAL_MAIL_IDS: Partial<Record<GuildSetting, number>> = {
  [GuildSetting.ExpulsionWaitSeconds]: 15,
  [GuildSetting.ClosingWaitSeconds]: 16,
};

export const getPersonName = (players: Players, id: number) =>
  getPlayerDirectory(players).find(id)?.name ?? "";

export function meetsCondition(record: GamePlayer, { joinCondition }: Readonly<Guild>) {
  const conditions = parseJoinConditions(tables.GlobalConfigData.getString(GuildSetting.JoinConditions));
  const stage = conditions.find(({ id }) => id === joinCondition)?.stage ?? 0;
  return record.MaxProgress > stage;
}

/**
 * Adds a member, who must not be in another guild. If the guild is full, another member gives up their slot.
 * The caller checks whether the new one may join.
 */
export function addMember(
  players: Players,
  guild: Guild,
  id: number,
  position = GuildPosition.Member,
  time = getNowInSeconds(),
) {
  const replaceable = findReplaceableMember(players, guild);
  if (replaceable) replaceMember(players, guild, replaceable, time);
  removeApplicant(players, guild, id);
  guild.members[id] = { joined: time, position };
  addGuildLog(guild, GuildNewsText.joined, getPersonName(players, id), time);
  const manager = players.get(id)?.record.GuildManager;
  if (!manager) return;
  for (const other of manager.ApplyGuildIds.keys()) {
    const applied = editGuild(players, Number(other));
    if (applied) removeApplicant(players, applied, id);
  }
  Object.assign(manager, { GuildId: guild.id, JoinGuildTime: time });
}

/**
 * Returns the member who gives up their slot in a full guild. First comes the inhabitant who joined last, so
 * that friends find room, but the guild's original inhabitants stay. In a guild founded by an inhabitant,
 * players who were away for a week come next, because the leaders never dismiss members. Those with the least
 * progress go first, since a veteran may only be on vacation. Leaders stay.
 */
function findReplaceableMember(players: Players, guild: Readonly<Guild>) {
  if (!isFull(guild)) return undefined;
  const ordinaryMembers = getMemberIds(guild).filter(
    (id) => guild.members[id].position === GuildPosition.Member,
  );
  const getJoinTime = (id: number) => guild.members[id].joined;
  const [newestInhabitant] = ordinaryMembers
    .filter((id) => getPlayerDirectory(players).getInhabitant(id)?.guildId === 0)
    .sort((one, other) => getJoinTime(other) - getJoinTime(one));
  if (newestInhabitant || !isInhabitant(guild.founder)) return newestInhabitant;
  const getLastSeenTime = (id: number) => Math.max(getJoinTime(id), players.getSummary(id)?.lastSeen ?? 0);
  const absent = ordinaryMembers
    .filter((id) => !isInhabitant(id) && !players.findInMemory(id)?.isOnline)
    .filter((id) => getNowInSeconds() - getLastSeenTime(id) >= TIME_ONE_WEEK_SEC)
    .sort((one, other) => getLastSeenTime(other) - getLastSeenTime(one));
  return sortByProgress(players, absent).at(-1);
}

/** Dismisses a member to make room. They get a mail, and may join another guild immediately. */
function replaceMember(players: Players, guild: Guild, id: number, time: number) {
  removeMember(players, guild, id);
  addGuildLog(guild, GuildNewsText.left, getPersonName(players, id), time);
  const player = players.get(id);
  if (player) sendMail(player, SLOT_TAKEN_MAIL_ID);
}

export const hasRoom = (players: Players, guild: Readonly<Guild>) =>
  !isFull(guild) || findReplaceableMember(players, guild) !== undefined;

/**
 * Returns the number of taken slots, as shown to players. A slot that a member would give up counts as free.
 */
export const countTakenSlots = (players: Players, guild: Readonly<Guild>) =>
  getMemberIds(guild).length - Number(findReplaceableMember(players, guild) !== undefined);

/** Removes a member. `wait` is the settings row of the time before they may join a guild again. */
export function removeMember(players: Players, guild: Guild, id: number, wait?: GuildSetting) {
  delete guild.members[id];
  const player = players.get(id);
  if (!player) return;
  const NextJoinTime = wait ? getNowInSeconds() + getSetting(wait) : 0;
  Object.assign(player.record.GuildManager, { GuildId: 0, JoinGuildTime: 0, NextJoinTime });
  const mailId = wait && DISMISSAL_MAIL_IDS[wait];
  if (mailId && !player.isOnline) sendMail(player, mailId);
}

/**
 * Adds an application. If there are too many, drops one: first from network addresses that many applicants
 * share, then from players with little progress, then the latest. Friends of the president always have room.
 * Returns false if the new application was dropped.
 */
export function addApplicant(players: Players, guild: Guild, id: number) {
  const friends = players.shared.getCollection("chatMembers").read(getPresidentId(guild))?.friends ?? [];
  const waiting = Object.keys(guild.applicants)
    .map(Number)
    .sort((one, other) => guild.applicants[one] - guild.applicants[other]);
  const strangers = [...waiting, id].filter((applicant) => !friends.includes(applicant));
  if (strangers.length > getSetting(GuildSetting.MaxApplications)) {
    const droppedId = sortCrowdsLast(players, strangers).at(-1) ?? id;
    if (droppedId === id) return false;
    removeApplicant(players, guild, droppedId);
  }
  guild.applicants[id] = getNowInSeconds();
  players.get(id)?.record.GuildManager.ApplyGuildIds.add(guild.id, getNowInSeconds());
  return true;
}

export function removeApplicant(players: Players, guild: Guild, id: number) {
  delete guild.applicants[id];
  players.get(id)?.record.GuildManager.ApplyGuildIds.remove(guild.id);
}

/**
 * Decides on an application. Admits the player if `isAccepted`, unless they have joined another guild or no
 * slot is free. Removes the application in any case.
 */
export function decideApplication(
  players: Players,
  guild: Guild,
  id: number,
  isAccepted: boolean,
  time = getNowInSeconds(),
) {
  const hasGuild = (players.get(id)?.record.GuildManager.GuildId ?? 0) > 0;
  if (isAccepted && !hasGuild && hasRoom(players, guild))
    addMember(players, guild, id, GuildPosition.Member, time);
  else removeApplicant(players, guild, id);
}
