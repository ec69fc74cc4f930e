import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import {
  GUILD_ICON_COUNT,
  GuildJoinType,
  GuildPosition,
  GuildSetting,
  getGrowthRow,
  parseJoinConditions,
} from "#scripts/game_data/rules/guild_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import { getMidnightBefore, getNowInSeconds } from "../days";
import { encodeList } from "../encode_list";
import type { Handlers } from "../handler";
import { getPlayerDirectory, isInhabitant } from "../inhabitants/player_directory";
import { shuffleWith } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import type { Players } from "../players";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { refillTickets, replaceDefeatedBoss } from "./guild_boss";
import { encodeGuild, pushDueGuildChanges, pushGuildChanges, trackGuildChanges } from "./guild_changes";
import { setPlayerGuildLevel } from "./guild_levels";
import {
  addApplicant,
  addMember,
  countTakenSlots,
  GuildNewsText,
  getPersonName,
  hasRoom,
  meetsCondition,
  removeApplicant,
  removeMember,
} from "./guild_members";
import { addSignIn } from "./guild_sign_ins";
import {
  addGuildLog,
  createGuild,
  editGuild,
  findGuild,
  type Guild,
  getGuildLevel,
  getGuilds,
  getMemberIds,
  getPresidentId,
  getStoredGuilds,
  removeGuild,
} from "./guild_store";
import { advanceGuild, createInhabitantsGuild } from "./inhabitants_guilds";

/** Maximum number of guilds in the list of recommended guilds. */
const MAX_RECOMMENDED_GUILDS = 12;

export function settle({ record, players }: Player) {
  const { GuildManager } = record;
  for (const id of GuildManager.ApplyGuildIds.keys()) advanceGuild(players, Number(id));
  if (GuildManager.GuildId <= 0) return;
  advanceGuild(players, GuildManager.GuildId);
  refillTickets(record);
  const guild = findGuild(players, GuildManager.GuildId);
  if (guild) setPlayerGuildLevel(record, getGuildLevel(guild));
  trackGuildChanges(players, GuildManager.GuildId);
}

/**
 * Updates all guilds whose current boss the player has fought, so that the player gets their rewards. Without
 * this, a guild that the player has left might never be updated again.
 */
export function onNewDay({ id, players }: Player) {
  for (const guild of getStoredGuilds(players))
    if (guild.bosses[guild.bossId]?.hits[id]) advanceGuild(players, guild.id);
}

export const prepare = pushDueGuildChanges;

/** Returns the player's own guild for editing. Throws if they have none. */
export function editOwnGuild({ record, players }: Player): Guild {
  const guild = editGuild(players, record.GuildManager.GuildId);
  if (!guild) throw new RequestError(Code.NoGuild);
  return guild;
}

function checkCanJoin({ record }: Player) {
  if (record.GuildManager.GuildId > 0) throw new RequestError(Code.HasGuild);
  if (!isUnlocked(record, "Guild")) throw new RequestError(Code.Locked);
  if (record.GuildManager.NextJoinTime > getNowInSeconds()) throw new RequestError(Code.TooEarlyToJoin);
}

/** Returns the icon that a client has chosen. Throws if there is no such icon. */
export function parseIcon(value: unknown) {
  const icon = requireInteger(value);
  if (icon < 1 || icon > GUILD_ICON_COUNT) throw new RequestError(Code.IllegalParameter);
  return icon;
}

/** Returns the rules for joining that a client has chosen. Throws if they don't exist. */
export function parseJoinRules(type: unknown, condition: unknown) {
  const joining = {
    joinType: requireInteger(type) as GuildJoinType,
    joinCondition: requireInteger(condition),
  };
  const conditions = parseJoinConditions(tables.GlobalConfigData.getString(GuildSetting.JoinConditions));
  const isKnown = conditions.some(({ id }) => id === joining.joinCondition);
  if (!GuildJoinType[joining.joinType] || !isKnown) throw new RequestError(Code.IllegalParameter);
  return joining;
}

const getFoundingPrice = () => parseItems(tables.GlobalConfigData.getString(GuildSetting.FoundingPrice));

function encodeRecommendations(players: Players, guilds: readonly Readonly<Guild>[]) {
  const entries = guilds.map((guild) => {
    const entry = Object.assign(new GameEntity.GameGuildRecommendObj(), {
      GuildId: guild.id,
      Name: guild.name,
      GuildIcon: guild.icon,
      GuildLevel: getGuildLevel(guild),
      JoinCondition: guild.joinCondition,
      MemberCount: countTakenSlots(players, guild),
    });
    return entry.MsgWriteAll();
  });
  return encodeList(entries);
}

export const handlers: Handlers = {
  GuildMainInfo({ record, players }) {
    const { GuildId } = record.GuildManager;
    advanceGuild(players, GuildId);
    const guild = findGuild(players, GuildId);
    if (!guild) throw new RequestError(Code.NoGuild);
    return { Data: encodeGuild(players, guild) };
  },

  GuildMainInfoOther({ players }, { GuildId }) {
    const guild = findGuild(players, requireInteger(GuildId));
    if (!guild) throw new RequestError(Code.NoSuchGuild);
    return { Data: encodeGuild(players, guild) };
  },

  /**
   * Returns different guilds each time, first those that accept the player immediately. Inhabitants found a
   * new guild if none of theirs has room.
   */
  GuildList({ record, players, id }) {
    const guildsWithRoom = getGuilds(players).filter((guild) => hasRoom(players, guild));
    const hasInhabitantsGuild = guildsWithRoom.some(({ founder }) => isInhabitant(founder));
    const newGuild = hasInhabitantsGuild
      ? undefined
      : createInhabitantsGuild(players, getPlayerDirectory(players).find(id)?.power ?? 0);
    if (newGuild) guildsWithRoom.push(newGuild);
    const getFitScore = (guild: Readonly<Guild>) => Number(meetsCondition(record, guild));
    const getFreeScore = (guild: Readonly<Guild>) =>
      getFitScore(guild) * Number(guild.joinType === GuildJoinType.Free);
    const listedGuilds = shuffleWith(Math.random, guildsWithRoom)
      .sort((a, b) => getFitScore(b) - getFitScore(a))
      .slice(0, MAX_RECOMMENDED_GUILDS)
      .sort((a, b) => getFreeScore(b) - getFreeScore(a));
    return { Data: encodeRecommendations(players, listedGuilds) };
  },

  GuildSearch({ players }, { GuildId }) {
    const guild = findGuild(players, requireInteger(GuildId));
    return { Data: encodeRecommendations(players, guild ? [guild] : []) };
  },

  GuildCreate(player, { IconId, JoinType, JoinCondition }) {
    checkCanJoin(player);
    const { players, record, id } = player;
    const foundation = { icon: parseIcon(IconId), ...parseJoinRules(JoinType, JoinCondition), founder: id };
    pay(record, getFoundingPrice());
    addMember(players, createGuild(players, foundation), id, GuildPosition.President);
  },

  /** Joins a guild. If the guild decides on each application, applies to it instead. */
  GuildJoin(player, { GuildId }) {
    checkCanJoin(player);
    const { players, record, id } = player;
    const guild = editGuild(players, requireInteger(GuildId));
    if (!guild) throw new RequestError(Code.NoSuchGuild);
    if (guild.applicants[id]) throw new RequestError(Code.AlreadyApplied);
    if (!hasRoom(players, guild)) throw new RequestError(Code.GuildFull);
    if (!meetsCondition(record, guild)) throw new RequestError(Code.NotWantedInGuild);
    if (guild.joinType === GuildJoinType.Free) addMember(players, guild, id);
    else if (!addApplicant(players, guild, id)) throw new RequestError(Code.NotWantedInGuild);
    pushGuildChanges(players, guild.id);
  },

  GuildLeave(player) {
    const { players, id } = player;
    const guild = editOwnGuild(player);
    if (getPresidentId(guild) === id) throw new RequestError(Code.PresidentMustStay);
    removeMember(players, guild, id, GuildSetting.LeavingWaitSeconds);
    addGuildLog(guild, GuildNewsText.left, getPersonName(players, id));
    pushGuildChanges(players, guild.id);
  },

  GuildDisband(player) {
    const { players, id } = player;
    const guild = editOwnGuild(player);
    if (getPresidentId(guild) !== id) throw new RequestError(Code.NoSuchRight);
    // Pay members who have defeated a boss today, because the guild won't exist tomorrow.
    replaceDefeatedBoss(players, guild);
    for (const applicant of Object.keys(guild.applicants)) removeApplicant(players, guild, Number(applicant));
    for (const member of getMemberIds(guild))
      removeMember(players, guild, member, GuildSetting.ClosingWaitSeconds);
    removeGuild(players, guild.id);
  },

  GuildSign(player) {
    const { record } = player;
    const guild = editOwnGuild(player);
    if (record.GuildManager.SignTime >= 1000 * getMidnightBefore(getNowInSeconds()))
      throw new RequestError(Code.AlreadySignedIn);
    const rewards = getGrowthRow(tables.GuildGrowConfigData, getGuildLevel(guild))?.Reward ?? [];
    addSignIn(guild);
    record.GuildManager.SignTime = clock.now();
    return { SignAwards: give(record, parseItems(rewards)) };
  },
};
