import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GF } from "#scripts/global/facts/global_functions";
import { GameDataWing } from "./gamedata_wing";
import { WingSkillHelpItem } from "./wing_skill_help_item";

/** What a wing learns on its way up. */
@component("wing_skill_help_window")
export class WingSkillHelpWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/wing/detail/wing_skill_help_window";
  static override readonly values = ["stepPrefab"];

  override mask = 204;
  override clickHide = true;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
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

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    wing_skill_help_window: { groupId: number };
  }
}
