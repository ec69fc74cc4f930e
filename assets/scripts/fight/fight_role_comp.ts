import { component } from "#engine/component";
import type { EaseName } from "#engine/easing";
import type { Figure } from "#engine/figures/figure";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { FightClientEvent, FightEventType } from "./fight_events";
import { fightNode } from "./fight_layer";
import type { RoleUpdate } from "./fight_messages";
import { fightPace } from "./fight_pace";
import type { FightRoleModel } from "./fight_role_model";
import { roomOf, sizeOf } from "./figure_room";
import { RoleEvent } from "./role_events";
import { Standpoint } from "./standpoint";

/** Monsters are drawn looking to the left. */
const LOOKS_LEFT = /animation\/(monster|boss|building)\//;

/** Those who help from behind stand back, so that they hide nobody. */
const HELPER = { up: 62, scale: 0.62 };

/** So high everybody flies, however little room there is. */
const LEAST_HOP = 10;

const RUN = "run";
const STAND = "stand";
const WHITE = "#ffffff";
const HIT_TINT = "#ffd0c8";
/** A figure that covers so much of the picture only takes on the tint: all white, it would light up the whole fight. */
const GIANT = 64_000;
/** Seconds from one flinch to the next: under a hail of blows a giant would do nothing but flash. */
const CALM = 1.2;
/** Whoever is beaten looks it from the first moment on. */
const BEATEN_TINT = "#a89c94";

/** The figure of one role: it walks, strikes, flinches and falls as its model tells. */
@component("fight_role_comp")
export class FightRoleComp extends BaseComponent {
  role: FightRoleModel | undefined;
  private figure!: Skeleton;
  private body!: Node;
  private wing: Skeleton | undefined;
  /** The halves of the mount, behind the rider and before him. */
  private mounts: Skeleton[] = [];
  private isWalking = false;
  /** The picture's edge keeps it from getting on. */
  private isHeld = false;
  private lastX = 0;
  /** The fight rests: nobody gets anywhere, but everybody breathes. */
  private isPaused = false;
  private busyUntil = 0;
  /** Until then it takes blows without a sign. */
  private calmUntil = 0;
  private clock = 0;
  /** The drawing that the sizes below are taken from. */
  private drawing: Figure | undefined = undefined;
  /** 0 until the drawing is there. */
  width = 0;
  height = 0;
  private place!: Standpoint;
  /** The part of its size that fits below the sky. */
  private share = 1;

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
    for (const part of [this.figure, ...this.mounts]) part.paused = !seen;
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
    Notifier.listen(FightEventType.SKILL_USED, this.onSkillUsed, this);
  }

  setRole(role: FightRoleModel) {
    this.build();
    this.onPause(fightPace.paused);
    this.role = role;
    const { isAssistor } = role;
    this.node.y = role.y + (isAssistor ? HELPER.up : 0);
    this.node.name = String(role.id);
    const looksLeft = LOOKS_LEFT.test(role.spineRes);
    const scale = role.getSkinScale() * (isAssistor ? HELPER.scale : 1);
    this.body.setScale(scale * role.dir * (looksLeft ? -1 : 1), scale);
    this.body.setPosition(0, 0);
    this.figure.path = role.spineRes;
    this.figure.color = WHITE;
    this.isWalking = false;
    this.busyUntil = this.calmUntil = 0;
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
    notifier.listen(RoleEvent.RoleMountChange, this.onMount, this);
    this.drawing = undefined;
    this.width = this.height = 0;
    this.share = 1;
    this.place = new Standpoint(role);
    this.stand();
    this.measure();
  }

  /** The role has left; `done` once the figure has fallen. */
  leave(falls: boolean, done: () => void) {
    this.onPause(false);
    this.role?.notifier.ignoreScope(this);
    this.role = undefined;
    tweens.stopTarget(this);
    tweens.stopTarget(this.body);
    // Its fall is waited for, seen or not.
    this.seen = true;
    if (!falls) return done();
    tweens.stopTag("flash", this.figure);
    this.figure.color = BEATEN_TINT;
    this.figure.play("die").onComplete = done;
  }

  override update(seconds: number) {
    // Whoever falls has nothing else to do: the end of his last blow must not make him stand up.
    if (!this.role) return;
    this.clock += seconds;
    this.measure();
    this.place.update(seconds);
    this.stand();
    // Once the picture moves on, whoever stands at its edge walks with it.
    this.isHeld = this.place.isWaiting && this.node.x === this.lastX;
    this.lastX = this.node.x;
    if (this.busyUntil > 0 ? this.clock >= this.busyUntil : this.figure.animation !== this.pace) {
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
    this.fitBelowSky(this.role, height);
    this.width = width * Math.abs(this.body.scaleX);
    this.height = height * this.body.scaleY;
    this.figure.flashes = this.width * this.height < GIANT;
    this.place.measure(this.width);
    this.stand();
    this.role.notifier.trigger(RoleEvent.RoleCompLoaded);
  }

  private fitBelowSky(role: FightRoleModel, height: number) {
    // Starts from its own size and place: it may have been fitted before.
    this.node.y += this.lowered;
    const scaleX = this.body.scaleX / this.share;
    const scaleY = this.body.scaleY / this.share;
    const seat = role.mountSpineRes?.offsetY ?? 0;
    this.share = Math.min(1, roomOf(role) / (seat + height * scaleY));
    this.body.setScale(scaleX * this.share, scaleY * this.share);
    this.node.y -= this.lowered;
  }

  /** How high above the ground it sits. */
  get seat() {
    return (this.role?.mountSpineRes?.offsetY ?? 0) * this.share;
  }

  /** A smaller rider sits lower, so that his mount stays on the ground. */
  private get lowered() {
    return (this.role?.mountSpineRes?.offsetY ?? 0) * (1 - this.share);
  }

  get x() {
    return this.place.x;
  }

  set x(x: number) {
    this.place.x = x;
    this.stand();
  }

  /** Goes as far as somebody else, and as he does. */
  follow(leader: FightRoleComp, way: number) {
    this.walk(leader.isWalking);
    if (way !== 0) this.x += way;
  }

  private stand() {
    this.node.x = this.place.seenX;
  }

  private onSkillUsed(team: number) {
    if (team !== this.role?.teamId) this.place.comeIn();
  }

  private onPause(paused: boolean) {
    if (!this.body || paused === this.isPaused) return;
    this.isPaused = paused;
    for (const part of [this, this.body]) tweens.hold(part, paused);
    if (this.role && this.busyUntil === 0) this.rest();
  }

  private get pace() {
    return this.isWalking && !this.isPaused && !this.isHeld ? RUN : STAND;
  }

  private rest() {
    this.figure.play(this.pace, { loop: true });
    for (const mount of this.mounts)
      if (mount.path && mount.animation !== this.pace) mount.play(this.pace, { loop: true });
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
    if (x !== undefined) {
      tweens.stopTag("walk", this);
      this.x = x;
    }
    // Whoever mounts on his way walks on.
    if (y !== undefined) this.node.y = y - this.lowered;
  }

  private onMove({ x, time }: { x: number; time: number }) {
    this.walk(true);
    this.moveTo(x, time)
      .call(() => this.walk(false))
      .start();
  }

  private onStop({ x }: { x: number }) {
    this.walk(false);
    this.moveTo(x, 0.1).start();
  }

  private onSkill({ type }: { type: string }) {
    if (type === "attack") this.act("attack");
  }

  private onHitted() {
    this.place.comeIn();
    if (this.clock < this.calmUntil) return;
    this.calmUntil = this.clock + CALM;
    // A blow under way is not interrupted: it would never be seen.
    if (this.busyUntil === 0 && !this.isWalking) this.act("hitted");
    tweens.stopTag("flash", this.figure);
    this.figure.color = HIT_TINT;
    tween(this.figure).withTag("flash").delay(0.08).set({ color: WHITE }).start();
  }

  private onFly({ height = 0, time = 0 }: RoleUpdate) {
    tweens.stopTag("fly", this.body);
    const up = Math.min(0.2, time / 3);
    // Whoever ends below the sky stays there: his head would be behind his own bar.
    const room = this.role ? roomOf(this.role) - this.seat - this.height : 0;
    const y = Math.min(height, Math.max(LEAST_HOP, room));
    tween(this.body)
      .withTag("fly")
      .to(up, { y }, { easing: "quadOut" })
      .delay(Math.max(0, time - 2 * up))
      .to(up, { y: 0 }, { easing: "quadIn" })
      .start();
  }

  private onBack({ distance = 0, time = 0 }: RoleUpdate) {
    this.moveTo(this.x + distance, time, "quadOut").start();
  }

  private moveTo(x: number, seconds: number, easing?: EaseName) {
    tweens.stopTag("walk", this);
    return tween<FightRoleComp>(this).withTag("walk").to(seconds, { x }, { easing });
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

  private onMount() {
    this.showMount();
    // On another mount there is more or less room for its rider.
    this.drawing = undefined;
    this.measure();
  }

  private showMount() {
    const { front = "", back = "", offsetY = 0 } = this.role?.mountSpineRes ?? {};
    // Wings hang behind all else, whichever came first.
    if (front && this.mounts.length === 0)
      this.mounts = [this.ornament("mount_back", this.wing ? 1 : 0), this.ornament("mount_front")];
    for (const [half, path] of [back, front].entries()) {
      const mount = this.mounts[half];
      if (!mount) return;
      mount.path = path;
      mount.node.active = path !== "";
      mount.node.setPosition(0, -offsetY);
      if (path) mount.play(this.pace, { loop: true });
    }
  }

  private ornament(name: string, index?: number) {
    const node = fightNode(name);
    this.body.addChild(node, index);
    return node.addComponent(Skeleton);
  }
}
