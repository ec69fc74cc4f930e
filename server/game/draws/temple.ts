import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import {
  canDonateFragments,
  isTempleGloop,
  MIN_SPARE_STARS,
  TEMPLE_ENABLED_ROW,
} from "#scripts/game_data/rules/temple_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import type { Handlers } from "../handler";
import { parseItemPairs } from "../items";
import { Code, RequestError, requireIdList, requireRow } from "../request_error";
import { getSetting, gloopBook } from "../tables";
import { isUnlocked } from "../unlocks";

/** Returns the gloop and its progress. Throws if the player can't awaken it in the temple. */
function requireTempleGloop(record: GamePlayer, value: unknown) {
  const row = requireRow(gloopBook, value);
  if (!isTempleGloop(row)) throw new RequestError(Code.IllegalParameter);
  const isOn = getSetting(TEMPLE_ENABLED_ROW);
  if (!isOn || !isUnlocked(record, "Valheim")) throw new RequestError(Code.Locked);
  const progress = record.BlopAwakeningMgr.get(row.ID);
  // Refuse fragments for a gloop that can't be awakened any more, because they would be lost.
  if ((progress?.SummonCount ?? 0) >= row.limit) throw new RequestError(Code.HighestLevel);
  return { row, progress: progress ?? Object.assign(new GameEntity.BlopAwakeningItem(), { BlopId: row.ID }) };
}

/** Parses "id,count,id,count". */
function parseFragments(value: unknown): ItemCount[] {
  const flat = requireIdList(value);
  if (flat.length === 0 || flat.length % 2 === 1) throw new RequestError(Code.IllegalParameter);
  return parseItemPairs(flat);
}

function isSpare(record: GamePlayer, fragmentId: number) {
  const gloop = Object.values(gloopBook.getAll()).find(({ fragmentID }) => fragmentID === fragmentId);
  if (!gloop || !canDonateFragments(gloop)) return false;
  return (record.GloopManager.get(gloop.ID)?.Star ?? 0) >= MIN_SPARE_STARS;
}

export const handlers: Handlers = {
  Blop_Awaken_Progress_Bar({ record }, { blopId, shard }) {
    const { row, progress } = requireTempleGloop(record, blopId);
    const fragments = parseFragments(shard);
    const count = fragments.reduce((sum, fragment) => sum + fragment.count, 0);
    if (count === 0 || !fragments.every(({ itemId }) => isSpare(record, itemId)))
      throw new RequestError(Code.IllegalParameter);
    if (progress.ProgressBar + count > row.SSConsume) throw new RequestError(Code.NotServed);
    pay(record, fragments);
    progress.ProgressBar += count;
    if (!record.BlopAwakeningMgr.get(row.ID)) record.BlopAwakeningMgr.add(row.ID, progress);
  },

  Blop_Awaken_Summon({ record }, { blopId }) {
    const { row, progress } = requireTempleGloop(record, blopId);
    if (progress.ProgressBar < row.SSConsume) throw new RequestError(Code.TooFewItems);
    progress.ProgressBar -= row.SSConsume;
    progress.SummonCount++;
    const received = Object.entries(give(record, [{ itemId: row.noumenonId, count: 1 }]));
    return { Rewards: Object.fromEntries(received.map(([id, count]) => [id, [Number(id), count]])) };
  },
};
