import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { toSnapshot } from "#scripts/entity/tracked_object";
import { sampleNextFight } from "#server/game/contests/world_boss_ranking";
import { parseDateMs } from "#server/game/days";
import { addMember } from "#server/game/guild/guild_members";
import { createGuild, editGuild, type Guild } from "#server/game/guild/guild_store";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle, startDayIfDue } from "#server/game/settle";
import { createFighter } from "../battle/fighter";
import { sendRequest } from "../server/game/new_player";

const HORN_ID = 11021008;
const BOX_ID = 11080204;
/** A Wednesday. */
const DAY = "2026-12-30";

const setTime = (text: string) => void vi.spyOn(clock, "now").mockReturnValue(parseDateMs(text));
const countItems = ({ record }: Player, item: number) => record.BagManager.get(item)?.Count ?? 0;
const getEntries = (response: { RankInfo?: unknown }) =>
  Object.values(toSnapshot(response.RankInfo as Uint8Array)) as unknown[][];
const requestRanking = (player: Player, Type: number) => sendRequest(player, "GetWorldBossRank", { Type });
const fight = (player: Player) => sendRequest(player, "WorldBossFightResult");
/** Returns the boss's mails, each with its ID and its rewards. */
const getBossMails = ({ record }: Player) =>
  record.MailMgr.Mails.values()
    .filter(({ ConfId }) => [4, 5, 11].includes(ConfId))
    .map(({ ConfId, MailRewards }) => [
      ConfId,
      ...MailRewards.values().map(({ ItemId, Count }) => [ItemId, Count]),
    ]);

let player: Player;

beforeEach(() => {
  vi.restoreAllMocks();
  setTime(`${DAY} 09:00:00`);
  player = createFighter(6000);
  player.record.MaxProgress = 220301011;
  // The server is some days old.
  player.record.UgcManager.serverOpenTime = parseDateMs("2026-12-25 09:00:00");
  settle(player);
});

it("a fight costs a horn, and its damage is ranked among the others'", () => {
  expect(requestRanking(player, 1).RankIndex).toBe(0);
  const horns = countItems(player, HORN_ID);
  const response = fight(player);
  const [, report, damage] = response.FightResult;
  expect(response.Code).toBe(Code.Ok);
  expect(countItems(player, HORN_ID)).toEqual(horns - 1);
  expect(report.length).toBeGreaterThan(100);
  expect(player.record.WorldBossMgr.DmgRecord).toBe(damage);
  const entries = getEntries(response);
  expect(entries[response.Rank - 1]).toMatchObject({
    0: player.id,
    4: player.record.StringPropMgr.nick,
    10: damage,
  });
  const damages = entries.map((entry) => Number(entry[10]));
  expect(damages).toEqual([...damages].sort((a, b) => b - a));
  // There are players ahead and players behind.
  expect(damages.length).toBe(200);
  expect(damages[0]).toBeGreaterThan(damage);
  expect(damages[199]).toBeLessThan(damage);
  // A worse fight changes nothing.
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = 10;
  settle(player);
  fight(player);
  expect(player.record.WorldBossMgr.DmgRecord).toEqual(damage);
  expect(requestRanking(player, 1).RankIndex).toEqual(response.Rank);
});

it("the boss appears in all later years, because main quests need it", () => {
  setTime("2035-06-06 09:00:00");
  expect(fight(player).Code).toBe(Code.Ok);
});

it("the first ranking of a day doesn't wait until the day's fights are simulated", () => {
  requestRanking(player, 1);
  const { field } = player.players.shared.read("worldBoss") ?? { field: 0 };
  expect(sampleNextFight(player.players, field)).toBe(false);
  setTime("2026-12-31 09:00:00");
  expect(getEntries(requestRanking(player, 1))).toHaveLength(200);
  expect(sampleNextFight(player.players, field), "fights are still to be simulated").toBe(true);
});

it("guilds are ranked by the damage of their members", () => {
  const guilds = getEntries(requestRanking(player, 2));
  expect(guilds).toHaveLength(20);
  const getDamage = (guild: unknown) =>
    getEntries(requestRanking(player, 2)).find(([id]) => id === guild)?.[4] as number;
  const [last] = guilds.at(-1) as [number];
  const before = getDamage(last);
  addMember(player.players, editGuild(player.players, last) as Guild, player.id);
  const [, , damage] = fight(player).FightResult;
  expect(getDamage(last)).toBe(before + damage);
  const ownRank = requestRanking(player, 2);
  expect(getEntries(ownRank)[ownRank.RankIndex - 1][0]).toBe(last);
});

it("the first fight of each day brings a mail", () => {
  const daily = [11, [GEM_ID, 500], [BOX_ID, 3]];
  fight(player);
  fight(player);
  expect(getBossMails(player)).toEqual([daily]);
  setTime("2026-12-31 06:00:00");
  fight(player);
  expect(getBossMails(player)).toEqual([daily, daily]);
});

it("on Monday, another boss appears, and the ranking of the last one is rewarded", () => {
  player.record.GuildManager.GuildId = 900_001;
  const { Rank } = fight(player);
  const { bossId } = player.record.WorldBossMgr;
  // Even long afterwards, the reward depends on the old rank.
  setTime("2027-01-18 05:59:59");
  startDayIfDue(player);
  settle(player);
  expect(getBossMails(player).map(([mailId]) => mailId)).toEqual([4, 5]);
  expect(Rank).toBeLessThan(200);
  const { LastBossId, DmgRecord, bossId: next } = player.record.WorldBossMgr;
  expect(LastBossId).toEqual(bossId);
  expect(DmgRecord).toBe(0);
  expect(next !== bossId).toBe(true);
  setTime("2027-01-18 06:00:00");
  settle(player);
  expect(player.record.WorldBossMgr.bossId).not.toBe(next);
  expect(requestRanking(player, 1).RankIndex).toBe(0);
  expect(getBossMails(player).length).toBe(2);
});

it("an absent player moves up with their guild", () => {
  const { players, record } = player;
  const friend = players.create(8);
  friend.record.MsgReadFromBuffer(record.MsgWriteAll(), true);
  const { id } = createGuild(players, { icon: 1, joinType: 1, joinCondition: 1, founder: 8 });
  for (const member of [7, 8]) addMember(players, editGuild(players, id) as Guild, member);
  fight(player);
  const before = requestRanking(player, 2).RankIndex;
  for (const prop of [friend.record.AttackProp, friend.record.HpProp]) prop.Level = 1e12;
  settle(friend);
  fight(friend);
  expect(requestRanking(friend, 2).RankIndex).toBeLessThan(before);
  setTime("2027-01-04 09:00:00");
  for (const member of [friend, player]) settle(member);
  const getGuildReward = (member: Player) => getBossMails(member).find(([mailId]) => mailId === 5);
  expect(getGuildReward(player)).toEqual(getGuildReward(friend));
});

it.each([
  ["in the last second of the day", `${DAY} 22:00:00`, {}, Code.Ok],
  ["a second later", `${DAY} 22:00:01`, {}, Code.JustEnded],
  ["before the event", "2026-11-30 12:00:00", {}, Code.JustEnded],
  ["on a server after the last one", `${DAY} 09:00:00`, { ServerId: 10_000 }, Code.Locked],
  ["before it unlocks", `${DAY} 09:00:00`, { MaxProgress: 220101011 }, Code.Locked],
])("fights or refuses %s", (_, time, record, code) => {
  setTime(time);
  Object.assign(player.record, record);
  const horns = countItems(player, HORN_ID);
  expect(fight(player).Code).toEqual(code);
  expect(countItems(player, HORN_ID)).toEqual(code ? horns : horns - 1);
});

it("a fight without a horn and an unknown ranking are refused", () => {
  player.record.BagManager.add(
    HORN_ID,
    Object.assign(player.record.BagManager.get(HORN_ID) ?? {}, { Count: 0 }) as never,
  );
  expect(fight(player).Code).toBe(Code.TooFewItems);
  expect(getBossMails(player)).toEqual([]);
  expect(requestRanking(player, 3).Code).not.toBe(Code.Ok);
});
