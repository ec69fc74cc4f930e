import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import { register_handler } from "#scripts/entity/watchers";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { waitForLogin } from "#scripts/protocol/send_request_with_retry";
import { OwnedArtifacts } from "./owned_artifacts";

@regSysConfig("GameDataWing")
class ArtifactSettings {
  /** Whether gloops have a slot for an artifact. */
  Artifact = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ArtifactSettings {}
}

export interface ArtifactCharge {
  itemId?: number;
  gloopId?: number;
  awakenArtifactId?: number;
  /** Item IDs of the materials, one for each copy. */
  materials?: number[];
}

/** Artifacts, which players know as divine rings. Each gloop can wear one. */
export class ArtifactManagerClass extends OwnedArtifacts {
  /** The selection in the artifact window. */
  selectObj = { itemId: 0, gloopId: 0, awakenId: 0 };
  /** The artifact that is being awakened. `artifactId` is the ID of its table row. */
  selectAwaken = { artifactId: 0, gloopId: 0, awakenId: 0 };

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

  // Requests. All but `artifactAwaken` resolve to whether they succeeded. An awakened artifact is identified
  // by its key alone.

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

  async artifactAwaken(awakenId: number, onSuccess?: () => void) {
    const { Code } = await sendRequest("ArtifactAwaken", { AwakenArtifactId: awakenId });
    if (!Code) onSuccess?.();
  }

  // Awakening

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

  private getFirstAwakeningRow(artifactId: number) {
    const originId = this.getArtifactAwakeConfig(artifactId)?.OriginId ?? artifactId;
    return this.getArtifactAwakeConfig(this.getAwakenCfgIdByArtifactId(originId) ?? 0);
  }
}

const toArtifactFields = (itemId: number, awakenId: number) => ({
  ItemId: awakenId > 0 ? 0 : itemId,
  AwakenArtifactId: awakenId,
});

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
