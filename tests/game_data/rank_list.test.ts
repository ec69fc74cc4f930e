import { beforeEach, describe, expect, it, vi } from "vitest";
import { scheduler } from "#engine/scheduler";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGuild } from "#scripts/entity/guild_records";
import { Code } from "#server/game/request_error";
import { PLAYER, socket } from "../protocol/scripted_socket";
import { player, publishTables, resetPlayer, tables } from "./feature_managers";

const windows: ViewRequest[] = [];
Notifier.listen(FrameEvent.VIEW_EVENT, (request) => windows.push(request));

/** Sends a response, and waits until it has been processed. */
async function respond(...message: Parameters<typeof socket.respond>) {
  socket.respond(...message);
  await new Promise(setImmediate);
}

beforeEach(async () => {
  // A new connection ends all requests that a test has left open.
  socket.open();
  await respond("Login", { Code: 0 });
  scheduler.step(0);
  socket.takeRequests();
  resetPlayer();
  player.PlayerUid = PLAYER;
  player.CurProgress = 220102055;
  player.ServerId = 1;
  SystemInfo.unLockAll = true;
  windows.length = 0;
  publishTables();
});

/** Returns an entry for the ranking of players by stage. */
const createEntry = (id: number, stage: number) => ({ 0: id, 1: stage, 5: `player ${id}`, 11: 3, 12: 4 });

it("is offered on the configured servers, to players who have unlocked it", () => {
  const getOpenServers = (Value: string) => {
    publishTables({ ...tables, GlobalConfigData: [{ ID: 20, Value, Desc: "" }] as never });
    return [1, 2, 5, 6].filter((server) => {
      player.ServerId = server;
      return GameDataRankList.isOpenServer();
    });
  };
  expect(getOpenServers("2,5")).toEqual([2, 5]);
  expect(getOpenServers("0,x")).toEqual([1]);
  expect(getOpenServers("5")).toEqual([]);
  expect(getOpenServers("")).toEqual([]);

  publishTables();
  expect(GameDataRankList.canShow()).toBe(true);
  SystemInfo.ranking = 0;
  expect(GameDataRankList.canShow()).toBe(false);
  SystemInfo.ranking = 1;
  SystemInfo.unLockAll = false;
  expect(GameDataRankList.canShow()).toBe(false);
  const tip = vi.spyOn(UIUtils, "showTip").mockReturnValue(undefined as never);
  GameDataRankList.showWindow();
  expect(tip.mock.lastCall).toEqual(["i18n_912"]);
  expect(socket.takeRequests()).toEqual([]);
});

describe("the players", () => {
  it("are sorted by progress, with the first three on the podium", async () => {
    GameDataRankList.showWindow();
    expect(socket.takeRequests().map(({ info }) => info.className)).toEqual([
      "Get_guild_fp_rank",
      "Get_progress_rank",
    ]);
    const RankInfo = {
      1: createEntry(11, 50),
      2: createEntry(12, 90),
      3: createEntry(PLAYER, 50),
      4: createEntry(14, 60),
      5: createEntry(15, 10),
    };
    await respond("Get_progress_rank", { Code: 0, RankIndex: 4, RankInfo });
    const getIds = (list: { Uid: number }[]) => list.map(({ Uid }) => Uid);
    expect(getIds(GameDataRankList.getTopPlayer())).toEqual([12, 14, 11]);
    expect(getIds(GameDataRankList.getNormalPlayerList())).toEqual([PLAYER, 15]);
    expect(GameDataRankList._selfIdx).toBe(4);
    expect(GameDataRankList._selfRankInfo).toMatchObject({
      Name: `player ${PLAYER}`,
      WingGroupId: 3,
      MountId: 4,
    });
    expect(windows).toEqual([{ action: "show", name: "rank_list_window", param: undefined }]);
  });

  it("include the player, whose rank may be too low for the list", async () => {
    const gloop = Object.assign(new GameEntity.GameGloop(), { ID: 19010003, FashionId: 8 });
    vi.spyOn(GameDataRole, "getBattleRole").mockReturnValue(gloop);
    player.DecorateManager.UsingTitle = 5;
    GameDataRankList.showWindow();
    await respond("Get_progress_rank", { Code: 0, RankIndex: 0, RankInfo: { 1: createEntry(11, 50) } });
    const ownEntry = { Uid: PLAYER, Progress: 220102055, BlopId: 19010003, UsingFashion: 8, UsingTitle: 5 };
    expect(GameDataRankList._selfRankInfo).toMatchObject(ownEntry);
    expect(GameDataRankList.getTopPlayer().length).toBe(1);
    expect(GameDataRankList.getNormalPlayerList()).toEqual([]);
  });

  it("stay unchanged if the server refuses", async () => {
    GameDataRankList.showWindow();
    await respond("Get_progress_rank", { Code: 0, RankIndex: 1, RankInfo: { 1: createEntry(PLAYER, 50) } });
    windows.length = 0;
    GameDataRankList.showWindow();
    await respond("Get_progress_rank", { Code: 9 });
    expect(GameDataRankList._rankInfo.length).toBe(1);
    expect(GameDataRankList._selfRankInfo).toBe(null);
    expect(windows).toEqual([]);
  });
});

describe("the guilds", () => {
  const RankInfo = { 1: { 0: 71, 4: 900 }, 2: { 0: 72, 4: 1000 } };

  it("have the server's order, and are listed once, however often they were requested", async () => {
    const done = vi.fn();
    void GameDataRankList.requestGuildFpRankInfo(done);
    void GameDataRankList.requestGuildFpRankInfo(done);
    await respond("Get_guild_fp_rank", { Code: 0, RankIndex: 2, RankInfo });
    await respond("Get_guild_fp_rank", { Code: 0, RankIndex: 2, RankInfo });
    expect(GameDataRankList.getTopGuild().map(({ GuildId }) => GuildId)).toEqual([71, 72]);
    expect(GameDataRankList._selfRankFpInfo?.GuildId).toBe(72);
    expect(done).toHaveBeenCalledTimes(2);
    void GameDataRankList.requestGuildFpRankInfo(done);
    await respond("Get_guild_fp_rank", { Code: 4 });
    expect(GameDataRankList._rankFpInfo).toEqual([]);
    expect(GameDataRankList._selfRankFpInfo).toBe(null);
    expect(done).toHaveBeenCalledTimes(2);
  });

  it("include the player's own guild, calculated from its members", async () => {
    GameDataRankList.showWindow();
    await respond("Get_guild_fp_rank", { Code: 0, RankIndex: 0, RankInfo });
    expect(socket.takeRequests().map(({ info }) => info.className)).not.toContain("GuildMainInfo");

    player.GuildManager.GuildId = 73;
    GameDataRankList.showWindow();
    await respond("Get_guild_fp_rank", { Code: 0, RankIndex: 0, RankInfo });
    const guild = Object.assign(new GameEntity.GameGuild(), { GuildId: 73, GuildName: "Own" });
    for (const Fp of [5, 0, 7])
      guild.Members.add(Fp, Object.assign(new GameEntity.GameGuildMember(), { Fp }));
    await respond("GuildMainInfo", { Code: 0, Data: guild.MsgWriteAll() });
    expect(GameDataRankList._selfRankFpInfo).toMatchObject({ GuildId: 73, GuildName: "Own", GuildFp: 12 });
  });

  it("open the requested one, never another", async () => {
    void GameDataRankList.openOtherGuild(71);
    void GameDataRankList.openOtherGuild(72);
    await respond("GuildMainInfoOther", { Code: 0, Data: { 0: 71 } });
    await respond("GuildMainInfoOther", { Code: 0, Data: { 0: 70 } });
    expect(windows.map(({ name, param }) => [name, (param as GameGuild).GuildId])).toEqual([
      ["guild_rank_details_window", 71],
    ]);
    expect(GameDataRankList._gameGuildInfo?.GuildId).toBe(71);
    void GameDataRankList.openOtherGuild(74);
    await respond("GuildMainInfoOther", { Code: Code.IllegalParameter });
    expect(windows).toHaveLength(1);
  });
});
