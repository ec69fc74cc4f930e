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
import { warTime } from "#server/gvg/settings";
import { seconds } from "../days";
import { isInhabitant, type Person, playerDirectory } from "../inhabitants/player_directory";
import { headOf } from "../inhabitants/player_summary";
import { seededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { noteGuildLevel } from "./guild_levels";
import { countTakenSlots } from "./guild_members";
import { signInsOf } from "./guild_sign_ins";
import { findGuild, type Guild, levelOf, memberIds, presidentOf } from "./guild_store";

/*
 * The guild as its members' clients see it. Changes to the guild are sent to them immediately, changes to the
 * members' appearance and online state at most once a second.
 */

const OFFLINE = 1;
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

function sentGuild(players: Players, id: number) {
  const guildsById = sentGuilds.get(players) ?? new Map<number, SentGuild>();
  sentGuilds.set(players, guildsById);
  const sent = guildsById.get(id) ?? {
    snapshot: new GameEntity.GameGuild(),
    sentAt: Number.NEGATIVE_INFINITY,
  };
  guildsById.set(id, sent);
  return sent;
}

/** IDs of guilds with possible changes that weren't sent yet. */
const waiting = new WeakMap<Players, Set<number>>();

/** Sends changes to the guild immediately, and changes to its members once a second. */
export function trackGuildChanges(players: Players, id: number) {
  const isChanged = players.shared.collection("guilds").isEdited(id);
  if (isChanged || clock.steady() >= sentGuild(players, id).sentAt + MIN_UPDATE_INTERVAL_MS)
    pushGuildChanges(players, id);
  // Always check again later, because a member's power is only computed after all other updates.
  const waitingIds = waiting.get(players) ?? new Set();
  waiting.set(players, waitingIds.add(id));
}

/** Sends the pending changes of all guilds that were last updated more than a second ago. */
export function pushDueGuildChanges(players: Players) {
  for (const id of waiting.get(players) ?? [])
    if (clock.steady() >= sentGuild(players, id).sentAt + MIN_UPDATE_INTERVAL_MS)
      pushGuildChanges(players, id);
}

/** Sends all members what has changed since the last time. */
export function pushGuildChanges(players: Players, id: number) {
  waiting.get(players)?.delete(id);
  const guild = findGuild(players, id);
  if (!guild) return;
  const level = levelOf(guild);
  // Only update members in memory. All others get the level when they come back.
  const members = memberIds(guild).flatMap((member) => players.findInMemory(member) ?? []);
  for (const { record } of members) noteGuildLevel(record, level);
  sentGuild(players, id).sentAt = clock.steady();
  const delta = takeDelta(updateSnapshot(players, guild));
  if (!delta) return;
  const Buff = encodeSnapshot(delta);
  for (const member of members) if (member.isOnline) member.push("GuildSynData", { Buff });
}

/** Returns the whole guild, for clients that request it. */
export function encodeGuild(players: Players, guild: Readonly<Guild>) {
  trackGuildChanges(players, guild.id);
  return encodeSnapshot(sentGuild(players, guild.id).snapshot.MsgWriteAll());
}

function updateSnapshot(players: Players, guild: Readonly<Guild>) {
  const { snapshot } = sentGuild(players, guild.id);
  const { bossId, bosses, changes, members } = guild;
  Object.assign(snapshot, {
    GuildId: guild.id,
    GuildName: guild.name,
    GuildIcon: guild.icon,
    GuildLevel: levelOf(guild),
    ServerId: 1,
    JoinType: guild.joinType,
    JoinCondition: guild.joinCondition,
    // A slot that would be given up counts as free, because the president's client accepts no applicants in a
    // full guild.
    MemberCount: countTakenSlots(players, guild),
    CreateTime: guild.created,
    CreateRoleId: guild.founder,
    PresidentRoleId: presidentOf(guild),
    Exp: guild.exp,
    Notice: guild.notice,
    LastModifyTime: changes.texts,
    LastModifyIconTime: changes.icon,
    LastModifyJoinTypeTime: changes.joining,
    ...signInsOf(guild),
  });
  Object.assign(snapshot.GuildExpeditionBossManager, {
    CurBossId: bossId,
    CurBossTotalDamage: bosses[bossId]?.damage ?? 0,
    CurBossKillerId: bosses[bossId]?.killer ?? 0,
  });
  const joined = Object.entries(members).map(([id, { joined: since, position }]) => ({
    id,
    since,
    position,
  }));
  const waiting = Object.entries(guild.applicants).map(([id, since]) => ({ id, since, position: 0 }));
  fill(snapshot.Members, entriesOf(players, joined));
  fill(snapshot.ApplyMembers, entriesOf(players, waiting));
  const news = guild.news.map(({ id, at, text, name }) => [id, { LogTime: at, Content: `${text}|${name}` }]);
  fill(snapshot.GuildLog, Object.fromEntries(news));
  return snapshot;
}

/** Changes only what differs, because every change is sent to all members. */
function fill<Item extends GameObject>(map: GameObjectMap<Item>, entries: Record<string, Partial<Item>>) {
  for (const key of map.keys()) if (!entries[key]) map.remove(key);
  for (const [key, fields] of Object.entries(entries)) Object.assign(map.getOrCreate(key), fields);
}

interface Entry {
  id: string;
  since: number;
  position: number;
}

const entriesOf = (players: Players, entries: readonly Entry[]) =>
  Object.fromEntries(
    entries.flatMap(({ id, since, position }) => {
      const person = playerDirectory(players).find(Number(id));
      if (!person) return [];
      return [[id, { ...memberAppearance(person, players), JoinOrApplyTime: since, Position: position }]];
    }),
  );

function memberAppearance(person: Person, players: Players): Partial<GameGuildMember> {
  const { id, summary } = person;
  const { gloop, fashion, wing, seniorWing } = summary.leader;
  return {
    ...presence(person, players),
    WingGroupId: wing,
    SeniorWingId: seniorWing,
    AccountId: summary.account,
    PlayerUid: id,
    Name: person.name,
    GloopId: gloop,
    Fp: Math.round(person.power),
    ...headOf(summary),
    UsingFashion: fashion,
    UsingMount: summary.mount,
    MemGVGSignupTime: isInhabitant(id)
      ? warSignUpOf(id)
      : (players.shared.read("guildWar")?.signUps[id] ?? 0),
  };
}

/**
 * Returns when an inhabitant signed up for the war, in milliseconds, or 0 if they haven't yet. All of them do
 * so in time.
 */
function warSignUpOf(id: number) {
  const { startTs, duration } = warTime(GVGTimeNodeType.Signup);
  const signUpTime = Math.floor(startTs + duration * seededRandom("war", id, startTs)());
  return signUpTime <= seconds() ? 1000 * signUpTime : 0;
}

function presence({ id, summary }: Person, players: Players) {
  if (!isInhabitant(id)) {
    const OnlineState = players.findInMemory(id)?.isOnline ? ONLINE_STATE : OFFLINE;
    return { OnlineState, OfflineTime: summary.lastSeen };
  }
  const hour = Math.floor(seconds() / TIME_ONE_HOUR_SEC);
  let away = 0;
  while (away < 24 && seededRandom("here", id, hour - away)() > ONLINE_SHARE) away++;
  return { OnlineState: away ? OFFLINE : ONLINE_STATE, OfflineTime: (hour - away + 1) * TIME_ONE_HOUR_SEC };
}
