import { GameEntity } from "#scripts/entity/game_entity";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { Code, Refusal, rowNamed } from "../refusal";
import { tables } from "../tables";

/** Key in the record for the last app version that the player was rewarded for. */
const REWARDED = 3;

export const handlers: Handlers = {
  GetVersionRewards({ record }, claims) {
    const { ID: version, reward } = rowNamed(tables.VersionUpdateConfigData, claims.version);
    const { PersistDataManager } = record;
    if ((PersistDataManager.get(REWARDED)?.CurrValue ?? 0) >= version) throw new Refusal(Code.AlreadyClaimed);
    const item = new GameEntity.PersistItem();
    item.CurrValue = version;
    PersistDataManager.add(REWARDED, item);
    give(record, parseItems(reward));
  },
};
