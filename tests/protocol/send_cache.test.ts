import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { providers } from "#scripts/global/definitions/providers";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { fightReportLimit } from "#scripts/protocol/fight_report";
import { FIGHT_NOT_TAKEN } from "#scripts/protocol/send_cache";
import { Code } from "#server/game/request_error";
import { PLAYER, socket } from "./scripted_socket";

const MAIN_STAGE_ID = 220101011;
const NEXT_STAGE_ID = 220101012;
const DUNGEON_STAGE_ID = 230000001;
const GUILD_BOSS_STAGE_ID = 240000001;
const UNKNOWN_STAGE = 1;

const fightTypes: Record<number, number> = {
  [MAIN_STAGE_ID]: 1,
  [NEXT_STAGE_ID]: 1,
  [DUNGEON_STAGE_ID]: 3,
  [GUILD_BOSS_STAGE_ID]: 7,
};
const player = new GameEntity.GamePlayer();
const endFightWithCurProgress = vi.fn();
const repeatFight = vi.fn();
const analytics = vi.spyOn(GALog, "ga").mockImplementation(() => {});

Object.assign(globalThis, {
  ConfigLoad: { FieldStateData: { getDataById: (id: number) => fightTypes[id] && { Type: fightTypes[id] } } },
});
providers.getRecord = () => player;
core.setModule("DataChange", { endFightWithCurProgress, repeatFight });

beforeEach(() => {
  player.CurProgress = MAIN_STAGE_ID;
  SystemInfo.CheckFightStartTime = 3;
  SystemInfo.cacheMsgOnSocketUnavailable = 0;
});

afterEach(() => {
  ClientMessageHandle._sendCache = [];
  ClientMessageHandle._sendCacheSocketUnavailable = [];
  ClientMessageHandle.clearCheckFightTime();
  UserInfo.playerId = PLAYER;
  socket.open();
  socket.sentMessages.length = 0;
  vi.clearAllMocks();
});

function sendCheck(stage: number, kills = 0, length = 3) {
  const fields = [1, stage, kills, 0, 0, new Uint8Array(length)];
  ClientMessageHandle.sendTcp(ClientProtocols.FightDataCheck, fields);
}

const beginFight = () => ClientMessageHandle.clearSendCacheById(ClientProtocols.FightDataCheck.protoId);

/** Returns the stages whose checks are sent after a login, if the server has the player at `progress`. */
function getStagesSentAfterLogin(progress = MAIN_STAGE_ID) {
  socket.sentMessages.length = 0;
  player.CurProgress = progress;
  ClientMessageHandle.reSendCache();
  return socket.takeRequests().map(({ values }) => values[1]);
}

function pushProgress(progress: number) {
  const delta = new GameEntity.GamePlayer();
  delta.CurProgress = progress;
  socket.respond("SynData", { Buff: encodeSnapshot(delta.MsgWriteAll()) });
}

it("repeats the check of a fight that was won on a dead connection until the server has counted it", () => {
  socket.disconnect();
  sendCheck(MAIN_STAGE_ID);
  beginFight();
  socket.open();
  expect(getStagesSentAfterLogin()).toEqual([MAIN_STAGE_ID]);
  socket.respond("SynData", { Buff: encodeSnapshot({ 1: 5 }) });
  expect(getStagesSentAfterLogin()).toEqual([MAIN_STAGE_ID]);
  pushProgress(NEXT_STAGE_ID);
  expect(getStagesSentAfterLogin()).toEqual([]);
});

it("compares each check with its own stage", () => {
  sendCheck(MAIN_STAGE_ID);
  sendCheck(NEXT_STAGE_ID);
  expect(getStagesSentAfterLogin(NEXT_STAGE_ID)).toEqual([NEXT_STAGE_ID]);
  expect(endFightWithCurProgress).toHaveBeenCalledExactlyOnceWith(player);
  expect(getStagesSentAfterLogin(NEXT_STAGE_ID)).toEqual([NEXT_STAGE_ID]);
});

it("matches a response with the oldest check of its kind of fight", () => {
  for (const stage of [DUNGEON_STAGE_ID, GUILD_BOSS_STAGE_ID, DUNGEON_STAGE_ID, UNKNOWN_STAGE, MAIN_STAGE_ID])
    sendCheck(stage);
  socket.respond("DungeonCheck", { End: 0 });
  expect(getStagesSentAfterLogin()).toEqual([
    GUILD_BOSS_STAGE_ID,
    DUNGEON_STAGE_ID,
    UNKNOWN_STAGE,
    MAIN_STAGE_ID,
  ]);
  socket.respond("GuildBossFightNotify", { Code: 0 });
  beginFight();
  expect(getStagesSentAfterLogin()).toEqual([DUNGEON_STAGE_ID, MAIN_STAGE_ID]);
  socket.respond("ErrorMsg", {
    Code: Code.IllegalParameter,
    Err_ProtoId: ClientProtocols.FightDataCheck.protoId,
  });
  expect(getStagesSentAfterLogin()).toEqual([MAIN_STAGE_ID]);
});

it.each([
  ["continues at the player's stage if no fight follows", 3, () => {}, 1],
  ["stops waiting when a fight starts", 3, beginFight, 0],
  ["doesn't wait if that is disabled", 0, () => {}, 0],
])("%s", (_, seconds, doMeanwhile, ended) => {
  SystemInfo.CheckFightStartTime = seconds;
  sendCheck(MAIN_STAGE_ID);
  ClientMessageHandle.reSendCache();
  scheduler.step(2.5);
  doMeanwhile();
  scheduler.step(1);
  expect(endFightWithCurProgress).toHaveBeenCalledTimes(ended);
  expect(analytics.mock.calls).toEqual(Array(ended).fill(["c_fight_time_out_enter"]));
});

it("doesn't wait for a fight after the check of a dungeon", () => {
  sendCheck(DUNGEON_STAGE_ID);
  expect(getStagesSentAfterLogin()).toEqual([DUNGEON_STAGE_ID]);
  scheduler.step(5);
  expect(analytics).not.toHaveBeenCalled();
});

it("never sends one player's fights for another player", () => {
  sendCheck(MAIN_STAGE_ID);
  UserInfo.playerId = PLAYER + 1;
  expect(getStagesSentAfterLogin()).toEqual([]);
});

it("drops the longest check, and no other, if three connections were lost while sending it", () => {
  const refused = vi.fn();
  Notifier.listen("ErrorMsg", refused, refused);
  sendCheck(MAIN_STAGE_ID);
  sendCheck(DUNGEON_STAGE_ID, 0, 9000);
  for (let login = 0; login < 2; login++)
    expect(getStagesSentAfterLogin()).toEqual([MAIN_STAGE_ID, DUNGEON_STAGE_ID]);
  expect(refused).toHaveBeenCalledTimes(0);
  expect(fightReportLimit.maxBytes).toEqual(1 << 19);
  for (let login = 0; login < 2; login++) expect(getStagesSentAfterLogin()).toEqual([MAIN_STAGE_ID]);
  const { protoId: Err_ProtoId } = ClientProtocols.FightDataCheck;
  expect(refused).toHaveBeenCalledExactlyOnceWith({ Code: FIGHT_NOT_TAKEN, Err_ProtoId });
  expect(repeatFight).toHaveBeenCalledExactlyOnceWith(player);
  // The limit is now lower, because another report of this size would fail, too.
  expect(fightReportLimit.maxBytes).toBeLessThan(9000);
  Notifier.ignoreScope(refused);
});

it("keeps at most 20 checks", () => {
  for (let kills = 0; kills < 25; kills++) sendCheck(DUNGEON_STAGE_ID, kills);
  ClientMessageHandle.reSendCache();
  expect(
    socket
      .takeRequests()
      .slice(25)
      .map(({ values }) => values[2]),
  ).toEqual(Array.from({ length: 20 }, (_, i) => i + 5));
});

it("keeps the reward of a watched ad until it can be sent, if the operators configure that", () => {
  const reward = (ADSType: number) => ClientMessageHandle.sendTcp(ClientProtocols.ADSGetReward, { ADSType });
  const resendRewards = () => {
    ClientMessageHandle.reSendCache();
    return socket.takeRequests().map(({ values }) => values[0]);
  };
  socket.disconnect();
  reward(1);
  SystemInfo.cacheMsgOnSocketUnavailable = 1;
  reward(2);
  expect(resendRewards()).toEqual([]);
  socket.open();
  reward(3);
  expect(resendRewards()).toEqual([3, 2]);
  expect(resendRewards()).toEqual([]);
});
