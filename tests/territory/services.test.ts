import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { BBQ_state, DomainDataUpdateType, DomainReportType } from "#scripts/game_data/rules/territory_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { parseDateMs } from "#server/game/days";
import { fightDuel } from "#server/game/fights/arranged_fights";
import { getCoinsPerMinute } from "#server/game/fights/income";
import {
  getPlayerDirectory,
  isInhabitant,
  type Person,
  toPerson,
} from "#server/game/inhabitants/player_directory";
import { COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { assignLiege, readBonds } from "#server/game/territory/territory_bonds";
import { editHome } from "#server/game/territory/territory_homes";
import { addReport } from "#server/game/territory/territory_news";
import { createFighter } from "../battle/fighter";
import { sendRequest } from "../server/game/new_player";

/** A stage that unlocks barbecues, lieges and farms. */
const ALL_UNLOCKED_STAGE_ID = 220301011;

let now: number;
let player: Player;

type Member = InstanceType<typeof GameEntity.GameDomainMember>;

const decodeAll = <Entry>(make: new () => Entry, snapshot: SentSnapshot) => {
  const map = new GameObjectMap(make as never) as unknown as GameObjectMap<never>;
  map.MsgReadFromBuffer(snapshot);
  return map as unknown as { get(key: number): Entry | undefined; values(): Entry[]; size: number };
};
const decodeMembers = (snapshot: SentSnapshot) =>
  decodeAll<Member>(GameEntity.GameDomainMember, snapshot).values();
const decodeMember = (snapshot: SentSnapshot) => {
  const read = new GameEntity.GameDomainMember();
  read.MsgReadFromBuffer(snapshot);
  return read;
};
const requestList = (Type: number, sender = player) =>
  decodeMembers(sendRequest(sender, "DomainQueryList", { Type }).Data);
const requestOwnBarbecues = (sender = player) =>
  decodeAll(GameEntity.GameDomainBBQ, sendRequest(sender, "DomainQueryMain").BBQ);
const requestReportTypes = (sender: Player) =>
  decodeAll(GameEntity.GameDomainReport, sendRequest(sender, "DomainQueryReports").Data)
    .values()
    .map(({ Type }) => Type);
const requestCamp = (PlayerUid: number, sender = player) =>
  sendRequest(sender, "DomainQueryOther", { PlayerUid });

function strengthen(target: Player, level: number) {
  for (const prop of [target.record.AttackProp, target.record.HpProp]) prop.Level = level;
  settle(target);
}

/** Creates another player on the same server. */
function createSecondPlayer(strength: number, id = 8) {
  const other = createFighter(strength, id);
  const twin = player.players.create(id);
  twin.record.MsgReadFromBuffer(other.record.MsgWriteAll(), true);
  Object.assign(twin.record, { MaxProgress: ALL_UNLOCKED_STAGE_ID });
  twin.record.UgcManager.serverOpenTime = now - 30 * TIME_ONE_DAY_MSEC;
  settle(twin);
  return twin;
}

beforeEach(() => {
  vi.restoreAllMocks();
  now = parseDateMs("2026-12-30 10:05:00");
  vi.spyOn(clock, "now").mockImplementation(() => now);
  player = createFighter(3000);
  player.record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  player.record.UgcManager.serverOpenTime = now - 30 * TIME_ONE_DAY_MSEC;
  settle(player);
});

/** Lets time pass for all players. */
function advanceTime(milliseconds: number) {
  now += milliseconds;
  for (const { id } of player.players.getEntries("steps")) settle(player.players.get(id) as Player);
}

/** Returns the ID of a neighbor with a free barbecue. */
function findFreeGrill(type = 1) {
  const found = requestList(2).find(({ BBQ }) => BBQ.State === BBQ_state.unoccupied && BBQ.Type === type);
  return (found as Member).PlayerUid;
}

const occupy = (PlayerUid: number, Occupant: number, sender = player) =>
  sendRequest(sender, "DomainBBQOccupy", { PlayerUid, Occupant });

it("the neighbors are the players with the most similar power", () => {
  const others = Array.from(
    { length: 14 },
    (_, index) => createSecondPlayer(10 ** (2 + index / 2), 20 + index).id,
  );
  const isPlayer = (id: number) => id === player.id || others.includes(id);
  const getNeighborIds = () =>
    requestList(2)
      .map(({ PlayerUid }) => PlayerUid)
      .filter(isPlayer)
      .sort((a, b) => a - b);
  strengthen(player, 50);
  expect(getNeighborIds()).toEqual(others.slice(0, 10));
  strengthen(player, 1e9);
  expect(getNeighborIds()).toEqual(others.slice(4));
});

it("a barbecue can be occupied, and claimed when it is ready", () => {
  const owner = findFreeGrill();
  expect(occupy(owner, 5).Code).toBe(Code.LandHasChanged);
  expect(occupy(owner, 0)).toEqual({ Code: Code.Ok });
  expect(sendRequest(player, "DomainCheckPh")).toEqual({ Code: Code.Ok, ph: 90, cd: 300, cdLeft: 300 });
  const [barbecue] = requestOwnBarbecues().values();
  expect(barbecue).toMatchObject({ Type: 1, State: BBQ_state.occupied, PlayerUid: owner });
  expect(decodeMember(requestCamp(owner).Self).BBQ).toMatchObject({
    PlayerUid: player.id,
    State: BBQ_state.occupied,
  });
  expect(occupy(findFreeGrill(), 0).Code).toBe(Code.SameBarbecue);
  expect(sendRequest(player, "DomainBBQClaim", { Type: 1, Skip: 0 }).Code).toBe(Code.BarbecueNotDone);

  now = barbecue.ClaimTime;
  player.takePushes();
  settle(player);
  settle(player);
  expect(player.takePushes()).toHaveLength(1);
  expect(requestOwnBarbecues().get(1)?.State).toBe(BBQ_state.unclaimed);
  expect(sendRequest(player, "DomainCheckUpdate").Data).toBe(3);
  const { Code: code, Rewards } = sendRequest(player, "DomainBBQClaim", { Type: 1, Skip: 0 });
  expect(code).toBe(Code.Ok);
  expect(Object.keys(Rewards).length).toBeGreaterThan(0);
  expect(requestOwnBarbecues().size).toBe(0);
  expect(sendRequest(player, "DomainBBQClaim", { Type: 1 }).Code).toBe(Code.NotServed);
});

it("an inhabitant who has eaten leaves, and the grill waits for fresh meat", () => {
  now += 50 * TIME_ONE_MIN_MSEC;
  const eaten = requestList(2).flatMap(({ BBQ }) => (BBQ.State === BBQ_state.empty ? BBQ : []));
  const claimStates = new Set(eaten.map(({ PlayerUid, ClaimTime }) => `${PlayerUid} ${ClaimTime}`));
  expect([...claimStates]).toEqual([`0 ${parseDateMs("2026-12-30 12:00:00")}`]);
});

it("an abandoned barbecue can be occupied again", () => {
  const owner = findFreeGrill();
  occupy(owner, 0);
  expect(sendRequest(player, "DomainBBQAbandon", { PlayerUid: owner }).Code).toBe(Code.Ok);
  expect(requestOwnBarbecues().size).toBe(0);
  expect(occupy(owner, 0).Code).toBe(Code.Ok);
});

it("abandoning a barbecue keeps an older, unclaimed one from the same camp", () => {
  const owner = findFreeGrill(2);
  occupy(owner, 0);
  const { stakes: held } = editHome(player);
  held[1] = { ...held[2], type: 1, until: now };
  expect(sendRequest(player, "DomainBBQAbandon", { PlayerUid: owner }).Code).toBe(Code.Ok);
  expect(Object.keys(held)).toEqual(["1"]);
});

it("players can fight for each other's barbecues, but not for those of new players", () => {
  const owner = findFreeGrill();
  const rival = createSecondPlayer(9000);
  occupy(owner, 0);
  expect(occupy(owner, player.id, rival).Code).toBe(Code.LandClosed);
  advanceTime(TIME_ONE_DAY_MSEC);
  sendRequest(player, "DomainBBQClaim", { Type: 1 });
  const other = findFreeGrill();
  occupy(other, 0);
  player.takePushes();
  const fight = occupy(other, player.id, rival);
  expect(fight.Code).toBe(Code.Ok);
  expect(fight.FightInfo.length).toBeGreaterThan(100);
  expect(requestOwnBarbecues(rival).get(1)?.PlayerUid).toBe(other);
  expect(requestOwnBarbecues().get(1)?.State).toEqual(BBQ_state.robbed);
  expect(requestReportTypes(player)).toEqual([DomainReportType.BBQRobbed]);
  expect(player.takePushes().length).toBeGreaterThan(0);
  expect(sendRequest(player, "DomainCheckUpdate").Data).toBe(1);

  const lostFight = occupy(other, rival.id);
  expect(lostFight.Code).toBe(Code.FightLost);
  expect(lostFight.FightInfo.length).toBeGreaterThan(100);
  expect(requestReportTypes(rival)).toEqual([DomainReportType.BBQDefended]);
  sendRequest(player, "DomainDelRobBBQ", { Type: 1 });
  sendRequest(player, "DomainReportRead", { ReportId: 0 });
  sendRequest(player, "DomainReportDel", { ReportId: 0 });
  expect(requestOwnBarbecues().size).toBe(0);
  expect(requestReportTypes(player)).toEqual([]);
});

it("an owner can drive even new players away from the grill", () => {
  const guest = createSecondPlayer(100);
  expect(occupy(player.id, 0, guest).Code).toBe(Code.Ok);
  expect(occupy(player.id, guest.id).Code).toBe(Code.Ok);
});

it("an owner is notified of all players who come to the grill or leave it", () => {
  const guest = createSecondPlayer(100);
  const rival = createSecondPlayer(9000, 9);
  editHome(guest).opened = 0;
  const visits = [
    () => occupy(player.id, 0, guest),
    () => occupy(player.id, guest.id, rival),
    () => sendRequest(rival, "DomainBBQAbandon", { PlayerUid: player.id }),
  ];
  const visitReports = visits.map((come) => {
    player.takePushes();
    return [come().Code, player.takePushes().length];
  });
  expect(visitReports).toEqual([
    [Code.Ok, 1],
    [Code.Ok, 1],
    [Code.Ok, 1],
  ]);
});

it("vassals bring coins until they are released", () => {
  const first = requestList(2).find(({ MasterPlayerUid }) => !MasterPlayerUid) as Member;
  strengthen(player, 1_000_000);
  expect(sendRequest(player, "DomainConquer", { PlayerUid: first.PlayerUid }).Code).toBe(Code.Ok);
  expect(sendRequest(player, "DomainConquer", { PlayerUid: first.PlayerUid }).Code).toBe(Code.HasLiege);
  expect(requestList(1).map(({ PlayerUid }) => PlayerUid)).toEqual([first.PlayerUid]);
  expect(sendRequest(player, "DomainCoinCollect").Code).toBe(Code.NoTribute);
  const push = vi.spyOn(player, "push");
  now += 3 * TIME_ONE_HOUR_MSEC + TIME_ONE_MIN_MSEC;
  for (let check = 0; check < 2; check++) settle(player);
  const pushedFields = push.mock.calls.filter(([name]) => name === "DomainPush").map(([, fields]) => fields);
  expect(pushedFields, "one notification for an open page").toEqual([
    { Data: [DomainDataUpdateType.Tribute] },
  ]);
  const tribute = Number(decodeMember(sendRequest(player, "DomainQueryMain").Self).Tribute);
  const before = player.record.BagManager.get(COIN_ID)?.Count ?? 0;
  expect(tribute).toBeGreaterThan(0);
  expect(sendRequest(player, "DomainCoinCollect").RealCount).toEqual(tribute);
  expect(player.record.BagManager.get(COIN_ID)?.Count).toBe(before + tribute);
  expect(sendRequest(player, "DomainCoinCollect").Code).toBe(Code.NoTribute);
  const collectAfter = (minutes: number) => {
    now += minutes * TIME_ONE_MIN_MSEC;
    return sendRequest(player, "DomainCoinCollect").Code;
  };
  expect([collectAfter(58), collectAfter(1)], "the current hour still counts").toEqual([
    Code.NoTribute,
    Code.Ok,
  ]);
  expect(sendRequest(player, "DomainRelease", { PlayerUid: first.PlayerUid }).Code).toBe(Code.Ok);
  expect(requestList(1)).toEqual([]);
  expect(sendRequest(player, "DomainRelease", { PlayerUid: first.PlayerUid }).Code).toBe(Code.NotServed);

  sendRequest(player, "DomainConquer", { PlayerUid: first.PlayerUid });
  const getTribute = () => decodeMember(sendRequest(player, "DomainQueryMain").Self).Tribute;
  now -= TIME_ONE_HOUR_MSEC;
  expect(getTribute(), "no tribute after the clock was set back").toBe(0);
  now += 70 * TIME_ONE_HOUR_MSEC;
  const { record } = getPlayerDirectory(player.players).find(first.PlayerUid) as Person;
  const maxTribute = 60 * 60 * getCoinsPerMinute(record) * 0.1;
  expect(getTribute(), "tribute for 60 hours at most").toBe(Math.floor(maxTribute));
});

it("the liege and the vassal see all coins that were paid, even after weeks and in old data", () => {
  const vassal = createSecondPlayer(500);
  assignLiege(player.players, toPerson(vassal), player.id);
  const requestDonated = () => Number(decodeMember(sendRequest(vassal, "DomainQueryMain").Master).Tribute);
  const requestPaid = () => [Number(requestList(1)[0].Tribute), requestDonated()];
  const collectAfter = (hours: number) => {
    now += hours * TIME_ONE_HOUR_MSEC;
    return sendRequest(player, "DomainCoinCollect").RealCount;
  };
  const coins = collectAfter(50) + collectAfter(50) + collectAfter(20);
  expect(requestPaid()).toEqual([coins, coins]);
  delete readBonds(player.players)[vassal.id].paid;
  expect(requestPaid(), "stored by an earlier version").toEqual([coins, coins]);
  now += 60 * TIME_ONE_HOUR_MSEC;
  expect(requestPaid(), "not collected yet").toEqual([1.5 * coins, 1.5 * coins]);
  const { PlayerUid } = requestList(2).find((neighbor) => isInhabitant(neighbor.PlayerUid)) as Member;
  assignLiege(player.players, toPerson(vassal), PlayerUid);
  now += 120 * TIME_ONE_HOUR_MSEC;
  expect(requestDonated(), "to an inhabitant").toBe(coins);
});

it("a conquered player can revolt, or be freed by a friend", () => {
  const weak = createSecondPlayer(500);
  expect(sendRequest(player, "DomainConquer", { PlayerUid: weak.id }).Code).toBe(Code.LandClosed);
  advanceTime(TIME_ONE_DAY_MSEC);
  expect(sendRequest(player, "DomainConquer", { PlayerUid: weak.id }).Code).toBe(Code.Ok);
  expect(requestReportTypes(weak)).toEqual([DomainReportType.Conquered]);
  expect(decodeMember(sendRequest(weak, "DomainQueryMain").Master).PlayerUid).toBe(player.id);
  expect(sendRequest(player, "DomainConquer", { PlayerUid: player.id }).Code).toBe(Code.AgainstYourself);
  expect(sendRequest(weak, "DomainRevolt").Code).toBe(Code.FightLost);
  strengthen(weak, 9000);
  expect(sendRequest(weak, "DomainRevolt").Code).toBe(Code.Ok);
  expect(sendRequest(weak, "DomainRevolt").Code).toBe(Code.NoLiege);
  expect(requestReportTypes(player)).toEqual([DomainReportType.Repelled, DomainReportType.VassalLost]);

  const getLiege = ({ PlayerUid }: Member) => decodeMember(requestCamp(PlayerUid).Master);
  const vassals = requestList(2).filter(({ MasterPlayerUid }) => MasterPlayerUid);
  const [served] = vassals.sort((a, b) => getLiege(a).Fp - getLiege(b).Fp);
  const rescue = { SelfUid: 1, SlaveUid: served.PlayerUid, SlaveMasterUid: served.MasterPlayerUid };
  strengthen(weak, 10_000_000);
  expect(sendRequest(weak, "DomainHelpRelease", rescue)).toMatchObject({
    Code: Code.Ok,
    Rewards: { 11011001: 10 },
  });
  expect(decodeMember(requestCamp(served.PlayerUid).Self).MasterPlayerUid).toBe(0);

  strengthen(player, 1e9);
  sendRequest(player, "DomainConquer", { PlayerUid: weak.id });
  expect(sendRequest(player, "DomainRelease", { PlayerUid: weak.id }).Code).toBe(Code.Ok);
  expect(requestReportTypes(weak).at(-1)).toBe(DomainReportType.Released);
});

it("a vassal can be won from another liege, and is notified of the new one", () => {
  const vassal = createSecondPlayer(500);
  const rival = createSecondPlayer(9000, 9);
  advanceTime(TIME_ONE_DAY_MSEC);
  sendRequest(player, "DomainConquer", { PlayerUid: vassal.id });
  const conquer = (MasterUid: number) =>
    sendRequest(rival, "DomainConquerMaster", { PlayerUid: vassal.id, MasterUid }).Code;
  expect(conquer(vassal.id)).toBe(Code.LandHasChanged);
  expect(conquer(player.id)).toBe(Code.Ok);
  expect(conquer(player.id)).toBe(Code.LandHasChanged);
  expect(decodeMember(sendRequest(vassal, "DomainQueryMain").Master).PlayerUid).toBe(rival.id);
  const { Conquered, Rescued, VassalLost } = DomainReportType;
  expect(requestReportTypes(player)).toEqual([VassalLost]);
  expect(requestReportTypes(vassal)).toEqual([Conquered, Conquered]);
  strengthen(player, 1e9);
  sendRequest(player, "DomainHelpRelease", { SelfUid: 1, SlaveUid: vassal.id, SlaveMasterUid: rival.id });
  expect(requestReportTypes(vassal).at(-1)).toBe(Rescued);
});

it("fights cost energy, which refills over time", () => {
  for (let remaining = 10; remaining > 0; remaining--) {
    const owner = findFreeGrill();
    occupy(owner, 0);
    sendRequest(player, "DomainBBQAbandon", { PlayerUid: owner });
  }
  expect(sendRequest(player, "DomainCheckPh").ph).toBe(0);
  expect(occupy(findFreeGrill(), 0).Code).toBe(Code.TooTired);
  // The clock was ahead, and is corrected.
  now -= TIME_ONE_HOUR_MSEC;
  sendRequest(player, "VipFlag");
  now += 49 * TIME_ONE_MIN_MSEC;
  expect(sendRequest(player, "DomainCheckPh")).toMatchObject({ ph: 9, cdLeft: 60 });
  now += TIME_ONE_DAY_MSEC;
  expect(sendRequest(player, "DomainCheckPh")).toMatchObject({ ph: 100, cdLeft: 0 });
});

it("inhabitants attack now and then, but not new players", () => {
  for (let hours = 0; hours < 60; hours += 4) advanceTime(4 * TIME_ONE_HOUR_MSEC);
  expect(requestReportTypes(player)).toEqual([]);
  const { PlayerUid } = requestList(2).find(({ MasterPlayerUid }) => !MasterPlayerUid) as Member;
  strengthen(player, 1_000_000);
  sendRequest(player, "DomainConquer", { PlayerUid });
  strengthen(player, 3000);
  for (let days = 0; days < 20; days++) {
    occupy(findFreeGrill(), 0);
    advanceTime(TIME_ONE_DAY_MSEC / 4);
    sendRequest(player, "DomainBBQClaim", { Type: 1 });
    sendRequest(player, "DomainDelRobBBQ", { Type: 1 });
  }
  expect([requestList(1), requestReportTypes(player)], "the vassal has left").toEqual([
    [],
    expect.arrayContaining([DomainReportType.VassalLost]),
  ]);
  const reportCount = requestReportTypes(player).length;
  expect(reportCount).toBeGreaterThan(0);
  expect(reportCount).toBeLessThan(20);
  // After an absence of a month, there are only a few more reports.
  advanceTime(30 * TIME_ONE_DAY_MSEC);
  expect(requestReportTypes(player).length - reportCount).toBeLessThanOrEqual(3);
});

it("camps are listed by type, and have locked parts", () => {
  const fps = requestList(4).map(({ Fp }) => Fp);
  expect(fps).toEqual([...fps].sort((a, b) => b - a));
  expect(requestList(3)).toEqual([]);
  player.record.GuildManager.GuildId = 900_001;
  expect(requestList(3).length).toBeGreaterThan(5);
  const newcomer = createSecondPlayer(100);
  newcomer.record.MaxProgress = 220101011;
  expect(toSnapshot(requestCamp(8).UnlockStatus)).toEqual({ 1: 0, 2: 0, 3: 0, 4: 0 });
  expect(decodeMember(requestCamp(8).Self).BBQ.State).toBe(0);
  expect(occupy(findFreeGrill(), 0, newcomer).Code).toBe(Code.Locked);
  expect(requestCamp(12345).Code).toBe(Code.InvalidPlayer);
  expect(sendRequest(player, "DomainQueryList", { Type: 9 }).Code).toBe(Code.IllegalParameter);
});

it("lists show players without loading their whole records", () => {
  // Inhabitants resemble the player with the nearest power. Of two equal players, that is the first one, so
  // the second one isn't loaded.
  createSecondPlayer(3000);
  player.players.commit();
  const reloadedPlayers = new Players(player.players.store);
  const self = reloadedPlayers.get(player.id) as Player;
  expect(requestList(2, self).some(({ PlayerUid }) => PlayerUid === 8)).toBe(true);
  addReport(self, DomainReportType.Repelled, 8, {
    fight: fightDuel(AppConst.DomainFight, self.record, self.record),
  });
  expect(requestReportTypes(self)).toEqual([DomainReportType.Repelled]);
  expect(reloadedPlayers.findInMemory(8)).toBeUndefined();
});
