import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { Code, Refusal, rowNamed } from "../refusal";
import { tables } from "../tables";

/** Claims are stored in the record under this number plus the line-up's ID. */
const FIRST_CLAIM = 100;

export const handlers: Handlers = {
  /** Pays once for owning all gloops of a recommended team. */
  LineUpRecommendGetReward({ record }, { LineUpId }) {
    const row = rowNamed(tables.RecommendLineupConfigData, LineUpId);
    const { PersistDataManager, GloopManager } = record;
    if (row.GloopId.split(",").some((id) => !GloopManager.get(id))) throw new Refusal(Code.Locked);
    const key = FIRST_CLAIM + row.ID;
    if (PersistDataManager.get(key)?.CurrValue) throw new Refusal(Code.AlreadyClaimed);
    PersistDataManager.open(key).CurrValue = 1;
    return { Rewards: give(record, parseItems(row.Reward)) };
  },
};
