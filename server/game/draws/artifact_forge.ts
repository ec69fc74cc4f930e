import type { GamePlayer } from "#scripts/entity/game_player";
import { DRAWS_TO_EXTRA_ROW } from "#scripts/game_data/rules/draw_rules";
import { getOrCreateStack, give } from "../bag";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { advanceQuests } from "../quest_progress";
import { pickByWeight, pickRandom } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { type DrawSettings, type Odds, payForDraws } from "./ticket_draws";

const NORMAL_TYPE = 1;
const SENIOR_TYPE = 2;
const EMBER_ID = 11022011;

interface Draw extends DrawSettings {
  /** Settings row with the number of unlucky draws after which a lucky one is guaranteed. */
  guaranteeRow: number;
  /** Weight of each quality, out of 1000. */
  odds: Odds;
  /** Minimum quality of a lucky draw. */
  luckyQuality: number;
}

const draws: Record<number, Draw | undefined> = {
  [NORMAL_TYPE]: {
    ticketRow: 5024,
    hoursRow: 5021,
    guaranteeRow: 5026,
    odds: { 3: 800, 4: 185, 5: 14, 6: 1 },
    luckyQuality: 4,
  },
  [SENIOR_TYPE]: { ticketRow: 5025, guaranteeRow: 5022, odds: { 4: 710, 5: 284, 6: 6 }, luckyQuality: 5 },
};

/** Maximum number of draws per request, which limits the response time. */
const MAX_DRAWS = 1000;

/** Returns the artifacts with one star that have this quality. */
const getPrizeIds = (quality: number) =>
  Object.values(tables.ArtifactConfigData.getAll())
    .filter(({ ID, StarLevel }) => StarLevel === 1 && tables.ItemConfigData.getItemQuality(ID) === quality)
    .map(({ ID }) => ID);

const getState = ({ ArtifactManager }: GamePlayer, type: number) =>
  ArtifactManager.ArtifactDraw.getOrCreate(type);

function drawRing(record: GamePlayer, type: number, { odds, luckyQuality, guaranteeRow }: Draw) {
  const state = getState(record, type);
  const isGuaranteed = state.Count >= getSetting(guaranteeRow);
  const qualities = Object.keys(odds)
    .map(Number)
    .filter((quality) => !isGuaranteed || quality >= luckyQuality);
  const quality = pickByWeight(qualities, (each) => odds[each]);
  state.Count = quality >= luckyQuality ? 0 : state.Count + 1;
  return { itemId: pickRandom(getPrizeIds(quality)), count: 1 };
}

function drawRings(record: GamePlayer, type: number, draw: Draw, count: number) {
  // Add an ember for each ring. The forge's shop accepts embers.
  getOrCreateStack(record, EMBER_ID).Count += count;
  return give(
    record,
    Array.from({ length: count }, () => drawRing(record, type, draw)),
  );
}

/** Offers the first free draw as soon as the forge opens. */
export function settle({ record }: Player) {
  if (!record.ArtifactManager.ArtifactDraw.get(NORMAL_TYPE) && isUnlocked(record, "Artifact"))
    getState(record, NORMAL_TYPE);
}

export const handlers: Handlers = {
  ArtifactDraw({ record }, { DrawType, DrawCount }) {
    const type = requireInteger(DrawType);
    const count = requireInteger(DrawCount);
    const draw = draws[type];
    if (!draw || count < 1 || count > MAX_DRAWS) throw new RequestError(Code.IllegalParameter);
    if (!isUnlocked(record, "Artifact")) throw new RequestError(Code.Locked);
    payForDraws(record, getState(record, type), count, draw);
    record.ArtifactManager.ArtifactExtra.Count += count;
    advanceQuests(record, "artifact_draw", count);
    return { Rewards: drawRings(record, type, draw, count) };
  },

  /** Gives a free senior draw to a player who has made enough draws. */
  ArtifactExtraReward({ record }) {
    const { ArtifactExtra } = record.ArtifactManager;
    const needed = getSetting(DRAWS_TO_EXTRA_ROW);
    if (ArtifactExtra.Count < needed) throw new RequestError(Code.TooFewItems);
    ArtifactExtra.Count -= needed;
    return { Rewards: drawRings(record, SENIOR_TYPE, draws[SENIOR_TYPE] as Draw, 1) };
  },
};
