import type { GamePlayer } from "#scripts/entity/game_player";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { between, pick } from "../chance";
import type { Handlers } from "../handler";
import { Code, oneOf, Refusal } from "../refusal";
import { setting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { payForDraws, qualityBy } from "./ticket_draws";

/** Rows of the settings. */
const SWITCH = 12060;
const FARE = { ticket: 122, hours: 123 };
const GUARANTEE = 120;

const SIZES = [1, 5];
const TICKETS_A_DRAW = 10;
/** Percentage of draws that bring a whole wing without any guarantee. */
const LUCK = 5;
/** Percentage of each quality, for wings and for fragments. */
const ODDS = { 3: 40, 4: 33, 5: 20, 6: 6, 7: 1 };
/** Minimum and maximum number of fragments in a draw without a wing. */
const FRAGMENTS = [8, 15] as const;

/** The wings that the game shows, at their first level. */
const wings = Object.values(tables.WingsAttributeConfigData.getAll()).filter(
  ({ WingsLevel, isHide }) => WingsLevel === 0 && !isHide,
);

function anyWing() {
  const quality = qualityBy(ODDS);
  return pick(
    wings.filter(({ WingsGroupId }) => tables.ItemConfigData.getItemQuality(WingsGroupId) === quality),
  );
}

/** The first draw ever brings a wing, and so does the one that reaches the guarantee. */
function drawOne({ WingsManager: { WingsDraw } }: GamePlayer): ItemCount {
  WingsDraw.Count += 1;
  WingsDraw.GuaranteeCount += 1;
  const isCertain = WingsDraw.Count === 1 || WingsDraw.GuaranteeCount >= setting(GUARANTEE);
  const { WingsGroupId, DebrisID } = anyWing();
  if (!isCertain && between(1, 100) > LUCK) return { itemId: DebrisID, count: between(...FRAGMENTS) };
  WingsDraw.GuaranteeCount = 0;
  return { itemId: WingsGroupId, count: 1 };
}

export const handlers: Handlers = {
  WingDraw({ record }, { DrawCount }) {
    const count = oneOf(SIZES, DrawCount);
    if (!setting(SWITCH) || !isUnlocked(record, "Wings")) throw new Refusal(Code.Locked);
    payForDraws(record, record.WingsManager.WingsDraw, count, FARE, TICKETS_A_DRAW * count);
    const drawn = Array.from({ length: count }, () => drawOne(record));
    give(record, drawn);
    return { Rewards: drawn.map(({ itemId, count }) => [itemId, count]) };
  },
};
