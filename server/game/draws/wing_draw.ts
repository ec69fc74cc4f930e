import type { GamePlayer } from "#scripts/entity/game_player";
import { TICKETS_PER_WING_DRAW, WING_GUARANTEE_ROW } from "#scripts/game_data/rules/draw_rules";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import type { Handlers } from "../handler";
import { pickRandom, rollInteger } from "../random";
import { Code, RequestError, requireOneOf } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { payForDraws, pickQuality } from "./ticket_draws";

/** Settings row that enables the draws. */
const ENABLED_ROW = 12060;
/** Settings rows with the ticket, and with the hours until a draw is free again. */
const FREE_DRAW_ROWS = { ticketRow: 122, hoursRow: 123 };

const DRAW_COUNTS = [1, 5];
/** Percentage of draws that bring a whole wing even if none is guaranteed. */
const LUCK_PERCENT = 5;
/** Percentage of each quality, for wings and for fragments. */
const QUALITY_PERCENT = { 3: 40, 4: 33, 5: 20, 6: 6, 7: 1 };
/** Minimum and maximum number of fragments in a draw without a wing. */
const FRAGMENT_RANGE = [8, 15] as const;

/** The wings that the game shows, at level 0. */
const wings = Object.values(tables.WingsAttributeConfigData.getAll()).filter(
  ({ WingsLevel, isHide }) => WingsLevel === 0 && !isHide,
);

function pickWing() {
  const quality = pickQuality(QUALITY_PERCENT);
  return pickRandom(
    wings.filter(({ WingsGroupId }) => tables.ItemConfigData.getItemQuality(WingsGroupId) === quality),
  );
}

/** Draws once. The first draw ever brings a wing, and so does the one that reaches the guarantee. */
function drawOne({ WingsManager: { WingsDraw } }: GamePlayer): ItemCount {
  WingsDraw.Count += 1;
  WingsDraw.GuaranteeCount += 1;
  const isGuaranteed = WingsDraw.Count === 1 || WingsDraw.GuaranteeCount >= getSetting(WING_GUARANTEE_ROW);
  const { WingsGroupId, DebrisID } = pickWing();
  if (!isGuaranteed && rollInteger(1, 100) > LUCK_PERCENT)
    return { itemId: DebrisID, count: rollInteger(...FRAGMENT_RANGE) };
  WingsDraw.GuaranteeCount = 0;
  return { itemId: WingsGroupId, count: 1 };
}

export const handlers: Handlers = {
  WingDraw({ record }, { DrawCount }) {
    const count = requireOneOf(DRAW_COUNTS, DrawCount);
    if (!getSetting(ENABLED_ROW) || !isUnlocked(record, "Wings")) throw new RequestError(Code.Locked);
    payForDraws(record, record.WingsManager.WingsDraw, count, FREE_DRAW_ROWS, TICKETS_PER_WING_DRAW * count);
    const drawn = Array.from({ length: count }, () => drawOne(record));
    give(record, drawn);
    return { Rewards: drawn.map(({ itemId, count }) => [itemId, count]) };
  },
};
