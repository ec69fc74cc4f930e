import { clock } from "#engine/clock";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GameObject } from "#scripts/entity/game_object";
import type { GameGuild, GameGuildMember } from "#scripts/entity/guild_records";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ONLINE_STATE } from "#scripts/game_data/rules/guild_rules";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { getPhaseTime } from "#server/gvg/settings";
import { getNowInSeconds } from "../days";
import { getPlayerDirectory, isInhabitant, type Person } from "../inhabitants/player_directory";
import { getAvatarFields } from "../inhabitants/player_summary";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { setPlayerGuildLevel } from "./guild_levels";
import { countTakenSlots } from "./guild_members";
import { countSignIns } from "./guild_sign_ins";
import { findGuild, type Guild, getGuildLevel, getMemberIds, getPresidentId } from "./guild_store";

/*
 * The guild as its members' clients see it. Changes to the guild are sent to them immediately, changes to the
 * members' appearance and online state at most once a second.
 */

const OFFLINE_STATE = 1;
/** Share of the inhabitants who are online. They are chosen again every hour. */
const ONLINE_SHARE = 0.35;

/**
 * Minimum number of milliseconds between two updates of the members' appearance and online state, which take
 * a moment to compute.
 */
const MIN_UPDATE_INTERVAL_MS = 1000;

/** The guild as it was last sent to its members, and when, by the monotonic clock. */
interface SentGuild {
  snapshot: GameGuild;
  sentAt: number;
}

const sentGuilds = new WeakMap<Players, Map<number, SentGuild>>();

function getSentGuild(players: Players, id: number) {
  const guildsById = sentGuilds.get(players) ?? new Map<number, SentGuild>();
  sentGuilds.set(players, guildsById);
  const sentGuild = guildsById.get(id) ?? {
    snapshot: new GameEntity.GameGuild(),
    sentAt: Number.NEGATIVE_INFINITY,
  };
  guildsById.set(id, sentGuild);
  return sentGuild;
}

/** IDs of guilds with possible changes that weren't sent yet. */
const pendingIds = new WeakMap<Players, Set<number>>();

/** Sends changes to the guild immediately, and changes to its members once a second. */
export function trackGuildChanges(players: Players, id: number) {
  const isChanged = players.shared.getCollection("guilds").isEdited(id);
  if (isChanged || clock.steady() >= getSentGuild(players, id).sentAt + MIN_UPDATE_INTERVAL_MS)
    pushGuildChanges(players, id);
  // Always check again later, because a member's power is only computed after all other updates.
  const waitingIds = pendingIds.get(players) ?? new Set();
  pendingIds.set(players, waitingIds.add(id));
}

/** Sends the pending changes of all guilds that were last updated more than a second ago. */
export function pushDueGuildChanges(players: Players) {
  for (const id of pendingIds.get(players) ?? [])
    if (clock.steady() >= getSentGuild(players, id).sentAt + MIN_UPDATE_INTERVAL_MS)
      pushGuildChanges(players, id);
}

/** Sends all members what has changed since the last time. */
export function pushGuildChanges(players: Players, id: number) {
  pendingIds.get(players)?.delete(id);
  const guild = findGuild(players, id);
  if (!guild) return;
  const level = getGuildLevel(guild);
  // Only update the guild's level for members in memory. All others get it when they come back.
  const members = getMemberIds(guild).flatMap((member) => players.findInMemory(member) ?? []);
  for (const { record } of members) setPlayerGuildLevel(record, level);
  getSentGuild(players, id).sentAt = clock.steady();
  const delta = takeDelta(updateSnapshot(players, guild));
  if (!delta) return;
  const Buff = encodeSnapshot(delta);
  for (const member of members) if (member.isOnline) member.push("GuildSynData", { Buff });
}

/** Returns the whole guild, for clients that request it. */
export function encodeGuild(players: Players, guild: Readonly<Guild>) {
  trackGuildChanges(players, guild.id);
  return encodeSnapshot(getSentGuild(players, guild.id).snapshot.MsgWriteAll());
}

function updateSnapshot(players: Players, guild: Readonly<Guild>) {
  const { snapshot } = getSentGuild(players, guild.id);
  const { bossId, bosses, changes, members } = guild;
  Object.assign(snapshot, {
    GuildId: guild.id,
    GuildName: guild.name,
    GuildIcon: guild.icon,
    GuildLevel: getGuildLevel(guild),
    ServerId: 1,
    JoinType: guild.joinType,
    JoinCondition: guild.joinCondition,
    // A slot that would be given up counts as free, because the president's client accepts no applicants in a
    // full guild.
    MemberCount: countTakenSlots(players, guild),
    CreateTime: guild.created,
    CreateRoleId: guild.founder,
    PresidentRoleId: getPresidentId(guild),
    Exp: guild.exp,
    Notice: guild.notice,
    LastModifyTime: changes.texts,
    LastModifyIconTime: changes.icon,
    LastModifyJoinTypeTime: changes.joining,
    ...countSignIns(guild),
  });
  Object.assign(snapshot.GuildExpeditionBossManager, {
    CurBossId: bossId,
    CurBossTotalDamage: bosses[bossId]?.damage ?? 0,
    CurBossKillerId: bosses[bossId]?.killer ?? 0,
  });
  const memberEntries = Object.entries(members).map(([id, { joined: since, position }]) => ({
    id,
    since,
    position,
  }));
  const applicantEntries = Object.entries(guild.applicants).map(([id, since]) => ({
    id,
    since,
    position: 0,
  }));
  updateMap(snapshot.Members, createEntries(players, memberEntries));
  updateMap(snapshot.ApplyMembers, createEntries(players, applicantEntries));
  const logEntries = guild.news.map(({ id, at, text, name }) => [
    id,
    { LogTime: at, Content: `${text}|${name}` },
  ]);
  updateMap(snapshot.GuildLog, Object.fromEntries(logEntries));
  return snapshot;
}

/** Changes only those entries of a map that differ, because every change is sent to all members. */
function updateMap<Item extends GameObject>(
  map: GameObjectMap<Item>,
  entries: Record<string, Partial<Item>>,
) {
  for (const key of map.keys()) if (!entries[key]) map.remove(key);
  for (const [key, fields] of Object.entries(entries)) Object.assign(map.getOrCreate(key), fields);
}

interface Entry {
  id: string;
  since: number;
  position: number;
}

const createEntries = (players: Players, entries: readonly Entry[]) =>
  Object.fromEntries(
    entries.flatMap(({ id, since, position }) => {
      const person = getPlayerDirectory(players).find(Number(id));
      if (!person) return [];
      return [[id, { ...getMemberFields(person, players), JoinOrApplyTime: since, Position: position }]];
    }),
  );

function getMemberFields(person: Person, players: Players): Partial<GameGuildMember> {
  const { id, summary } = person;
  const { gloop, fashion, wing, seniorWing } = summary.leader;
  return {
    ...getPresence(person, players),
    WingGroupId: wing,
    SeniorWingId: seniorWing,
    AccountId: summary.account,
    PlayerUid: id,
    Name: person.name,
    GloopId: gloop,
    Fp: Math.round(person.power),
    ...getAvatarFields(summary),
    UsingFashion: fashion,
    UsingMount: summary.mount,
    MemGVGSignupTime: isInhabitant(id)
      ? getWarSignUpTime(id)
      : (players.shared.read("guildWar")?.signUps[id] ?? 0),
  };
}

/**
 * Returns when an inhabitant signed up for the war, in milliseconds, or 0 if they haven't yet. All of them do
 * so in time.
 */
function getWarSignUpTime(id: number) {
  const { startTs, duration } = getPhaseTime(GVGTimeNodeType.Signup);
  const signUpTime = Math.floor(startTs + duration * createSeededRandom("war", id, startTs)());
  return signUpTime <= getNowInSeconds() ? 1000 * signUpTime : 0;
}

function getPresence({ id, summary }: Person, players: Players) {
  if (!isInhabitant(id)) {
    const OnlineState = players.findInMemory(id)?.isOnline ? ONLINE_STATE : OFFLINE_STATE;
    return { OnlineState, OfflineTime: summary.lastSeen };
  }
  const hour = Math.floor(getNowInSeconds() / TIME_ONE_HOUR_SEC);
  let hoursAway = 0;
  while (hoursAway < 24 && createSeededRandom("here", id, hour - hoursAway)() > ONLINE_SHARE) hoursAway++;
  return {
    OnlineState: hoursAway ? OFFLINE_STATE : ONLINE_STATE,
    OfflineTime: (hour - hoursAway + 1) * TIME_ONE_HOUR_SEC,
  };
}
