import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { FightBoneLayer } from "./fight_bone_layer";
import { FightDamageLayer } from "./fight_damage_layer";
import { FightEffectLayer } from "./fight_effect_layer";
import { FightEventType } from "./fight_events";
import { assignToFightLayer } from "./fight_layer";
import { FightManager } from "./fight_manager";
import { FightModel } from "./fight_model";
import { FightOutsidePlayer } from "./fight_outside_player";
import { FightRoleLayer } from "./fight_role_layer";
import { FightUiLayer } from "./fight_ui_layer";

/** Renders a fight: its model, and one layer each for figures, effects, bars, numbers and bones. */
@component("fight_main_layer")
export class FightMainLayer extends BaseComponent {
  @ncg({ path: "boneNode", type: FightBoneLayer }) bones: FightBoneLayer;
  @ncg({ path: "roleNode", type: FightRoleLayer }) roles: FightRoleLayer;
  @ncg({ path: "uiNode", type: FightUiLayer }) bars: FightUiLayer;
  @ncg({ path: "weaponNode", type: FightEffectLayer }) effects: FightEffectLayer;
  @ncg({ path: "damageNode", type: FightDamageLayer }) numbers: FightDamageLayer;
  readonly model = new FightModel();

  override onLoad() {
    super.onLoad();
    assignToFightLayer(this.node);
    for (const layer of [this.bones, this.roles, this.bars, this.numbers]) layer.setModel(this.model);
    this.effects.setModel(this.model, this.bones.node);
    Notifier.listen(FightEventType.PREPARE, this.onPrepare, this);
  }

  override start() {
    FightOutsidePlayer.setFightModel(this.model);
    this.beginFight();
  }

  override onDestroy() {
    super.onDestroy();
    FightOutsidePlayer.setFightModel(undefined);
    FightManager.destroy();
  }

  protected beginFight() {
    FightManager.init(this.model);
  }

  /**
   * Reports the model, the figures and the effects as ready immediately, because `FightAssetsManager` loads
   * their images and reports separately.
   */
  private onPrepare(ready: (index: number) => void, index: number) {
    for (let part = 0; part < 3; part++) ready(index);
  }
}
