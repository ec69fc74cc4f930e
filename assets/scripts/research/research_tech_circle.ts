import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { type Node, NodeEvent } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { ResearchNode } from "#scripts/entity/mine_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import gamedata_research, { TechCircleState } from "./gamedata_research";

/** A node of the research tree, either in the tree or enlarged next to its description. */
@component("research_tech_circle")
export class ResearchTechCircle extends BaseComponent {
  @ncg({ path: "", type: "Button" }) button: Button;
  @ncg("select") select: Node;
  @ncg("bg.unlock") unlockedBackground: Node;
  @ncg("bg.researching") researchingBackground: Node;
  @ncg("bg.complete") completeBackground: Node;
  @ncg("icon_layer") iconLayer: Node;
  @ncg("icon_layer.icon:spr") icon: Sprite;
  @ncg("icon_layer.redpoint") redpoint: Node;
  @ncg("label_layer") labelLayer: Node;
  @ncg("label_layer.stage:lab") stageLabel: Label;
  @ncg({ path: "stage", type: "ProgressBar" }) stageBar: ProgressBar;
  @ncg("top_center") topCenter: Node;
  @ncg("clock") clock: Node;
  @ncg("cd") timeTag: Node;
  @ncg("cd.time:lab") timeLabel: Label;
  private techCircleId = 0;
  private isInTree = false;
  private researchNode: ResearchNode | null = null;

  /**
   * Shows a node. With `researchOptimize`, moves its icon and its texts into shared parents, so that those of
   * all nodes are drawn together.
   */
  init(id: number, isInTree: boolean, iconParent: Node, labelParent: Node) {
    this.initParse();
    this.techCircleId = id;
    this.isInTree = isInTree;
    this.updateUI();
    if (!SystemInfo.researchOptimize || this.iconLayer.parent === iconParent) return;
    this.iconLayer.moveToParent(iconParent);
    this.labelLayer.moveToParent(labelParent);
    this.node.on(NodeEvent.scale, this.scaleLayers, this);
  }

  updateUI() {
    this.researchNode = gamedata_research.getResearchNode(this.techCircleId);
    this.updateTechcircle(this.techCircleId, this.isInTree);
  }

  updateTechcircle(id: number, isInTree: boolean) {
    this.initParse();
    const row = ConfigLoad.ResearchData.getOne(id);
    if (!row) return;
    this.button.enabled = isInTree;
    const state = gamedata_research.getTechCircleState(id);
    const stage = isInTree ? (this.researchNode?.Stage ?? 0) : gamedata_research.getTechCircleStage(id);
    GF.setTexture(this.icon, `${Const.ResearchIconPath}${id}`);
    this.completeBackground.active = state === TechCircleState.Complete;
    this.researchingBackground.active = state === TechCircleState.Researching;
    this.unlockedBackground.active = !this.completeBackground.active && !this.researchingBackground.active;
    this.stageLabel.text = `${stage}/${row.StageCount}`;
    this.stageBar.progress = row.StageCount ? stage / row.StageCount : 1;
    this.clock.active = isInTree && gamedata_research.isTechCircleResearching(id);
    const minutes = isInTree ? 0 : (row.TimeCosts[stage] ?? 0);
    this.timeTag.active = minutes > 0;
    this.timeLabel.text = TimeUtils.getFormatTime(minutes * 60);
    this.redpoint.active = gamedata_research.isTechCircleRed(id);
    this.setGray(state === TechCircleState.Locked);
  }

  /** Where the lines from parent nodes end, in the coordinates of the tree. */
  getTopCenter(out: Point = { x: 0, y: 0 }) {
    out.x = this.node.x + this.topCenter.x;
    out.y = this.node.y + this.topCenter.y;
    return out;
  }

  getTopCenterWorldSpace() {
    return this.topCenter.worldPosition;
  }

  getTechCircleId() {
    return this.techCircleId;
  }

  setSelected(isSelected: boolean) {
    this.select.active = isSelected;
  }

  setActive(isShown: boolean) {
    for (const part of [this.node, this.iconLayer, this.labelLayer]) part.active = isShown;
  }

  /** Destroys the layers, because they may have been moved to other parents. */
  override onDestroy() {
    super.onDestroy();
    for (const layer of [this.iconLayer, this.labelLayer]) if (layer?.isValid) layer.destroy();
  }

  @ccg("")
  onClickTechCircle() {
    gamedata_research.selectTechCircleId = this.techCircleId;
    Notifier.trigger(GameEventType.RESEARCH_SELECT, this.techCircleId);
  }

  private setGray(isGray: boolean) {
    const parts = this.node.children.filter((part) => part !== this.select);
    for (const part of new Set([...parts, this.iconLayer, this.labelLayer]))
      GF.setNodeGray(part, isGray, true);
  }

  private scaleLayers() {
    for (const layer of [this.iconLayer, this.labelLayer]) layer.setScale(this.node.scaleX, this.node.scaleY);
  }
}
