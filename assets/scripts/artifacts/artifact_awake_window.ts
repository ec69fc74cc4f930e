import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import "./artifact_awake_cell";
import { ArtifactAwakeCostItem, getSpendableCount } from "./artifact_awake_cost_item";
import { ArtifactEffects } from "./artifact_effects";
import { ArtifactFace } from "./artifact_face";
import { getArtifactInfo, updateSelection } from "./artifact_info";
import { ArtifactManager } from "./gamedata_artifact";

const ARTIFACTS_PER_ROW = 5;

/** Melts down artifacts to give another one the experience for its next awakening level. */
@component("artifact_awake_window")
export class ArtifactAwakeWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/artifact/artifact_awake_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;
  @ncg("windowNode.name:lab") nameLabel: Label;
  @ncg({ path: "windowNode.exp", type: "ProgressBar" }) bar: ProgressBar;
  @ncg("windowNode.exp.text:lab") barLabel: Label;
  @ncg({ path: "windowNode.take", comp: ArtifactEffects, type: ArtifactEffects })
  sharedBonuses: ArtifactEffects;
  @ncg({ path: "windowNode.battle", comp: ArtifactEffects, type: ArtifactEffects })
  wearerBonuses: ArtifactEffects;
  @ncg("windowNode.highest") maxLevelMark: Node;
  @ncg("windowNode.growth") growth: Node;
  @ncg({
    list: "windowNode.growth.costs.cost[1-2]",
    comp: ArtifactAwakeCostItem,
    type: ArtifactAwakeCostItem,
  })
  costs: ArtifactAwakeCostItem[];
  @ncg({ path: "windowNode.growth.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.growth.none") noMaterials: Node;
  @ncg({ path: "windowNode.growth.btn_select", type: "Button" }) selectButton: Button;
  @ncg({ path: "windowNode.growth.btn_charge", type: "Button" }) chargeButton: Button;
  @ncg({ path: "windowNode.growth.btn_awake", type: "Button" }) awakeButton: Button;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_ARTIFACT_AWAKE_ITEM, this.showProgress, this);
    Notifier.listen(GameEventType.HAVE_ARTIFACT_UPDATE, this.refreshSoon, this);
    Notifier.listen(GameEventType.AWAKEN_ARTIFACT_UPDATE, this.refreshSoon, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showProgress, this);
  }

  override onShow() {
    this.refresh();
  }

  @ccg("windowNode.growth.btn_select")
  onClickSelect() {
    openWindow("artifact_awake_select_window");
  }

  @ccg("windowNode.growth.btn_charge")
  onClickCharge() {
    const { artifactId, gloopId, awakenId } = ArtifactManager.selectAwaken;
    const materials = this.selectedMaterials.map(({ id }) => id);
    const itemId = awakenId ? 0 : getArtifactInfo(artifactId).itemId;
    return this.runRequest(() =>
      ArtifactManager.artifactCharge({ itemId, gloopId, awakenArtifactId: awakenId, materials }),
    );
  }

  @ccg("windowNode.growth.btn_awake")
  onClickAwake() {
    return this.runRequest(() =>
      ArtifactManager.artifactAwaken(ArtifactManager.selectAwaken.awakenId, () =>
        openWindow("artifact_awake_up_window", { artifactId: ArtifactManager.selectAwaken.artifactId }),
      ),
    );
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  /**
   * Sends a request. Further taps are ignored until the response, so that the same materials aren't used
   * twice.
   */
  private async runRequest(request: () => Promise<unknown>) {
    const { selectObj } = ArtifactManager;
    await runExclusively(this, request);
    // Update the selection in the artifact window below, because the artifact's ID may have changed.
    const { artifactId, gloopId, awakenId } = ArtifactManager.selectAwaken;
    if (awakenId) updateSelection(selectObj, artifactId, gloopId, awakenId);
  }

  private get selectedMaterials() {
    return ArtifactManager.awakeUnusedList.filter(({ select }) => select);
  }

  /**
   * Refreshes the window only once for a response that changes several records, each of which triggers an
   * event.
   */
  private refreshSoon() {
    this.scheduleOnce(this.refresh);
  }

  private refresh() {
    const { artifactId, gloopId, awakenId } = ArtifactManager.selectAwaken;
    const { itemId, name, sharedBonuses, wearerBonuses, level = 0 } = getArtifactInfo(artifactId);
    const nextRow = ArtifactManager.getArtifactAwakeConfig(
      ArtifactManager.getArtifactAwakeConfig(artifactId)?.NextId ?? 0,
    );
    this.face.show(awakenId ? artifactId : itemId);
    this.nameLabel.text = level ? `${name} +${level}` : name;
    this.sharedBonuses.show(sharedBonuses, nextRow?.TakeAttributes);
    this.wearerBonuses.show(wearerBonuses, nextRow?.BattleAttributes);
    this.maxLevelMark.active = !nextRow;
    this.growth.active = Boolean(nextRow);
    // Leave out the copy that is being awakened. If it is already awakened, or worn, the list doesn't contain
    // it anyway.
    const materials = ArtifactManager.getUnusedList(awakenId || gloopId ? 0 : itemId);
    this.noMaterials.active = materials.length === 0;
    this.list.createCellListByData(GF.getTableViewList(materials, ARTIFACTS_PER_ROW), true);
    this.showProgress();
  }

  private showProgress() {
    const { curExps, maxExps, costCount } = ArtifactManager.getSelectAwakenCostCfg();
    const { selectedMaterials } = this;
    const addedExperience = ArtifactManager.getSelectExps(selectedMaterials);
    const isFull = curExps >= maxExps;
    this.bar.node.active = maxExps > 0;
    this.bar.progress = maxExps ? Math.min(1, (curExps + addedExperience) / maxExps) : 1;
    this.barLabel.text = `${curExps}${addedExperience ? ` +${addedExperience}` : ""}/${maxExps}`;
    const price = parseItems(costCount);
    this.costs.forEach((cost, index) => {
      cost.show(price[index]);
    });
    const canPay = price.every(({ itemId, count }) => getSpendableCount(itemId) >= count);
    this.selectButton.interactable = !isFull && ArtifactManager.awakeUnusedList.length > 0;
    this.chargeButton.interactable = !isFull && selectedMaterials.length > 0;
    this.awakeButton.interactable = isFull && canPay;
  }
}
