import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ArtifactManager } from "./gamedata_artifact";

/** Returns what screens show of an artifact. `id` is an item ID, or the table row of an awakened artifact. */
export function getArtifactInfo(id: number) {
  const awakenedRow = ArtifactManager.getArtifactAwakeConfig(id);
  const itemId = awakenedRow?.OriginId ?? id;
  const plainRow = ArtifactManager.getArtifactConfig(itemId);
  return {
    itemId,
    name: ConfigLoad.ItemConfigData.getItemInfo(itemId)?.name ?? "",
    star: plainRow?.StarLevel ?? 0,
    /** Awakening level; undefined if the artifact isn't awakened. */
    level: awakenedRow?.AwakeLevel,
    sharedBonuses: (awakenedRow ?? plainRow)?.TakeAttributes ?? [],
    wearerBonuses: (awakenedRow ?? plainRow)?.BattleAttributes ?? [],
  };
}

/** Selects another artifact in the artifact window. */
export function selectArtifact(itemId: number, gloopId: number, awakenId: number) {
  ArtifactManager.selectObj = { itemId, gloopId, awakenId };
  Notifier.trigger(GameEventType.SELECT_ARTIFACT_ITEM);
}

/**
 * Updates the selection after a request has changed the artifact's ID, unless the player has selected another
 * artifact.
 */
export function updateSelection(
  { itemId, gloopId, awakenId }: typeof ArtifactManager.selectObj,
  ...newSelection: Parameters<typeof selectArtifact>
) {
  const { selectObj } = ArtifactManager;
  const isSame =
    selectObj.itemId === itemId && selectObj.gloopId === gloopId && selectObj.awakenId === awakenId;
  if (isSame) selectArtifact(...newSelection);
}
