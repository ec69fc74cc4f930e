import { component } from "#engine/component";
import type { EaseName } from "#engine/easing";
import type { Figure } from "#engine/figures/figure";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { AppConst } from "#scripts/protocol/app_const";
import { currentFight } from "./current_fight";
import { FightClientEvent, FightEventType } from "./fight_events";
import { DUELS } from "./fight_field_player";
import { fightNode, rightEdge } from "./fight_layer";
import type { RoleUpdate } from "./fight_messages";
import { fightPace } from "./fight_pace";
import type { FightRoleModel } from "./fight_role_model";
import { RoleEvent } from "./role_events";

const { MainFieldType, DungeonTypeCoin, DungeonTypeLamp, MonsterType } = AppConst;
const { DungeonTypeBossRush, DungeonTypeRemains, GuildBossType, MountType, WorldBossType } = AppConst;

/** Monsters are drawn looking to the left. */
const LOOKS_LEFT = /animation\/(monster|boss|building)\//;

/** Those who help from behind stand back, so that they hide nobody. */
const HELPER = { up: 62, scale: 0.62 };

/** In the main line everybody ends below what stands in the sky, also on a mount. Nobody else is as tall as a boss. */
const HEADROOM = 207;
const BESIDE_BOSS = 175;
/** Elsewhere bosses look out from below the bar, the long one of the lamp or that of their fight. */
const BELOW_BAR: Readonly<Record<number, number>> = {
  [DungeonTypeLamp]: 262,
  [DungeonTypeBossRush]: 195,
  [DungeonTypeRemains]: 195,
  [MountType]: 286,
  [GuildBossType]: 220,
  [WorldBossType]: 340,
};

/** The world boss looks past the sum of his damage; who fights him stands below it. */
const BELOW_DAMAGE = 250;
/** In a duel nobody flies up behind the names and their health. */
const BELOW_NAMES = 345;

/** So high everybody flies, however little room there is. */
const LEAST_HOP = 10;

/** A gloop's width. */
const GLOOP = 136;
/** So wide a figure fills all that is left beside a gloop. */
const WIDEST = 460;
/** In a duel everybody of the other side stands as much further away: helpers stay with whom they help. */
const DUEL_DISTANCE = 140;

/** An opponent of whom the field has this share in the picture is wholly there. */
const ENOUGH = 0.25;
/** Pixels a second at which others come in as soon as they may be struck. */
const HURRY = 700;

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
  /** Where the field has it. */
  private _x = 0;
  /** How much further from the hero it stands than the field says, so that both can be seen. */
  private distance = 0;
  /** Stands further in than the field says, so that it can be seen. */
  private isOpponent = false;
  /** So much of its width may be outside the picture. */
  private mostHidden = 0;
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
    this.width = this.height = this.distance = 0;
    this.share = 1;
    const isTarget = currentFight.type === DungeonTypeCoin || role.getMonsterType() === MonsterType.Boss;
    this.isOpponent = role.isEnmy();
    // These stay in the picture, wherever their fight begins and however far they are beaten back.
    this.mostHidden = isTarget ? 0 : Number.POSITIVE_INFINITY;
    this.x = role.x;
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
    this.clock += seconds;
    this.measure();
    if (Number.isFinite(this.mostHidden)) this.mostHidden = Math.max(0, this.mostHidden - HURRY * seconds);
    if (this.isOpponent) this.stand();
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
    this.fitBelowSky(this.role, height);
    this.width = width * Math.abs(this.body.scaleX);
    this.height = height * this.body.scaleY;
    this.figure.flashes = this.width * this.height < GIANT;
    this.keepDistance(this.role);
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

  /**
   * In the field both sides stand belly to belly. The larger one needs room for half of its width between them, as long
   * as the picture has it: a giant would end up outside.
   */
  private keepDistance({ isActor }: FightRoleModel) {
    const isOpponent = this.role?.isEnmy() && !isActor;
    const room = Math.max(0, Math.min(this.width - GLOOP, WIDEST - this.width));
    const distance = DUELS.includes(currentFight.type) ? DUEL_DISTANCE : (this.width + room) / 2;
    this.distance = isOpponent ? distance : 0;
    this.stand();
  }

  get x() {
    return this._x;
  }

  set x(x: number) {
    this._x = x;
    this.stand();
  }

  /** Weapons reach further than the picture, and most opponents fall where it ends: they come in sooner than the field says. */
  private stand() {
    const x = this._x + this.distance;
    const innermost = rightEdge() - this.width / 2;
    this.node.x = this.isOpponent && x > innermost ? innermost + this.hidden(x - innermost) : x;
  }

  /** Weapons reach further than the picture: whoever may be struck comes in, so that the player sees him. */
  private onSkillUsed(team: number) {
    if (team !== this.role?.teamId) this.mostHidden = Math.min(this.mostHidden, this.width);
  }

  /** How much of a figure is outside when the field has so much of it there. */
  private hidden(outside: number) {
    const entered = (this.width - outside) / ENOUGH;
    return Math.min(outside, this.mostHidden, Math.max(0, this.width - entered));
  }

  private onPause(paused: boolean) {
    if (!this.body || paused === this.isPaused) return;
    this.isPaused = paused;
    for (const part of [this, this.body]) tweens.hold(part, paused);
    if (this.role && this.busyUntil === 0) this.rest();
  }

  private get pace() {
    return this.isWalking && !this.isPaused ? RUN : STAND;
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
    if (front && this.mounts.length === 0)
      this.mounts = [this.ornament("mount_back", 0), this.ornament("mount_front")];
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

/** How high a figure may stand. */
function roomOf(role: FightRoleModel) {
  if (role.isAssistor) return Number.POSITIVE_INFINITY;
  if (DUELS.includes(currentFight.type)) return BELOW_NAMES;
  if (currentFight.type === WorldBossType && !role.isEnmy()) return BELOW_DAMAGE;
  if (currentFight.type !== MainFieldType)
    return BELOW_BAR[currentFight.type ?? 0] ?? Number.POSITIVE_INFINITY;
  return role.isMonster() && role.getMonsterType() !== MonsterType.Boss ? BESIDE_BOSS : HEADROOM;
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
