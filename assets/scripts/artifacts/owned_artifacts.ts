import { Log } from "#scripts/client_core/reports/log";
import type { GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/**
 * An entry in the list of the player's artifacts. Each worn artifact has an entry of its own. Copies that no
 * gloop wears share one.
 */
export interface ArtifactEntry {
  /** Item ID. For an awakened artifact, the ID of its table row. */
  ID: number;
  Count: number;
  /** Key of an awakened artifact, otherwise 0. */
  awakenId: number;
  /** ID of the gloop that wears the artifact; 0 for none. */
  gloopId: number;
  /** ID of the gloop for which the list was opened. */
  openId: number;
  star: number;
  selectId: number;
}

/** A copy of an artifact that can be melted down for experience. */
export interface ArtifactMaterial {
  id: number;
  index: number;
  select: boolean;
}

const MAX_STARS = 5;

/** The artifacts that the player owns, which gloops wear them, and how they can be upgraded. */
export class OwnedArtifacts {
  /** Last result of `getUnusedList`. */
  awakeUnusedList: ArtifactMaterial[] = [];
  /** Row IDs of `ArtifactAwakeConfigData` by the artifact's item ID, in order of awakening levels. */
  private awakeningRowIds: Map<number, number[]> | undefined = undefined;
  /** Item IDs of the one-star artifacts, by group. */
  private oneStarIds: Map<number, number> | undefined = undefined;

  getArtifactManager() {
    return GameDataPlayer.getGamePlayer().ArtifactManager;
  }

  getAwakenArtifact(awakenId: number) {
    return this.getArtifactManager().AwakenArtifacts.get(awakenId);
  }

  // Tables

  getArtifactConfig(id: number) {
    return ConfigLoad.ArtifactConfigData.getOne(id);
  }

  getArtifactAwakeConfig(id: number) {
    return ConfigLoad.ArtifactAwakeConfigData.getOne(id);
  }

  getArtifactAwakeConfigByID(awakenId: number) {
    return this.getArtifactAwakeConfig(this.getAwakenArtifact(awakenId)?.ArtifactID ?? 0);
  }

  /** Returns the ID of the table row for an awakening level. Null if the artifact can't be awakened. */
  getAwakenCfgIdByArtifactId(originId: number, level = 0) {
    this.awakeningRowIds ??= groupAwakeningRowIds();
    return this.awakeningRowIds.get(originId)?.[level] ?? null;
  }

  /** Item ID of the same artifact with one star. */
  getGroupOneStarId(artifactId: number) {
    this.oneStarIds ??= new Map(
      Object.values(ConfigLoad.ArtifactConfigData.getAll()).flatMap(({ GroupId, StarLevel, ID }) =>
        StarLevel === 1 ? [[GroupId, ID]] : [],
      ),
    );
    return this.oneStarIds.get(this.getArtifactConfig(artifactId)?.GroupId ?? 0) ?? 0;
  }

  // Wearers

  /** IDs of the gloops by what they wear: an item ID, or the key of an awakened artifact. */
  getEquipArtifact() {
    const gloopIds = new Map<number, number[]>();
    for (const { ArtifactId, ID } of this.gloops)
      if (ArtifactId) gloopIds.set(ArtifactId, [...(gloopIds.get(ArtifactId) ?? []), ID]);
    return gloopIds;
  }

  getUnusedArtifactCount(itemId: number) {
    return Math.max(0, this.getCount(itemId) - this.getWearerIds(itemId).length);
  }

  isHaveItem(itemId: number) {
    return this.getCount(itemId) > 0;
  }

  /** Converts what a gloop wears to an item ID, or to the table row of an awakened artifact. */
  getRoleArtifactItemId(artifactId: number, awaken: number) {
    return awaken > 0 ? (this.getAwakenArtifact(artifactId)?.ArtifactID ?? 0) : artifactId;
  }

  getArtifactStarLevel(artifactId: number, awaken: number) {
    const id = awaken > 0 ? (this.getArtifactAwakeConfigByID(artifactId)?.OriginId ?? 0) : artifactId;
    return this.getArtifactConfig(id)?.StarLevel ?? MAX_STARS;
  }

  // Lists for the screens

  getShowList(openId: number, selectId = 0): ArtifactEntry[] {
    const sharedFields = { openId, selectId };
    const plainArtifacts = this.ownedArtifacts.flatMap((goods) =>
      this.getUseState(goods).map((use) => ({
        ID: goods.ID,
        awakenId: 0,
        star: this.getArtifactConfig(goods.ID)?.StarLevel ?? 0,
        ...use,
        ...sharedFields,
      })),
    );
    const { AwakenArtifacts } = this.getArtifactManager();
    const awakenedArtifacts = AwakenArtifacts.keys().map((key) => ({
      ID: AwakenArtifacts.get(key)?.ArtifactID ?? 0,
      Count: 1,
      awakenId: Number(key),
      gloopId: this.getWearerIds(Number(key), true)[0] ?? 0,
      star: MAX_STARS,
      ...sharedFields,
    }));
    return [...plainArtifacts, ...awakenedArtifacts].sort(
      (a, b) => Number(b.gloopId > 0) - Number(a.gloopId > 0) || b.star - a.star || b.ID - a.ID,
    );
  }

  /** Splits the copies of an artifact into an entry for each worn copy, and one for all others. */
  getUseState({ ID, Count }: GameGoods) {
    const worn = this.getWearerIds(ID).map((gloopId) => ({ Count: 1, gloopId }));
    return Count > worn.length ? [...worn, { Count: Count - worn.length, gloopId: 0 }] : worn;
  }

  /**
   * Returns the copies that can be melted down, least valuable first. Leaves out one copy of the artifact
   * `targetId`.
   */
  getUnusedList(targetId: number) {
    const ids = this.ownedArtifacts.flatMap(({ ID, Count }) => {
      const free = Count - Number(ID === targetId) - this.getWearerIds(ID).length;
      return Array<number>(Math.max(0, free)).fill(ID);
    });
    const getQuality = (id: number) => ConfigLoad.ItemConfigData.getItemInfo(id)?.quality ?? 0;
    const getStar = (id: number) => this.getArtifactConfig(id)?.StarLevel ?? 0;
    ids.sort((a, b) => getQuality(a) - getQuality(b) || getStar(a) - getStar(b) || a - b);
    this.awakeUnusedList = ids.map((id, index) => ({ id, index, select: false }));
    return this.awakeUnusedList;
  }

  /** Total experience of the selected materials. */
  getSelectExps(materials: readonly ArtifactMaterial[]) {
    const chosen = materials.filter(({ select }) => select);
    return chosen.reduce((sum, { id }) => sum + (this.getArtifactConfig(id)?.ExpGain ?? 0), 0);
  }

  // Stars

  /** Number of one-star copies that can upgrade the artifact. Negative if more are worn than owned. */
  getCanUseNum(artifactId: number, wearerId: number) {
    const oneStarId = this.getGroupOneStarId(artifactId);
    const count = this.getCount(oneStarId);
    if (count <= 0) return 0;
    // Leave out the artifact itself, because a copy can't be used to upgrade itself.
    const ownCopy = Number(artifactId === oneStarId && !wearerId);
    return count - ownCopy - this.getWearerIds(oneStarId).length;
  }

  /** ID of the first gloop that wears a one-star copy of the artifact; 0 for none. */
  getUseGloopId(artifactId: number) {
    return this.getWearerIds(this.getGroupOneStarId(artifactId))[0] ?? 0;
  }

  canUpgrade(artifactId: number, wearerId: number) {
    const row = this.getArtifactConfig(artifactId);
    if (!row || row.StarLevel >= MAX_STARS) return false;
    return this.getCanUseNum(artifactId, wearerId) >= row.CostCount;
  }

  /** Whether any artifact can gain a star. */
  isUpgradeGoods() {
    return this.ownedArtifacts.some(({ ID }) => this.canUpgrade(ID, this.getUseGloopId(ID)));
  }

  private get gloops() {
    return GameDataPlayer.getGamePlayer().GloopManager.values();
  }

  private get ownedArtifacts(): GameGoods[] {
    const { Artifacts } = this.getArtifactManager();
    return Artifacts.keys().flatMap((id) => {
      const goods = Artifacts.get(id);
      if (!goods) Log.e("[ArtifactManager]", "不存在道具", id);
      return goods?.Count ? [goods] : [];
    });
  }

  private getCount(itemId: number) {
    return this.getArtifactManager().Artifacts.get(itemId)?.Count ?? 0;
  }

  /**
   * IDs of the gloops that wear an artifact. `id` is the key of an awakened artifact, otherwise an item ID.
   */
  private getWearerIds(id: number, isAwakened = false) {
    return this.gloops
      .filter(({ ArtifactId, AwakenArtifact }) => ArtifactId === id && AwakenArtifact > 0 === isAwakened)
      .map(({ ID }) => ID);
  }
}

function groupAwakeningRowIds() {
  const rows = Object.values(ConfigLoad.ArtifactAwakeConfigData.getAll());
  const rowIds = new Map<number, number[]>();
  for (const { OriginId, ID } of rows) rowIds.set(OriginId, [...(rowIds.get(OriginId) ?? []), ID]);
  return rowIds;
}
