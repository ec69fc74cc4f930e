import { component } from "#engine/component";
import type { Figure } from "#engine/figures/figure";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { FightClientEvent } from "./fight_events";
import { fightNode } from "./fight_layer";
import type { RoleUpdate } from "./fight_messages";
import { fightPace } from "./fight_pace";
import type { FightRoleModel } from "./fight_role_model";
import { RoleEvent } from "./role_events";

/** Monsters are drawn looking to the left. */
const LOOKS_LEFT = /animation\/(monster|boss|building)\//;

/** Those who help from behind stand back, so that they hide nobody. */
const HELPER = { up: 62, scale: 0.62 };

const RUN = "run";
const STAND = "stand";
const WHITE = "#ffffff";
const HIT_TINT = "#ffd0c8";

/** The figure of one role: it walks, strikes, flinches and falls as its model tells. */
@component("fight_role_comp")
export class FightRoleComp extends BaseComponent {
  role: FightRoleModel | undefined;
  private figure!: Skeleton;
  private body!: Node;
  private wing: Skeleton | undefined;
  private mount: Skeleton | undefined;
  private isWalking = false;
  /** The fight rests: nobody gets anywhere, but everybody breathes. */
  private isPaused = false;
  private busyUntil = 0;
  private clock = 0;
  /** The drawing that the sizes below are taken from. */
  private drawing: Figure | undefined = undefined;
  /** 0 until the drawing is there. */
  width = 0;
  height = 0;

  /** The drawing that it shows, or showed last. */
  get path() {
    return this.figure?.path ?? "";
  }

  get data() {
    return this.role;
  }

  get isActiveState() {
    return this.role !== undefined;
  }

  /** A figure that nobody sees stands still. */
  set seen(seen: boolean) {
    this.figure.paused = !seen;
  }

  /** Builds the parts once; the node is used for many roles. */
  private build() {
    if (this.body) return;
    this.body = this.node.addChild(fightNode("body"));
    const node = this.body.addChild(fightNode("figure"));
    this.figure = node.addComponent(Skeleton);
  }

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightClientEvent.PauseStateChange, this.onPause, this);
  }

  setRole(role: FightRoleModel) {
    this.build();
    this.onPause(fightPace.paused);
    this.role = role;
    const { isAssistor } = role;
    this.node.setPosition(role.x, role.y + (isAssistor ? HELPER.up : 0));
    this.node.name = String(role.id);
    const looksLeft = LOOKS_LEFT.test(role.spineRes);
    const scale = role.getSkinScale() * (isAssistor ? HELPER.scale : 1);
    this.body.setScale(scale * role.dir * (looksLeft ? -1 : 1), scale);
    this.body.setPosition(0, 0);
    this.figure.path = role.spineRes;
    this.figure.color = WHITE;
    this.isWalking = false;
    this.busyUntil = 0;
    this.rest();
    this.showWing();
    this.showMount();
    const { notifier } = role;
    notifier.listen(RoleEvent.RolePox, this.onPlace, this);
    notifier.listen(RoleEvent.RoleMove, this.onMove, this);
    notifier.listen(RoleEvent.RoleStopMove, this.onStop, this);
    notifier.listen(RoleEvent.RoleSkill, this.onSkill, this);
    notifier.listen(RoleEvent.RoleHitted, this.onHitted, this);
    notifier.listen(RoleEvent.RoleFly, this.onFly, this);
    notifier.listen(RoleEvent.RoleBack, this.onBack, this);
    notifier.listen(RoleEvent.RoleTrans, this.onTransform, this);
    notifier.listen(RoleEvent.RoleWingChange, this.showWing, this);
    notifier.listen(RoleEvent.RoleMountChange, this.showMount, this);
    this.drawing = undefined;
    this.width = this.height = 0;
    this.measure();
  }

  /** The role has left; `done` once the figure has fallen. */
  leave(falls: boolean, done: () => void) {
    this.onPause(false);
    this.role?.notifier.ignoreScope(this);
    this.role = undefined;
    tweens.stopTarget(this.node);
    tweens.stopTarget(this.body);
    // Its fall is waited for, seen or not.
    this.seen = true;
    if (!falls) return done();
    this.figure.play("die").onComplete = done;
  }

  override update(seconds: number) {
    this.clock += seconds;
    this.measure();
    if (this.busyUntil > 0 && this.clock >= this.busyUntil) {
      this.busyUntil = 0;
      this.rest();
    }
  }

  /** Whatever hangs on the figure is placed once it is there. */
  private measure() {
    const { data } = this.figure;
    if (!data || data === this.drawing || !this.role) return;
    this.drawing = data;
    const { width, height } = sizeOf(data);
    this.width = width * Math.abs(this.body.scaleX);
    this.height = height * this.body.scaleY;
    this.role.notifier.trigger(RoleEvent.RoleCompLoaded);
  }

  private onPause(paused: boolean) {
    if (!this.body || paused === this.isPaused) return;
    this.isPaused = paused;
    for (const part of [this.node, this.body]) tweens.hold(part, paused);
    if (this.role && this.busyUntil === 0) this.rest();
  }

  private rest() {
    this.figure.play(this.isWalking && !this.isPaused ? RUN : STAND, { loop: true });
  }

  /** Plays something once, then goes on with what it did. */
  private act(name: string) {
    const playing = this.figure.play(name);
    this.busyUntil = this.clock + playing.motion.seconds;
  }

  private walk(on: boolean) {
    if (on === this.isWalking) return;
    this.isWalking = on;
    if (this.busyUntil === 0) this.rest();
  }

  private onPlace({ x, y }: { x?: number; y?: number }) {
    tweens.stopTag("walk", this.node);
    this.node.setPosition(x ?? this.node.x, y ?? this.node.y);
  }

  private onMove({ x, time }: { x: number; time: number }) {
    tweens.stopTag("walk", this.node);
    this.walk(true);
    tween(this.node)
      .withTag("walk")
      .to(time, { x })
      .call(() => this.walk(false))
      .start();
  }

  private onStop({ x }: { x: number }) {
    tweens.stopTag("walk", this.node);
    this.walk(false);
    if (Math.abs(this.node.x - x) < 2) return;
    tween(this.node).withTag("walk").to(0.1, { x }).start();
  }

  private onSkill({ type }: { type: string }) {
    if (type === "attack") this.act("attack");
  }

  private onHitted() {
    // A blow under way is not interrupted: it would never be seen.
    if (this.busyUntil === 0 && !this.isWalking) this.act("hitted");
    tweens.stopTag("flash", this.figure);
    this.figure.color = HIT_TINT;
    tween(this.figure).withTag("flash").delay(0.08).set({ color: WHITE }).start();
  }

  private onFly({ height = 0, time = 0 }: RoleUpdate) {
    tweens.stopTag("fly", this.body);
    const up = Math.min(0.2, time / 3);
    tween(this.body)
      .withTag("fly")
      .to(up, { y: height }, { easing: "quadOut" })
      .delay(Math.max(0, time - 2 * up))
      .to(up, { y: 0 }, { easing: "quadIn" })
      .start();
  }

  private onBack({ distance = 0, time = 0 }: RoleUpdate) {
    tweens.stopTag("walk", this.node);
    tween(this.node)
      .withTag("walk")
      .to(time, { x: this.node.x + distance }, { easing: "quadOut" })
      .start();
  }

  private onTransform({ time = 0 }: RoleUpdate) {
    tweens.stopTag("transform", this.figure.node);
    tween(this.figure.node)
      .withTag("transform")
      .to(0.2, { scale: 0.6 })
      .delay(Math.max(0, time - 0.4))
      .to(0.2, { scale: 1 })
      .start();
  }

  private showWing() {
    const path = this.role?.wingSpineRes ?? "";
    if (path && !this.wing) this.wing = this.ornament("wing", 0);
    if (!this.wing) return;
    const [x, y] = this.role?.wingOffset ?? [0, 0];
    this.wing.node.setPosition(x, y);
    this.wing.path = path;
    this.wing.node.active = path !== "";
    if (path) this.wing.play(STAND, { loop: true });
  }

  private showMount() {
    const path = this.role?.mountSpineRes?.spine ?? "";
    if (path && !this.mount) this.mount = this.ornament("mount", 0);
    if (!this.mount) return;
    this.mount.path = path;
    this.mount.node.active = path !== "";
    this.mount.node.setPosition(0, -(this.role?.mountSpineRes?.offsetY ?? 0));
    if (path) this.mount.play(STAND, { loop: true });
  }

  private ornament(name: string, index: number) {
    const node = fightNode(name);
    this.body.addChild(node, index);
    return node.addComponent(Skeleton);
  }
}

const sizes = new WeakMap<Figure, { width: number; height: number }>();

/** How far a figure stands out from its place. */
function sizeOf(figure: Figure) {
  const known = sizes.get(figure);
  if (known) return known;
  const boxes = figure.parts.flatMap(({ box, hidden, animation }) =>
    box && !hidden && !animation ? [box] : [],
  );
  const size = {
    width: Math.max(...boxes.map(({ x, width }) => x + width)) - Math.min(...boxes.map(({ x }) => x)),
    height: Math.max(...boxes.map(({ y, height }) => y + height)),
  };
  sizes.set(figure, size);
  return size;
}
