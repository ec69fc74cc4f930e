import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { ArtifactEffects } from "./artifact_effects";
import { ArtifactFace } from "./artifact_face";
import { getArtifactInfo, selectArtifact, updateSelection } from "./artifact_info";
import { type ArtifactEntry, ArtifactManager } from "./gamedata_artifact";
import "./personal_artifact_cell";

const ARTIFACTS_PER_ROW = 5;

/** Lets the player choose an artifact for a gloop. */
@component("personal_artifact_window")
export class PersonalArtifactWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/artifact/personal_artifact_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.detail") detail: Node;
  @ncg({ path: "windowNode.detail.face", comp: ArtifactFace, type: ArtifactFace }) face: ArtifactFace;
  @ncg("windowNode.detail.name:lab") nameLabel: Label;
  @ncg({ path: "windowNode.detail.take", comp: ArtifactEffects, type: ArtifactEffects })
  sharedBonuses: ArtifactEffects;
  @ncg({ path: "windowNode.detail.battle", comp: ArtifactEffects, type: ArtifactEffects })
  wearerBonuses: ArtifactEffects;
  @ncg("windowNode.unselected") selectionHint: Node;
  @ncg("windowNode.buttons") buttons: Node;
  @ncg({ path: "windowNode.buttons.btn_reset", type: "Button" }) resetButton: Button;
  @ncg({ path: "windowNode.buttons.btn_upgrade", type: "Button" }) upgradeButton: Button;
  @ncg("windowNode.buttons.btn_upgrade.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("windowNode.buttons.btn_upgrade.face.cost.cost:lab") costLabel: Label;
  @ncg("windowNode.buttons.btn_awake") awakeButton: Node;
  @ncg("windowNode.buttons.btn_equip") equipButton: Node;
  @ncg("windowNode.buttons.btn_unequip") unequipButton: Node;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.empty") empty: Node;
  private gloopId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_ARTIFACT_ITEM, this.showSelectedArtifact, this);
    const { HAVE_ARTIFACT_UPDATE, AWAKEN_ARTIFACT_UPDATE, ROLE_ARTIFACT_UPDATE } = GameEventType;
    for (const event of [HAVE_ARTIFACT_UPDATE, AWAKEN_ARTIFACT_UPDATE, ROLE_ARTIFACT_UPDATE])
      Notifier.listen(event as typeof HAVE_ARTIFACT_UPDATE, this.refreshSoon, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
  }

  override onShow({ gloopId = 0, artifactId = 0, awaken = 0 } = {}) {
    this.gloopId = gloopId;
    const itemId = ArtifactManager.getRoleArtifactItemId(artifactId, awaken);
    selectArtifact(itemId, itemId ? gloopId : 0, awaken > 0 ? artifactId : 0);
    this.refresh(false);
  }

  // Buttons

  @ccg("windowNode.buttons.btn_equip")
  async onClickEquip() {
    const { selectObj } = ArtifactManager;
    const { itemId, gloopId: wearer, awakenId } = selectObj;
    const { gloopId } = this;
    // Don't swap two copies of the same artifact: they are alike, and each gloop benefits from its own.
    if (ArtifactManager.getEquipArtifact().get(itemId)?.includes(gloopId))
      return selectArtifact(itemId, gloopId, awakenId);
    const hasSpare = ArtifactManager.getUnusedArtifactCount(itemId) > 0;
    const isDone =
      wearer && !hasSpare
        ? await ArtifactManager.artifactReplace(itemId, gloopId, wearer, awakenId)
        : await ArtifactManager.artifactWear(itemId, gloopId, awakenId);
    if (isDone) updateSelection(selectObj, itemId, gloopId, awakenId);
  }

  @ccg("windowNode.buttons.btn_unequip")
  async onClickUnequip() {
    const { selectObj } = ArtifactManager;
    const { itemId, gloopId, awakenId } = selectObj;
    if (await ArtifactManager.artifactUnwear(itemId, gloopId, awakenId))
      updateSelection(selectObj, itemId, 0, awakenId);
  }

  @ccg("windowNode.buttons.btn_upgrade")
  async onClickUpgrade() {
    const { selectObj } = ArtifactManager;
    const { itemId, gloopId } = selectObj;
    const next = ArtifactManager.getArtifactConfig(itemId)?.NextId ?? 0;
    if (await ArtifactManager.artifactUpgrade(itemId, gloopId)) updateSelection(selectObj, next, gloopId, 0);
  }

  @ccg("windowNode.buttons.btn_reset")
  onClickReset() {
    openWindow("artifact_refund_window");
  }

  @ccg("windowNode.buttons.btn_awake")
  onClickAwake() {
    const { itemId, gloopId, awakenId } = ArtifactManager.selectObj;
    const artifactId = awakenId ? itemId : (ArtifactManager.getAwakenCfgIdByArtifactId(itemId) ?? 0);
    ArtifactManager.selectAwaken = { artifactId, gloopId, awakenId };
    openWindow("artifact_awake_window");
  }

  @ccg("windowNode.empty.btn_get")
  onClickGet() {
    closeAllWindows();
    Jump.to(JumpTarget.ArtifactForge);
  }

  @ccg("windowNode.btn_help")
  onClickHelp() {
    openWindow("com_text_window", { title: "i18n_281", content: "i18n_31160001" });
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  /** Clears the selection if the artifact was removed or changed by a request whose response was lost. */
  private onLogin() {
    const { itemId, gloopId, awakenId } = ArtifactManager.selectObj;
    const isSelected = (entry: ArtifactEntry) =>
      entry.ID === itemId && entry.gloopId === gloopId && entry.awakenId === awakenId;
    if (!ArtifactManager.getShowList(this.gloopId).some(isSelected)) selectArtifact(0, 0, 0);
  }

  /**
   * Refreshes the window only once for a response that changes several records, each of which triggers an
   * event.
   */
  private refreshSoon() {
    this.scheduleOnce(this.refresh);
  }

  private refresh(keepsScrollPosition: unknown = true) {
    const entries = ArtifactManager.getShowList(this.gloopId, ArtifactManager.selectObj.itemId);
    this.empty.active = entries.length === 0;
    this.list.createCellListByData(
      GF.getTableViewList(entries, ARTIFACTS_PER_ROW),
      keepsScrollPosition !== false,
    );
    this.showSelectedArtifact();
  }

  private showSelectedArtifact() {
    const { itemId: id, gloopId, awakenId } = ArtifactManager.selectObj;
    this.detail.active = id > 0;
    this.buttons.active = id > 0;
    this.selectionHint.active = id === 0 && !this.empty.active;
    if (!id) return;
    const { name, sharedBonuses, wearerBonuses, star } = getArtifactInfo(id);
    this.face.show(id);
    this.nameLabel.text = name;
    this.sharedBonuses.show(sharedBonuses);
    this.wearerBonuses.show(wearerBonuses);
    this.resetButton.interactable = star > 1 && !awakenId;
    const canAwake = awakenId > 0 || ArtifactManager.getAwakenCfgIdByArtifactId(id) !== null;
    this.awakeButton.active = canAwake;
    this.upgradeButton.node.active = !canAwake;
    if (!canAwake) this.showUpgrade(id, gloopId);
    this.equipButton.active = gloopId !== this.gloopId;
    this.unequipButton.active = gloopId === this.gloopId;
  }

  private showUpgrade(id: number, gloopId: number) {
    const neededCount = ArtifactManager.getArtifactConfig(id)?.CostCount ?? 0;
    const usable = Math.max(0, ArtifactManager.getCanUseNum(id, gloopId));
    this.upgradeButton.interactable = ArtifactManager.canUpgrade(id, gloopId);
    GF.setTexture(this.costIcon, GF.getLocalItemPath(ArtifactManager.getGroupOneStarId(id)));
    this.costLabel.text = neededCount ? `${usable}/${neededCount}` : "i18n_20";
  }
}
