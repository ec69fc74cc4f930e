import { GameEntity } from "#scripts/entity/game_entity";
import { give } from "./bag";
import type { Handlers } from "./handler";
import { Code, Refusal, whole } from "./refusal";
import { tables } from "./tables";

/** Under this kind the record keeps the last version of the app that the player was rewarded for. */
const REWARDED = 3;

/** "11011001,1000;11070001,20" */
const readRewards = (text: string) =>
  text.split(";").map((entry) => {
    const [itemId, count] = entry.split(",").map(Number);
    return { itemId, count };
  });

export const handlers: Handlers = {
  GetVersionRewards({ record }, claims) {
    const version = whole(claims.version);
    const row = tables.VersionUpdateConfigData.getOne(version);
    if (!row) throw new Refusal(Code.IllegalParameter);
    const { PersistDataManager } = record;
    if ((PersistDataManager.get(REWARDED)?.CurrValue ?? 0) >= version) throw new Refusal(Code.AlreadyClaimed);
    const item = new GameEntity.PersistItem();
    item.CurrValue = version;
    PersistDataManager.add(REWARDED, item);
    give(record, readRewards(row.reward));
  },
};
