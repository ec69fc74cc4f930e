import { LINEUP_CLAIM_OFFSET } from "#scripts/game_data/rules/claims";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { Code, RequestError, requireRow } from "../request_error";
import { tables } from "../tables";

export const handlers: Handlers = {
  /** Pays once for owning all gloops of a recommended team. */
  LineUpRecommendGetReward({ record }, { LineUpId }) {
    const row = requireRow(tables.RecommendLineupConfigData, LineUpId);
    const { PersistDataManager, GloopManager } = record;
    if (row.GloopId.split(",").some((id) => !GloopManager.get(id))) throw new RequestError(Code.Locked);
    const key = LINEUP_CLAIM_OFFSET + row.ID;
    if (PersistDataManager.get(key)?.CurrValue) throw new RequestError(Code.AlreadyClaimed);
    PersistDataManager.getOrCreate(key).CurrValue = 1;
    return { Rewards: give(record, parseItems(row.Reward)) };
  },
};
