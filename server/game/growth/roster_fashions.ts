import type { GamePlayer } from "#scripts/entity/game_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { pay, requireGloop } from "../bag";
import { type Bonus, parseBonusesOfArea } from "../bonus";
import type { Handlers } from "../handler";
import { Code, RequestError, requireRow } from "../request_error";
import { tables } from "../tables";

/**
 * Area of the bonuses from costumes. `FashionConfigData` doesn't specify one, so this is a number that no
 * other bonus uses.
 */
const BONUS_AREA = 15;

const requireCostume = (value: unknown) => requireRow(tables.FashionConfigData, value);

/** Returns the gloop. Throws if the costume wasn't made for it. */
function requireWearer(record: GamePlayer, value: unknown, heroId: number) {
  const gloop = requireGloop(record, value);
  if (gloop.ID !== heroId) throw new RequestError(Code.IllegalParameter);
  return gloop;
}

/**
 * Returns the bonuses from all owned costumes, worn or not. The table has strings like
 * "AttackProp:0.1,HpProp:0.1".
 */
export function bonuses({ FashionMgr }: GamePlayer): Bonus[] {
  const texts = FashionMgr.Fashions.keys().flatMap(
    (id) => tables.FashionConfigData.getField(id, "OwnAttributes")?.split(",") ?? [],
  );
  return parseBonusesOfArea(BONUS_AREA, texts);
}

export const handlers: Handlers = {
  FashionUnlock({ record }, { FashionId }) {
    const { ID, UnlockID } = requireCostume(FashionId);
    const { Fashions } = record.FashionMgr;
    if (Fashions.get(ID)) throw new RequestError(Code.NotServed);
    pay(record, parseItems(UnlockID));
    Fashions.getOrCreate(ID, { ID, Count: 1 });
  },

  FashionWear({ record }, { FashionId, GloopId }) {
    const { ID, HeroID } = requireCostume(FashionId);
    const gloop = requireWearer(record, GloopId, HeroID);
    if (!record.FashionMgr.Fashions.get(ID)) throw new RequestError(Code.Locked);
    gloop.FashionId = ID;
  },

  FashionUnwear({ record }, { FashionId, GloopId }) {
    const { ID, HeroID } = requireCostume(FashionId);
    const gloop = requireWearer(record, GloopId, HeroID);
    if (gloop.FashionId === ID) gloop.FashionId = 0;
  },
};
