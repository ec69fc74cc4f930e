import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { roleNodes } from "./fight_damage_layer";
import { FDAdapter } from "./fight_device_adapter";
import { fightNode } from "./fight_layer";
import { type FightModel, ViewEvent } from "./fight_model";
import { FightOcclusionCulling } from "./fight_occlusion_culling";
import { fightPace } from "./fight_pace";
import type { FightRoleModel } from "./fight_role_model";
import { NodePool } from "./node_pool";

/** Number of bones per monster, on a strong device. */
const BONE_COUNT = 3;
const GRAVITY = 1500;
/** Share of the speed that remains after a bounce. */
const BOUNCE_SHARE = 0.45;
/** Lifetime of a bone, in seconds. */
const LIFE_SECONDS = 1.3;
/** Duration of the fade-out at the end of a bone's life, in seconds. */
const FADE_SECONDS = 0.3;

interface Bone {
  node: Node;
  ground: number;
  x: number;
  y: number;
  spin: number;
  left: number;
}

/** Bones of a defeated monster. They jump up, fall and disappear. */
@component("fight_bone_layer")
export class FightBoneLayer extends BaseComponent {
  private pool!: NodePool;
  private bones: Bone[] = [];

  setModel(model: FightModel) {
    const make = () => {
      const node = fightNode("bone");
      node.addComponent(Sprite, { frame: "images/fight/effect/bone", ownSize: true });
      return node;
    };
    this.pool = new NodePool(this.node, make, { inPlace: () => SystemInfo.gravityNodePoolSimple > 0 });
    model.notifier.listen(ViewEvent.RoleOut, this.onRoleOut, this);
    model.notifier.listen(ViewEvent.Clear, this.clear, this);
  }

  override update(seconds: number) {
    if (this.bones.length === 0 || fightPace.paused) return;
    for (const bone of this.bones) this.move(bone, seconds);
    for (const { node } of this.bones.filter(({ left }) => left <= 0)) this.pool.put(node);
    this.bones = this.bones.filter(({ left }) => left > 0);
  }

  private onRoleOut(role: FightRoleModel) {
    const layer = roleNodes.get(role);
    if (!layer || !role.isMonster() || !(SystemInfo.fightDeathBone > 0)) return;
    if (!FightOcclusionCulling.isSeen(layer.x)) return;
    const count = Math.round(BONE_COUNT * FDAdapter.getNumber("$gravityBoneRatio"));
    for (let i = 0; i < count; i++) {
      const node = this.pool.get();
      node.setPosition(layer.x, layer.y + 50);
      node.angle = Math.random() * 360;
      const side = i - (count - 1) / 2;
      this.bones.push({
        node,
        ground: layer.y + 6,
        x: side * 130 + (Math.random() - 0.5) * 80,
        y: 380 + Math.random() * 160,
        spin: (Math.random() - 0.5) * 900,
        left: LIFE_SECONDS,
      });
    }
  }

  private move(bone: Bone, seconds: number) {
    const { node, ground } = bone;
    bone.left -= seconds;
    bone.y -= GRAVITY * seconds;
    node.setPosition(node.x + bone.x * seconds, node.y + bone.y * seconds);
    node.angle += bone.spin * seconds;
    node.opacity = 255 * Math.max(0, Math.min(1, bone.left / FADE_SECONDS));
    if (node.y > ground || bone.y > 0) return;
    node.y = ground;
    bone.y *= -BOUNCE_SHARE;
    bone.x *= BOUNCE_SHARE;
    bone.spin *= BOUNCE_SHARE;
  }

  private clear() {
    for (const { node } of this.bones) this.pool.put(node);
    this.bones = [];
  }
}
