import { afterEach, describe, expect, it, vi } from "vitest";
import { setErrorHandler } from "#engine/scheduler";
import { GameEntity } from "#scripts/entity/game_entity";
import { getGameObjectPropByStr, register_updater } from "#scripts/entity/record_binding";
import {
  handleDirtys,
  register_handler,
  register_map_hander,
  unregister_handler,
} from "#scripts/entity/watchers";

/** Returns a player whose first snapshot has already been reported. */
function createWatchedPlayer() {
  const player = new GameEntity.GamePlayer();
  player.MsgReadFromBuffer({ 23: { 1: { 0: 1, 1: 10 } }, 26: 100, 82: { 1: { 0: { 0: 19010001 } } } }, true);
  handleDirtys(player);
  return player;
}

describe("a flush", () => {
  const calls: unknown[][] = [];
  const recordCalls = (name: string) => (_holder: unknown, key: unknown, before: unknown, now: unknown) =>
    calls.push([name, key, before, now]);
  afterEach(() => {
    calls.length = 0;
  });

  register_handler("GamePlayer", "CurProgress", recordCalls("progress"));
  register_handler("GamePlayer", "StringPropMgr", recordCalls("texts"));
  register_handler("GamePlayer", "BagManager", recordCalls("bag field"));
  register_handler("GameItem", "Count", recordCalls("count"));
  register_map_hander("GamePlayer", 23, recordCalls("bag map"));
  register_map_hander("LineupManager", 0, recordCalls("position"));
  register_map_hander("FirstRechargeManager", 1, recordCalls("plain slot"));

  it("reports several changes of a value once, with the original value", () => {
    const player = createWatchedPlayer();
    calls.length = 0;
    player.CurProgress = 101;
    player.MsgReadFromBuffer({ 26: 102 });
    handleDirtys(player);
    expect(calls).toEqual([["progress", 26, 100, 102]]);
    handleDirtys(player);
    expect(calls).toHaveLength(1);
  });

  it("reports a value that a delta repeats, but not one that a full snapshot repeats", () => {
    const player = createWatchedPlayer();
    calls.length = 0;
    player.MsgReadFromBuffer({ 26: 100 }, true);
    handleDirtys(player);
    expect(calls).toEqual([]);
    player.MsgReadFromBuffer({ 26: 100 });
    handleDirtys(player);
    expect(calls).toEqual([["progress", 26, 100, 100]]);
  });

  it("notifies an entry's own watchers first, then the map's, then the field's", () => {
    const player = createWatchedPlayer();
    calls.length = 0;
    const item = player.BagManager.get(1);
    player.MsgReadFromBuffer({ 23: { 1: { 1: 11 } }, 82: { 1: { 0: { 0: 0 } } } });
    handleDirtys(player);
    expect(calls).toEqual([
      ["count", 1, 10, 11],
      ["bag map", "1", item, item],
      ["bag field", "1", item, item],
      ["position", "0", 19010001, 0],
    ]);
  });

  it("reports new entries without an old value, and removed ones without a new value", () => {
    const player = createWatchedPlayer();
    calls.length = 0;
    const removedItem = player.BagManager.get(1);
    player.MsgReadFromBuffer({ 23: { 1: null, 2: { 0: 2 } } });
    handleDirtys(player);
    expect(calls.filter(([name]) => name === "bag map")).toEqual([
      ["bag map", "1", removedItem, undefined],
      ["bag map", "2", undefined, player.BagManager.get(2)],
    ]);
    player.BagManager.add(3, new GameEntity.GameItem());
    player.BagManager.remove(3);
    calls.length = 0;
    handleDirtys(player);
    expect(calls).toEqual([]);
  });

  it("notifies the watchers of a nested record once, and those of a slot with a plain value", () => {
    const player = createWatchedPlayer();
    calls.length = 0;
    player.MsgReadFromBuffer({ 65: { 0: "Nick", 3: "gloop" }, 72: { 1: 2 } });
    handleDirtys(player);
    expect(calls).toEqual([
      ["texts", 65, player.StringPropMgr, player.StringPropMgr],
      ["plain slot", 1, 0, 2],
    ]);
  });

  it("doesn't report a change whose mark was deleted, but reports the next one", () => {
    const player = createWatchedPlayer();
    calls.length = 0;
    const item = new GameEntity.GameItem();
    item.Count = 5;
    player.BagManager.add(7, item);
    delete player.BagManager._dirtys._dirty_mark[7];
    handleDirtys(player);
    expect(calls).toEqual([]);
    item.Count = 6;
    handleDirtys(player.BagManager);
    expect(calls.map(([name]) => name)).toEqual(["count", "bag map", "bag field"]);
  });

  it("loses no changes if a watcher writes or fails", () => {
    const player = createWatchedPlayer();
    const reported = vi.fn();
    const before = setErrorHandler(reported);
    const writer = () => {
      player.CurProgress = 500;
      player.StringPropMgr.nick = "written";
      throw new Error("watcher");
    };
    register_handler("GamePlayer", "MaxProgress", writer);
    player.MsgReadFromBuffer({ 26: 101, 28: 7 });
    calls.length = 0;
    handleDirtys(player);
    unregister_handler("GamePlayer", "MaxProgress", writer);
    handleDirtys(player);
    setErrorHandler(before);
    expect(calls).toEqual([
      ["progress", 26, 100, 101],
      ["progress", 26, 101, 500],
      ["texts", 65, player.StringPropMgr, player.StringPropMgr],
    ]);
    expect(reported).toHaveBeenCalledTimes(1);
  });
});

describe("data binding", () => {
  it("reports which record of the class has changed, and reads values by path", () => {
    const first = createWatchedPlayer();
    const second = createWatchedPlayer();
    const updater = vi.fn();
    register_updater(first, "BagManager", updater);
    second.MsgReadFromBuffer({ 23: { 1: { 1: 12 } } });
    for (const player of [first, second]) handleDirtys(player);
    expect(updater.mock.calls).toEqual([[second]]);
    expect(getGameObjectPropByStr(second, "BagManager.1.Count")).toBe(12);
    expect(getGameObjectPropByStr(second, "BagManager.2.Count")).toBeUndefined();
  });
});
