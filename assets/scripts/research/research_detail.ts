import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import gamedata_research, { TechCircleState } from "./gamedata_research";
import { ResearchTechCircle } from "./research_tech_circle";

/** The selected node: its effect now and at the next stage, and the cost of that stage. */
@component("research_detail")
export class ResearchDetail extends BaseComponent {
  @ncg({ path: "circle", comp: ResearchTechCircle, type: ResearchTechCircle }) circle: ResearchTechCircle;
  @ncg("name:lab") nameLabel: Label;
  @ncg("effect:lab") effectLabel: Label;
  @ncg("effects") effects: Node;
  @ncg({ path: "effects.now", type: "RichText" }) now: RichText;
  @ncg({ path: "effects.next", type: "RichText" }) nextEffectLabel: RichText;
  @ncg("btn_max") maxButton: Node;
  @ncg("btn_strengthen") strengthenButton: Node;
  @ncg("btn_strengthen.face.cost.cost:lab") costLabel: Label;
  @ncg("btn_unlock") unlockButton: Node;
  /** Whether there is enough ore for the next stage. */
  isOreEnough = false;

  show(id: number | undefined) {
    this.initParse();
    if (id === undefined || !gamedata_research.getTechCircleName(id)) return;
    const state = gamedata_research.getTechCircleState(id);
    const stage = gamedata_research.getTechCircleStage(id);
    const isOpen = gamedata_research.isUnlockedOrResearching(id);
    this.nameLabel.text = gamedata_research.getTechCircleName(id);
    this.circle.updateTechcircle(id, false);
    this.effectLabel.node.active = !isOpen;
    this.effects.active = isOpen;
    this.strengthenButton.active = isOpen;
    this.maxButton.active = state === TechCircleState.Complete;
    this.unlockButton.active = state === TechCircleState.Locked;
    this.isOreEnough = false;
    if (isOpen) this.showNextStage(id, stage);
    else this.effectLabel.text = gamedata_research.getTechCircleDesc(id, Math.max(1, stage));
  }

  private showNextStage(id: number, stage: number) {
    const price = Number(gamedata_research.getTechCircleCost(id, stage + 1));
    this.isOreEnough = GameDataPlayer.getItemCount(ORE_ID) >= price;
    this.now.text = gamedata_research.getTechCircleDescWithColor(id, stage, false);
    this.nextEffectLabel.text = gamedata_research.getTechCircleDescWithColor(id, stage + 1, true);
    this.costLabel.text = price;
    this.costLabel.color = this.isOreEnough ? palette.white : palette.brightRed;
    GF.setNodeGray(this.strengthenButton, !this.isOreEnough);
  }
}
