import { beforeEach, expect, it, vi } from "vitest";
import { Share } from "#scripts/client_core/phone/share";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { BBQ_state, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { TerritoryManager } from "#scripts/territory/gamedata_territory";
import { isProtectedNow } from "#scripts/territory/territory_protection";
import { Code } from "#server/game/request_error";
import { type OpenHall, openHall, recordEvents } from "../hall/open_hall";

let hall: OpenHall;

const encodeMember = (fields: object) => {
  const land = Object.assign(new GameEntity.GameDomainMember(), fields);
  return encodeSnapshot(land.MsgWriteAll());
};
const encodeBarbecues = (states: Record<number, BBQ_state>) =>
  encodeSnapshot(
    Object.fromEntries(
      Object.entries(states).map(([type, State]) => {
        const bbq = Object.assign(new GameEntity.GameDomainBBQ(), { Type: Number(type), State });
        return [type, bbq.MsgWriteAll()];
      }),
    ),
  );
const getBadgeStates = () => [
  TerritoryManager.isServerRed(),
  TerritoryManager.isReportRed(),
  TerritoryManager.isTributeRed(),
  TerritoryManager.isBBQRed(),
];

beforeEach(async () => {
  hall = await openHall();
  Object.assign(SystemInfo, { unLockAll: true });
  // Resets the state that earlier tests have left behind.
  await hall.server.respond("DomainPush", { Data: [4] });
  TerritoryManager.reportRed = false;
  await hall.server.respond("DomainQueryMain", {
    Code: 0,
    Self: encodeMember({ Tribute: 0 }),
    BBQ: encodeBarbecues({}),
  });
  await hall.play(1.2);
  await hall.server.respond("DomainCheckUpdate", { Code: 0, Data: 0 });
  hall.server.takeRequests();
});

it("a notification from the server lights the badges that it concerns", async () => {
  const kinds = recordEvents(GameEventType.TERRITORY_RED_UPDATE);
  await hall.server.respond("DomainPush", { Data: [1, 3] });
  expect(getBadgeStates()).toEqual([true, true, false, true]);
  expect(kinds).toEqual([[[1, 3]]]);
  await hall.play(0.5);
  expect(RedDotSystem.getInstance().getRedDot(RedDotKey.TerritoryReport)).toBeTruthy();
  await hall.server.respond("DomainPush", { Data: [4] });
  expect(getBadgeStates()).toEqual([false, true, false, true]);
  // The notification was about one crop, and another one may still need attention.
  await hall.play(1.2);
  expect(hall.takeRequests("DomainCheckUpdate")).toHaveLength(1);
});

it("several callers share one request for updates", async () => {
  TerritoryManager.redCheck();
  await hall.play(0.2);
  TerritoryManager.redCheck();
  expect(hall.takeRequests("DomainCheckUpdate")).toEqual([]);
  await hall.play(0.9);
  expect(hall.takeRequests("DomainCheckUpdate")).toHaveLength(1);
  TerritoryManager.reportRed = true;
  await hall.server.respond("DomainCheckUpdate", { Code: 0, Data: 2 });
  expect(getBadgeStates().slice(0, 2)).toEqual([true, false]);
});

it.each([
  ["one is free", { 2: BBQ_state.occupied }, 1, true],
  ["one is ready", { 1: BBQ_state.occupied, 2: BBQ_state.unclaimed, 3: BBQ_state.occupied }, 1, true],
  ["none is free", { 1: BBQ_state.occupied, 2: BBQ_state.robbed, 3: BBQ_state.occupied }, 1, false],
  ["the player can't occupy any more", { 2: BBQ_state.occupied }, 0, false],
])("updates the badge of the barbecues when %s", async (_, states, territoryBBQCell, isRed) => {
  Object.assign(SystemInfo, { territoryBBQCell });
  await hall.server.respond("DomainQueryMain", {
    Code: 0,
    BBQ: encodeBarbecues(states as Record<number, BBQ_state>),
  });
  expect(TerritoryManager.isSelfBBQStateRed()).toBe(isRed);
  Object.assign(SystemInfo, { territoryBBQCell: 1 });
});

it("knows which parts of other camps are unlocked", async () => {
  const getUnlockedParts = () =>
    [TerritorySubFuncType.BBQ, TerritorySubFuncType.Liege, TerritorySubFuncType.Farm].map((part) =>
      TerritoryManager.isOtherSubFuncUnlock(part, 9),
    );
  expect(getUnlockedParts()).toEqual([false, false, false]);
  const UnlockStatus = encodeSnapshot({ 1: 1, 2: 0 });
  await hall.server.respond("DomainQueryOther", {
    Code: 0,
    Self: encodeMember({ PlayerUid: 9 }),
    UnlockStatus,
  });
  expect(getUnlockedParts()).toEqual([true, false, true]);
});

it.each([
  ["3,7", [2, 3, 7, 8], [false, true, true, false]],
  ["0,0", [1, 2], [true, false]],
  ["5", [1, 5], [false, false]],
  ["", [1], [false]],
])("has camps only on the servers in %j", async (value, servers, responses) => {
  vi.spyOn(ConfigLoad.GlobalConfigData, "getString").mockReturnValue(value);
  for (const [index, ServerId] of servers.entries()) {
    await setServer(ServerId);
    expect(TerritoryManager.isOpenServer()).toBe(responses[index]);
  }
});

const setServer = (ServerId: number) => {
  hall.record.ServerId = ServerId;
  return hall.sync();
};

it.each([
  ["of the same group, both old", 45, 41, 40, true],
  ["of another group", 61, 41, 40, false],
  ["that has just opened", 45, 41, 2, false],
  ["of the player's own", 41, 41, 2, true],
])(
  "follows a friend's call for help from a server %s only if that server can be visited",
  async (_, serverId, ownServerId, age, isFollowed) => {
    hall.record.UgcManager.serverOpenTime = ServerTime.getServerTimeMS() - 40 * TIME_ONE_DAY_MSEC;
    await setServer(ownServerId);
    const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
    const serverOpenTime = ServerTime.getServerTimeMS() - age * TIME_ONE_DAY_MSEC;
    Share.setQuery({ funcType: "help_share", shareRoleId: "9", serverId: `${serverId}`, serverOpenTime });
    TerritoryManager.tryToHelp();
    Share.clean();
    TerritoryManager.tryToHelp();
    expect(hall.takeRequests("DomainQueryOther")).toEqual(
      isFollowed ? [expect.objectContaining({ PlayerUid: 9 })] : [],
    );
    expect(tips.mock.calls).toEqual(isFollowed ? [] : [["i18n_13239"]]);
    await hall.server.respond("DomainQueryOther", { Code: Code.IllegalParameter });
  },
);

it("shows how long a new player is protected, with the creation time in seconds or milliseconds", () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const created = ServerTime.getServerTime() - 2 * 3600;
  const lands = [created, 1000 * created, created - TIME_ONE_DAY_MSEC / 1000, undefined];
  expect(lands.map((CreateTime) => isProtectedNow({ CreateTime }))).toEqual([true, true, false, false]);
  expect(tips.mock.calls.map(([key]) => I18N.getCfgString(key as string))).toEqual(
    Array(2).fill("This player is protected for another 22:00:00"),
  );
});
