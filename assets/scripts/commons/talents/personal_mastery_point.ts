import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import gamedata_mastery, { MasteryPointState } from "./gamedata_mastery";
import type { MasteryModel } from "./mastery_model";

/** Image of the first property that a talent raises. */
export function getTalentIconPath(
  id: number,
  table: MasteryModel["table"] = ConfigLoad.ProficiencyConfigData,
) {
  const property = table.getAttrName(id);
  return GameDataConst.FightPropIcon + (GameDataConst.FightBaseProp[property]?.res ?? "");
}

/** One talent, in the tree or beside its description. */
@component("personal_mastery_point")
export class PersonalMasteryPoint extends BaseComponent {
  @ncg({ path: "", type: "Button" }) button: Button;
  @ncg("select") select: Node;
  @ncg("bg.unlock") unlockedBackground: Node;
  @ncg("bg.in_progress") progressBackground: Node;
  @ncg("bg.complete") completeBackground: Node;
  @ncg("icon_layer") iconLayer: Node;
  @ncg("icon_layer.icon:spr") icon: Sprite;
  @ncg("icon_layer.infinite") infinite: Node;
  @ncg("icon_layer.redpoint") redpoint: Node;
  @ncg("label_layer") labelLayer: Node;
  @ncg("label_layer.stage:lab") stageLabel: Label;
  @ncg("label_layer.complete_stage:lab") completeLabel: Label;
  @ncg("label_layer.test:lab") testLabel: Label;
  protected readonly model: MasteryModel = gamedata_mastery;
  protected readonly selectEvent: EventName<[pointId: number]> = GameEventType.MASTERY_POINT_SELECT;
  private masteryPointId = 0;

  /**
   * Shows a talent. With shared parents, the icons of all nodes are drawn in one batch, and their texts in
   * another.
   */
  init(id: number, isInTree: boolean, iconParent?: Node, labelParent?: Node) {
    this.initParse();
    this.masteryPointId = id;
    this.updateMasteryPoint(id, isInTree);
    this.testLabel.text = gamedata_mastery.isDebugModel ? `${id}` : "";
    if (!SystemInfo.masteryOptimize || !iconParent || !labelParent) return;
    if (this.iconLayer.parent === iconParent) return;
    this.iconLayer.moveToParent(iconParent);
    this.labelLayer.moveToParent(labelParent);
    this.node.on(NodeEvent.scale, this.scaleLayers, this);
  }

  updateMasteryPoint(id: number, isInTree: boolean) {
    this.initParse();
    const { model } = this;
    const row = model.table.getOne(id);
    if (!row) return;
    this.button.enabled = isInTree;
    const state = model.getMasteryPointState(id);
    const stage = model.getMasteryPointStage(id);
    const isOpenEnded = row.StageCount > SystemInfo.masteryInfiniteStage;
    const isFull = stage >= row.StageCount;
    GF.setTexture(this.icon, getTalentIconPath(id, model.table));
    this.unlockedBackground.active = state <= MasteryPointState.Unlocked;
    this.progressBackground.active = state === MasteryPointState.Researching;
    this.completeBackground.active = state === MasteryPointState.Complete;
    this.stageLabel.text = this.completeLabel.text = isOpenEnded ? `${stage}` : `${stage}/${row.StageCount}`;
    this.stageLabel.node.active = !isFull;
    this.completeLabel.node.active = isFull;
    this.infinite.active = isOpenEnded && !isFull;
    this.redpoint.active = model.isMasteryPointRed(id, row.Type);
    this.setGray(state === MasteryPointState.Locked);
  }

  setSelected(isSelected: boolean) {
    this.initParse();
    this.select.active = isSelected;
  }

  setActive(isShown: boolean) {
    this.initParse();
    for (const part of [this.node, this.iconLayer, this.labelLayer]) part.active = isShown;
  }

  /** Moves icon and text back from the shared layers, because the next talent has another position. */
  onPutInPool() {
    if (this.iconLayer.parent === this.node) return;
    this.node.off(NodeEvent.scale, this.scaleLayers, this);
    for (const layer of [this.iconLayer, this.labelLayer]) {
      this.node.addChild(layer);
      layer.setPosition(0, 0);
      layer.setScale(1, 1);
    }
  }

  @ccg("")
  onClickPoint() {
    Notifier.trigger(this.selectEvent, this.masteryPointId);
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
