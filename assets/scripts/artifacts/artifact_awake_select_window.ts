import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ArtifactManager } from "./gamedata_artifact";

/** The lowest quality of artifacts; the toggles stand for it and the three above. */
const LOWEST_QUALITY = 3;

/**
 * Chooses materials up to a quality, the least first, and no more than the level needs. The copies that the level itself
 * costs are spared.
 */
function selectMaterials(highestQuality: number) {
  const { curExps, maxExps, costCount } = ArtifactManager.getSelectAwakenCostCfg();
  const spared = new Map(parseItems(costCount).map(({ itemId, count }) => [itemId, count]));
  let missing = maxExps - curExps;
  for (const material of ArtifactManager.awakeUnusedList) {
    const quality = ConfigLoad.ItemConfigData.getItemInfo(material.id)?.quality ?? 0;
    const left = spared.get(material.id) ?? 0;
    spared.set(material.id, left - 1);
    material.select = missing > 0 && quality <= highestQuality && left <= 0;
    if (material.select) missing -= ArtifactManager.getSelectExps([material]);
  }
  Notifier.trigger(GameEventType.SELECT_ARTIFACT_AWAKE_ITEM);
}

/** Up to which quality artifacts may be melted down. */
@component("artifact_awake_select_window")
export class ArtifactAwakeSelectWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/artifact/artifact_awake_select_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.qualities", type: "ToggleContainer" }) qualities: ToggleContainer;

  @ccg("window.ok:but")
  onClickOk() {
    selectMaterials(LOWEST_QUALITY + this.qualities.index);
    this.close();
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
