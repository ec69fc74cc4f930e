import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { roleNodes } from "./fight_damage_layer";
import { FDAdapter } from "./fight_device_adapter";
import { createFightNode } from "./fight_layer";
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
const LIFE_SECONDS = 1.3;
/** Duration of the fade-out at the end of a bone's life, in seconds. */
const FADE_SECONDS = 0.3;

interface Bone {
  node: Node;
  groundY: number;
  speedX: number;
  speedY: number;
  spin: number;
  secondsLeft: number;
}

/** Bones of a defeated monster. They jump up, fall and disappear. */
@component("fight_bone_layer")
export class FightBoneLayer extends BaseComponent {
  private pool!: NodePool;
  private bones: Bone[] = [];

  setModel(model: FightModel) {
    const make = () => {
      const node = createFightNode("bone");
      node.addComponent(Sprite, { frame: "images/fight/effect/bone", takesFrameSize: true });
      return node;
    };
    this.pool = new NodePool(this.node, make, { inPlace: () => SystemInfo.gravityNodePoolSimple > 0 });
    model.notifier.listen(ViewEvent.RoleOut, this.onRoleOut, this);
    model.notifier.listen(ViewEvent.Clear, this.clear, this);
  }

  override update(seconds: number) {
    if (this.bones.length === 0 || fightPace.isPaused) return;
    for (const bone of this.bones) this.move(bone, seconds);
    for (const { node } of this.bones.filter(({ secondsLeft }) => secondsLeft <= 0)) this.pool.put(node);
    this.bones = this.bones.filter(({ secondsLeft }) => secondsLeft > 0);
  }

  private onRoleOut(role: FightRoleModel) {
    const roleNode = roleNodes.get(role);
    if (!roleNode || !role.isMonster() || !(SystemInfo.fightDeathBone > 0)) return;
    if (!FightOcclusionCulling.isSeen(roleNode.x)) return;
    const count = Math.round(BONE_COUNT * FDAdapter.getNumber("$gravityBoneRatio"));
    for (let i = 0; i < count; i++) {
      const node = this.pool.get();
      node.setPosition(roleNode.x, roleNode.y + 50);
      node.angle = Math.random() * 360;
      const side = i - (count - 1) / 2;
      this.bones.push({
        node,
        groundY: roleNode.y + 6,
        speedX: side * 130 + (Math.random() - 0.5) * 80,
        speedY: 380 + Math.random() * 160,
        spin: (Math.random() - 0.5) * 900,
        secondsLeft: LIFE_SECONDS,
      });
    }
  }

  private move(bone: Bone, seconds: number) {
    const { node, groundY } = bone;
    bone.secondsLeft -= seconds;
    bone.speedY -= GRAVITY * seconds;
    node.setPosition(node.x + bone.speedX * seconds, node.y + bone.speedY * seconds);
    node.angle += bone.spin * seconds;
    node.opacity = 255 * Math.max(0, Math.min(1, bone.secondsLeft / FADE_SECONDS));
    if (node.y > groundY || bone.speedY > 0) return;
    node.y = groundY;
    bone.speedY *= -BOUNCE_SHARE;
    bone.speedX *= BOUNCE_SHARE;
    bone.spin *= BOUNCE_SHARE;
  }

  private clear() {
    for (const { node } of this.bones) this.pool.put(node);
    this.bones = [];
  }
}
