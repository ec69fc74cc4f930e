import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGloop } from "#scripts/entity/roster_records";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import { give, pay, requireGloop } from "../bag";
import { type Bonus, parseBonusesOfArea } from "../bonus";
import type { Handlers } from "../handler";
import { Code, RequestError, requireInteger, requireIntegers } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** Area of the bonuses from worn artifacts, which multiply those of all other areas. */
const BONUS_AREA = 7;

const isAwakened = (gloop: GameGloop) => gloop.AwakenArtifact > 0;

const getWearers = ({ GloopManager }: GamePlayer, id: number, mustBeAwakened = false) =>
  GloopManager.values().filter((gloop) => gloop.ArtifactId === id && isAwakened(gloop) === mustBeAwakened);

/**
 * Returns the bonuses that worn artifacts give to all gloops. In a fight, the wearer gets additional ones.
 */
export function bonuses({ GloopManager }: GamePlayer): Bonus[] {
  const wearers = GloopManager.values().filter(({ ArtifactId }) => ArtifactId > 0);
  const texts = wearers.flatMap((gloop) =>
    isAwakened(gloop)
      ? (tables.ArtifactAwakeConfigData.getField(gloop.AwakenArtifact, "TakeAttributes") ?? [])
      : (tables.ArtifactConfigData.getField(gloop.ArtifactId, "TakeAttributes") ?? []),
  );
  return parseBonusesOfArea(BONUS_AREA, texts);
}

// Plain artifacts, of which the player has copies

const countCopies = ({ ArtifactManager }: GamePlayer, id: number) =>
  ArtifactManager.Artifacts.get(id)?.Count ?? 0;

/** Returns the number of copies that aren't worn. */
const countSpareCopies = (record: GamePlayer, id: number) =>
  countCopies(record, id) - getWearers(record, id).length;

function removeCopies(record: GamePlayer, id: number, count: number) {
  const item = record.ArtifactManager.Artifacts.get(id);
  if (item) item.Count -= count;
}

/**
 * Returns the copy that a request refers to: the one that the gloop wears, or a spare one for gloop 0.
 * `countFreeCopies` counts the spare copies without this one.
 */
function requireCopy(record: GamePlayer, item: unknown, wearer: unknown) {
  const row = tables.ArtifactConfigData.getOne(requireInteger(item));
  const gloopId = requireInteger(wearer);
  const gloop = row && getWearers(record, row.ID).find(({ ID }) => ID === gloopId);
  const isAvailable = row && (gloopId ? gloop !== undefined : countSpareCopies(record, row.ID) > 0);
  if (!isAvailable) throw new RequestError(Code.NotServed);
  const countFreeCopies = (id: number) => countSpareCopies(record, id) - Number(!gloop && id === row.ID);
  return { row, gloop, countFree: countFreeCopies };
}

/**
 * Replaces the copy with one or more copies of another artifact. If a gloop wears the copy, it then wears one
 * of the new ones.
 */
function exchange(record: GamePlayer, { row, gloop }: ReturnType<typeof requireCopy>, next: ItemCount) {
  removeCopies(record, row.ID, 1);
  give(record, [next]);
  if (gloop) gloop.ArtifactId = next.itemId;
}

const getOneStarId = ({ GroupId }: { GroupId: number }) => 10 * GroupId + 1;

// Awakened artifacts, which are stored one by one, each under its own key

function requireAwakenedArtifact({ ArtifactManager }: GamePlayer, value: unknown) {
  const key = requireInteger(value);
  const instance = ArtifactManager.AwakenArtifacts.get(key);
  const row = instance && tables.ArtifactAwakeConfigData.getOne(instance.ArtifactID);
  if (!row) throw new RequestError(Code.IllegalParameter);
  return { key, instance, row };
}

/** Puts an artifact on a gloop. For an awakened one, `awakenedRowId` is its table row and `id` its key. */
function equip(gloop: GameGloop, id: number, awakenedRowId: number) {
  gloop.ArtifactId = id;
  gloop.AwakenArtifact = awakenedRowId;
}

/** Returns the gloop. Throws if it doesn't wear this artifact. */
function requireWearer(record: GamePlayer, gloopId: unknown, item: unknown, awakened: unknown) {
  const gloop = requireGloop(record, gloopId);
  const key = requireInteger(awakened);
  const isWorn = gloop.ArtifactId > 0 && gloop.ArtifactId === (key || requireInteger(item));
  if (!isWorn || isAwakened(gloop) !== key > 0) throw new RequestError(Code.NotServed);
  return gloop;
}

/**
 * Reads the artifacts to be melted down, one ID per copy. Returns the number of copies by ID, and their
 * experience.
 */
function requireMaterials(value: unknown, countFreeCopies: (id: number) => number) {
  const ids = requireIntegers(value);
  if (ids.length === 0) throw new RequestError(Code.IllegalParameter);
  const counts = new Map<number, number>();
  for (const id of ids) counts.set(id, (counts.get(id) ?? 0) + 1);
  let experience = 0;
  for (const [id, count] of counts) {
    if (countFreeCopies(id) < count) throw new RequestError(Code.TooFewItems);
    experience += count * (tables.ArtifactConfigData.getField(id, "ExpGain") ?? 0);
  }
  return { counts, experience };
}

const isArtifact = ({ itemId }: ItemCount) => tables.ItemConfigData.getItemType(itemId) === ItemType.Artifact;

export const handlers: Handlers = {
  ArtifactWear({ record }, { ItemId, GloopId, AwakenArtifactId }) {
    if (!isUnlocked(record, "Artifact")) throw new RequestError(Code.Locked);
    const gloop = requireGloop(record, GloopId);
    if (requireInteger(AwakenArtifactId)) {
      const { key, row } = requireAwakenedArtifact(record, AwakenArtifactId);
      if (getWearers(record, key, true).length > 0) throw new RequestError(Code.NotServed);
      equip(gloop, key, row.ID);
      return;
    }
    const id = requireInteger(ItemId);
    if (countSpareCopies(record, id) < 1) throw new RequestError(Code.TooFewItems);
    equip(gloop, id, 0);
  },

  ArtifactUnWear({ record }, { ItemId, GloopId, AwakenArtifactId }) {
    equip(requireWearer(record, GloopId, ItemId, AwakenArtifactId), 0, 0);
  },

  /** Moves an artifact from one gloop to another. */
  ArtifactReplace({ record }, { ItemId, GloopId, FromGloopId, AwakenArtifactId }) {
    const gloop = requireGloop(record, GloopId);
    const giver = requireWearer(record, FromGloopId, ItemId, AwakenArtifactId);
    if (giver === gloop) return;
    equip(gloop, giver.ArtifactId, giver.AwakenArtifact);
    equip(giver, 0, 0);
  },

  /** Adds a star to an artifact, which uses up copies with one star. */
  ArtifactUpgrade({ record }, { ItemId, GloopId }) {
    const copy = requireCopy(record, ItemId, GloopId);
    const { NextId, CostCount } = copy.row;
    if (!NextId) throw new RequestError(Code.HighestLevel);
    const oneStar = getOneStarId(copy.row);
    if (copy.countFree(oneStar) < CostCount) throw new RequestError(Code.TooFewItems);
    removeCopies(record, oneStar, CostCount);
    exchange(record, copy, { itemId: NextId, count: 1 });
  },

  /** Resets an artifact to one star, and returns the copies that its other stars have cost. */
  ArtifactReset({ record }, { ItemId, GloopId }) {
    const copy = requireCopy(record, ItemId, GloopId);
    if (copy.row.StarLevel <= 1) throw new RequestError(Code.IllegalParameter);
    exchange(record, copy, { itemId: getOneStarId(copy.row), count: 1 + copy.row.ReturnCount });
  },

  /**
   * Melts artifacts down into experience for an awakened one, or for a copy with five stars, which this
   * awakens.
   */
  ArtifactCharge({ record }, { ItemId, GloopId, AwakenArtifactId, Materials }) {
    const { ArtifactManager } = record;
    if (requireInteger(AwakenArtifactId)) {
      const { instance, row } = requireAwakenedArtifact(record, AwakenArtifactId);
      if (instance.Exps >= row.ExpCount) throw new RequestError(Code.HighestLevel);
      const { counts, experience } = requireMaterials(Materials, (id) => countSpareCopies(record, id));
      for (const [id, count] of counts) removeCopies(record, id, count);
      instance.Exps += experience;
      return;
    }
    const { row, gloop, countFree } = requireCopy(record, ItemId, GloopId);
    const rows = Object.values(tables.ArtifactAwakeConfigData.getAll());
    const firstRow = rows.find(({ OriginId, AwakeLevel }) => OriginId === row.ID && AwakeLevel === 0);
    if (!firstRow) throw new RequestError(Code.IllegalParameter);
    const { counts, experience } = requireMaterials(Materials, countFree);
    for (const [id, count] of counts) removeCopies(record, id, count);
    removeCopies(record, row.ID, 1);
    const key = ++ArtifactManager.Counter;
    const fields = { ArtifactID: firstRow.ID, Exps: experience };
    ArtifactManager.AwakenArtifacts.add(key, Object.assign(new GameEntity.AwakenArtifactItem(), fields));
    if (gloop) equip(gloop, key, firstRow.ID);
    return { AwakenArtifactId: key };
  },

  /** Raises an awakened artifact by one level. Surplus experience counts for the next one. */
  ArtifactAwaken({ record }, { AwakenArtifactId }) {
    const { key, instance, row } = requireAwakenedArtifact(record, AwakenArtifactId);
    if (!row.NextId) throw new RequestError(Code.HighestLevel);
    if (instance.Exps < row.ExpCount) throw new RequestError(Code.NotServed);
    const price = parseItems(row.CostCount);
    const artifacts = price.filter(isArtifact);
    if (artifacts.some(({ itemId, count }) => countSpareCopies(record, itemId) < count))
      throw new RequestError(Code.TooFewItems);
    pay(
      record,
      price.filter((item) => !isArtifact(item)),
    );
    for (const { itemId, count } of artifacts) removeCopies(record, itemId, count);
    instance.Exps -= row.ExpCount;
    instance.ArtifactID = row.NextId;
    for (const gloop of getWearers(record, key, true)) equip(gloop, key, row.NextId);
  },
};
