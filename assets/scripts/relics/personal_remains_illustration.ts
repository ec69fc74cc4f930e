import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataRemains } from "./gamedata_remains";
import { RemainsIllustrationCells } from "./remains_illustration_cells";

const GAP = 10;

/** All relics of the game, by type. */
@component("personal_remains_illustration")
export class PersonalRemainsIllustration extends PopUp {
  static readonly resPath = "prefab/hall/personal/remains/personal_remains_illustration";
  static override readonly values = ["cell"];

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg("window.list.view.content") content: Node;
  declare cell: Prefab;

  override onShow() {
    this.content.destroyAllChildren();
    for (const [type, relics] of GameDataRemains.getAllRemainsByType()) {
      const node = UIUtils.instantiate(this.cell);
      this.content.addChild(node);
      UIUtils.addScriptComponent(node, RemainsIllustrationCells).updateView(type - 1, relics, this);
    }
    this.updateScroll();
  }

  updateScroll() {
    let height = 0;
    for (const cell of this.content.children) {
      cell.y = -height;
      height += cell.height + GAP;
    }
    this.content.height = height;
  }
}
