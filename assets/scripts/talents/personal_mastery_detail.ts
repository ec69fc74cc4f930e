import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import gamedata_mastery, { MasteryPointState } from "#scripts/commons/talents/gamedata_mastery";
import { PersonalMasteryPoint } from "#scripts/commons/talents/personal_mastery_point";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { PersonalMasteryNeed } from "./personal_mastery_need";
import { PersonalMasteryStage } from "./personal_mastery_stage";

/** The selected talent: its effects, and the costs of its next stage and of resetting its tree. */
@component("personal_mastery_detail")
export class PersonalMasteryDetail extends BaseComponent {
  @ncg({ path: "point", comp: PersonalMasteryPoint, type: PersonalMasteryPoint }) point: PersonalMasteryPoint;
  @ncg("stages") stages: Node;
  @ncg({ path: "stages.now", comp: PersonalMasteryStage, type: PersonalMasteryStage })
  currentStage: PersonalMasteryStage;
  @ncg({ path: "stages.next", comp: PersonalMasteryStage, type: PersonalMasteryStage })
  nextStage: PersonalMasteryStage;
  @ncg("complete") completeInfo: Node;
  @ncg("complete.effect:lab") completeEffectLabel: Label;
  @ncg("unlock") lockedInfo: Node;
  @ncg("unlock.effect:lab") unlockEffectLabel: Label;
  @ncg({ list: "unlock.needs.need[1-3]", comp: PersonalMasteryNeed, type: PersonalMasteryNeed })
  requirements: PersonalMasteryNeed[];
  @ncg({ path: "btn_strengthen", type: "touch_count_node" }) upgradeButton: TouchCountNode;
  @ncg("btn_strengthen.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("btn_strengthen.face.cost.cost:lab") cost: Label;
  @ncg("btn_reset") resetButton: Node;
  @ncg("btn_reset.face.cost.cost:lab") resetCostLabel: Label;
  /** Whether the player can pay for a reset. */
  isGemEnough = false;

  show(id: number) {
    this.initParse();
    const row = ConfigLoad.ProficiencyConfigData.getOne(id);
    if (!row) return;
    const state = gamedata_mastery.getMasteryPointState(id);
    const stage = gamedata_mastery.getMasteryPointStage(id);
    const isOpen = gamedata_mastery.isUnlockedOrResearching(id);
    this.point.updateMasteryPoint(id, false);
    this.updateResetCost();
    this.stages.active = isOpen;
    this.upgradeButton.node.active = isOpen;
    this.lockedInfo.active = state === MasteryPointState.Locked;
    this.completeInfo.active = state === MasteryPointState.Complete;
    if (isOpen) this.showNextStage(id, stage, row);
    else if (this.lockedInfo.active) this.showRequirements(id, row.ParentIds);
    else this.completeEffectLabel.text = ConfigLoad.ProficiencyConfigData.getDesc(id, stage);
  }

  private showNextStage(id: number, stage: number, { Type, Costs }: { Type: number; Costs: number }) {
    this.currentStage.show(id, stage);
    this.nextStage.show(id, stage + 1);
    const isEnough = gamedata_mastery.getStrengthenItemCount(Type) >= Costs;
    GF.setTexture(this.costIcon, gamedata_mastery.getStrengthenItemPath(Type));
    this.cost.text = Util.formatNumber(Costs);
    this.cost.color = isEnough ? palette.white : palette.brightRed;
    this.upgradeButton.setAvailable(isEnough);
  }

  private showRequirements(id: number, parents: number[]) {
    this.unlockEffectLabel.text = ConfigLoad.ProficiencyConfigData.getDesc(id, 1);
    for (const [index, need] of this.requirements.entries()) {
      need.node.active = index < parents.length;
      if (need.node.active) need.show(parents[index], gamedata_mastery.getParentNeed(id, index));
    }
  }

  private updateResetCost() {
    const price = ConfigLoad.GlobalConfigData.getInt(GlobalCfgId.MASTERY_RESET_COST);
    this.isGemEnough = GameDataPlayer.getItemCount(GEM_ID) >= price;
    this.resetCostLabel.text = Util.formatNumber(price);
    this.resetCostLabel.color = this.isGemEnough ? palette.white : palette.brightRed;
    GF.setNodeGray(this.resetButton, !this.isGemEnough);
  }
}
