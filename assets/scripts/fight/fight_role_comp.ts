import { component } from "#engine/component";
import type { EaseName } from "#engine/easing";
import type { Figure } from "#engine/figures/figure";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { FightClientEvent, FightEventType } from "./fight_events";
import { createFightNode } from "./fight_layer";
import type { RoleUpdate } from "./fight_messages";
import { fightPace } from "./fight_pace";
import type { FightRoleModel } from "./fight_role_model";
import { getFigureSize, getMaxHeight } from "./figure_size";
import { RoleEvent } from "./role_events";
import { ScreenPosition } from "./screen_position";

/** Paths of monsters, which are drawn facing left. */
const LEFT_FACING = /animation\/(monster|boss|building)\//;

/** Helpers stand further back and are smaller, so that they don't hide others. */
const HELPER_OFFSET = { up: 62, scale: 0.62 };

/** Minimum height of a jump, even without enough space above the figure. */
const MIN_JUMP_HEIGHT = 10;

const RUN_ANIMATION = "run";
const STAND_ANIMATION = "stand";
const WHITE = "#ffffff";
const HIT_TINT = "#ffd0c8";
/**
 * Figures with at least this area in pixels are only tinted by hits. A white flash would light up the whole
 * fight.
 */
const MIN_TINT_AREA = 64_000;
/** Minimum seconds between two flinches. Otherwise a giant would flash all the time under constant attack. */
const MIN_FLINCH_SECONDS = 1.2;
/** Tint of a defeated figure, from the moment it begins to fall. */
const DEFEATED_TINT = "#a89c94";

/** Figure of a role. It walks, attacks, flinches and falls as its model says. */
@component("fight_role_comp")
export class FightRoleComp extends BaseComponent {
  role: FightRoleModel | undefined;
  private figure!: Skeleton;
  private body!: Node;
  private wing: Skeleton | undefined;
  /** Halves of the mount, behind the rider and in front. */
  private mounts: Skeleton[] = [];
  private isWalking = false;
  /** Whether the edge of the screen stops the figure. */
  private isStoppedAtEdge = false;
  private lastX = 0;
  /** Whether the fight is paused. Figures then don't move, but their idle animation continues. */
  private isPaused = false;
  private busyUntil = 0;
  /** Until this time, the figure doesn't react to hits. */
  private ignoresHitsUntil = 0;
  private clock = 0;
  /** Drawing for which `width` and `height` were calculated. */
  private measuredFigure: Figure | undefined = undefined;
  /** 0 until the drawing has loaded. */
  width = 0;
  height = 0;
  private screenPosition!: ScreenPosition;
  /** Scale at which the figure isn't higher than the available space, at most 1. */
  private fitScale = 1;

  /** Path of the drawing that the figure shows, or showed last. */
  get path() {
    return this.figure?.path ?? "";
  }

  get data() {
    return this.role;
  }

  get isActiveState() {
    return this.role !== undefined;
  }

  /** Pauses the animation of a figure that isn't visible. */
  set isVisible(isVisible: boolean) {
    for (const part of [this.figure, ...this.mounts]) part.paused = !isVisible;
  }

  /** Creates the parts only once, because the node is reused for many roles. */
  private createParts() {
    if (this.body) return;
    this.body = this.node.addChild(createFightNode("body"));
    const node = this.body.addChild(createFightNode("figure"));
    this.figure = node.addComponent(Skeleton);
  }

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightClientEvent.PauseStateChange, this.onPause, this);
    Notifier.listen(FightEventType.SKILL_USED, this.onSkillUsed, this);
  }

  setRole(role: FightRoleModel) {
    this.createParts();
    this.onPause(fightPace.isPaused);
    this.role = role;
    const { isAssistor } = role;
    this.node.y = role.y + (isAssistor ? HELPER_OFFSET.up : 0);
    this.node.name = String(role.id);
    const looksLeft = LEFT_FACING.test(role.spineRes);
    const scale = role.getSkinScale() * (isAssistor ? HELPER_OFFSET.scale : 1);
    this.body.setScale(scale * role.dir * (looksLeft ? -1 : 1), scale);
    this.body.setPosition(0, 0);
    this.figure.path = role.spineRes;
    this.figure.color = WHITE;
    this.isWalking = false;
    this.busyUntil = this.ignoresHitsUntil = 0;
    this.playPaceAnimation();
    this.showWing();
    this.showMount();
    const { notifier } = role;
    notifier.listen(RoleEvent.RolePox, this.onPositionChanged, this);
    notifier.listen(RoleEvent.RoleMove, this.onMove, this);
    notifier.listen(RoleEvent.RoleStopMove, this.onStop, this);
    notifier.listen(RoleEvent.RoleSkill, this.onSkill, this);
    notifier.listen(RoleEvent.RoleHitted, this.onHitted, this);
    notifier.listen(RoleEvent.RoleFly, this.onFly, this);
    notifier.listen(RoleEvent.RoleBack, this.onBack, this);
    notifier.listen(RoleEvent.RoleTrans, this.onTransform, this);
    notifier.listen(RoleEvent.RoleWingChange, this.showWing, this);
    notifier.listen(RoleEvent.RoleMountChange, this.onMount, this);
    this.measuredFigure = undefined;
    this.width = this.height = 0;
    this.fitScale = 1;
    this.screenPosition = new ScreenPosition(role);
    this.applyPosition();
    this.measure();
  }

  /**
   * Called when the role has left. Calls `done` once the figure has fallen, or immediately if it doesn't
   * fall.
   */
  leave(falls: boolean, done: () => void) {
    this.onPause(false);
    this.role?.notifier.ignoreScope(this);
    this.role = undefined;
    tweens.stopTarget(this);
    tweens.stopTarget(this.body);
    // Animate the fall even if the figure isn't visible, because its end is needed.
    this.isVisible = true;
    if (!falls) return done();
    tweens.stopTag("flash", this.figure);
    this.figure.color = DEFEATED_TINT;
    this.figure.play("die").onComplete = done;
  }

  override update(seconds: number) {
    // A falling figure does nothing else. Otherwise the end of its last attack would make it stand up.
    if (!this.role) return;
    this.clock += seconds;
    this.measure();
    this.screenPosition.update(seconds);
    this.applyPosition();
    // A figure that was stopped at the edge of the view walks on as soon as the view moves.
    this.isStoppedAtEdge = this.screenPosition.isWaiting && this.node.x === this.lastX;
    this.lastX = this.node.x;
    if (this.busyUntil > 0 ? this.clock >= this.busyUntil : this.figure.animation !== this.paceAnimation) {
      this.busyUntil = 0;
      this.playPaceAnimation();
    }
  }

  /** Calculates the figure's size once its drawing has loaded, and notifies the bars that depend on it. */
  private measure() {
    const { data } = this.figure;
    if (!data || data === this.measuredFigure || !this.role) return;
    this.measuredFigure = data;
    const { width, height } = getFigureSize(data);
    this.fitBelowSky(this.role, height);
    this.width = width * Math.abs(this.body.scaleX);
    this.height = height * this.body.scaleY;
    this.figure.flashes = this.width * this.height < MIN_TINT_AREA;
    this.screenPosition.setFigureWidth(this.width);
    this.applyPosition();
    this.role.notifier.trigger(RoleEvent.RoleCompLoaded);
  }

  private fitBelowSky(role: FightRoleModel, height: number) {
    // Start from the original size and position, because the figure may have been scaled before.
    this.node.y += this.loweredBy;
    const scaleX = this.body.scaleX / this.fitScale;
    const scaleY = this.body.scaleY / this.fitScale;
    const seat = role.mountSpineRes?.offsetY ?? 0;
    this.fitScale = Math.min(1, getMaxHeight(role) / (seat + height * scaleY));
    this.body.setScale(scaleX * this.fitScale, scaleY * this.fitScale);
    this.node.y -= this.loweredBy;
  }

  /** Height of the rider above the ground. */
  get seatHeight() {
    return (this.role?.mountSpineRes?.offsetY ?? 0) * this.fitScale;
  }

  /**
   * Distance by which a rider is lowered when the figure is scaled down, so that the mount stays on the
   * ground.
   */
  private get loweredBy() {
    return (this.role?.mountSpineRes?.offsetY ?? 0) * (1 - this.fitScale);
  }

  get x() {
    return this.screenPosition.x;
  }

  set x(x: number) {
    this.screenPosition.x = x;
    this.applyPosition();
  }

  /** Moves by the same distance as another figure, with the same animation. */
  follow(leader: FightRoleComp, offset: number) {
    this.setWalking(leader.isWalking);
    if (offset !== 0) this.x += offset;
  }

  private applyPosition() {
    this.node.x = this.screenPosition.screenX;
  }

  private onSkillUsed(team: number) {
    if (team !== this.role?.teamId) this.screenPosition.enterScreen();
  }

  private onPause(paused: boolean) {
    if (!this.body || paused === this.isPaused) return;
    this.isPaused = paused;
    for (const part of [this, this.body]) tweens.setPaused(part, paused);
    if (this.role && this.busyUntil === 0) this.playPaceAnimation();
  }

  private get paceAnimation() {
    return this.isWalking && !this.isPaused && !this.isStoppedAtEdge ? RUN_ANIMATION : STAND_ANIMATION;
  }

  private playPaceAnimation() {
    this.figure.play(this.paceAnimation, { loop: true });
    for (const mount of this.mounts)
      if (mount.path && mount.animation !== this.paceAnimation)
        mount.play(this.paceAnimation, { loop: true });
  }

  /** Plays an animation once, then returns to running or standing. */
  private playOnce(name: string) {
    const playing = this.figure.play(name);
    this.busyUntil = this.clock + playing.motion.seconds;
  }

  private setWalking(on: boolean) {
    if (on === this.isWalking) return;
    this.isWalking = on;
    if (this.busyUntil === 0) this.playPaceAnimation();
  }

  private onPositionChanged({ x, y }: { x?: number; y?: number }) {
    if (x !== undefined) {
      tweens.stopTag("walk", this);
      this.x = x;
    }
    // Only change the height, so that a figure that mounts while walking keeps walking.
    if (y !== undefined) this.node.y = y - this.loweredBy;
  }

  private onMove({ x, time }: { x: number; time: number }) {
    this.setWalking(true);
    this.moveTo(x, time)
      .call(() => this.setWalking(false))
      .start();
  }

  private onStop({ x }: { x: number }) {
    this.setWalking(false);
    this.moveTo(x, 0.1).start();
  }

  private onSkill({ type }: { type: string }) {
    if (type === "attack") this.playOnce("attack");
  }

  private onHitted() {
    this.screenPosition.enterScreen();
    if (this.clock < this.ignoresHitsUntil) return;
    this.ignoresHitsUntil = this.clock + MIN_FLINCH_SECONDS;
    // Don't interrupt an attack, otherwise it would never be visible.
    if (this.busyUntil === 0 && !this.isWalking) this.playOnce("hitted");
    tweens.stopTag("flash", this.figure);
    this.figure.color = HIT_TINT;
    tween(this.figure).withTag("flash").delay(0.08).set({ color: WHITE }).start();
  }

  private onFly({ height = 0, time = 0 }: RoleUpdate) {
    tweens.stopTag("fly", this.body);
    const riseSeconds = Math.min(0.2, time / 3);
    // Limit the height to the space below the sky, otherwise the head would be behind its own health bar.
    const room = this.role ? getMaxHeight(this.role) - this.seatHeight - this.height : 0;
    const y = Math.min(height, Math.max(MIN_JUMP_HEIGHT, room));
    tween(this.body)
      .withTag("fly")
      .to(riseSeconds, { y }, { easing: "quadOut" })
      .delay(Math.max(0, time - 2 * riseSeconds))
      .to(riseSeconds, { y: 0 }, { easing: "quadIn" })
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
    if (path && !this.wing) this.wing = this.addOrnament("wing", 0);
    if (!this.wing) return;
    const [x, y] = this.role?.wingOffset ?? [0, 0];
    this.wing.node.setPosition(x, y);
    this.wing.path = path;
    this.wing.node.active = path !== "";
    if (path) this.wing.play(STAND_ANIMATION, { loop: true });
  }

  private onMount() {
    this.showMount();
    // Measure again, because another mount leaves more or less space for its rider.
    this.measuredFigure = undefined;
    this.measure();
  }

  private showMount() {
    const { front = "", back = "", offsetY = 0 } = this.role?.mountSpineRes ?? {};
    // Put the mount in front of the wings, in whatever order the parts are added.
    if (front && this.mounts.length === 0)
      this.mounts = [this.addOrnament("mount_back", this.wing ? 1 : 0), this.addOrnament("mount_front")];
    for (const [half, path] of [back, front].entries()) {
      const mount = this.mounts[half];
      if (!mount) return;
      mount.path = path;
      mount.node.active = path !== "";
      mount.node.setPosition(0, -offsetY);
      if (path) mount.play(this.paceAnimation, { loop: true });
    }
  }

  private addOrnament(name: string, index?: number) {
    const node = createFightNode(name);
    this.body.addChild(node, index);
    return node.addComponent(Skeleton);
  }
}
