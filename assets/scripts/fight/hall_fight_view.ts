import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { FightClientEvent, FightEventType } from "./fight_events";
import { DUELS, ROUND_FIGHTS } from "./fight_kinds";
import { createFightNode } from "./fight_layer";
import { FightMainLayer } from "./fight_main_layer";
import { GlobalData } from "./global_data";
import { HallBgView } from "./hall_bg_view";
import { preloadResultScreens } from "./result_screens";

const { EndReason, MainFieldType, DungeonTypeLamp, WestJourney, MountType, WorldBossType } = AppConst;

/** Rays and stars behind the victory text after a boss was defeated. */
const VICTORY_ANIMATION = "animation/celebration/burst";
const MAX_SPEED = 120;
/** Camera position in a duel, which centers both sides. */
const DUEL_CAMERA_X = 80;
/** Camera position against the world boss, where the hero stands further out, with the pets behind. */
const WORLD_BOSS_CAMERA_X = -30;
/** Distance that the hero can fall back before the camera follows. */
const MAX_LAG = 40;
/** Speed at which the camera follows a hero who is pushed back, as a share of its normal speed. */
const FOLLOW_BACK_RATE = 0.5;
/** Position of the message after a defeat: above the window that opens with it, without covering its text. */
const DEFEAT_MESSAGE_Y = 500;

/**
 * How the camera follows the hero. `dis` is the hero's maximum lead, `min` the speed of catching up (0:
 * immediately), and `rate` the speed of the ground, both as multiples of the hero's speed.
 */
interface CameraState {
  dis: number;
  min: number;
  rate: number;
  rush: boolean;
}

/** States of the camera, shared by all fights. Each fight sets the `dis` of `MOVE` and `RUSH`. */
const cameraStates = {
  IDLE: { dis: 0, min: 3, rate: 0, rush: false },
  MOVE: { dis: 60, min: 1, rate: 4, rush: false },
  RUSH: { dis: 100, min: 0, rate: 10, rush: true },
  UNLIMIT: { dis: 700, min: 0, rate: 10, rush: true },
} satisfies Record<string, CameraState>;

let followSpeed = MAX_SPEED;

/** Returns the camera position at the beginning of a fight. */
function getInitialCameraX(type: number | undefined) {
  if (type === WorldBossType) return WORLD_BOSS_CAMERA_X;
  return DUELS.includes(type) ? DUEL_CAMERA_X : 0;
}

/** The HUD above the fight, `FightTitleView`. */
interface TitleView {
  onBegin?(stage: FieldStateConfig, duration: number): void;
  onEnd?(type: number | undefined, won?: boolean, bossSkin?: number | ""): void;
  clearTitle?(): void;
}

/** The endless fight at the top of the hall. Follows the hero and leads from stage to stage. */
@component("HallFightView")
export class HallFightView extends BaseComponent {
  @ncg("bg_view") bgNode!: Node;
  @ncg("fight_main_layer") layerNode!: Node;
  @ncg("title_view") titleNode!: Node;
  @ncg("skill_view") skillNode!: Node;
  @ncg("boss_view") bossNode!: Node;
  @ncg("rush") rushNode!: Node;
  @ncg({ path: "victory", type: "Skeleton" }) victory!: Skeleton;
  @ncg("mask") maskNode!: Node;

  nCamera: Node | undefined = undefined;
  private bg!: HallBgView;
  private hero: Node | null = null;
  private _data: FieldStateConfig | undefined = undefined;
  private _state: CameraState = cameraStates.IDLE;
  private _timeScale = 1;
  private _paused = false;
  private _distance = 0;
  private _x = 0;
  private _isMove = false;
  private _curFightIsBoss = false;

  override onLoad() {
    super.onLoad();
    this.bg = this.bgNode.addChild(createFightNode("hall_bg_view")).addComponent(HallBgView);
    this.listen();
    this.state = cameraStates.IDLE;
    Notifier.trigger(FightEventType.Notice_stopMoveBg);
    this.callMethod(this.bossNode, "FightBossView", "init");
    this.maskNode.opacity = 255;
    // Add the fight's layer last: the fight begins as soon as the layer exists, and everything above has to
    // be listening by then.
    this.layerNode.addComponent(FightMainLayer);
  }

  setSceneCamera(node: Node) {
    this.nCamera = node;
  }

  override update(seconds: number) {
    if (!this.hero || this._paused) return;
    const state = this._state;
    const step = followSpeed * seconds * this._timeScale;
    const movedDistance = this.hero.x - this._x;
    this._x += movedDistance;
    this._distance += movedDistance;
    const behind = -this._distance - MAX_LAG;
    if (behind > 0) this.scrollBack(Math.min(behind, step * FOLLOW_BACK_RATE));
    if (!this._isMove) return;
    let scroll = step * state.rate;
    if (this._distance > state.dis) {
      const lead = this._distance - state.dis;
      const caught = state.min ? Math.min(lead, state.min * step) : lead;
      this.moveCamera(caught);
      this._distance -= caught;
      // Only stop following when the hero stands, because a helper may attack while the hero is still
      // walking.
      if (this._distance === 0 && movedDistance === 0 && !this._data?.AutoMove) this._isMove = false;
      scroll ||= caught;
      if (state.rush) this.rushNode.active = true;
    }
    if (scroll && GlobalData.FightCameraVisibility) Notifier.trigger(FightEventType.Notice_moveBgBy, scroll);
  }

  /** Follows a hero who is pushed back repeatedly and would otherwise leave the screen. */
  private scrollBack(offset: number) {
    this.moveCamera(-offset);
    this._distance += offset;
    if (GlobalData.FightCameraVisibility) Notifier.trigger(FightEventType.Notice_moveBgBy, -offset);
  }

  private set state(state: CameraState) {
    this._state = state;
    this.rushNode.active = state.rush;
  }

  private listen() {
    const { TimeScaleChange, BATTLE_SCENE_CAMERA } = GameEventType;
    Notifier.listen(TimeScaleChange, (scale) => (this._timeScale = Number(scale)), this);
    Notifier.listen(FightClientEvent.PauseStateChange, (paused) => (this._paused = paused), this);
    Notifier.listen(FightEventType.BEGIN, this.onBegin, this);
    Notifier.listen(FightEventType.END, this.onEnd, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onReportEnd, this);
    Notifier.listen(FightEventType.ADD_PLAYER, this.onAddPlayer, this);
    Notifier.listen(FightEventType.PLAYER_MOVE, this.onPlayerMove, this);
    Notifier.listen(FightEventType.PLAYER_MOVE_IN_FIGHT, this.onPlayerRush, this);
    Notifier.listen(FightEventType.PLAYER_NODE, (node) => (this.hero = node), this);
    Notifier.listen(FightEventType.SKILL_USED, this.onSkillUsed, this);
    Notifier.listen(BATTLE_SCENE_CAMERA, this.onCamera, this);
  }

  private onBegin(stage: FieldStateConfig, duration: number) {
    this._data = stage;
    preloadResultScreens(stage.Type);
    // Close advice about the main line, which may have opened after the switch to another fight.
    if (stage.Type !== MainFieldType) ViewFactory.closeWindow("fight_result_fail");
    this.skillNode.active = true;
    this.title?.onBegin?.(stage, duration);
    this._curFightIsBoss = stage.Type === MainFieldType && isBossStage(stage);
    // Load the animation now, so that it is ready when the boss falls.
    if (this._curFightIsBoss) this.victory.path = VICTORY_ANIMATION;
    Notifier.trigger(FightEventType.Notice_setBgSkin, stage.Map);
    cameraStates.MOVE.dis = stage.AutoMove ? 0 : 60;
    cameraStates.RUSH.dis = stage.AutoMove ? 0 : 100;
    // Don't follow the hero in these fights: all units are in position from the start, whatever the main line
    // was doing.
    if (this._curFightIsBoss || ROUND_FIGHTS.includes(stage.Type)) this.state = cameraStates.IDLE;
    Notifier.trigger(GameEventType.CHNAGE_LR_STATE, stage.Type === MainFieldType);
  }

  /**
   * Called when the hero enters a stage. If the hero is still running after a victory, moves the camera
   * along. If the camera was at rest or the fight was covered, moves it to its initial position.
   */
  private onAddPlayer(x: number, speed: number, fieldX = 0) {
    tweens.stopTag("cover", this.maskNode);
    if (this.maskNode.opacity > 0) this.cover(0, 0.3);
    if (this._state === cameraStates.RUSH) this.moveCamera(x - this._x);
    else if (this._state !== cameraStates.MOVE) this.resetCamera(fieldX);
    this._x = x;
    followSpeed = Math.min(MAX_SPEED, speed);
  }

  private onPlayerMove() {
    this._isMove = true;
    if (this._state === cameraStates.IDLE) this.state = cameraStates.MOVE;
  }

  private onPlayerRush() {
    this._isMove = true;
    this.state = cameraStates.RUSH;
    followSpeed = MAX_SPEED;
  }

  private onSkillUsed(team: number) {
    if (team !== 0) return;
    if (!this._data?.AutoMove) this.state = cameraStates.IDLE;
    this.rushNode.active = false;
  }

  private onEnd(
    reason: number,
    nextStage: FieldStateConfig | undefined,
    _heroSkin?: number,
    bossSkin?: number | "",
  ) {
    // Starting the first fight closes the previous field. Ignore that, because the field has shown nothing.
    if (!this._data) return;
    const isWon = reason === EndReason.Win;
    const isBossNext = nextStage?.Type === MainFieldType && !!bossSkin;
    this.title?.onEnd?.(nextStage?.Type, isWon, bossSkin);
    if (isBossNext) this.skillNode.active = false;
    if (isWon) {
      if (this._curFightIsBoss) this.celebrate();
      this.state = this._curFightIsBoss || isBossNext ? cameraStates.UNLIMIT : cameraStates.RUSH;
      this._isMove = !isBossNext;
    } else {
      if (reason === EndReason.Lose) {
        this.offerAdvice();
        GF.showTip("i18n_860", true, DEFEAT_MESSAGE_Y);
      }
      this.state = cameraStates.IDLE;
    }
    if (!isWon || this._curFightIsBoss || isBossNext) {
      this.cover(255, 1);
      this.title?.clearTitle?.();
    }
    Notifier.trigger(GameEventType.GAME_FIGHT_END, reason, this._data);
  }

  private onReportEnd(type: number | undefined) {
    if (type !== DungeonTypeLamp && type !== WestJourney && type !== MountType) return;
    this.title?.onEnd?.(type);
    this.title?.clearTitle?.();
  }

  private onCamera() {
    if (GlobalData.FightCameraVisibility && this.nCamera) this.bg.node.x = this.nCamera.x;
  }

  private celebrate() {
    const { victory } = this;
    Object.assign(victory.node, { active: true, opacity: 255, scale: 0 });
    tween(victory.node).to(0.28, { scale: 1 }, { easing: "backOut" }).start();
    victory.play("animation").onComplete = () => {
      tween(victory.node).to(0.14, { scale: 0.9, opacity: 0 }, { easing: "quadIn" }).hide().start();
    };
  }

  private cover(opacity: number, seconds: number) {
    tweens.stopTag("cover", this.maskNode);
    tween(this.maskNode).withTag("cover").to(seconds, { opacity }).start();
  }

  private moveCamera(distance: number) {
    if (!this.nCamera) return Log.e("[HallFightView]", "no node!");
    this.nCamera.x += distance;
    if (GlobalData.FightCameraVisibility) this.bg.node.x += distance;
  }

  private resetCamera(fieldX: number) {
    if (!this.nCamera) return;
    this.nCamera.x = getInitialCameraX(this._data?.Type) + fieldX;
    if (GlobalData.FightCameraVisibility) this.bg.node.x = this.nCamera.x;
    this._distance = 0;
  }

  /** Opens advice after a lost boss fight, but not too often, and never over something else. */
  private offerAdvice() {
    if (this._data?.Type !== MainFieldType || !this._curFightIsBoss) return;
    const lastTime = Number(core.Storage.getItem(Const.POP_RESULT_FAIL_TIME, 0));
    const now = ServerTime.getServerTime();
    const isBusy = ViewManager.existWindowAndView() || getFeature("GuideManager").isGuiding();
    const isLeaving = ViewFactory.isMoving || GameViewFactory.isMoving;
    if (now - lastTime <= TIME_ONE_HOUR_SEC * SystemInfo.failPopTime || isBusy || isLeaving) return;
    ViewFactory.popWindow("fight_result_fail");
    core.Storage.setItem(Const.POP_RESULT_FAIL_TIME, now);
  }

  private get title() {
    return this.titleNode.getComponent("FightTitleView") as TitleView | undefined;
  }

  private callMethod(node: Node, name: ComponentName, method: string) {
    (node.getComponent(name) as unknown as Record<string, (() => void) | undefined> | undefined)?.[
      method
    ]?.();
  }
}
