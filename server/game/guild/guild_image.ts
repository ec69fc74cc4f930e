import { clock } from "#engine/clock";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GameObject } from "#scripts/entity/game_object";
import type { GameGuild, GameGuildMember } from "#scripts/entity/guild_records";
import { encodeImage } from "#scripts/entity/image_codec";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { warTime } from "#server/gvg/settings";
import { seconds } from "../days";
import { diceOf } from "../inhabitants/dice";
import { headOf } from "../inhabitants/faces";
import { isInhabitant, type Person, peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { findGuild, type Guild, levelOf, memberIds, presidentOf } from "./guild_book";
import { noteGuildLevel } from "./guild_levels";
import { takenPlaces } from "./guild_members";
import { signInsOf } from "./guild_sign_ins";

/* A guild as its members' clients know it. They are sent each change immediately. */

const [OFFLINE, ONLINE] = [1, 2];
/** Share of the inhabitants who are online. They come and go by the hour. */
const HERE = 0.35;

/**
 * Minimum number of milliseconds between two updates of how the members look and who is online, which take a
 * moment to compute.
 */
const PACE = 1000;

/** The guild as its members have received it, and when, on the clock that nobody sets back. */
interface Mirror {
  image: GameGuild;
  toldAt: number;
}

const mirrors = new WeakMap<Players, Map<number, Mirror>>();

function mirrorOf(players: Players, id: number) {
  const known = mirrors.get(players) ?? new Map<number, Mirror>();
  mirrors.set(players, known);
  const mirror = known.get(id) ?? { image: new GameEntity.GameGuild(), toldAt: Number.NEGATIVE_INFINITY };
  known.set(id, mirror);
  return mirror;
}

/** IDs of guilds with possible changes that weren't sent yet. */
const waiting = new WeakMap<Players, Set<number>>();

/** Sends changes of the guild immediately, and those of the members themselves once a second. */
export function followGuild(players: Players, id: number) {
  const isChanged = players.shared.shelf("guilds").isOpen(id);
  if (isChanged || clock.steady() >= mirrorOf(players, id).toldAt + PACE) tellGuild(players, id);
  // Always check again later, because a member's power is only computed when everything else is settled.
  const late = waiting.get(players) ?? new Set();
  waiting.set(players, late.add(id));
}

/** Sends the changes of all guilds whose second is over. */
export function tellLateGuilds(players: Players) {
  for (const id of waiting.get(players) ?? [])
    if (clock.steady() >= mirrorOf(players, id).toldAt + PACE) tellGuild(players, id);
}

/** Sends all members what has changed since the last time. */
export function tellGuild(players: Players, id: number) {
  waiting.get(players)?.delete(id);
  const guild = findGuild(players, id);
  if (!guild) return;
  const level = levelOf(guild);
  // Members who are away get it when they come back.
  const members = memberIds(guild).flatMap((member) => players.present(member) ?? []);
  for (const { record } of members) noteGuildLevel(record, level);
  mirrorOf(players, id).toldAt = clock.steady();
  const delta = takeDelta(imageOf(players, guild));
  if (!delta) return;
  const Buff = encodeImage(delta);
  for (const member of members) if (member.isHere) member.push("GuildSynData", { Buff });
}

/** Returns the whole guild, for clients that request it. */
export function wholeGuild(players: Players, guild: Readonly<Guild>) {
  followGuild(players, guild.id);
  return encodeImage(mirrorOf(players, guild.id).image.MsgWriteAll());
}

function imageOf(players: Players, guild: Readonly<Guild>) {
  const { image } = mirrorOf(players, guild.id);
  const { bossId, bosses, changes, members } = guild;
  Object.assign(image, {
    GuildId: guild.id,
    GuildName: guild.name,
    GuildIcon: guild.icon,
    GuildLevel: levelOf(guild),
    ServerId: 1,
    JoinType: guild.joinType,
    JoinCondition: guild.joinCondition,
    // A place that would be given up is free: the president's client accepts nobody in a full guild.
    MemberCount: takenPlaces(players, guild),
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
  Object.assign(image.GuildExpeditionBossManager, {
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
  fill(image.Members, entriesOf(players, joined));
  fill(image.ApplyMembers, entriesOf(players, waiting));
  const news = guild.news.map(({ id, at, text, name }) => [id, { LogTime: at, Content: `${text}|${name}` }]);
  fill(image.GuildLog, Object.fromEntries(news));
  return image;
}

/** Changes only what differs, because every change is sent to all members. */
function fill<Item extends GameObject>(map: GameObjectMap<Item>, entries: Record<string, Partial<Item>>) {
  for (const key of map.keys()) if (!entries[key]) map.remove(key);
  for (const [key, fields] of Object.entries(entries)) Object.assign(map.open(key), fields);
}

interface Entry {
  id: string;
  since: number;
  position: number;
}

const entriesOf = (players: Players, entries: readonly Entry[]) =>
  Object.fromEntries(
    entries.flatMap(({ id, since, position }) => {
      const person = peopleOf(players).find(Number(id));
      if (!person) return [];
      return [[id, { ...looksOf(person, players), JoinOrApplyTime: since, Position: position }]];
    }),
  );

function looksOf(person: Person, players: Players): Partial<GameGuildMember> {
  const { id, face } = person;
  const { gloop, fashion, wing, seniorWing } = face.leader;
  return {
    ...presence(person, players),
    WingGroupId: wing,
    SeniorWingId: seniorWing,
    AccountId: face.account,
    PlayerUid: id,
    Name: person.name,
    GloopId: gloop,
    Fp: Math.round(person.power),
    ...headOf(face),
    UsingFashion: fashion,
    UsingMount: face.mount,
    MemGVGSignupTime: isInhabitant(id)
      ? warSignUpOf(id)
      : (players.shared.look("guildWar")?.signUps[id] ?? 0),
  };
}

/** When an inhabitant has signed up for the war, in milliseconds, or 0. All of them do at some time. */
function warSignUpOf(id: number) {
  const { startTs, duration } = warTime(GVGTimeNodeType.Signup);
  const at = Math.floor(startTs + duration * diceOf("war", id, startTs)());
  return at <= seconds() ? 1000 * at : 0;
}

function presence({ id, face }: Person, players: Players) {
  if (!isInhabitant(id)) {
    const OnlineState = players.present(id)?.isHere ? ONLINE : OFFLINE;
    return { OnlineState, OfflineTime: face.lastSeen };
  }
  const hour = Math.floor(seconds() / TIME_ONE_HOUR_SEC);
  let away = 0;
  while (away < 24 && diceOf("here", id, hour - away)() > HERE) away++;
  return { OnlineState: away ? OFFLINE : ONLINE, OfflineTime: (hour - away + 1) * TIME_ONE_HOUR_SEC };
}
