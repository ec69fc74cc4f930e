import type { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { encodeStacks, give, pay } from "../bag";
import { applyChoices } from "../boxes";
import type { Handlers } from "../handler";
import { GEM_ID } from "../items";
import type { Player } from "../player";
import { pickRandom, rollInteger } from "../random";
import { Code, RequestError, requireInteger, requireRow } from "../request_error";
import { getSetting, loadedTables, tables } from "../tables";
import { updateEventRun } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";
import { isRunningFor } from "./event_times";

type Hunt = GamePlayer["ActivityManager"]["TreasureHuntMgr"];
/** A level of the event, with a board of blocks that hide its treasures. */
type Layer = TableRow<"TreasurePassRewardConfigData">;
type Gem = InstanceType<typeof GameEntity.GemItem>;

/** The event's row in the activity table. */
const EVENT_ROW = 25;
/** The event's unlock key. */
const UNLOCK_KEY = "Treasure";
const SHOVEL_ID = getSetting(12087);

/** State of a block that wasn't dug up. */
const COVERED_STATE = 1;
/** State of a block that was dug up. */
const DUG_STATE = 2;

/** One in this many blocks without a treasure holds a small reward. */
const SMALL_REWARD_ODDS = 3;
const smallRewards: readonly ItemCount[] = [
  { itemId: GEM_ID, count: 30 },
  { itemId: 11012001, count: 4 },
  { itemId: 11014002, count: 1 },
  { itemId: 11070001, count: 6 },
];

const treasureTable = new ConfigData(loadedTables.TreasureConfigData);
const layers = new ConfigData(loadedTables.TreasurePassRewardConfigData);
const chests = Object.values(new ConfigData(loadedTables.TreasureLayerRewardConfigData).getAll());

export function settle(player: Player) {
  const { record } = player;
  const row = tables.ActivityConfigData.getOne(EVENT_ROW);
  if (!row || !isUnlocked(record, UNLOCK_KEY)) return;
  const hunt = record.ActivityManager.TreasureHuntMgr;
  updateEventRun(player, row, {
    edition: hunt.Version,
    collect: () => collectRewards(hunt),
    begin(edition) {
      hunt.Version = edition;
      hunt.MaxLevel = 0;
      for (const claimed of [hunt.RewardsRecords, hunt.TotalRewardsRecords]) claimed.clear();
      layOutBoard(hunt, 1);
    },
  });
}

function collectRewards(hunt: Hunt): ItemCount[] {
  const layer = isRewardReady(hunt) ? layers.getOne(hunt.Level) : undefined;
  if (layer) hunt.RewardsRecords.add(layer.ID, 1);
  const reachedChests = chests.filter(
    ({ Layer }) => Layer <= hunt.MaxLevel && !hunt.TotalRewardsRecords.get(Layer),
  );
  for (const { Layer } of reachedChests) hunt.TotalRewardsRecords.add(Layer, 1);
  return [layer, ...reachedChests].flatMap((row) => parseItems(row?.Reward ?? []));
}

// Boards

/** Lays out the board of a layer. Blocks are numbered row by row. */
function layOutBoard(hunt: Hunt, level: number) {
  const layer = layers.getOne(level);
  if (!layer) return;
  const [width, height] = layer.Area;
  Object.assign(hunt, { Level: level, width, height });
  for (const map of [hunt.BlockRecords, hunt.Gem]) map.clear();
  for (let block = 0; block < width * height; block++) hunt.BlockRecords.add(block, COVERED_STATE);
  for (const [index, blocks] of placeTreasures(layer).entries()) {
    const gem = { id: layer.TreasureID[index], isRotate: layer.isRotate[index] };
    const { GemPosInfo } = hunt.Gem.getOrCreate(index + 1, gem);
    for (const block of blocks) GemPosInfo.add(block, COVERED_STATE);
  }
}

/**
 * Places a layer's treasures at random, and returns the blocks that cover each of them. Begins with the
 * largest, which the table lists last. Starts again if they don't all fit.
 */
function placeTreasures(layer: Layer): number[][] {
  for (;;) {
    const occupiedCells = new Set<number>();
    const treasureBlocks = layer.TreasureID.toReversed().map((kind) => {
      const free = getPossibleAreas(kind, layer.Area).filter(
        (blocks) => !blocks.some((block) => occupiedCells.has(block)),
      );
      const blocks = free.length > 0 ? pickRandom(free) : [];
      for (const block of blocks) occupiedCells.add(block);
      return blocks;
    });
    if (treasureBlocks.every((blocks) => blocks.length > 0)) return treasureBlocks.reverse();
  }
}

function getPossibleAreas(kind: number, [width, height]: readonly number[]): number[][] {
  const [across = 1, down = 1] = treasureTable.getOne(kind)?.Area ?? [];
  const areas: number[][] = [];
  for (let y = 0; y + down <= height; y++)
    for (let x = 0; x + across <= width; x++)
      areas.push(
        Array.from(
          { length: across * down },
          (_, i) => (y + Math.floor(i / across)) * width + x + (i % across),
        ),
      );
  return areas;
}

const isFound = ({ GemPosInfo }: Gem) => !GemPosInfo.has(COVERED_STATE);

const isRewardReady = ({ Level, MaxLevel, RewardsRecords }: Hunt) =>
  Level > 0 && Level === MaxLevel && !RewardsRecords.get(Level);

function requireHunt({ record }: Player) {
  const hunt = record.ActivityManager.TreasureHuntMgr;
  if (!hunt.Level || !isRunningFor(record, tables.ActivityConfigData.getOne(EVENT_ROW)))
    throw new RequestError(Code.JustEnded);
  return hunt;
}

/**
 * Throws if the layer wasn't reached. Clients only claim rewards of layers that they show as reached, so a
 * new run must have just begun.
 */
function requireReachedLayer({ MaxLevel }: Hunt, layer: number) {
  if (layer > MaxLevel) throw new RequestError(Code.JustEnded);
}

const encodeHunt = (hunt: Hunt) => encodeSnapshot(hunt.MsgWriteAll());

function rollSmallReward(record: GamePlayer) {
  return rollInteger(1, SMALL_REWARD_ODDS) === 1
    ? encodeStacks(give(record, [pickRandom(smallRewards)]))
    : undefined;
}

export const handlers: Handlers = {
  /** Opens the event. If the reward of the current layer was claimed, moves on to the next one. */
  OpenTreasureHunt(player) {
    const hunt = requireHunt(player);
    if (hunt.RewardsRecords.get(hunt.Level)) layOutBoard(hunt, hunt.Level + 1);
    return { ActInfo: encodeHunt(hunt) };
  },

  OpreationTreasureHunt(player, fields) {
    const hunt = requireHunt(player);
    const BlockId = requireInteger(fields.BlockId);
    // Show no error to players who dig fast: they keep tapping until the last treasure is in its slot.
    if (hunt.Level === hunt.MaxLevel) throw new RequestError(Code.NotServed);
    if (hunt.BlockRecords.get(BlockId) !== COVERED_STATE) throw new RequestError(Code.NotServed);
    pay(player.record, [{ itemId: SHOVEL_ID, count: 1 }]);
    hunt.BlockRecords.add(BlockId, DUG_STATE);
    const key = hunt.Gem.keys().find((each) => hunt.Gem.get(each)?.GemPosInfo.get(BlockId));
    const gem = key && hunt.Gem.get(key);
    if (!gem) return { BlockId, ActInfo: encodeHunt(hunt), Rewards: rollSmallReward(player.record) };
    gem.GemPosInfo.add(BlockId, DUG_STATE);
    if (hunt.Gem.values().every(isFound)) hunt.MaxLevel = hunt.Level;
    return { BlockId, ActInfo: encodeHunt(hunt), TreasureId: isFound(gem) ? Number(key) : 0 };
  },

  GetTreasureHuntRewards(player, { level, SelectItemIds }) {
    const hunt = requireHunt(player);
    const layer = requireRow(layers, level);
    requireReachedLayer(hunt, layer.ID);
    if (hunt.RewardsRecords.get(layer.ID)) throw new RequestError(Code.AlreadyClaimed);
    const rewards = applyChoices(player.record, layer.Reward, SelectItemIds);
    hunt.RewardsRecords.add(layer.ID, 1);
    return { Rewards: encodeStacks(give(player.record, rewards)), ActInfo: encodeHunt(hunt) };
  },

  GetTreasureHuntTotalRewards(player, { total, SelectItemIds }) {
    const hunt = requireHunt(player);
    const chest = chests.find(({ Layer }) => Layer === requireInteger(total));
    if (!chest) throw new RequestError(Code.IllegalParameter);
    requireReachedLayer(hunt, chest.Layer);
    if (hunt.TotalRewardsRecords.get(chest.Layer)) throw new RequestError(Code.AlreadyClaimed);
    const rewards = applyChoices(player.record, chest.Reward, SelectItemIds);
    hunt.TotalRewardsRecords.add(chest.Layer, 1);
    return { Rewards: encodeStacks(give(player.record, rewards)), ActInfo: encodeHunt(hunt) };
  },
};
