import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { getGuildBossHealth } from "#scripts/battle/definitions/guild_boss_facts";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import {
  BOSS_DAMAGE_PER_POWER,
  GuildPosition,
  GuildText,
  MemberOption,
} from "#scripts/game_data/rules/guild_rules";
import { pack } from "#scripts/protocol/message_pack";
import { createMember } from "#server/chat/chat_store";
import { getOrCreateStack } from "#server/game/bag";
import { creditGuildBoss, hitBoss } from "#server/game/guild/guild_boss";
import { pushDueGuildChanges } from "#server/game/guild/guild_changes";
import { addApplicant, addMember } from "#server/game/guild/guild_members";
import { editGuild, type Guild, getGuilds } from "#server/game/guild/guild_store";
import { isInhabitant } from "#server/game/inhabitants/player_directory";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import type { Players } from "#server/game/players";
import { Code } from "#server/game/request_error";
import { settle, startDayIfDue } from "#server/game/settle";
import { noteAddress } from "#server/game/shared_address";
import { stages, tables } from "#server/game/tables";
import { isUnlocked } from "#server/game/unlocks";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { GUILD_BOSS_TICKET_ID, GUILD_COIN_ID, GUILD_MEDAL_ID } from "../support/items";

/** Guild of inhabitants that accepts all players immediately. */
const OPEN_GUILD_ID = 900_001;
/** Guild of inhabitants that players have to apply to. */
const APPROVAL_GUILD_ID = 900_002;

let president: Player;
let friend: Player;

beforeEach(() => {
  // The tests start on a Tuesday at noon.
  vi.spyOn(clock, "now").mockReturnValue(new Date(2026, 11, 22, 12).getTime());
  president = createNewPlayer(7);
  friend = createPlayer(president.players, 8);
  startDayIfDue(friend);
  for (const player of [president, friend]) {
    player.isOnline = true;
    player.record.MineManager.Deep = 80;
    getOrCreateStack(player.record, GEM_ID).Count = 200_000;
  }
});
afterEach(() => void vi.restoreAllMocks());

function advanceHours(hours: number) {
  const then = clock.now() + hours * TIME_ONE_HOUR_MSEC;
  vi.mocked(clock.now).mockReturnValue(then);
  for (const player of [president, friend]) settle(player);
}

const countItem = ({ record }: Player, itemId: number) => record.BagManager.get(itemId)?.Count ?? 0;
const createGuild = (player = president, JoinType = 1) =>
  sendRequest(player, "GuildCreate", { Name: "", IconId: 3, JoinType, JoinCondition: 1 }).Code;
const joinGuild = (player: Player, GuildId: number) => sendRequest(player, "GuildJoin", { GuildId }).Code;
const changeMember = (player: Player, target: Player, OptType: MemberOption) =>
  sendRequest(player, "GuildMemberMgr", { PlayerUid: target.id, OptType, Params: "" }).Code;
const getGuildId = ({ record }: Player) => record.GuildManager.GuildId;

function requestGuild(player: Player) {
  const guild = new GameEntity.GameGuild();
  guild.MsgReadFromBuffer(sendRequest(player, "GuildMainInfo").Data);
  return guild;
}

it("founds a guild for players who have unlocked that, and charges them once", () => {
  president.record.MineManager.Deep = 79;
  expect(createGuild()).toBe(Code.Locked);
  president.record.MineManager.Deep = 80;
  expect(createGuild()).toBe(Code.Ok);
  expect(countItem(president, GEM_ID)).toBe(199_000);
  expect(createGuild()).toBe(Code.HasGuild);
  const { GuildName, GuildIcon, PresidentRoleId, MemberCount } = requestGuild(president);
  expect(GuildName).toBe(`i18n_885(${getGuildId(president)})`);
  expect(GuildIcon).toBe(3);
  expect(PresidentRoleId).toBe(7);
  expect(MemberCount).toBe(1);
  expect(isUnlocked(president.record, "GuildBoss")).toBe(true);
  expect(isUnlocked(friend.record, "GuildBoss")).toBe(false);
});

it("notifies members of actions immediately, and of changed profiles once a second", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  let time = clock.steady();
  vi.spyOn(clock, "steady").mockImplementation(() => time);
  const { players } = president;
  const countPushesAfter = (work: () => void) => {
    players.commit();
    friend.takePushes();
    work();
    return friend.takePushes().length;
  };
  const rename = (nick: string) => {
    president.record.StringPropMgr.nick = nick;
    settle(president);
  };
  time += 1000;
  expect(countPushesAfter(() => rename("Ann"))).toBe(1);
  expect(countPushesAfter(() => rename("Anna"))).toBe(0);
  expect(countPushesAfter(() => void sendRequest(president, "GuildSign"))).toBe(1);
  expect(countPushesAfter(() => rename("Ann"))).toBe(0);
  expect(countPushesAfter(() => pushDueGuildChanges(players))).toBe(0);
  time += 1000;
  expect(
    countPushesAfter(() => pushDueGuildChanges(players)),
    "a delayed change is sent without another request",
  ).toBe(1);
  expect(countPushesAfter(() => pushDueGuildChanges(players))).toBe(0);
  time += 1000;
  countPushesAfter(() => {
    president.record.AttackProp.Level = 500;
    settle(president);
  });
  time += 1000;
  expect(
    countPushesAfter(() => pushDueGuildChanges(players)),
    "a late change of power is sent as well",
  ).toBe(1);
});

it("lets players join immediately, or after a leader has agreed", () => {
  createGuild(president, 2);
  // Also apply to another guild. This application ends when either guild accepts the player.
  joinGuild(friend, APPROVAL_GUILD_ID);
  expect(joinGuild(friend, getGuildId(president))).toBe(Code.Ok);
  expect(getGuildId(friend)).toBe(0);
  expect(joinGuild(friend, getGuildId(president))).toBe(Code.AlreadyApplied);
  expect(requestGuild(president).ApplyMembers.keys()).toEqual(["8"]);
  expect(changeMember(friend, friend, MemberOption.Approve)).toBe(Code.NoGuild);
  expect(changeMember(president, friend, MemberOption.Approve)).toBe(Code.Ok);
  expect(getGuildId(friend)).toEqual(getGuildId(president));
  expect(requestGuild(friend).MemberCount).toBe(2);
  expect(requestGuild(president).ApplyMembers.size).toBe(0);
  expect([...friend.record.GuildManager.ApplyGuildIds.keys()]).toEqual([]);
  const stranger = createPlayer(president.players, 9);
  expect(changeMember(president, stranger, MemberOption.Approve)).toBe(Code.NoSuchMember);
  expect(getGuildId(stranger)).toBe(0);
});

it("a crowd from one address makes room for applicants from others and the president's friends", () => {
  createGuild(president, 2);
  const guild = editGuild(president.players, getGuildId(president)) as Guild;
  const crowd = Array.from({ length: 101 }, (_, index) => 100 + index);
  for (const id of crowd) noteAddress(id, "192.0.2.9");
  expect(crowd.filter((id) => !addApplicant(president.players, guild, id))).toEqual([200]);
  expect(addApplicant(president.players, guild, 9)).toBe(true);
  expect(guild.applicants[199]).toBeUndefined();
  president.players.shared
    .getCollection("chatMembers")
    .put(president.id, { ...createMember(), friends: [200] });
  expect(addApplicant(president.players, guild, 200)).toBe(true);
  expect(Object.keys(guild.applicants)).toHaveLength(101);
});

it("inhabitants' guilds have room: some accept players immediately, others after a while", () => {
  expect(joinGuild(president, OPEN_GUILD_ID)).toBe(Code.Ok);
  expect(getGuildId(president)).toBe(OPEN_GUILD_ID);
  expect(joinGuild(friend, APPROVAL_GUILD_ID)).toBe(Code.Ok);
  expect(getGuildId(friend)).toBe(0);
  advanceHours(0.01);
  expect(getGuildId(friend)).toBe(0);
  advanceHours(0.02);
  expect(getGuildId(friend)).toBe(APPROVAL_GUILD_ID);
  expect(friend.record.GuildManager.JoinGuildTime, "joined in the past").toBeLessThan(clock.now() / 1000);
  expect(requestGuild(president).Members.get(7)?.Position).toBe(GuildPosition.Member);
  expect(requestGuild(president).PresidentRoleId).toBeGreaterThan(900_000_000);
});

it("inhabitants' guilds have their first boss even if the clock was ahead when the world began", () => {
  advanceHours(-48);
  joinGuild(president, OPEN_GUILD_ID);
  expect(editGuild(president.players, OPEN_GUILD_ID)?.bossId).toBe(1);
});

it("when all inhabitants' guilds are full, some inhabitants found another one, and are active there", () => {
  const { players } = president;
  const joined = clock.now() / 1000;
  for (const { id } of getGuilds(players)) {
    const { members } = editGuild(players, id) as Guild;
    for (let guest = 100; Object.keys(members).length < 15; guest++)
      members[guest] = { joined, position: GuildPosition.Member };
  }
  // A guild with room that requires an application doesn't keep inhabitants from founding another one.
  createGuild(friend, 2);
  const requestListedIds = () =>
    Object.values(toSnapshot(sendRequest(president, "GuildList").Data)).map((entry) => {
      const guild = new GameEntity.GameGuildRecommendObj();
      guild.MsgReadFromBuffer(entry as SentSnapshot);
      return guild.GuildId;
    });
  const [newGuildId = 0, ...others] = requestListedIds();
  expect(others).toEqual([getGuildId(friend)]);
  expect(joinGuild(president, newGuildId)).toBe(Code.Ok);
  advanceHours(24);
  const { MemberCount, SignCountWeek, GuildExpeditionBossManager: boss } = requestGuild(president);
  expect(MemberCount).toBe(6);
  expect(SignCountWeek).toBeGreaterThan(0);
  expect(boss.CurBossId > 1 || boss.CurBossTotalDamage > 0).toBe(true);
  // The inhabitants make room for players, except for the leader. Those who leave can found another guild for
  // new players.
  expect(fillGuild(president, newGuildId).length).toBeGreaterThan(12);
  expect(countInhabitants(president)).toBe(1);
});

/** Creates a player who has just logged in and wants to join a guild. `isIn` says whether there was room. */
function createApplicant(players: Players, id: number, guildId = OPEN_GUILD_ID) {
  const player = createPlayer(players, id);
  player.record.MineManager.Deep = 80;
  player.record.timeManger.LastLoginTime = clock.now() / 1000;
  return { player, isIn: joinGuild(player, guildId) === 0 };
}

const countInhabitants = (player: Player) =>
  [...requestGuild(player).Members.keys()].filter((id) => isInhabitant(Number(id))).length;

/** Fills a guild with players, and returns them. */
function fillGuild({ players }: Player, guildId: number) {
  const members: Player[] = [];
  let next = createApplicant(players, 200, guildId);
  for (; next.isIn; next = createApplicant(players, next.player.id + 1, guildId)) members.push(next.player);
  return members;
}

/**
 * Fills the guild that accepts everybody, and stops its inhabitants from earning experience, which would add
 * places.
 */
function fillFreeGuild(player: Player) {
  const members = fillGuild(player, OPEN_GUILD_ID);
  const guild = editGuild(player.players, OPEN_GUILD_ID) as Guild;
  guild.lived = Number.MAX_SAFE_INTEGER;
  return { members, guild };
}

it("in a full guild of inhabitants, each new player replaces one who was away for a week", () => {
  const { players } = president;
  const { members, guild } = fillFreeGuild(president);
  const [first, second, ...others] = members;
  for (const { id } of others.slice(1)) guild.members[id].position = GuildPosition.Vice;
  others[0].isOnline = true;
  advanceHours(7 * 24 - 1);
  expect(joinGuild(president, OPEN_GUILD_ID)).toBe(Code.GuildFull);
  advanceHours(1);
  first.record.timeManger.LastLoginTime += 1;
  const recommendation = new GameEntity.GameGuildRecommendObj();
  recommendation.MsgReadFromBuffer(
    toSnapshot(sendRequest(president, "GuildSearch", { GuildId: OPEN_GUILD_ID }).Data)[1] as SentSnapshot,
  );
  expect(recommendation.MemberCount, "the list shows a free slot").toBe(
    Object.keys(guild.members).length - 1,
  );
  expect(joinGuild(president, OPEN_GUILD_ID)).toBe(0);
  expect(getGuildId(president)).toBe(OPEN_GUILD_ID);
  expect(getGuildId(second)).toBe(0);
  expect(getGuildId(first)).toBe(OPEN_GUILD_ID);
  expect(joinGuild(friend, OPEN_GUILD_ID), "the next member has been away for less than a week").toBe(
    Code.GuildFull,
  );
  advanceHours(1);
  expect(joinGuild(friend, OPEN_GUILD_ID)).toBe(0);
  expect(getGuildId(first)).toBe(0);
  expect(createApplicant(players, 99).isIn).toBe(false);
  expect(second.record.MailMgr.Mails.values().map(({ ConfId }) => ConfId)).toContain(14);
  expect(joinGuild(second, APPROVAL_GUILD_ID), "no waiting time after being replaced").toBe(0);
  // This player was online for more than a week, until the server was killed. The start of the last day was
  // stored as their last visit.
  startDayIfDue(others[0]);
  others[0].isOnline = false;
  expect(createApplicant(players, 98).isIn).toBe(false);
  expect(getGuildId(others[0])).toBe(OPEN_GUILD_ID);
});

it("absent veterans keep their places as long as a member who only came once can make room", () => {
  const { members } = fillFreeGuild(president);
  const [veteran, partner, ...guests] = members;
  for (const { id } of members) noteAddress(id, `198.51.100.${id}`);
  for (const { id, record } of [veteran, partner]) {
    noteAddress(id, "192.0.2.1");
    record.MaxProgress += 1;
    record.timeManger.LastLoginTime -= 1;
  }
  advanceHours(8 * 24);
  expect(joinGuild(president, OPEN_GUILD_ID)).toBe(0);
  expect(getGuildId(veteran)).toBe(OPEN_GUILD_ID);
  expect(getGuildId(partner)).toBe(OPEN_GUILD_ID);
  expect(guests.filter((guest) => getGuildId(guest) === 0)).toHaveLength(1);
});

it("in a guild founded by a player, inhabitants make room for players, but players never do", () => {
  createGuild();
  advanceHours(1000);
  const friends = fillGuild(president, getGuildId(president));
  advanceHours(30 * 24);
  expect(friends.length).toEqual(requestGuild(president).MemberCount - 1);
  expect(countInhabitants(president)).toBe(0);
  expect(createApplicant(president.players, 300, getGuildId(president)).isIn).toBe(false);
  expect(friends.every((player) => getGuildId(player) === getGuildId(president))).toBe(true);
});

it("a president can accept a friend in place of an inhabitant, and the client knows that", () => {
  createGuild(president, 2);
  const guild = editGuild(president.players, getGuildId(president)) as Guild;
  const joined = clock.now() / 1000;
  for (let id = 900_000_001; Object.keys(guild.members).length < 15; id++)
    guild.members[id] = { joined, position: GuildPosition.Member };
  expect(joinGuild(friend, guild.id)).toBe(Code.Ok);
  expect(requestGuild(president).MemberCount).toBe(14);
  expect(changeMember(president, friend, MemberOption.Approve)).toBe(Code.Ok);
  expect(getGuildId(friend)).toEqual(guild.id);
});

it("notifies all members of a change, and nobody else", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  const stranger = createPlayer(president.players, 9);
  stranger.isOnline = true;
  for (const player of [president, friend, stranger]) player.takePushes();
  expect(sendRequest(friend, "GuildSign").Code).toBe(Code.Ok);
  expect([president, friend, stranger].map((player) => player.takePushes().length > 0)).toEqual([
    true,
    true,
    false,
  ]);
  friend.isOnline = false;
  sendRequest(president, "GuildSign");
  expect(friend.takePushes()).toEqual([]);
});

it("rewards one sign-in per calendar day", () => {
  createGuild();
  expect(sendRequest(president, "GuildSign")).toMatchObject({
    Code: Code.Ok,
    SignAwards: { [GUILD_MEDAL_ID]: 100, [GUILD_COIN_ID]: 20 },
  });
  expect(sendRequest(president, "GuildSign").Code).toBe(Code.AlreadySignedIn);
  expect(requestGuild(president).SignCountToday).toBe(1);
  advanceHours(12);
  const { SignCountToday, SignCountWeek } = requestGuild(president);
  expect(SignCountWeek).toBeGreaterThanOrEqual(1);
  expect(SignCountToday).toBe(0);
  expect(sendRequest(president, "GuildSign").Code).toBe(Code.Ok);
});

it("leaders name the guild, and no name can pass for a text of the game", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  const rename = (player: Player, Name: string) =>
    sendRequest(player, "GuildSetting", { Name, Notice: "n", Fields: GuildText.Name }).Code;
  expect(["my i18n_141", "x".repeat(21), "   ", "TurnipClub"].map((name) => rename(president, name))).toEqual(
    [Code.GuildNotChanged, Code.GuildNotChanged, Code.GuildNotChanged, Code.NameTaken],
  );
  expect(rename(friend, "Ours")).toBe(Code.NoSuchRight);
  expect(rename(president, " Owls ")).toBe(Code.Ok);
  expect(countItem(president, GEM_ID)).toBe(199_000);
  expect(rename(president, "Cats")).toBe(Code.Ok);
  expect(countItem(president, GEM_ID)).toBe(149_000);
  const changeNotice = (Notice: string) =>
    sendRequest(president, "GuildSetting", { Notice, Fields: GuildText.Notice }).Code;
  expect(changeNotice("a\nb")).toBe(Code.ChangedTooOften);
  advanceHours(1);
  expect(changeNotice("a\nb")).toBe(Code.Ok);
  expect(requestGuild(friend).Notice).toBe("ab");
  expect(requestGuild(friend).GuildName).toBe("Cats");
});

it("leaders choose the icon and the join policy, and then can't change them for a while", () => {
  createGuild(president, 2);
  const changeIcon = (player: Player, IconId: number) =>
    sendRequest(player, "AlterGuideIcon", { IconId }).Code;
  const open = (JoinType: number) =>
    sendRequest(president, "AlterGuideJoinType", { JoinType, JoinCondition: 1 }).Code;
  expect(open(1)).toBe(Code.Ok);
  expect(open(2)).toBe(Code.ChangedTooOften);
  expect(joinGuild(friend, getGuildId(president))).toBe(Code.Ok);
  expect(getGuildId(friend)).toBe(getGuildId(president));
  expect(changeIcon(friend, 4)).toBe(Code.NoSuchRight);
  expect(changeIcon(president, 4)).toBe(Code.Ok);
  expect(changeIcon(president, 5)).toBe(Code.ChangedTooOften);
  expect(requestGuild(friend).GuildIcon).toBe(4);
  advanceHours(3);
  expect(open(2)).toBe(Code.Ok);
  expect(changeIcon(president, 5)).toBe(Code.ChangedTooOften);
});

it("positions determine what members may do, and players who leave must wait before joining again", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  expect(changeMember(friend, president, MemberOption.Expel)).toBe(Code.NoSuchRight);
  expect(sendRequest(president, "GuildLeave").Code).toBe(Code.PresidentMustStay);
  expect(changeMember(president, friend, MemberOption.Promote)).toBe(Code.Ok);
  expect(changeMember(friend, president, MemberOption.Expel)).toBe(Code.NoSuchRight);
  const vice = createPlayer(president.players, 9);
  vice.record.MineManager.Deep = 80;
  joinGuild(vice, getGuildId(president));
  const promotions = [1, 2].map(() => changeMember(president, vice, MemberOption.Promote));
  expect(promotions).toEqual([Code.Ok, Code.Ok]);
  expect(changeMember(friend, vice, MemberOption.Expel)).toBe(Code.NoSuchRight);
  expect(changeMember(president, friend, MemberOption.HandOver)).toBe(Code.Ok);
  expect(requestGuild(president).PresidentRoleId).toBe(8);
  expect(requestGuild(president).Members.get(7)?.Position).toEqual(GuildPosition.Member);
  expect(changeMember(friend, president, MemberOption.Expel)).toBe(Code.Ok);
  expect(getGuildId(president)).toBe(0);
  expect(joinGuild(president, OPEN_GUILD_ID)).toBe(Code.TooEarlyToJoin);
  advanceHours(1.01);
  expect(joinGuild(president, OPEN_GUILD_ID)).toBe(Code.Ok);
  const guild = getGuildId(friend);
  expect(sendRequest(friend, "GuildDisband").Code).toBe(Code.Ok);
  expect(getGuildId(friend)).toBe(0);
  expect(sendRequest(president, "GuildMainInfoOther", { GuildId: guild }).Code).toBe(Code.NoSuchGuild);
});

it("players who lose their guild get a mail if they are away, and a notice if they are online", () => {
  const away = createPlayer(president.players, 9);
  away.record.MineManager.Deep = 80;
  createGuild();
  const mails = [away, friend].map((player) => {
    const before = player.record.MailMgr.Mails.size;
    expect(joinGuild(player, getGuildId(president))).toBe(Code.Ok);
    expect(changeMember(president, player, MemberOption.Expel)).toBe(Code.Ok);
    player.record.GuildManager.NextJoinTime = 0;
    expect(joinGuild(player, getGuildId(president))).toBe(Code.Ok);
    return () => [...player.record.MailMgr.Mails.values()].slice(before).map(({ ConfId }) => ConfId);
  });
  sendRequest(president, "GuildDisband");
  expect(mails.map((sent) => sent())).toEqual([[15, 16], []]);
});

it("joining a guild counts for the quest, even if the player leaves before claiming the reward", () => {
  const JOIN_QUEST_ID = 51010054;
  setMainProgress(president.record, 220301011, JOIN_QUEST_ID);
  joinGuild(president, OPEN_GUILD_ID);
  expect(sendRequest(president, "GuildLeave").Code).toBe(Code.Ok);
  expect(president.record.GameSimpleTaskManager.get(JOIN_QUEST_ID)?.count).toBe(1);
});

it("a president who stays away for a week can be replaced", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  expect(sendRequest(friend, "ImpeachPresident").Code).toBe(Code.PresidentIsHere);
  president.isOnline = false;
  president.record.timeManger.LastLoginTime = clock.now() / 1000;
  expect(sendRequest(friend, "ImpeachPresident").Code, "online when the server was killed").toBe(
    Code.PresidentIsHere,
  );
  president.record.timeManger.LastOfflineTime = clock.now() / 1000;
  advanceHours(167);
  expect(sendRequest(friend, "ImpeachPresident").Code).toBe(Code.PresidentIsHere);
  advanceHours(1);
  const newcomer = createPlayer(president.players, 9);
  newcomer.record.MineManager.Deep = 80;
  joinGuild(newcomer, getGuildId(president));
  expect(sendRequest(newcomer, "ImpeachPresident").Code).toBe(Code.PresidentIsHere);
  expect(sendRequest(friend, "ImpeachPresident").Code).toBe(Code.Ok);
  expect(requestGuild(friend).PresidentRoleId).toBe(8);
});

it("inhabitants join a player's guild, and leave places free", () => {
  createGuild();
  advanceHours(0.1);
  expect(requestGuild(president).MemberCount).toBe(2);
  advanceHours(1000);
  const { MemberCount, Members, SignCountWeek, GuildLog } = requestGuild(president);
  expect(MemberCount).toBe(10);
  expect(Members.size).toBe(10);
  const joiningTimes = Members.values().map(({ JoinOrApplyTime }) => JoinOrApplyTime);
  expect(new Set(joiningTimes).size, "joining times differ, though they are computed together").toBe(10);
  expect(GuildLog.values().map(({ LogTime }) => LogTime)).toEqual(expect.arrayContaining(joiningTimes));
  expect(SignCountWeek).toBeGreaterThan(0);
  const [, visitor] = Members.values();
  const card = new GameEntity.DisplayCardInfo();
  card.MsgReadFromBuffer(sendRequest(president, "DisplayCardInfo", { TargetUid: visitor.PlayerUid }).Data);
  expect(card.GuildId).toBe(getGuildId(president));
  const handOver = { PlayerUid: visitor.PlayerUid, OptType: MemberOption.HandOver };
  expect(sendRequest(president, "GuildMemberMgr", handOver).Code).toBe(Code.WillNotLead);
  expect(requestGuild(president).PresidentRoleId).toBe(7);
});

const FIRST_BOSS_STAGE_ID = 370101001;
const SECOND_BOSS_STAGE_ID = 370101002;
const reportBossFight = (player: Player, damage: number, stageId = FIRST_BOSS_STAGE_ID) =>
  creditGuildBoss(player, {
    stage: stages.getOne(stageId) as never,
    won: true,
    kills: 0,
    coins: 0,
    damage,
    level: 0,
  });

function requestBossRecord(player: Player, BossId = 1) {
  const boss = new GameEntity.GuildBossRecord();
  boss.MsgReadFromBuffer(sendRequest(player, "GuildBossRecordInfo", { BossId }).Data);
  return boss;
}

const getDamageDealt = (player: Player) =>
  requestBossRecord(player).ChallengeRecords.get(player.id)?.ChallengeDamage ?? 0;

it("members damage the boss together, with a ticket for each fight", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  const enter = () => sendRequest(president, "FightGetInputData", { FightType: 7, TargetId: 1 }).Code;
  expect(countItem(president, GUILD_BOSS_TICKET_ID)).toBe(4);
  expect(enter()).toBe(Code.Ok);
  reportBossFight(president, 10);
  reportBossFight(friend, 20);
  reportBossFight(president, 5);
  expect(countItem(president, GUILD_BOSS_TICKET_ID)).toBe(2);
  expect(countItem(president, GUILD_COIN_ID)).toBe(40);
  const { TotalDamage, ChallengeRecords } = requestBossRecord(friend);
  expect(getDamageDealt(president)).toBe(15);
  expect(getDamageDealt(friend)).toBe(20);
  expect(ChallengeRecords.get(8)?.ChallengeCount).toBe(1);
  expect(requestGuild(friend).GuildExpeditionBossManager.CurBossTotalDamage).toBe(TotalDamage);
  // The reported damage is capped at what the player can do.
  reportBossFight(president, 1e12);
  expect(getDamageDealt(president)).toBeLessThan(1e6);
  reportBossFight(president, 1);
  expect(countItem(president, GUILD_BOSS_TICKET_ID)).toBe(0);
  expect(enter()).toBe(Code.TooFewItems);
  reportBossFight(president, 1);
  expect(requestBossRecord(president).ChallengeRecords.get(7)?.ChallengeCount).toBe(4);
  advanceHours(17);
  expect(countItem(president, GUILD_BOSS_TICKET_ID)).toBe(4);
});

it("accepts damage done with blessings, even if these have ended, but not from players who had none", () => {
  createGuild();
  // Make the president strong enough to survive the boss's hits for a while.
  for (const prop of [president.record.AttackProp, president.record.HpProp]) prop.Level = 500;
  const now = clock.now() / 1000;
  /**
   * Returns the damage that counts when a client claims far too much, with blessings that end at `ExpireTime`
   * (0: none).
   */
  const claimDamage = (ExpireTime: number) => {
    for (const blessing of president.record.BlessMgr.CurrBless.values())
      Object.assign(blessing, { Level: 30, ExpireTime });
    settle(president);
    const before = getDamageDealt(president);
    reportBossFight(president, 1e12);
    return getDamageDealt(president) - before;
  };
  const [never, during, after] = [0, now + 60, now - 60].map(claimDamage);
  expect(during).toBeGreaterThan(3 * never);
  expect(after / during).toBeCloseTo(1);
});

it("members of very different strength all hurt the boss, and only its killer gets the extra reward", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  const guild = editGuild(president.players, getGuildId(president)) as Guild;
  const maxDamage = BOSS_DAMAGE_PER_POWER * getFightingPower(president.record);
  const hitAndMeasure = (player: Player, damage: number) => {
    const before = guild.bosses[1]?.damage ?? 0;
    hitBoss(president.players, guild, player.id, damage);
    return (guild.bosses[1].damage - before) / getGuildBossHealth(1);
  };
  const wounds = [
    hitAndMeasure(president, maxDamage),
    hitAndMeasure(president, 1e9 * maxDamage),
    hitAndMeasure(friend, maxDamage / 1e6),
    hitAndMeasure(friend, 0),
  ];
  expect(wounds.map((share) => Number(share.toFixed(3)))).toEqual([0.2, 0.2, 0.125, 0]);
  guild.bosses[1].damage = 0.95 * getGuildBossHealth(1);
  // Both players were fighting when the boss was defeated.
  const coins = [president, friend].map((player) => {
    const before = countItem(player, GUILD_COIN_ID);
    reportBossFight(player, 10);
    return countItem(player, GUILD_COIN_ID) - before;
  });
  expect(coins).toEqual([110, 20]);
  expect(requestBossRecord(president).KillerId).toBe(7);
});

it("a fight that is reported twice counts once, and its result is sent twice", () => {
  createGuild();
  const push = vi.spyOn(president, "push");
  const check = (stage = FIRST_BOSS_STAGE_ID) =>
    sendRequest(president, "FightDataCheck", {}, [1, stage, 0, 0, 5, pack({ 0: pack({ 1: stage }) })]).Code;
  expect(check()).toBe(Code.Ok);
  expect(check()).toBe(Code.Ok);
  expect(countItem(president, GUILD_BOSS_TICKET_ID)).toBe(3);
  expect(getDamageDealt(president)).toBe(5);
  const notice = { Code: Code.Ok, BossId: 1, IsKilled: false, Rewards: [[GUILD_COIN_ID, 20]] };
  const getGuildUpdates = () =>
    push.mock.calls.flatMap(([name, fields]) => (name === "GuildBossFightNotify" ? [fields] : []));
  expect(getGuildUpdates()).toEqual([notice, notice]);
  // The result is also sent twice for a fight that is refused, here because it is another boss's turn.
  const refused = { Code: Code.NoSuchRight, BossId: 2, IsKilled: false };
  check(SECOND_BOSS_STAGE_ID);
  check(SECOND_BOSS_STAGE_ID);
  expect(getGuildUpdates().slice(2)).toEqual([refused, refused]);
});

it("a defeated boss is replaced on the next morning, and its ranking is rewarded once", () => {
  createGuild();
  const guild = editGuild(president.players, getGuildId(president)) as Guild;
  guild.bosses[1] = { damage: getGuildBossHealth(1) - 1, killer: 0, hits: {} };
  reportBossFight(president, 5);
  expect(requestBossRecord(president).KillerId).toBe(7);
  expect(countItem(president, GUILD_COIN_ID)).toBe(110);
  const mailCount = president.record.MailMgr.Mails.size;
  advanceHours(15);
  expect(requestGuild(president).GuildExpeditionBossManager.CurBossId).toBe(1);
  expect(president.record.MailMgr.Mails.size).toEqual(mailCount);
  advanceHours(1.01);
  expect(requestGuild(president).GuildExpeditionBossManager.CurBossId).toBe(2);
  // A player who was still fighting the previous boss gets one hit on the new one.
  const getHitCount = () => requestBossRecord(president, 2).ChallengeRecords.get(7)?.ChallengeCount;
  reportBossFight(president, 5);
  expect(getHitCount()).toBe(1);
  advanceHours(1);
  reportBossFight(president, 5);
  expect(getHitCount()).toBe(1);
  const mail = president.record.MailMgr.Mails.values().at(-1);
  expect(mail?.MailRewards.get(GUILD_COIN_ID)?.Count).toBe(600);
  expect(requestBossRecord(president, 1).KillerId).toBe(7);
});

const getBossMails = ({ record: { MailMgr } }: Player) =>
  MailMgr.Mails.values().filter(({ ConfId }) => ConfId === 5);

function defeatBoss(guildId: number, bossId: number, by: readonly number[]) {
  const hits = Object.fromEntries(by.map((id) => [id, { count: 1, damage: 9, at: clock.now() / 1000 }]));
  const battle = { damage: 18, killer: by[0], hits };
  Object.assign(editGuild(president.players, guildId) as Guild, { bossId, bosses: { [bossId]: battle } });
}

it("players who change guilds, or found another one, get no more rewards than those who stay", () => {
  createGuild();
  joinGuild(friend, OPEN_GUILD_ID);
  defeatBoss(getGuildId(president), 1, [7]);
  defeatBoss(OPEN_GUILD_ID, 2, [7, 8]);
  sendRequest(president, "GuildDisband");
  advanceHours(2);
  createGuild();
  defeatBoss(getGuildId(president), 1, [7]);
  advanceHours(22);
  expect([president, friend].map((player) => getBossMails(player).length)).toEqual([1, 1]);
});

it("players who leave a guild are rewarded for their last day, even if nobody opens it again", () => {
  joinGuild(friend, OPEN_GUILD_ID);
  defeatBoss(OPEN_GUILD_ID, 1, [8]);
  sendRequest(friend, "GuildLeave");
  createGuild();
  advanceHours(24);
  addMember(president.players, editGuild(president.players, getGuildId(president)) as Guild, friend.id);
  defeatBoss(getGuildId(president), 1, [7, 8]);
  advanceHours(24);
  expect(getBossMails(friend), "the prize of the former guild is still missing").toHaveLength(1);
  startDayIfDue(friend);
  expect(getBossMails(friend)).toHaveLength(2);
});

it("a repeated boss gives rewards again, and a guild that closes gives them immediately", () => {
  createGuild();
  joinGuild(friend, getGuildId(president));
  const last = Math.max(...Object.keys(tables.GuildBossConfigData.getAll()).map(Number));
  const beatBoss = (bossId = last) => defeatBoss(getGuildId(president), bossId, [7, 8]);
  for (const [day, bossId] of [1, 1, last].entries()) {
    beatBoss(bossId);
    advanceHours(24);
    expect(getBossMails(president)).toHaveLength(day + 1);
  }
  beatBoss();
  expect(sendRequest(president, "GuildDisband").Code).toBe(Code.Ok);
  expect([president, friend].map((player) => getBossMails(player).length)).toEqual([4, 4]);
  const paid = president.record.GuildManager.ExpeditionBossRecords.keys().map(Number);
  expect(Math.min(...paid), "keys of paid prizes must not be boss IDs").toBeGreaterThan(last);
});

it("sells techniques stage by stage, and they make players stronger", () => {
  createGuild();
  getOrCreateStack(president.record, GUILD_COIN_ID).Count = 60;
  const buyTech = (NodeId: number, Stage: number) =>
    sendRequest(president, "GuildTechEnchance", { NodeId, Stage }).Code;
  const before = president.record.AttackProp.Value;
  expect(buyTech(1021, 1)).toBe(Code.Locked);
  expect(buyTech(1011, 1)).toBe(Code.Ok);
  expect(buyTech(2011, 1)).toBe(Code.Locked);
  expect(buyTech(1011, 3)).toBe(Code.IllegalParameter);
  expect(president.record.AttackProp.Value / before).toBeCloseTo(1.05);
  for (const stage of [2, 3, 4, 5]) buyTech(1011, stage);
  expect(buyTech(1011, 6)).toBe(Code.HighestLevel);
  expect(buyTech(1021, 1)).toBe(Code.TooFewItems);
  expect(countItem(president, GUILD_COIN_ID)).toBe(10);
  expect(sendRequest(president, "GuildTechReset", { TechType: 1 }).Code).toBe(Code.Ok);
  expect(countItem(president, GUILD_COIN_ID)).toBe(60);
  expect(president.record.AttackProp.Value).toBeCloseTo(before);
});
