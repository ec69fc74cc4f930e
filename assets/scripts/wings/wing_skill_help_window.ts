import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataWing } from "./gamedata_wing";
import { WingSkillHelpItem } from "./wing_skill_help_item";

/** The skills that a wing gains as its level rises. */
@component("wing_skill_help_window")
export class WingSkillHelpWindow extends PopUp {
  static readonly resPath = "prefab/hall/wing/detail/wing_skill_help_window";
  static override readonly values = ["stepPrefab"];

  override clickHide = true;

  @ncg("window.list.view.content") content: Node;
  declare stepPrefab: Prefab;

  override onShow({ groupId }: { groupId: number }) {
    const level = GameDataWing.getWingLevel(groupId);
    this.content.destroyAllChildren();
    for (const step of GameDataWing.getSkillHelpList(groupId)) {
      const row = this.content.addChild(GF.instantiate(this.stepPrefab));
      GF.addScriptComponent(row, WingSkillHelpItem).initData(step, level);
    }
  }
}
