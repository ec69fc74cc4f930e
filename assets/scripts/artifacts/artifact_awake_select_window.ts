import { component } from "#engine/component";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ArtifactManager } from "./gamedata_artifact";

/** Lowest quality of artifacts. The four toggles stand for this quality and the next three. */
const MIN_QUALITY = 3;

/**
 * Returns the number of copies that the artifact to awaken and all awakened artifacts need for their
 * remaining levels, by item ID.
 */
function countNeededCopies() {
  const { artifactId, awakenId } = ArtifactManager.selectAwaken;
  const awakened = ArtifactManager.getArtifactManager().AwakenArtifacts.values();
  const ids = awakened.map(({ ArtifactID }) => ArtifactID);
  if (!awakenId) ids.push(artifactId);
  const neededCounts = new Map<number, number>();
  for (const id of ids) {
    let row = ArtifactManager.getArtifactAwakeConfig(id);
    for (; row; row = ArtifactManager.getArtifactAwakeConfig(row.NextId))
      for (const { itemId, count } of parseItems(row.CostCount))
        neededCounts.set(itemId, (neededCounts.get(itemId) ?? 0) + count);
  }
  return neededCounts;
}

/**
 * Selects the least valuable artifacts up to a quality, until their experience is enough for the next level.
 * Leaves out copies that later levels will need.
 */
function selectMaterials(maxQuality: number) {
  const { curExps, maxExps } = ArtifactManager.getSelectAwakenCostCfg();
  const neededCounts = countNeededCopies();
  let missingExperience = maxExps - curExps;
  for (const material of ArtifactManager.awakeUnusedList) {
    const quality = ConfigLoad.ItemConfigData.getItemInfo(material.id)?.quality ?? 0;
    const copiesToKeep = neededCounts.get(material.id) ?? 0;
    neededCounts.set(material.id, copiesToKeep - 1);
    material.select = missingExperience > 0 && quality <= maxQuality && copiesToKeep <= 0;
    if (material.select) missingExperience -= ArtifactManager.getSelectExps([material]);
  }
  Notifier.trigger(GameEventType.SELECT_ARTIFACT_AWAKE_ITEM);
  if (!ArtifactManager.awakeUnusedList.some(({ select }) => select)) GF.showTip("i18n_31160006");
}

/** Lets the player choose the maximum quality of the artifacts to melt down. */
@component("artifact_awake_select_window")
export class ArtifactAwakeSelectWindow extends PopUp {
  static readonly resPath = "prefab/hall/artifact/artifact_awake_select_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg({ path: "window.qualities", type: "ToggleContainer" }) qualities: ToggleContainer;

  @ccg("window.ok:but")
  onClickOk() {
    selectMaterials(MIN_QUALITY + this.qualities.index);
    this.close();
  }
}
