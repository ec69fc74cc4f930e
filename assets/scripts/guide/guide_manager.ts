import { arrivals } from "#engine/arrivals";
import { clock } from "#engine/clock";
import { curtain } from "#engine/curtain";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { UIEvents } from "#scripts/client_core/events/event";
import { bus } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { answers } from "#scripts/global/facts/answers";
import "#scripts/client_core/screens/ui_events";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GuideFinishEvent, type GuideRow } from "#scripts/commons/guide/guide_def";
import { isCovered } from "#scripts/commons/guide/guide_focus";
import { GuideUtils } from "#scripts/commons/guide/guide_utils";
import { FightEventType } from "#scripts/fight/fight_events";
import { fightPlayers } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameEventType } from "#scripts/global/facts/game_event";
import { inTurn, isReserved, mustWait, reserve } from "#scripts/global/windows/turns";
import { AppConst } from "#scripts/protocol/app_const";
import { bossAdvice } from "./boss_advice";
import { guideBlock } from "./guide_actions";
import type { GuideBlockInputView } from "./guide_block_input_view";
import { GuideCondHandler } from "./guide_cond_handler";
import { GuideEntity } from "./guide_entity";
import { GuideTargetHandler } from "./guide_target_handler";
import type { GuideView } from "./guide_view";

/** Hints on the first two properties, each with the row that lists the stages at which it comes. */
const HINTS = [
  { id: -1, stages: 8000001 },
  { id: -2, stages: 8000002 },
];
/** It stops the fight, which must not run on while the guide's pictures load. */
const FIRST_STEP = 10010;
const RETRIES = 3;
const RETRY_PAUSE = 1;
/** Seconds in which the next step of a lesson may follow. */
const NEXT_STEP = 5;

/** Leads a new player through the game: finds the step that is due, shows it, and moves on when it is done. */
export const GuideManager = {
  /** The first attack of the first fight has been seen. */
  guideTriggered: false,
  current: undefined as GuideEntity | undefined,
  view: undefined as GuideView | undefined,
  blockView: undefined as GuideBlockInputView | undefined,
  isViewLoading: false,
  retries: new Map<number, number>(),
  lastFightType: undefined as number | null | undefined,

  init() {
    const tryNext = () => GuideManager.tryGuide();
    Notifier.listen(GameEventType.GUIDE_TRY_START, tryNext, GuideManager);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, tryNext, GuideManager);
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, GuideManager.onViewHidden, GuideManager);
    Notifier.listen(UIEvents.VIEW_LOAD_FAILED, GuideManager.onLoadFailed, GuideManager);
    Notifier.listen(GameEventType.MINE_FINISH_DIG, tryNext, GuideManager);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, GuideManager.onProgress, GuideManager);
    Notifier.listen(FightEventType.BEGIN, GuideManager.onFightBegin, GuideManager);
    bossAdvice.init();
  },

  isOpen() {
    return Boolean(SystemInfo.guideOpen);
  },

  // What screens register

  registerTargetHandler(...[type, getter, owner]: Parameters<typeof GuideTargetHandler.register>) {
    if (GuideManager.isOpen()) GuideTargetHandler.register(type, getter, owner);
  },

  registerCondHandler(...[name, check, owner]: Parameters<typeof GuideCondHandler.registerCondHandler>) {
    if (GuideManager.isOpen()) GuideCondHandler.registerCondHandler(name, check, owner);
  },

  // When a step begins

  /** Starts the step that is due, or the one named, unless something stands in its way. */
  tryGuide(id?: number) {
    if (!GuideManager.isOpen() || !ConfigLoad.GuideData) return;
    GuideUtils.logGuide("try guide");
    if (GuideManager.current) return GuideManager.lookAfter(GuideManager.current);
    if (clock.now() < guideBlock.until) return GuideUtils.logGuide("in block time");
    guideBlock.until = 0;
    const row = id === undefined ? nextRow() : rowOf(id);
    if (!row) return GuideManager.hideBlock();
    const entity = new GuideEntity(row);
    const obstacle = obstacleTo(entity);
    if (obstacle === "target") return GuideManager.waitForTarget(entity);
    GuideManager.hideBlock();
    if (!obstacle) return GuideManager.start(entity);
    GuideUtils.logGuide("waits for", obstacle, row.ID);
    // A condition that comes true and a window that closes call the next attempt by themselves.
    if (obstacle === "turn") inTurn(speakerOf(entity), GuideManager.retry);
  },

  /** Starts a step at once, in place of one that only points at something. */
  insist(id: number) {
    const row = rowOf(id);
    const { current } = GuideManager;
    if (!row || current?.id === id || current?.isForced() || !GuideCondHandler.canStart(row)) return;
    if (current) GuideManager.interruptGuide();
    GuideManager.tryGuide(id);
  },

  /** A list may still be filling, or a page sliding in. */
  waitForTarget(entity: GuideEntity) {
    const left = GuideManager.retries.get(entity.id) ?? RETRIES;
    GuideUtils.logGuide("check target failed", entity.id);
    if (left <= 0) {
      GuideManager.hideBlock();
      // On a slow line its part of the screen comes late.
      if (!arrivals.isWhole(game.scene)) scheduler.once(GuideManager, GuideManager.retry, RETRY_PAUSE);
      return;
    }
    if (SystemInfo.guideBlockInputOpen && entity.isForced())
      GuideManager.blockView?.showGuideBlockInput(entity);
    GuideManager.retries.set(entity.id, left - 1);
    GuideUtils.logGuide("retry", entity.id);
    scheduler.once(GuideManager, GuideManager.retry, RETRY_PAUSE);
  },

  /** Once a step has begun, it would take that from under the finger whose tap has just opened a window. */
  retry() {
    if (!GuideManager.current) GuideManager.tryGuide();
  },

  // While it runs

  start(entity: GuideEntity) {
    GuideUtils.logGuide("check success start guide", entity.id);
    GuideManager.current = entity;
    const layer = GuideUtils.getCanvasChild(entity.isForced() ? "guide_force" : "guide_main");
    if (!layer) return GuideManager.interruptGuide();
    if (GuideManager.view?.isValid) {
      entity.onStart();
      GuideManager.view.node.moveTo(layer, SystemInfo.guideBlockInputOpen ? 0 : undefined);
      return GuideManager.show(GuideManager.view);
    }
    const startsFight = SystemInfo.firstGuideTriggerInFight && entity.id === FIRST_STEP;
    if (startsFight) entity.onStart();
    GuideManager.loadView(layer, startsFight ? entity : undefined);
  },

  /** The view loads once; whatever step is due by then is the one that it shows. */
  loadView(layer: Node, started?: GuideEntity) {
    if (GuideManager.isViewLoading) return;
    GuideManager.isViewLoading = true;
    const onLoaded = (node: Node) => {
      GuideManager.isViewLoading = false;
      const view = node.getComponent<GuideView>("guide_view") as GuideView;
      GuideManager.view = view;
      const entity = GuideManager.current;
      if (!entity) return view.hideGuide();
      // The player may have gone on by himself: a hand on the tab of an open page would lead out of it.
      if (entity.canAutoFinish() || !GuideCondHandler.canStart(entity.row)) {
        GuideManager.interruptGuide();
        return GuideManager.tryGuide();
      }
      if (entity !== started) entity.onStart();
      const wanted = GuideUtils.getCanvasChild(entity.isForced() ? "guide_force" : "guide_main");
      if (wanted && wanted !== node.parent) node.moveTo(wanted);
      GuideManager.show(view);
    };
    // Without a view nobody could do what the step waits for.
    const onFailed = () => {
      GuideManager.isViewLoading = false;
      GuideManager.interruptGuide();
    };
    UIUtils.addView("guide_view", layer, undefined, onLoaded, onFailed);
    if (!SystemInfo.guideBlockInputOpen || GuideManager.blockView?.isValid) return;
    const forced = GuideUtils.getCanvasChild("guide_force") ?? layer;
    UIUtils.addView("guide_block_input_view", forced, undefined, (node) => {
      GuideManager.blockView = node.getComponent<GuideBlockInputView>("guide_block_input_view");
      GuideManager.hideBlock();
    });
  },

  show(view: GuideView) {
    const entity = GuideManager.current;
    if (!entity) return;
    view.startGuide(entity);
    // The view gives up a step that it cannot draw.
    if (GuideManager.current !== entity) return;
    if (entity.isFinishImmediately()) return GuideManager.finishGuide();
    if (entity.isFinishByTime())
      scheduler.schedule(GuideManager, GuideManager.tick, { interval: 1, delay: 1 });
  },

  /** The step that runs may be done by now, or in the way of something. */
  lookAfter(entity: GuideEntity) {
    GuideUtils.logGuide("in guide");
    if (entity.canAutoFinish()) GuideManager.finishGuide();
    // Not by the window that the wanted touch has just opened.
    else if (entity.isCovered() && !GuideManager.view?.maskStyle.isTouched) GuideManager.interruptGuide();
    else if (holdsUpLesson(entity)) {
      GuideManager.interruptGuide();
      GuideManager.tryGuide();
    }
  },

  tick() {
    GuideUtils.logGuide("time-tick");
    GuideManager.sendFinishEvent(GuideFinishEvent.time_tick);
  },

  sendFinishEvent(event: string) {
    if (!GuideManager.isOpen()) return;
    GuideUtils.logGuide("send finish event", event);
    const entity = GuideManager.current;
    if (!entity) return GuideManager.tryGuide();
    entity.onReceiveFinishEvent(event);
    if (entity.isFinishCondComplete()) return GuideManager.finishGuide();
    if (!entity.canAutoFinish()) return;
    GuideUtils.logGuide("auto finish on end");
    GuideManager.finishGuide();
  },

  finishGuide() {
    const entity = GuideManager.current;
    if (!GuideManager.isOpen() || !entity) return;
    entity.onFinish();
    if (entity.id > 0) GuideUtils.logGuide("finish", finishUpTo(entity.id));
    const isLast = entity.row.server_guide_id > 0 || !entity.leadsOn();
    reserve("lesson", isLast ? 0 : NEXT_STEP);
    GuideManager.clear();
    GuideManager.tryGuide();
  },

  /** Its time will come again. */
  interruptGuide() {
    GuideUtils.logGuide("interrupt", GuideManager.current?.id ?? "no guide");
    if (GuideManager.current) scheduler.once(GuideManager, GuideManager.goOnIfDone, RETRY_PAUSE);
    // A fight that the step has stopped must not stand still for good.
    if (GuideManager.current?.row.startActions?.some(({ type }) => type === "pause_fight"))
      GuideManager.current.onFinish();
    GuideManager.clear();
  },

  /** A window may close with the very tap that its step waited for, and then nothing else calls the next one. */
  goOnIfDone() {
    if (GuideManager.canAutoFinish(GameDataGuide.getNextGuideId())) GuideManager.retry();
  },

  skipGudie() {
    const entity = GuideManager.current;
    entity?.onFinish();
    GuideManager.clear();
    GameDataGuide.skipGuide();
  },

  clear() {
    GuideManager.current = undefined;
    scheduler.unschedule(GuideManager, GuideManager.tick);
    GuideManager.view?.hideGuide();
  },

  hideBlock() {
    GuideManager.blockView?.hideGuideBlockInput();
  },

  // What others ask

  canAutoFinish(id: number) {
    const row = rowOf(id);
    return row !== undefined && GuideCondHandler.isDone(row);
  },

  isForceGuiding() {
    return GuideManager.current?.isForced() ?? false;
  },

  /** A lesson goes on while the page of its next step opens. */
  isTeaching() {
    return Boolean(GuideManager.current?.leadsOn()) || isReserved("lesson");
  },

  isGuiding() {
    return SystemInfo.popWindowcheckForceGuilding
      ? GuideManager.isForceGuiding()
      : GuideManager.current !== undefined;
  },

  /** Milliseconds of the device's clock before which no step starts. */
  setBlockTime(time = 0) {
    guideBlock.until = time;
  },

  // Occasions

  onViewHidden(screen?: { className?: string }) {
    // Another window follows these.
    if ((screen?.className ?? "") in SystemInfo.guideCloseWindowIgnores) return;
    // Whoever closes a window that stayed empty for so long is led to it again.
    if (isLate()) GameDataGuide.planSteps();
    // Where all windows make way for a fight, the hall is there before the fight's page, but only for a moment.
    if (curtain.coversAll && !GuideManager.current)
      scheduler.once(GuideManager, GuideManager.retry, RETRY_PAUSE);
    else GuideManager.tryGuide();
    const next = GameDataGuide.getNextGuideId();
    // The tap that has closed it may be the one that the step waits for.
    if (goesOnIn(next, screen?.className))
      scheduler.once(GuideManager, () => GuideManager.leadBack(next), RETRY_PAUSE);
  },

  /** Whoever has closed the window in which a lesson goes on would never see the rest of it, nor any other. */
  leadBack(id: number) {
    const row = rowOf(id);
    // A hint that came up meanwhile belongs to no lesson.
    if ((GuideManager.current?.id ?? 0) > 0 || id !== GameDataGuide.getNextGuideId()) return;
    if (!row || GuideCondHandler.canStart(row)) return;
    GameDataGuide.restartLesson();
    GuideManager.tryGuide();
  },

  /** What the last step has opened does not come: its button has to be shown again. */
  onLoadFailed() {
    if ((GuideManager.current?.id ?? 0) > 0) return;
    GameDataGuide.planSteps();
    GuideManager.tryGuide();
  },

  onProgress() {
    GuideManager.tryGuide();
    const progress = `${GameDataPlayer.getGamePlayer().MaxProgress}`;
    for (const { id, stages } of HINTS) {
      const list = ConfigLoad.GlobalConfigData?.getOne(stages)?.Value ?? "";
      if (!GuideManager.current && `${list}`.split(",").includes(progress)) return GuideManager.tryGuide(id);
    }
  },

  onFightBegin() {
    if (!GuideManager.guideTriggered || !SystemInfo.guideFeatureMainFieldFight) return;
    const type = fightPlayers.live?.getCurrentType?.();
    if (type === GuideManager.lastFightType) return;
    GuideManager.lastFightType = type;
    if (type === AppConst.MainFieldType) GuideManager.tryGuide();
  },
};

/** The next step waits for a part of the screen that is still on its way. */
const isLate = () =>
  scheduler.isScheduled(GuideManager, GuideManager.retry) &&
  GuideManager.retries.get(GameDataGuide.getNextGuideId()) === 0;

/** Each login fills the list anew: the running step may be off it by then, or some that came before it be back. */
function finishUpTo(id: number) {
  const isLeft = (next: number) => next > 0 && next <= id;
  let finished: number | undefined;
  while (isLeft(GameDataGuide.getNextGuideId())) finished = GameDataGuide.finishGuide();
  return finished;
}

/** The first windows close before the tables are there. */
const rowOf = (id: number) => ConfigLoad.GuideData?.getOne(id) as GuideRow | undefined;

const goesOnIn = (id: number, screen = "") =>
  rowOf(id)
    ?.startConds.flat()
    .some(({ name }) => name === screen);

/** Passes over the steps that are over before they begin. */
function nextRow(): GuideRow | undefined {
  for (;;) {
    const row = rowOf(GameDataGuide.getNextGuideId());
    if (!row || !GuideCondHandler.isDone(row)) return row;
    GuideUtils.logGuide("auto finish on start", row.ID);
    GameDataGuide.finishGuide(true);
  }
}

/** What keeps a step from beginning: all that it waits for, in this order. */
function obstacleTo(entity: GuideEntity) {
  const { row } = entity;
  if (!GuideCondHandler.canStart(row)) return "conditions";
  if (row.target?.type && GuideTargetHandler.getTarget(row.target) === undefined) return "target";
  // Words about a window wait until it can be seen. The first step stops the fight, and nobody greets a newcomer.
  if (row.ID !== FIRST_STEP && mustWait(speakerOf(entity))) return "turn";
  return entity.isCovered() ? "window" : undefined;
}

const speakerOf = (entity: GuideEntity) => (entity.leadsOn() ? "lesson" : "hint");

/** A hint that belongs to no lesson, and that nobody sees under the window in which one is due. */
function holdsUpLesson({ id, target }: GuideEntity) {
  const hidden = GuideTargetHandler.getTarget(target);
  if (id > 0 || !(hidden instanceof Node) || !isCovered(hidden)) return false;
  const next = nextRow();
  return next !== undefined && GuideCondHandler.canStart(next);
}

answers.isTeaching = () => GuideManager.isTeaching();
answers.isAtGuideStep = () => GuideManager.current !== undefined;

bus.setModule("GuideManager", GuideManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GuideManager: typeof GuideManager;
  }
}
