import { decode } from "@msgpack/msgpack";
import { takeSnapshot } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { handleDirtys } from "#scripts/entity/watchers";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { createPlayer } from "#server/game/new_player";
import { Players } from "#server/game/players";
import { settle } from "#server/game/settle";
import { loadTablesFromFolder } from "#server/load_tables";
import { Store } from "#server/store";
import { printRatio } from "../ratio";

const RECORD_BYTES = 300_000;

/** Returns the snapshot of a player who has been playing for years. */
function createVeteranSnapshot() {
  const player = createPlayer(new Players(new Store()), 1);
  const { record } = player;
  settle(player);
  let snapshot = encodeSnapshot(takeSnapshot(record));
  for (let id = 1; snapshot.length < RECORD_BYTES; id++) {
    const numbers = { ItemId: id, ID: id, ProductId: `product_${id}`, Count: id * 7, Level: id % 100 };
    record.BagManager.add(id, Object.assign(new GameEntity.GameItem(), numbers));
    record.GameSimpleTaskManager.add(id, Object.assign(new GameEntity.GameSimpleTask(), numbers));
    record.GloopManager.add(id, Object.assign(new GameEntity.GameGloop(), numbers));
    record.ProductMgr.add(id, Object.assign(new GameEntity.ProductItem(), numbers));
    if (id % 200 === 0) snapshot = encodeSnapshot(takeSnapshot(record));
  }
  return snapshot;
}

const snapshot = createVeteranSnapshot();
const readRecord = () => {
  const player = new GameEntity.GamePlayer();
  player.MsgReadFromBuffer(snapshot);
  return player;
};
printRatio(
  `reading a player's record of ${Math.round(snapshot.length / 1000)} KB, relative to decoding alone`,
  readRecord,
  () => decode(snapshot),
  4,
);

const rows = new ConfigData(loadTablesFromFolder().FieldStateConfigData);
const plainMap = new Map(Object.values(rows.getAll()).map((row) => [row.ID, row]));
const keys = [...plainMap.keys()];
/** Runs many lookups, because a single one is too short to be measured. */
const repeatForAllKeys = (work: (key: number) => unknown) => () => {
  let found = 0;
  for (const key of keys) if (work(key)) found++;
  return found;
};
const readPlainMap = repeatForAllKeys((key) => plainMap.get(key));
printRatio(
  "looking up a table row, relative to a Map",
  repeatForAllKeys((key) => rows.getOne(key)),
  readPlainMap,
  3,
);

const player = readRecord();
handleDirtys(player);
printRatio(
  "flushing an unchanged record, relative to a Map lookup",
  repeatForAllKeys(() => handleDirtys(player) ?? true),
  readPlainMap,
  1.5,
);
