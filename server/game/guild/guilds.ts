import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import {
  GUILD_ICONS,
  GuildJoinType,
  GuildPosition,
  GuildSetting,
  growthAt,
  joinConditions,
} from "#scripts/game_data/rules/guild_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import { midnightBefore, seconds } from "../days";
import type { Handlers } from "../handler";
import { shuffleWith } from "../inhabitants/dice";
import { isInhabitant, peopleOf } from "../inhabitants/people";
import { listImage } from "../list_image";
import type { Player } from "../player";
import type { Players } from "../players";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import {
  allGuilds,
  closeGuild,
  findGuild,
  foundGuild,
  type Guild,
  levelOf,
  memberIds,
  openGuild,
  presidentOf,
  tellNews,
  touchedGuilds,
} from "./guild_book";
import { changeBoss, refillTickets } from "./guild_boss";
import { followGuild, tellGuild, tellLateGuilds, wholeGuild } from "./guild_image";
import { noteGuildLevel } from "./guild_levels";
import { beginGuild, catchUp } from "./guild_life";
import {
  admit,
  apply,
  dismiss,
  GuildNewsText,
  hasRoom,
  meetsCondition,
  nameOf,
  takenPlaces,
  withdraw,
} from "./guild_members";
import { signIn } from "./guild_sign_ins";

/** Maximum number of guilds in a list. */
const RECOMMENDED = 12;

export function settle({ record, players }: Player) {
  const { GuildManager } = record;
  for (const id of GuildManager.ApplyGuildIds.keys()) catchUp(players, Number(id));
  if (GuildManager.GuildId <= 0) return;
  catchUp(players, GuildManager.GuildId);
  refillTickets(record);
  const guild = findGuild(players, GuildManager.GuildId);
  if (guild) noteGuildLevel(record, levelOf(guild));
  followGuild(players, GuildManager.GuildId);
}

/**
 * Updates guilds that the player has left, so that they get their share of a boss that they fought there.
 * Maybe nobody else ever opens these guilds.
 */
export function newDay({ id, players }: Player) {
  for (const guild of touchedGuilds(players))
    if (guild.bosses[guild.bossId]?.hits[id]) catchUp(players, guild.id);
}

export const prepare = tellLateGuilds;

/** Returns the player's own guild for changes. */
export function ownGuild({ record, players }: Player): Guild {
  const guild = openGuild(players, record.GuildManager.GuildId);
  if (!guild) throw new Refusal(Code.NoGuild);
  return guild;
}

function checkFree({ record }: Player) {
  if (record.GuildManager.GuildId > 0) throw new Refusal(Code.HasGuild);
  if (!isUnlocked(record, "Guild")) throw new Refusal(Code.Locked);
  if (record.GuildManager.NextJoinTime > seconds()) throw new Refusal(Code.TooEarlyToJoin);
}

/** Reads an icon that a client has chosen. */
export function readIcon(claim: unknown) {
  const icon = whole(claim);
  if (icon < 1 || icon > GUILD_ICONS) throw new Refusal(Code.IllegalParameter);
  return icon;
}

/** Reads the way to join that a client has chosen, and its condition. */
export function readJoining(type: unknown, condition: unknown) {
  const joining = { joinType: whole(type) as GuildJoinType, joinCondition: whole(condition) };
  const conditions = joinConditions(tables.GlobalConfigData.getString(GuildSetting.JoinConditions));
  const isKnown = conditions.some(({ id }) => id === joining.joinCondition);
  if (!GuildJoinType[joining.joinType] || !isKnown) throw new Refusal(Code.IllegalParameter);
  return joining;
}

const guildPrice = () => parseItems(tables.GlobalConfigData.getString(GuildSetting.Price));

function recommendations(players: Players, guilds: readonly Readonly<Guild>[]) {
  const entries = guilds.map((guild) => {
    const entry = Object.assign(new GameEntity.GameGuildRecommendObj(), {
      GuildId: guild.id,
      Name: guild.name,
      GuildIcon: guild.icon,
      GuildLevel: levelOf(guild),
      JoinCondition: guild.joinCondition,
      MemberCount: takenPlaces(players, guild),
    });
    return entry.MsgWriteAll();
  });
  return listImage(entries);
}

export const handlers: Handlers = {
  GuildMainInfo({ record, players }) {
    const { GuildId } = record.GuildManager;
    catchUp(players, GuildId);
    const guild = findGuild(players, GuildId);
    if (!guild) throw new Refusal(Code.NoGuild);
    return { Data: wholeGuild(players, guild) };
  },

  GuildMainInfoOther({ players }, { GuildId }) {
    const guild = findGuild(players, whole(GuildId));
    if (!guild) throw new Refusal(Code.NoSuchGuild);
    return { Data: wholeGuild(players, guild) };
  },

  /**
   * Returns different guilds each time, first those that accept the player immediately. Inhabitants found a
   * new one if no other guild of theirs has room.
   */
  GuildList({ record, players, id }) {
    const open = allGuilds(players).filter((guild) => hasRoom(players, guild));
    const isWelcome = open.some(({ founder }) => isInhabitant(founder));
    const begun = isWelcome ? undefined : beginGuild(players, peopleOf(players).find(id)?.power ?? 0);
    if (begun) open.push(begun);
    const isFitting = (guild: Readonly<Guild>) => Number(meetsCondition(record, guild));
    const isFree = (guild: Readonly<Guild>) =>
      isFitting(guild) * Number(guild.joinType === GuildJoinType.Free);
    const listed = shuffleWith(Math.random, open)
      .sort((a, b) => isFitting(b) - isFitting(a))
      .slice(0, RECOMMENDED)
      .sort((a, b) => isFree(b) - isFree(a));
    return { Data: recommendations(players, listed) };
  },

  GuildSearch({ players }, { GuildId }) {
    const guild = findGuild(players, whole(GuildId));
    return { Data: recommendations(players, guild ? [guild] : []) };
  },

  GuildCreate(player, { IconId, JoinType, JoinCondition }) {
    checkFree(player);
    const { players, record, id } = player;
    const foundation = { icon: readIcon(IconId), ...readJoining(JoinType, JoinCondition), founder: id };
    pay(record, guildPrice());
    admit(players, foundGuild(players, foundation), id, GuildPosition.President);
  },

  /** Some guilds accept everybody immediately, others decide on each application. */
  GuildJoin(player, { GuildId }) {
    checkFree(player);
    const { players, record, id } = player;
    const guild = openGuild(players, whole(GuildId));
    if (!guild) throw new Refusal(Code.NoSuchGuild);
    if (guild.applicants[id]) throw new Refusal(Code.AlreadyApplied);
    if (!hasRoom(players, guild)) throw new Refusal(Code.GuildFull);
    if (!meetsCondition(record, guild)) throw new Refusal(Code.NotWantedInGuild);
    if (guild.joinType === GuildJoinType.Free) admit(players, guild, id);
    else if (!apply(players, guild, id)) throw new Refusal(Code.NotWantedInGuild);
    tellGuild(players, guild.id);
  },

  GuildLeave(player) {
    const { players, id } = player;
    const guild = ownGuild(player);
    if (presidentOf(guild) === id) throw new Refusal(Code.PresidentMustStay);
    dismiss(players, guild, id, GuildSetting.WaitAfterLeaving);
    tellNews(guild, GuildNewsText.left, nameOf(players, id));
    tellGuild(players, guild.id);
  },

  GuildDisband(player) {
    const { players, id } = player;
    const guild = ownGuild(player);
    if (presidentOf(guild) !== id) throw new Refusal(Code.NoSuchRight);
    // Pays members who have defeated a boss today, because the guild won't exist tomorrow.
    changeBoss(players, guild);
    for (const applicant of Object.keys(guild.applicants)) withdraw(players, guild, Number(applicant));
    for (const member of memberIds(guild)) dismiss(players, guild, member, GuildSetting.WaitAfterClosing);
    closeGuild(players, guild.id);
  },

  GuildSign(player) {
    const { record } = player;
    const guild = ownGuild(player);
    if (record.GuildManager.SignTime >= 1000 * midnightBefore(seconds()))
      throw new Refusal(Code.AlreadySignedIn);
    const rewards = growthAt(tables.GuildGrowConfigData, levelOf(guild))?.Reward ?? [];
    signIn(guild);
    record.GuildManager.SignTime = clock.now();
    return { SignAwards: give(record, parseItems(rewards)) };
  },
};
