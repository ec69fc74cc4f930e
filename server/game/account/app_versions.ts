import { GameEntity } from "#scripts/entity/game_entity";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { Code, RequestError, requireRow } from "../request_error";
import { tables } from "../tables";

/** Key in the record for the last app version that the player was rewarded for. */
const REWARDED_VERSION_KEY = 3;

export const handlers: Handlers = {
  GetVersionRewards({ record }, fields) {
    const { ID: version, reward } = requireRow(tables.VersionUpdateConfigData, fields.version);
    const { PersistDataManager } = record;
    if ((PersistDataManager.get(REWARDED_VERSION_KEY)?.CurrValue ?? 0) >= version)
      throw new RequestError(Code.AlreadyClaimed);
    const item = new GameEntity.PersistItem();
    item.CurrValue = version;
    PersistDataManager.add(REWARDED_VERSION_KEY, item);
    give(record, parseItems(reward));
  },
};
