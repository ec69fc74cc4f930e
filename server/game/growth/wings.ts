import type { GamePlayer } from "#scripts/entity/game_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { countItem, type ItemMap, pay, requireGloop } from "../bag";
import { type Bonus, parseBonusesOfArea } from "../bonus";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** Area of the bonuses from wings, which multiply those of all other areas. */
const BONUS_AREA = 20;

const getWingRow = (group: number, level: number) =>
  tables.WingsAttributeConfigData.getOne(100 * group + level);
const getSeniorWingRow = (senior: number, star: number) =>
  tables.SeniorWingConfigData.getOne(100 * senior + star);

/** Returns the bonuses from all owned wings, worn or not. */
export function bonuses({ WingsManager: { Wings, SeniorWings } }: GamePlayer): Bonus[] {
  const rows = [
    ...Wings.values().map(({ ID, Level }) => getWingRow(ID, Level)),
    ...SeniorWings.values().map(({ ID, Level }) => getSeniorWingRow(ID, Level)),
  ];
  const texts = rows.flatMap((row) => row?.OwnAttributes ?? []);
  return parseBonusesOfArea(BONUS_AREA, texts);
}

/**
 * Returns the wings that a gloop shows: the wing's group, and the attached senior wing as 100 × its group +
 * star. 0 stands for none.
 */
export function getShownWings({ WingsManager }: GamePlayer, gloopId: number) {
  const group: number = WingsManager.GloopToWing.get(gloopId) ?? 0;
  const senior: number = WingsManager.WingToSeniorWing.get(group) ?? 0;
  const star = WingsManager.SeniorWings.get(senior)?.Level ?? 0;
  return { WingGroupId: group, SeniorWingId: star && 100 * senior + star };
}

export function settle({ record }: Player) {
  countPieces(record);
  // Store the wings in the gloops, too, for code that only sees a single gloop.
  for (const gloop of record.GloopManager.values()) Object.assign(gloop, getShownWings(record, gloop.ID));
}

/** Copies the number of a senior wing's pieces from the bag to the wing. */
function countPieces(record: GamePlayer) {
  const { SeniorWings } = record.WingsManager;
  for (const senior of seniorGroups) {
    const count = countItem(record, senior);
    if (count > 0 || SeniorWings.get(senior)) getOrCreateWing(SeniorWings, senior).Count = count;
  }
}

const seniorGroups = new Set(
  Object.values(tables.SeniorWingConfigData.getAll()).map(({ SeniorMountGroupId }) => SeniorMountGroupId),
);

const getOrCreateWing = (wings: ItemMap, ID: number) => wings.getOrCreate(ID, { ID, Level: 0, Count: 0 });

/** Returns a wing's group. Clients identify a wing by its item, or by the row of its level. */
function requireGroup(value: unknown) {
  const id = requireInteger(value);
  return id > 1_000_000_000 ? Math.floor(id / 100) : id;
}

function requireWing({ WingsManager }: GamePlayer, value: unknown) {
  const group = requireGroup(value);
  if (!WingsManager.Wings.get(group)?.Level) throw new RequestError(Code.IllegalParameter);
  return group;
}

function requireSeniorWing({ WingsManager }: GamePlayer, value: unknown) {
  const senior = requireGroup(value);
  if (!WingsManager.SeniorWings.get(senior)?.Level) throw new RequestError(Code.IllegalParameter);
  return senior;
}

/** Two maps with the same pairs, one for each direction. */
type Pairing = [there: Links, back: Links];
type Links = GamePlayer["WingsManager"]["WingToGloop"];

/** Pairs two IDs. Both leave their former partners. */
function pair([forward, backward]: Pairing, id: number, partnerId: number) {
  unpair([forward, backward], id);
  unpair([backward, forward], partnerId);
  forward.add(id, partnerId);
  backward.add(partnerId, id);
}

function unpair([forward, backward]: Pairing, id: number) {
  const partner = forward.get(id);
  if (!partner) return;
  forward.remove(id);
  backward.remove(partner);
}

const getWornWingPairs = ({ WingsManager: { WingToGloop, GloopToWing } }: GamePlayer): Pairing => [
  WingToGloop,
  GloopToWing,
];
const getSeniorWingPairs = ({
  WingsManager: { SeniorWingToWing, WingToSeniorWing },
}: GamePlayer): Pairing => [SeniorWingToWing, WingToSeniorWing];

export const handlers: Handlers = {
  WingWear({ record }, { WingId, GloopId }) {
    pair(getWornWingPairs(record), requireWing(record, WingId), requireGloop(record, GloopId).ID);
  },

  WingUnwear({ record }, { WingId }) {
    unpair(getWornWingPairs(record), requireWing(record, WingId));
  },

  /** Moves a wing to another gloop. Takes off the wing that this gloop already wears. */
  WingReplace({ record }, { WingId, TargetGloopId }) {
    pair(getWornWingPairs(record), requireWing(record, WingId), requireGloop(record, TargetGloopId).ID);
  },

  /** Unlocks a wing with its first fragments, and raises it with later ones. */
  WingUpgrade({ record }, { WingId }) {
    if (!isUnlocked(record, "Wings")) throw new RequestError(Code.Locked);
    const { Wings } = record.WingsManager;
    const group = requireGroup(WingId);
    const level = Wings.get(group)?.Level ?? 0;
    const row = getWingRow(group, level);
    if (!row || row.isHide) throw new RequestError(Code.IllegalParameter);
    if (!getWingRow(group, level + 1)) throw new RequestError(Code.HighestLevel);
    pay(record, [{ itemId: row.DebrisID, count: row.CostCount }]);
    getOrCreateWing(Wings, group).Level += 1;
    return { IsUpgrade: Number(level > 0) };
  },

  SeniorWingUpgrade({ record }, { SeniorWingId }) {
    if (!isUnlocked(record, "SeniorWing")) throw new RequestError(Code.Locked);
    const { SeniorWings } = record.WingsManager;
    const seniorGroup = requireGroup(SeniorWingId);
    const star = SeniorWings.get(seniorGroup)?.Level ?? 0;
    if (!getSeniorWingRow(seniorGroup, 1)) throw new RequestError(Code.IllegalParameter);
    const next = getSeniorWingRow(seniorGroup, star + 1);
    if (!next) throw new RequestError(Code.HighestLevel);
    pay(record, parseItems(next.UpgradeItem));
    getOrCreateWing(SeniorWings, seniorGroup).Level += 1;
    return { NewLevel: star + 1 };
  },

  /** Attaches a senior wing to a wing. It then moves with that wing. */
  SeniorWingWear({ record }, { SeniorWingId, TargetWingId }) {
    const seniorGroup = requireSeniorWing(record, SeniorWingId);
    const wing = requireWing(record, TargetWingId);
    const { SeniorWingToWing, WingToSeniorWing } = record.WingsManager;
    const formerPartners = {
      ExtraWingId: SeniorWingToWing.get(seniorGroup) ?? 0,
      ExtraSeniorWingId: WingToSeniorWing.get(wing) ?? 0,
    };
    pair(getSeniorWingPairs(record), seniorGroup, wing);
    return formerPartners;
  },

  SeniorWingUnwear({ record }, { SeniorWingId }) {
    unpair(getSeniorWingPairs(record), requireSeniorWing(record, SeniorWingId));
  },
};
