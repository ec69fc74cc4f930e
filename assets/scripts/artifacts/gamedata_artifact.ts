import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import type { GameGoods } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { waitForLogin } from "#scripts/protocol/send_request_with_retry";

@regSysConfig("GameDataWing")
class ArtifactSettings {
  /** Whether gloops have a slot for an artifact. */
  Artifact = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ArtifactSettings {}
}

const MAX_STARS = 5;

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

export interface ArtifactCharge {
  itemId?: number;
  gloopId?: number;
  awakenArtifactId?: number;
  /** Item IDs of the materials, one for each copy. */
  materials?: number[];
}

/**
 * Artifacts, which players know as divine rings. Each gloop can wear one. Copies of an artifact give it up to
 * five stars. Some can then be awakened. Each awakened artifact is stored under a key of its own, its
 * `awakenId`, which is 0 for all other artifacts.
 */
export class ArtifactManagerClass {
  /** The selection in the artifact window. */
  selectObj = { itemId: 0, gloopId: 0, awakenId: 0 };
  /** The artifact that is being awakened. `artifactId` is the ID of its table row. */
  selectAwaken = { artifactId: 0, gloopId: 0, awakenId: 0 };
  /** Last result of `getUnusedList`. */
  awakeUnusedList: ArtifactMaterial[] = [];
  /** Item IDs of the one-star artifacts, by group. */
  private oneStarIds: Map<number, number> | undefined = undefined;
  /** Row IDs of `ArtifactAwakeConfigData` by the artifact's item ID, in order of awakening levels. */
  private awakeningRowIds: Map<number, number[]> | undefined = undefined;

  init() {
    const notifyArtifactAwakened = (id: number) => Notifier.trigger(GameEventType.AWAKEN_ARTIFACT_UPDATE, id);
    register_handler("GameArtifactManager", "Artifacts", () =>
      Notifier.trigger(GameEventType.HAVE_ARTIFACT_UPDATE),
    );
    register_handler("GameArtifactManager", "AwakenArtifacts", () => notifyArtifactAwakened(-1));
    register_handler("AwakenArtifactItem", "ArtifactID", (item, _slot, _before, artifactId) => {
      // Keep the artifact selected when it reaches its next level. Other artifacts may change at the same
      // time.
      if (item === this.getAwakenArtifact(this.selectAwaken.awakenId))
        this.selectAwaken.artifactId = artifactId;
      notifyArtifactAwakened(artifactId);
    });
    register_handler("AwakenArtifactItem", "Exps", ({ ArtifactID }) => notifyArtifactAwakened(ArtifactID));
  }

  // The player's artifacts

  getArtifactManager() {
    return GameDataPlayer.getGamePlayer().ArtifactManager;
  }

  /** The player's artifacts, without the awakened ones. */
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

  isHaveItem(itemId: number) {
    return this.getCount(itemId) > 0;
  }

  getArtifactConfig(id: number) {
    return ConfigLoad.ArtifactConfigData.getOne(id);
  }

  /** Returns the list in the artifact window: worn artifacts first, then by stars. */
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

  // Wearers

  private get gloops() {
    return GameDataPlayer.getGamePlayer().GloopManager.values();
  }

  /**
   * IDs of the gloops that wear an artifact. `id` is the key of an awakened artifact, otherwise an item ID.
   */
  private getWearerIds(id: number, isAwakened = false) {
    return this.gloops
      .filter(({ ArtifactId, AwakenArtifact }) => ArtifactId === id && AwakenArtifact > 0 === isAwakened)
      .map(({ ID }) => ID);
  }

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

  /** Converts what a gloop wears to an item ID, or to the table row of an awakened artifact. */
  getRoleArtifactItemId(artifactId: number, awaken: number) {
    return awaken > 0 ? (this.getAwakenArtifact(artifactId)?.ArtifactID ?? 0) : artifactId;
  }

  getArtifactStarLevel(artifactId: number, awaken: number) {
    const id = awaken > 0 ? (this.getArtifactAwakeConfigByID(artifactId)?.OriginId ?? 0) : artifactId;
    return this.getArtifactConfig(id)?.StarLevel ?? MAX_STARS;
  }

  artifactWear(itemId: number, gloopId: number, awakenId = 0) {
    return confirmSuccess(
      sendRequestOnce("ArtifactWear", { ...toArtifactFields(itemId, awakenId), GloopId: gloopId }),
      "i18n_1018",
    );
  }

  artifactUnwear(itemId: number, gloopId: number, awakenId = 0) {
    return confirmSuccess(
      sendRequestOnce("ArtifactUnWear", { ...toArtifactFields(itemId, awakenId), GloopId: gloopId }),
      "i18n_1019",
    );
  }

  /** Takes the artifact from one gloop and gives it to another. */
  artifactReplace(itemId: number, gloopId: number, fromGloopId: number, awakenId = 0) {
    const gloops = { GloopId: gloopId, FromGloopId: fromGloopId };
    return confirmSuccess(
      sendRequestOnce("ArtifactReplace", { ...toArtifactFields(itemId, awakenId), ...gloops }),
      "i18n_1018",
    );
  }

  // Stars

  /** Item ID of the same artifact with one star. */
  getGroupOneStarId(artifactId: number) {
    this.oneStarIds ??= new Map(
      Object.values(ConfigLoad.ArtifactConfigData.getAll()).flatMap(({ GroupId, StarLevel, ID }) =>
        StarLevel === 1 ? [[GroupId, ID]] : [],
      ),
    );
    return this.oneStarIds.get(this.getArtifactConfig(artifactId)?.GroupId ?? 0) ?? 0;
  }

  /** ID of the first gloop that wears a one-star copy of the artifact; 0 for none. */
  getUseGloopId(artifactId: number) {
    return this.getWearerIds(this.getGroupOneStarId(artifactId))[0] ?? 0;
  }

  /** Number of one-star copies that can upgrade the artifact. Negative if more are worn than owned. */
  getCanUseNum(artifactId: number, wearerId: number) {
    const oneStarId = this.getGroupOneStarId(artifactId);
    const count = this.getCount(oneStarId);
    if (count <= 0) return 0;
    // Leave out the artifact itself, because a copy can't be used to upgrade itself.
    const ownCopy = Number(artifactId === oneStarId && !wearerId);
    return count - ownCopy - this.getWearerIds(oneStarId).length;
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

  artifactUpgrade(itemId: number, gloopId: number) {
    return confirmSuccess(
      sendRequestOnce("ArtifactUpgrade", { ItemId: itemId, GloopId: gloopId }),
      "i18n_1020",
    );
  }

  artifactReset(itemId: number, gloopId: number) {
    return confirmSuccess(
      sendRequestOnce("ArtifactReset", { ItemId: itemId, GloopId: gloopId }),
      "i18n_1021",
    );
  }

  // Awakening

  getAwakenArtifact(awakenId: number) {
    return this.getArtifactManager().AwakenArtifacts.get(awakenId);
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

  private getFirstAwakeningRow(artifactId: number) {
    const originId = this.getArtifactAwakeConfig(artifactId)?.OriginId ?? artifactId;
    return this.getArtifactAwakeConfig(this.getAwakenCfgIdByArtifactId(originId) ?? 0);
  }

  /**
   * Returns the experience so far, and what the next awakening level costs. An artifact that isn't awakened
   * yet starts with the first row.
   */
  getAwakenCostCfg(artifactId: number, awakenId: number) {
    const curExps = (awakenId > 0 && this.getAwakenArtifact(awakenId)?.Exps) || 0;
    const row =
      awakenId > 0 ? this.getArtifactAwakeConfigByID(awakenId) : this.getFirstAwakeningRow(artifactId);
    return { curExps, maxExps: row?.ExpCount ?? 0, costCount: row?.CostCount ?? "" };
  }

  getSelectAwakenCostCfg() {
    return this.getAwakenCostCfg(this.selectAwaken.artifactId, this.selectAwaken.awakenId);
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

  /**
   * Melts materials down into experience for an awakened artifact, or for a copy with five stars, which this
   * awakens.
   */
  async artifactCharge({ itemId = 0, gloopId = 0, awakenArtifactId = 0, materials = [] }: ArtifactCharge) {
    const { selectAwaken } = this;
    const { Counter: before } = this.getArtifactManager();
    const response = sendRequest("ArtifactCharge", {
      ItemId: itemId,
      GloopId: gloopId,
      AwakenArtifactId: awakenArtifactId,
      Materials: materials,
    });
    const isDone = await confirmSuccess(response, "i18n_10335");
    if (awakenArtifactId >= 1) return isDone;
    const { Code, AwakenArtifactId } = await response;
    if (Code === CONNECTION_LOST) await waitForLogin();
    // If the response was lost, take the key of the new awakened artifact from the record's counter.
    const { Counter } = this.getArtifactManager();
    const awakenId = AwakenArtifactId || (Counter > before ? Counter : 0);
    if (!awakenId || selectAwaken !== this.selectAwaken) return isDone;
    // Select the artifact that the copy has become. Otherwise the next charge would use up another copy.
    const artifactId = this.getAwakenCfgIdByArtifactId(itemId) ?? 0;
    this.selectAwaken = { artifactId, gloopId, awakenId };
    Notifier.trigger(GameEventType.AWAKEN_ARTIFACT_UPDATE, artifactId);
    return isDone;
  }

  /** Raises an awakened artifact by one level. */
  async artifactAwaken(awakenId: number, onSuccess?: () => void) {
    const { Code } = await sendRequest("ArtifactAwaken", { AwakenArtifactId: awakenId });
    if (!Code) onSuccess?.();
  }
}

function groupAwakeningRowIds() {
  const rows = Object.values(ConfigLoad.ArtifactAwakeConfigData.getAll());
  const rowIds = new Map<number, number[]>();
  for (const { OriginId, ID } of rows) rowIds.set(OriginId, [...(rowIds.get(OriginId) ?? []), ID]);
  return rowIds;
}

/** Identifies an artifact in a request. An awakened one is identified by its key alone. */
const toArtifactFields = (itemId: number, awakenId: number) => ({
  ItemId: awakenId > 0 ? 0 : itemId,
  AwakenArtifactId: awakenId,
});

/** Shows the tip if the request has succeeded. Returns whether it has. */
async function confirmSuccess(request: Promise<{ Code?: number } | undefined>, tip: string) {
  const response = await request;
  if (!response || response.Code) return false;
  GF.showTip(tip);
  return true;
}

export const ArtifactManager = new ArtifactManagerClass();

bus.setModule("ArtifactManager", ArtifactManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ArtifactManager: ArtifactManagerClass;
  }
}
