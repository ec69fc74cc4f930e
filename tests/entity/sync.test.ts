import { decode } from "@msgpack/msgpack";
import { describe, expect, it } from "vitest";
import { takeDelta, takeSnapshot } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { meta_set } from "#scripts/entity/game_object";
import { pruneTo } from "#scripts/entity/prune";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { handleDirtys, register_handler, register_map_hander } from "#scripts/entity/watchers";

/** Returns a repeatable random number generator, so that failures can be reproduced. */
function createRandom(seed: number) {
  let state = seed;
  return (limit: number) => {
    state = (state * 48271) % 2147483647;
    return state % limit;
  };
}

function changeRandomField(player: GameEntity.GamePlayer, random: (limit: number) => number) {
  const id = 1 + random(4);
  const page = player.ContractMgr.get(id);
  const item = page?.ContractItems.get(random(3));
  const changes = [
    () => meta_set(player, 26, random(5)),
    () => meta_set(player.StringPropMgr, 0, random(2) ? `player ${random(5)}` : undefined),
    () => player.MasteryManager.NodeStageMap.add(id, random(3)),
    () => player.MasteryManager.NodeStageMap.remove(id),
    () => player.ContractMgr.add(id, new GameEntity.ContractManager()),
    () => player.ContractMgr.remove(id),
    () => page && meta_set(page, 2, random(9)),
    () => page?.ContractItems.add(random(3), new GameEntity.ContractItem()),
    () => page?.ContractItems.remove(random(3)),
    () => item?.MsgReadFromBuffer({ 0: "HpProp", 1: random(9) }),
  ];
  changes[random(changes.length)]();
}

describe("deltas", () => {
  it.each([1, 2, 3])("keep a mirror equal to the record, entry by entry (run %i)", (seed) => {
    const random = createRandom(seed);
    const clientPlayer = new GameEntity.GamePlayer();
    const mirror = new GameEntity.GamePlayer();
    for (let i = 0; i < 30; i++) changeRandomField(clientPlayer, random);
    mirror.MsgReadFromBuffer(encodeSnapshot(takeSnapshot(clientPlayer)), true);
    for (let i = 0; i < 400; i++) {
      for (let changes = random(6); changes >= 0; changes--) changeRandomField(clientPlayer, random);
      const delta = takeDelta(clientPlayer);
      if (delta) mirror.MsgReadFromBuffer(encodeSnapshot(delta));
      expect(mirror.MsgWriteAll()).toEqual(clientPlayer.MsgWriteAll());
    }
  });

  it("contain only what has changed", () => {
    const player = new GameEntity.GamePlayer();
    player.MsgReadFromBuffer({ 0: 5, 23: { 1: { 0: 1, 1: 10 }, 2: { 0: 2, 1: 20 } } });
    takeSnapshot(player);
    expect(takeDelta(player)).toBeUndefined();
    const item = player.BagManager.get(1);
    if (item) item.Count = 9;
    const removedItem = player.BagManager.get(2);
    player.BagManager.remove(2);
    expect(takeDelta(player)).toEqual({ 23: { 1: { 1: 9 }, 2: null } });
    removedItem?.MsgReadFromBuffer({ 1: 21 });
    expect(takeDelta(player)).toBeUndefined();
  });
});

describe("a second snapshot at a login", () => {
  it("removes missing entries, notifies the watchers, and keeps every object", () => {
    const player = new GameEntity.GamePlayer();
    player.MsgReadFromBuffer(
      { 26: 5, 23: { 1: { 0: 1, 1: 10, 2: 3 }, 2: { 0: 2 } }, 65: { 0: "Nick" } },
      true,
    );
    handleDirtys(player);
    const removed: unknown[] = [];
    register_handler("GamePlayer", "StringPropMgr", (_player, _slot, _before, { nick }) =>
      removed.push(nick),
    );
    register_map_hander("GamePlayer", 23, (_map, key, _before, now) => now ?? removed.push(key));
    const bag = player.BagManager;
    const item = player.BagManager.get(1);
    const texts = player.StringPropMgr;

    const snapshot = { 23: { 1: { 0: 1, 1: 11 } }, 28: 6 };
    pruneTo(player, snapshot);
    player.MsgReadFromBuffer(snapshot, true);
    handleDirtys(player);

    expect(player.MsgWriteAll()).toEqual(snapshot);
    expect(removed).toEqual(["2", ""]);
    expect(player.BagManager).toEqual(bag);
    expect(bag.get(1)).toEqual(item);
    expect(player.StringPropMgr).toEqual(texts);
    expect(bag.get(1)).toBe(item);
  });
});

describe("encoded snapshots", () => {
  it("have numeric keys, and contain every kind of value", () => {
    expect([...encodeSnapshot({ 0: 1, 2: { 300: "a" } })]).toEqual([
      0x82, 0, 1, 2, 0x81, 0xcd, 1, 44, 0xa1, 97,
    ]);
    const many = Object.fromEntries(Array.from({ length: 70000 }, (_, key) => [key, key % 7]));
    const snapshot = {
      0: -5,
      1: 0.25,
      2: "text",
      3: new Uint8Array([1, 2]),
      5010203040: 2 ** 40,
      a: [1, "b"],
      9: many,
    };
    expect(decode(encodeSnapshot(snapshot))).toEqual(snapshot);
  });
});
