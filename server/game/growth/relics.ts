import type { GamePlayer } from "#scripts/entity/game_player";
import { pay } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import type { Handlers } from "../handler";
import { parseItemPairs } from "../items";
import { pickRandom } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

const getLevelRow = (type: number, level: number) => tables.RemainsUPData.getOne(10_000 * type + level);

/** Returns the bonuses from all owned relics, worn or not. */
export function bonuses({ RemainsManager }: GamePlayer): Bonus[] {
  return RemainsManager.Remains.values().flatMap(({ ID, Level }) => {
    const row = getLevelRow(tables.RemainsConfigData.getField(ID, "MainType") ?? 0, Level);
    return row ? [row.OwnATK, row.OwnHP].flatMap((text) => parseBonuses(text)) : [];
  });
}

/** Returns the skills that worn relics bring into a fight. */
export function getRelicSkillIds({ RemainsManager }: GamePlayer): number[] {
  return RemainsManager.BattleRecord.values().flatMap((id) => {
    const group = tables.RemainsConfigData.getField(Number(id), "SkillGroupID");
    return group ? group * 1000 + 1 : [];
  });
}

function requireRelic({ RemainsManager }: GamePlayer, value: unknown) {
  const id = requireInteger(value);
  const relic = RemainsManager.Remains.get(id);
  const row = tables.RemainsConfigData.getOne(id);
  if (!relic || !row) throw new RequestError(Code.IllegalParameter);
  return { relic, type: row.MainType };
}

export const handlers: Handlers = {
  RemainsFindNew({ record }) {
    if (!isUnlocked(record, "Remains")) throw new RequestError(Code.Locked);
    const { Remains } = record.RemainsManager;
    const searchRow = tables.RemainsDrawData.getOne(Remains.size + 1);
    const hiddenRelics = Object.values(tables.RemainsConfigData.getAll()).filter(
      ({ ID, MainType }) => searchRow?.CastType.includes(MainType) && !Remains.get(ID),
    );
    if (!searchRow || hiddenRelics.length === 0) throw new RequestError(Code.IllegalParameter);
    pay(record, parseItemPairs(searchRow.Consume));
    const { ID } = pickRandom(hiddenRelics);
    Remains.getOrCreate(ID, { ID, Level: 1, Count: 1 });
    return { NewRemains: ID };
  },

  ReaminsWear({ record }, { ItemId }) {
    const { relic, type } = requireRelic(record, ItemId);
    record.RemainsManager.BattleRecord.add(type, relic.ID);
  },

  /** Raises a relic by `Count` levels. Throws if that isn't possible for all of them. */
  RemainsUpgrade({ record }, { ItemId, Count }) {
    const { relic, type } = requireRelic(record, ItemId);
    const count = requireInteger(Count);
    if (count === 0) throw new RequestError(Code.IllegalParameter);
    let cost = 0;
    let itemId = 0;
    for (let level = relic.Level; level < relic.Level + count; level++) {
      const [item, price] = getLevelRow(type, level)?.Consume ?? [];
      if (price === undefined) throw new RequestError(Code.HighestLevel);
      itemId = item;
      cost += price;
    }
    pay(record, [{ itemId, count: cost }]);
    relic.Level += count;
  },
};
