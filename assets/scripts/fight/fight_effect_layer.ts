import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type RoleSkin, RoleSkinManager } from "#scripts/commons/heroes/role_skin_manager";
import { playClip } from "./effect_clips";
import { type EffectAction, type EffectSkin, EffectSkinManager } from "./effect_skin_manager";
import { Counter } from "./fight_counter";
import { roleNodes } from "./fight_damage_layer";
import { createFightNode } from "./fight_layer";
import type { ViewId } from "./fight_messages";
import { type FightModel, ViewEvent } from "./fight_model";
import type { EffectEntry, FightRoleModel } from "./fight_role_model";
import { GlobalData } from "./global_data";
import { NodePool } from "./node_pool";

/** Actions in the table that make an effect fly. */
const FLYING_ACTIONS: readonly number[] = [1, 2, 3];
const PARABOLA_ACTION = 2;
const CURVE_ACTION = 3;

/** Height of a gloop's center above its feet. */
const BODY_CENTER_Y = 64;

/** Opacity of effects on a target, so that it stays visible. */
const TARGET_EFFECT_OPACITY = 165;

/**
 * Scale of summoned creatures, and of effects without one in the table. Below 1, because many hits can land
 * at once.
 */
const EFFECT_SCALE = 0.7;

/** Distance between a target's center and a creature summoned to attack it on the spot. */
const SUMMON_DISTANCE = 56;

/** Maximum scale of effects in front of the figures, so that they aren't larger than these. */
const MAX_SCALE = 1;

/** Maximum duration of an effect in seconds, even if its state lasts longer. */
const MAX_SECONDS = 600;

interface ShownEffect {
  entry: EffectEntry;
  pool: NodePool;
  /** Position of the effect. Its image moves relative to this. */
  node: Node;
  /** Role that the effect follows. Undefined for an effect that flies to its target. */
  followedRole: FightRoleModel | undefined;
  offsetY: number;
  endTime: number;
}

/** Flying effects, hits and states of a fight. */
@component("fight_effect_layer")
export class FightEffectLayer extends BaseComponent {
  private front!: NodePool;
  private back!: NodePool;
  private model!: FightModel;
  private readonly shownEffects = new Set<ShownEffect>();
  private time = 0;

  /** Sets the model whose effects are shown. `ground` is the parent of effects behind the figures. */
  setModel(model: FightModel, ground: Node) {
    this.model = model;
    const make = () => {
      const node = createFightNode("default_eff");
      node.addChild(createFightNode("picture")).addComponent(Sprite, { takesFrameSize: true });
      return node;
    };
    const options = { inPlace: () => SystemInfo.fightEffectNodePoolSimple > 0 };
    this.front = new NodePool(this.node, make, options);
    this.back = new NodePool(ground, make, options);
    model.notifier.listen(ViewEvent.EffectIn, this.begin, this);
    model.notifier.listen(ViewEvent.EffectOut, this.endState, this);
    model.notifier.listen(ViewEvent.RoleOut, this.onRoleOut, this);
    model.notifier.listen(ViewEvent.Clear, this.clear, this);
  }

  override update(seconds: number) {
    this.time += seconds;
    for (const effect of this.shownEffects) {
      if (this.time >= effect.endTime) this.end(effect);
      else if (effect.followedRole) this.follow(effect);
    }
  }

  private begin(entry: EffectEntry) {
    const skin = EffectSkinManager.getEffect(entry.effectId);
    if (!skin?.sprite) return;
    const from = this.findRole(entry.from);
    // The target may be dead by now: don't show the hit on the attacker instead.
    const target = entry.target ? this.findRole(entry.target) : from;
    if (!target) return;
    const summonedSkin = RoleSkinManager.getConfig(entry.explain.callRoleId ?? 0);
    // Summoned creatures appear with the hits, one for each, so ignore other effects of the skill.
    if (summonedSkin && entry.skillIdx === undefined) return;
    const action = EffectSkinManager.getAction(entry.actionId);
    const isBehind = Number(entry.explain.z) < 0;
    const pool = isBehind ? this.back : this.front;
    const node = pool.get();
    const [picture] = node.children;
    (picture.getComponent(Sprite) as Sprite).frame = skin.sprite;
    const wantedSize = (Number(entry.explain.scaleX) || EFFECT_SCALE) * (Math.abs(entry.scale ?? 1) || 1);
    const size = isBehind ? wantedSize : Math.min(MAX_SCALE, wantedSize);
    const flies = from !== undefined && from !== target && FLYING_ACTIONS.includes(action?.action ?? 0);
    const seconds = flies ? Math.max(0.08, entry.time) : skin.duration || entry.time || 0.5;
    picture.setPosition(0, 0);
    picture.setScale(size);
    picture.opacity = 255;
    picture.angle = skin.rotation;
    if (!flies) node.opacity = TARGET_EFFECT_OPACITY;
    // Let creatures that appear next to their target come from both sides in turn.
    const direction = !flies && Number(entry.skillIdx) % 2 === 1 ? -1 : 1;
    showSummonedCreature(node, summonedSkin, flies, direction * (from?.dir ?? 1));
    const effect: ShownEffect = {
      entry,
      pool,
      node,
      followedRole: flies ? undefined : target,
      offsetY: BODY_CENTER_Y * target.getSkinScale(),
      endTime: this.time + Math.min(MAX_SECONDS, seconds),
    };
    this.shownEffects.add(effect);
    if (entry.uniqueID) this.showOnce(target);
    Counter.add(entry.effectId, 1);
    if (flies) this.fly(node, from, target, action, seconds, skin);
    else this.follow(effect);
    playClip(skin.aniClip, picture, skin.duration, size);
    // The more effects there are, the quieter each one is, so that together they don't drown out the music.
    if (skin.sound && GlobalData.FightCameraVisibility)
      core.AudioHelper.playEffect(skin.sound, skin.soundVolume / Math.sqrt(this.shownEffects.size));
  }

  /** Moves an effect from the attacker to the target, along the path of the action. */
  private fly(
    node: Node,
    from: FightRoleModel,
    target: FightRoleModel,
    action: EffectAction | undefined,
    seconds: number,
    skin: EffectSkin,
  ) {
    const start = this.getPosition(from, from.skinConfig?.attackFirePos);
    const goal = this.getPosition(target, target.skinConfig?.hitPos);
    if (!start || !goal) return;
    node.setPosition(start.x, start.y);
    const width = goal.x - start.x;
    const height = goal.y - start.y;
    if (skin.adaptAngle) node.angle = (Math.atan2(height, width) * 180) / Math.PI;
    const lift = createLift(action);
    tween(node)
      .to(seconds, {
        x: (progress) => start.x + width * progress,
        y: (progress) => start.y + height * progress + lift(progress),
      })
      .start();
  }

  private getPosition(role: FightRoleModel, offset = { x: 0, y: BODY_CENTER_Y }) {
    const node = roleNodes.get(role);
    const scale = role.getSkinScale();
    return node && { x: node.x + offset.x * scale * role.dir, y: node.y + offset.y * scale };
  }

  private follow({ node, followedRole, offsetY }: ShownEffect) {
    const roleNode = followedRole && roleNodes.get(followedRole);
    if (roleNode) node.setPosition(roleNode.x, roleNode.y + offsetY);
  }

  /** Returns the role with this ID. A pet is only found by its ID in the view, not by the ID of its unit. */
  private findRole(id: ViewId | undefined) {
    return id === undefined ? undefined : this.model.roles.get(id);
  }

  private endState(uniqueID: string, skinId: string) {
    for (const effect of this.shownEffects)
      if (effect.entry.uniqueID === uniqueID && effect.entry.skillId === skinId) this.end(effect);
  }

  private onRoleOut(role: FightRoleModel) {
    for (const effect of this.shownEffects) if (effect.followedRole === role) this.end(effect);
  }

  private end(effect: ShownEffect) {
    if (!this.shownEffects.delete(effect)) return;
    Counter.add(effect.entry.effectId, -1);
    for (const part of [effect.node, ...effect.node.children]) tweens.stopTarget(part);
    effect.pool.put(effect.node);
    if (effect.entry.uniqueID && effect.followedRole) this.showOnce(effect.followedRole);
  }

  /** Shows only one effect if several skills have added the same state. */
  private showOnce(role: FightRoleModel) {
    const seenIds = new Set<string>();
    for (const { entry, followedRole, node } of this.shownEffects) {
      if (followedRole !== role || !entry.uniqueID) continue;
      node.opacity = seenIds.has(entry.effectId) ? 0 : TARGET_EFFECT_OPACITY;
      seenIds.add(entry.effectId);
    }
  }

  private clear() {
    for (const effect of this.shownEffects) this.end(effect);
  }
}

/** If the skill summons a creature, shows it instead of the effect's image. */
function showSummonedCreature(node: Node, skin: RoleSkin | undefined, isFlying: boolean, dir: number) {
  const [picture, existingNode] = node.children;
  picture.active = skin === undefined;
  if (existingNode) existingNode.active = skin !== undefined;
  if (!skin) return;
  const creature = existingNode ?? node.addChild(createFightNode("called"));
  const figure = creature.getComponent(Skeleton) ?? creature.addComponent(Skeleton);
  const size = EFFECT_SCALE * skin.scale;
  figure.path = skin.spine;
  figure.play(isFlying ? "run" : "attack", { loop: true });
  creature.setScale(size * dir, size);
  creature.setPosition(isFlying ? 0 : -SUMMON_DISTANCE * dir, -size * skin.hitPos.y);
}

type Lift = (progress: number) => number;

/** Returns the height of a flying effect above the straight line, by progress. */
function createLift(action: EffectAction | undefined): Lift {
  if (action?.action === PARABOLA_ACTION) {
    const [low = 80, high = low] = String(action.y).split(",").map(Number);
    const top = low + Math.random() * (high - low);
    return (progress) => 4 * top * progress * (1 - progress);
  }
  // Each curve is a list of pairs: a share of the path, and the height there.
  const curves = action?.action === CURVE_ACTION ? action.curves : [];
  if (!Array.isArray(curves) || curves.length === 0) return () => 0;
  const curve = curves[Math.floor(Math.random() * curves.length)];
  return (progress) => {
    const next = curve.findIndex(([at]) => at >= progress);
    if (next <= 0) return curve[Math.max(0, next)]?.[1] ?? 0;
    const [[from, low], [to, high]] = [curve[next - 1], curve[next]];
    return low + ((high - low) * (progress - from)) / (to - from || 1);
  };
}
