import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/base_component";
import { Notifier } from "#scripts/client_core/notifier";
import { FightDamageLayer } from "./fight_damage_layer";
import { FightEffectLayer } from "./fight_effect_layer";
import { FightEventType } from "./fight_events";
import { fightNode } from "./fight_layer";
import { FightManager } from "./fight_manager";
import { FightModel } from "./fight_model";
import { FightOutsidePlayer } from "./fight_outside_player";
import { FightRoleLayer } from "./fight_role_layer";
import { FightUiLayer } from "./fight_ui_layer";

/** How far below the strip's middle the gloops stand. */
const GROUND = -158;

/** Draws a fight: its model, and a layer each for figures, effects, bars and numbers. */
@component("fight_main_layer")
export class FightMainLayer extends BaseComponent {
  readonly model = new FightModel();

  override onLoad() {
    super.onLoad();
    const layers = {
      roleNode: FightRoleLayer,
      uiNode: FightUiLayer,
      weaponNode: FightEffectLayer,
      damageNode: FightDamageLayer,
    };
    for (const [name, Layer] of Object.entries(layers)) {
      const node = this.node.addChild(fightNode(name));
      node.y = GROUND;
      node.addComponent(Layer as new () => FightRoleLayer).setModel(this.model);
    }
    Notifier.listen(FightEventType.PREPARE, this.onPrepare, this);
  }

  override start() {
    FightOutsidePlayer.setFightModel(this.model);
    FightManager.init(this.model);
  }

  override onDestroy() {
    super.onDestroy();
    FightOutsidePlayer.setFightModel(undefined);
    FightManager.destroy();
  }

  /** The model, the figures and the effects are ready as they stand: pictures come while the gloops run in. */
  private onPrepare(ready: (index: number) => void, index: number) {
    for (let part = 0; part < 3; part++) ready(index);
  }
}
