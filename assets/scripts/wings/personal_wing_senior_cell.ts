import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataWing } from "./gamedata_wing";
import { PersonalWingSeniorView } from "./personal_wing_senior_view";

/** A senior wing in the list of its page. */
@component("personal_wing_senior_cell")
export class PersonalWingSeniorCell extends BaseComponent {
  static readonly resPath = "prefab/hall/senior/personal_wing_senior_cell";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("stars") stars: Node;
  @ncg("lock") lock: Node;
  @ncg("select") selection: Node;
  @ncg("redpoint") redpoint: Node;
  private seniorGroupId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(
      GameEventType.WING_SENIOR_CHANGE,
      ({ seniorGroupId }) => this.updateSelection(seniorGroupId),
      this,
    );
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.draw, this);
  }

  updateView(_index: number, seniorGroupId: number) {
    this.seniorGroupId = seniorGroupId;
    this.draw();
    this.updateSelection(PersonalWingSeniorView.SeniorGroupId);
  }

  private draw() {
    const { seniorGroupId: group } = this;
    if (!group) return;
    const star = GameDataWing.getSeniorWingLevel(group);
    this.lock.active = star === 0;
    for (const [index, starNode] of this.stars.children.entries()) GF.setNodeGray(starNode, index >= star);
    GF.setTexture(this.quality, GameDataWing.getItemQualityPath(group));
    GF.setTexture(this.icon, GameDataWing.getItemIconPath(group));
    this.redpoint.active = GameDataWing.canGainStar(group);
  }

  private updateSelection(shown: number) {
    this.selection.active = shown === this.seniorGroupId;
  }

  @ccg("btn")
  onClick() {
    Notifier.trigger(GameEventType.WING_SENIOR_CHANGE, { seniorGroupId: this.seniorGroupId });
  }
}
