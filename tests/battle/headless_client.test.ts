import { afterAll, beforeEach, describe, expect, it, vi } from "vitest";
import { ClientBase, GameClientObj } from "#scripts/battle/client/client_base";
import { GameClient } from "#scripts/battle/client/game_client";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import { HeadlessHost } from "#scripts/debug/headless_host";
import { takeDelta, takeSnapshot } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { readRequest, splitFrames, writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";
import { loadTablesFromFolder } from "#server/load_tables";
import { writeResponse } from "#server/write_response";

const CLIENT_ID = 3;
const PLAYER_ID = 4_300_000_001;

const sentFrames: Uint8Array[] = [];
const toWar: Uint8Array[] = [];
const notifications: unknown[][] = [];
const logLines: unknown[][] = [];

let client: GameClientObj;

const log = (...line: unknown[]) => void logLines.push(line);
BaseLog.logger = { d: log, i: log, w: log, e: log };
const callbacks = ["onConnect", "onGvGConnect", "gvg_connect", "fightBegin", "fightEnd", "onTaskCountChange"];
for (const name of callbacks)
  HeadlessHost.listen(name, (...details: unknown[]) => void notifications.push([name, ...details]));
ClientBase._auto_bot = true;
HeadlessHost.boot(loadTablesFromFolder());

beforeEach(() => {
  for (const list of [sentFrames, toWar, notifications, logLines]) list.length = 0;
  client = new GameClientObj();
  client._client_id = CLIENT_ID;
  client._account_uid = 8;
  client._auth_code = "secret code";
  client._ws = { send: (bytes) => sentFrames.push(bytes) };
  client._gvg_ws = { send: (bytes) => toWar.push(bytes) };
  ClientBase.addclient(CLIENT_ID, client);
});
afterAll(() => vi.unstubAllGlobals());

const readRequests = (frames = sentFrames) =>
  frames.splice(0).map((bytes) => {
    const request = readRequest(splitFrames(bytes).frames[0]);
    return [request?.info.className, request?.playerId, request?.values];
  });

const receive = (...frames: Uint8Array[]) => GameClient.handleMessage(CLIENT_ID, Buffer.concat(frames));

function login(changes: Partial<GamePlayer> = {}, Code = 0) {
  const record = Object.assign(new GamePlayer(), { PlayerUid: PLAYER_ID, Token: "secret token" }, changes);
  receive(writeResponse("Login", { Code, Msg: "OK", GamePlayer: encodeSnapshot(record.MsgWriteAll()) }, 0));
}

function createProgressMessage(stage: number) {
  const record = new GamePlayer();
  takeSnapshot(record);
  record.CurProgress = stage;
  return writeResponse("SynData", { Buff: encodeSnapshot(takeDelta(record) ?? {}) }, 5);
}

describe("the login", () => {
  it("creates a player the first time, and reconnects the same one the next time", () => {
    GameClient.onConnect(CLIENT_ID);
    expect(notifications).toEqual([["onConnect", CLIENT_ID]]);
    GameClient.doConsoleCommand(["login", CLIENT_ID]);
    expect(readRequests()).toEqual([["Login", 0, [8, "test", 130, null, "v0.0.0", "secret code"]]]);

    login({ CurProgress: 5 });
    const player = client._player;
    expect(player?.CurProgress).toBe(5);
    expect(player?._client_id).toBe(CLIENT_ID);
    expect(client._player_uid).toBe(PLAYER_ID);
    expect(ClientBase._player2client[PLAYER_ID]).toBe(CLIENT_ID);

    GameClient.onConnect(CLIENT_ID);
    expect(readRequests()).toEqual([["Reconnect", PLAYER_ID, [0, PLAYER_ID, "v0.0.0", "secret token"]]]);
    login({ CurProgress: 6 }, 3);
    expect(player?.CurProgress).toBe(5);
    login({ CurProgress: 7 });
    expect(client._player).toBe(player);
    expect(player?.CurProgress).toBe(7);
    expect(JSON.stringify(logLines)).not.toContain("secret");
  });

  it("hands a player over to a robot if there is one, and reports progress in quests", () => {
    const robot = vi.fn();
    ClientBase.doAIHandle = robot;
    login();
    ClientBase.doAIHandle = undefined;
    const player = client._player as GamePlayer;
    expect(robot).toHaveBeenCalledExactlyOnceWith(player);
    const task = new GameEntity.GameSimpleTask();
    task.ID = 51010001;
    player.GameSimpleTaskManager.add(task.ID, task);
    GameClient.updateScript(0, 0);
    task.count = 4;
    GameClient.updateScript(0, 0);
    expect(notifications.at(-1)).toEqual(["onTaskCountChange", CLIENT_ID, task.ID, 4]);
  });
});

describe("messages", () => {
  it("arrive back to back; a broken one is skipped, a truncated one ends the rest", () => {
    login();
    const broken = writeFrame(-ClientProtocols.SynData.protoId, 0, new Uint8Array([0xc1]));
    receive(
      createProgressMessage(1),
      broken,
      createProgressMessage(2),
      createProgressMessage(3).subarray(0, -1),
    );
    expect(client._player?.CurProgress).toBe(2);
    expect(logLines.at(-1)?.slice(1)).toContain("incomplete message:");
  });

  it("use the byte order of the machine, which `isNetwork` describes", () => {
    ClientBase.isNetwork = true;
    GameClient.sendData(CLIENT_ID, 1004, []);
    ClientBase.isNetwork = false;
    const [frame] = sentFrames;
    expect([...frame.subarray(0, 6)]).toEqual([0, 0, 0, 11, 1004 >> 8, 1004 & 255]);
  });

  it("for an unknown client aren't sent", () => {
    GameClient.sendData(99, 1004, []);
    expect(sentFrames).toEqual([]);
    expect(logLines[0]).toEqual(expect.arrayContaining(["con_id:", 99, "invalid"]));
  });

  it("with a replay start it, unless there is nothing to show", () => {
    const report = [EFightInfo.EFightInfo_Begin, EFightInfo.EFightInfo_FightEnd].map((_type) => ({
      _type,
      _time_stamp: 1,
      CorpID: 2,
    }));
    const fight = (records: unknown[]) =>
      writeFrame(-ClientProtocols.AccFightResult.protoId, 0, pack([1, pack(records)]));
    receive(fight(report.slice(0, 1)));
    expect(notifications).toEqual([]);
    receive(fight(report));
    expect(notifications.map(([name]) => name)).toEqual(["fightBegin", "fightEnd"]);
  });
});

describe("a guild war", () => {
  const receiveEnterResponse = (...response: unknown[]) =>
    receive(writeFrame(-ClientProtocols.GVGEnter.protoId, 0, pack(response)));

  it("is joined by its number, or by the default one", () => {
    login();
    GameClient.onGVGConnect(CLIENT_ID, "line");
    vi.stubGlobal("GlobalDict", {});
    GameClient.doConsoleCommand(["testgvg", 2005]);
    GameClient.onGVGConnect(CLIENT_ID, "line");
    expect(readRequests(toWar).map(([name, , values]) => [name, values])).toEqual([
      ["GVGRegiser", [PLAYER_ID, 2002]],
      ["GVGRegiser", [PLAYER_ID, 2005]],
    ]);
    receiveEnterResponse(2005, 4);
    expect(notifications).toEqual([
      ["onGvGConnect", CLIENT_ID, "line"],
      ["onGvGConnect", CLIENT_ID, "line"],
      ["gvg_connect", 1, 1, 4],
    ]);
    GameClient.removeGVGClient(CLIENT_ID);
    GameClient.onGVGConnect(CLIENT_ID, "line");
    expect(toWar).toEqual([]);
  });

  it("is handled by the player's robot, if the robot supports it", () => {
    const robot = { doGvgConnect: vi.fn(), doEnterRespMsg: vi.fn(), doMarchRespMsg: vi.fn() };
    client._ai_handler = { _gvgStateMachine: robot as never };
    GameClient.onGVGConnect(CLIENT_ID, "line");
    receiveEnterResponse(2005, 4);
    const march = writeFrame(-ClientProtocols.GVGMarch.protoId, 0, pack([0, "OK"]));
    GameClient.handleGVGMessage(CLIENT_ID, "line", march);
    expect([robot.doGvgConnect, robot.doEnterRespMsg, robot.doMarchRespMsg].map((f) => f.mock.calls)).toEqual(
      [[[]], [[[2005, 4]]], [[[0, "OK"]]]],
    );
    expect(toWar).toEqual([]);
    expect(notifications).toEqual([]);
  });
});
