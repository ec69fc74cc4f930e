import type { GamePlayer } from "#scripts/entity/game_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { countOf, give, ownGloop, pay } from "../bag";
import { type Bonus, bonusesIn } from "../bonus";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, Refusal, rowNamed } from "../refusal";
import { tables } from "../tables";

/** The table names no area for what costumes add: they have one that nothing else uses. */
const AREA = 15;

const costumeNamed = (claim: unknown) => rowNamed(tables.FashionConfigData, claim);

/** The gloop that a costume was made for. */
function wearerOf(record: GamePlayer, claim: unknown, heroId: number) {
  const gloop = ownGloop(record, claim);
  if (gloop.ID !== heroId) throw new Refusal(Code.IllegalParameter);
  return gloop;
}

/** A costume helps whether somebody wears it or not: "AttackProp:0.1,HpProp:0.1". */
export function bonuses({ FashionMgr }: GamePlayer): Bonus[] {
  const texts = FashionMgr.Fashions.keys().flatMap(
    (id) => tables.FashionConfigData.getField(id, "OwnAttributes")?.split(",") ?? [],
  );
  return bonusesIn(AREA, texts);
}

/** Pays for the copies that players got before 25 December 2026, and still hold. */
export function settle({ record }: Player) {
  for (const id of record.FashionMgr.Fashions.keys().map(Number)) {
    const count = countOf(record, id);
    if (count <= 0) continue;
    record.BagManager.remove(id);
    give(record, [{ itemId: id, count }]);
  }
}

export const handlers: Handlers = {
  FashionUnlock({ record }, { FashionId }) {
    const { ID, UnlockID } = costumeNamed(FashionId);
    const { Fashions } = record.FashionMgr;
    if (Fashions.get(ID)) throw new Refusal(Code.NotServed);
    pay(record, parseItems(UnlockID));
    Fashions.open(ID, { ID, Count: 1 });
  },

  FashionWear({ record }, { FashionId, GloopId }) {
    const { ID, HeroID } = costumeNamed(FashionId);
    const gloop = wearerOf(record, GloopId, HeroID);
    if (!record.FashionMgr.Fashions.get(ID)) throw new Refusal(Code.Locked);
    gloop.FashionId = ID;
  },

  FashionUnwear({ record }, { FashionId, GloopId }) {
    const { ID, HeroID } = costumeNamed(FashionId);
    const gloop = wearerOf(record, GloopId, HeroID);
    if (gloop.FashionId === ID) gloop.FashionId = 0;
  },
};
