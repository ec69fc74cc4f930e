import type { ComponentName } from "#engine/component";
import { Prefab } from "#engine/prefab";
import { node, part } from "#kit/build";
import shieldBar from "./dmg_handler_bar";
import bossBar from "./fight_boss_hpbar";
import hpBar from "./fight_hpbar";

/** Height of the gloops' feet, relative to the center of the fight. */
const GROUND_Y = -158;

const layer = (name: string, component: ComponentName, values?: Record<string, unknown>) =>
  node(name, { y: GROUND_Y, components: [part(component, values)] });

/** Everything that moves in a fight, back to front. */
export default () =>
  node("fight_main_layer", {}, [
    // The layer with the bones comes first. This way, it is also the first to be notified when a fighter
    // leaves, because the bones fall from where the fighter stood.
    layer("boneNode", "fight_bone_layer"),
    layer("roleNode", "fight_role_layer"),
    layer("uiNode", "fight_ui_layer", {
      default_hpbar: new Prefab(hpBar()),
      fight_bossBar: new Prefab(bossBar()),
      dmgHandlerBar: new Prefab(shieldBar()),
    }),
    layer("weaponNode", "fight_effect_layer"),
    layer("damageNode", "fight_damage_layer"),
  ]);
