import { clock } from "#engine/clock";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { scheduler } from "#engine/scheduler";
import { screenReveal } from "#engine/screen_reveal";
import { UIEvents } from "#scripts/client_core/events/event";
import { bus } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { providers } from "#scripts/global/definitions/providers";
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
import { GameEventType } from "#scripts/global/definitions/game_event";
import { arePopupsHeld, holdPopups, mustPopupWait, queuePopup } from "#scripts/global/windows/popup_queue";
import { AppConst } from "#scripts/protocol/app_const";
import { bossAdvice } from "./boss_advice";
import { guideBlock } from "./guide_actions";
import type { GuideBlockInputView } from "./guide_block_input_view";
import { GuideCondHandler } from "./guide_cond_handler";
import { GuideEntity } from "./guide_entity";
import { GuideTargetHandler } from "./guide_target_handler";
import type { GuideView } from "./guide_view";

/**
 * Hints that point at the upgrades of attack and health. `stages` is the row of `GlobalConfigData` with the
 * stages that trigger the hint. Without the row, no stage triggers it.
 */
const PROPERTY_HINTS = [
  { id: -1, stages: 8000001 },
  { id: -2, stages: 8000002 },
];
/** ID of the first step. It pauses the fight, which must not continue while the guide's images load. */
const FIRST_STEP_ID = 10010;
const MAX_RETRIES = 3;
const RETRY_DELAY_SECONDS = 1;
/** Seconds for which other windows are held back for the next step of a lesson. */
const NEXT_STEP_SECONDS = 5;

/**
 * Leads a new player through the game: finds the next step, shows it, and continues when it is done. Steps
 * that the player has to follow make up lessons. All others are hints.
 */
export const GuideManager = {
  /** Whether the player's first attack has started the tutorial. */
  guideTriggered: false,
  current: undefined as GuideEntity | undefined,
  view: undefined as GuideView | undefined,
  blockView: undefined as GuideBlockInputView | undefined,
  isViewLoading: false,
  /** Remaining attempts to find the target of a step, by step ID. */
  retries: new Map<number, number>(),
  lastFightType: undefined as number | null | undefined,

  init() {
    const tryNextGuide = () => GuideManager.tryGuide();
    Notifier.listen(GameEventType.GUIDE_TRY_START, tryNextGuide, GuideManager);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, tryNextGuide, GuideManager);
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, GuideManager.onViewHidden, GuideManager);
    Notifier.listen(UIEvents.VIEW_LOAD_FAILED, GuideManager.onLoadFailed, GuideManager);
    Notifier.listen(GameEventType.MINE_FINISH_DIG, tryNextGuide, GuideManager);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, GuideManager.onProgress, GuideManager);
    Notifier.listen(FightEventType.BEGIN, GuideManager.onFightBegin, GuideManager);
    bossAdvice.init();
  },

  isOpen() {
    return Boolean(SystemInfo.guideOpen);
  },

  // Registration by screens

  registerTargetHandler(...[type, getter, owner]: Parameters<typeof GuideTargetHandler.register>) {
    if (GuideManager.isOpen()) GuideTargetHandler.register(type, getter, owner);
  },

  registerCondHandler(...[name, check, owner]: Parameters<typeof GuideCondHandler.registerCondHandler>) {
    if (GuideManager.isOpen()) GuideCondHandler.registerCondHandler(name, check, owner);
  },

  // Starting a step

  /**
   * Starts the next step, or the one with this ID, unless something prevents it. If a step is already
   * running, only checks whether that one has to end.
   */
  tryGuide(id?: number) {
    if (!GuideManager.isOpen() || !ConfigLoad.GuideData) return;
    GuideUtils.logGuide("try guide");
    if (GuideManager.current) return GuideManager.checkCurrentStep(GuideManager.current);
    if (clock.now() < guideBlock.until) return GuideUtils.logGuide("in block time");
    guideBlock.until = 0;
    const row = id === undefined ? findNextRow() : findRow(id);
    if (!row) return GuideManager.hideBlock();
    const entity = new GuideEntity(row);
    const obstacle = findObstacle(entity);
    if (obstacle === "target") return GuideManager.waitForTarget(entity);
    GuideManager.hideBlock();
    if (!obstacle) return GuideManager.start(entity);
    GuideUtils.logGuide("waits for", obstacle, row.ID);
    // Only queue another attempt if other popups come first. After the other obstacles, a met condition or a
    // closed window triggers the next attempt.
    if (obstacle === "turn") queuePopup(getPopupKind(entity), GuideManager.retry);
  },

  /** Tries to start a step out of order. Interrupts a running step, unless that one is forced. */
  forceStep(id: number) {
    const row = findRow(id);
    const { current } = GuideManager;
    if (!row || current?.id === id || current?.isForced() || !GuideCondHandler.canStart(row)) return;
    if (current) GuideManager.interruptGuide();
    GuideManager.tryGuide(id);
  },

  /** Tries to start a step again later, because a list may still be filling, or a page may be sliding in. */
  waitForTarget(entity: GuideEntity) {
    const retriesLeft = GuideManager.retries.get(entity.id) ?? MAX_RETRIES;
    GuideUtils.logGuide("check target failed", entity.id);
    if (retriesLeft <= 0) {
      GuideManager.hideBlock();
      // Keep trying while this part of the screen is still loading on a slow connection.
      if (!pendingLoads.isComplete(game.scene))
        scheduler.once(GuideManager, GuideManager.retry, RETRY_DELAY_SECONDS);
      return;
    }
    if (SystemInfo.guideBlockInputOpen && entity.isForced())
      GuideManager.blockView?.showGuideBlockInput(entity);
    GuideManager.retries.set(entity.id, retriesLeft - 1);
    GuideUtils.logGuide("retry", entity.id);
    scheduler.once(GuideManager, GuideManager.retry, RETRY_DELAY_SECONDS);
  },

  /**
   * Tries to start the next step. Leaves a running one alone, because the player's tap on it may have just
   * opened a window.
   */
  retry() {
    if (!GuideManager.current) GuideManager.tryGuide();
  },

  // Running a step

  start(entity: GuideEntity) {
    GuideUtils.logGuide("check success start guide", entity.id);
    GuideManager.current = entity;
    const layer = GuideUtils.getCanvasChild(entity.isForced() ? "guide_force" : "guide_main");
    if (!layer) return GuideManager.interruptGuide();
    if (GuideManager.view?.isValid) {
      entity.onStart();
      GuideManager.view.node.moveToParent(layer, SystemInfo.guideBlockInputOpen ? 0 : undefined);
      return GuideManager.show(GuideManager.view);
    }
    const startsFight = SystemInfo.firstGuideTriggerInFight && entity.id === FIRST_STEP_ID;
    if (startsFight) entity.onStart();
    GuideManager.loadView(layer, startsFight ? entity : undefined);
  },

  /** Loads the view once. It then shows the step that is current at that time. */
  loadView(layer: Node, startedGuide?: GuideEntity) {
    if (GuideManager.isViewLoading) return;
    GuideManager.isViewLoading = true;
    const onLoaded = (node: Node) => {
      GuideManager.isViewLoading = false;
      const view = node.getComponent<GuideView>("guide_view") as GuideView;
      GuideManager.view = view;
      const entity = GuideManager.current;
      if (!entity) return view.hideGuide();
      // Start over if the player has continued without the guide. A pointer at the tab of an open page, for
      // example, would make the player close that page.
      if (entity.canAutoFinish() || !GuideCondHandler.canStart(entity.row)) {
        GuideManager.interruptGuide();
        return GuideManager.tryGuide();
      }
      if (entity !== startedGuide) entity.onStart();
      const currentLayer = GuideUtils.getCanvasChild(entity.isForced() ? "guide_force" : "guide_main");
      if (currentLayer && currentLayer !== node.parent) node.moveToParent(currentLayer);
      GuideManager.show(view);
    };
    // Stop the step if its view can't be loaded, because the player couldn't do what the step waits for.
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
    // Stop here if the view couldn't draw the step, and has interrupted it.
    if (GuideManager.current !== entity) return;
    if (entity.isFinishImmediately()) return GuideManager.finishGuide();
    if (entity.isFinishByTime())
      scheduler.schedule(GuideManager, GuideManager.tick, { interval: 1, delay: 1 });
  },

  /**
   * Finishes the running step if it is done. Interrupts it if a window covers its target, or if the step
   * prevents a lesson from continuing.
   */
  checkCurrentStep(entity: GuideEntity) {
    GuideUtils.logGuide("in guide");
    if (entity.canAutoFinish()) GuideManager.finishGuide();
    // Don't count a window that was opened by the very touch that the step waits for.
    else if (entity.isCovered() && !GuideManager.view?.maskStyle.isTouched) GuideManager.interruptGuide();
    else if (isBlockingLesson(entity)) {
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
    if (entity.id > 0) GuideUtils.logGuide("finish", finishStepsUpTo(entity.id));
    const isLast = entity.row.server_guide_id > 0 || !entity.isPartOfLesson();
    holdPopups("lesson", isLast ? 0 : NEXT_STEP_SECONDS);
    GuideManager.clear();
    GuideManager.tryGuide();
  },

  /** Stops the current step without finishing it, so that it starts again later. */
  interruptGuide() {
    GuideUtils.logGuide("interrupt", GuideManager.current?.id ?? "no guide");
    if (GuideManager.current) scheduler.once(GuideManager, GuideManager.continueIfDone, RETRY_DELAY_SECONDS);
    // Let a fight continue that the step has paused.
    if (GuideManager.current?.row.startActions?.some(({ type }) => type === "pause_fight"))
      GuideManager.current.onFinish();
    GuideManager.clear();
  },

  /**
   * Called after a step was interrupted. If that step is done after all, starts the next one. The tap that
   * finished the step may also have closed its window, and then nothing else would continue the guide.
   */
  continueIfDone() {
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

  // Queries by other features

  canAutoFinish(id: number) {
    const row = findRow(id);
    return row !== undefined && GuideCondHandler.isDone(row);
  },

  isForceGuiding() {
    return GuideManager.current?.isForced() ?? false;
  },

  /** Whether a lesson is in progress. It still is while the page of its next step opens. */
  isTeaching() {
    return Boolean(GuideManager.current?.isPartOfLesson()) || arePopupsHeld("lesson");
  },

  isGuiding() {
    return SystemInfo.popWindowcheckForceGuilding
      ? GuideManager.isForceGuiding()
      : GuideManager.current !== undefined;
  },

  /** Sets the device time, in milliseconds, before which no step starts. */
  setBlockTime(time = 0) {
    guideBlock.until = time;
  },

  // Events

  onViewHidden(screen?: { className?: string }) {
    // Ignore windows that are always followed by another one.
    if ((screen?.className ?? "") in SystemInfo.guideCloseWindowIgnores) return;
    // If the player closes a window that has stayed empty for too long, lead the player back to that window.
    if (isWaitingForScreen()) GameDataGuide.planSteps();
    // Wait if all windows close for a fight, because the hall appears for a moment before the fight's page.
    if (screenReveal.isDisplayFrozen && !GuideManager.current)
      scheduler.once(GuideManager, GuideManager.retry, RETRY_DELAY_SECONDS);
    else GuideManager.tryGuide();
    const next = GameDataGuide.getNextGuideId();
    // Wait, because the tap that closed the window may be the one that the step waits for.
    if (canStartIn(next, screen?.className))
      scheduler.once(GuideManager, () => GuideManager.restartLessonIfLeft(next), RETRY_DELAY_SECONDS);
  },

  /**
   * Restarts the lesson if the player has closed the window in which it continues. Otherwise neither the rest
   * of it nor any other lesson would follow.
   */
  restartLessonIfLeft(id: number) {
    const row = findRow(id);
    // Stop if another step from the list is running. Extra hints, which have negative IDs, don't count.
    if ((GuideManager.current?.id ?? 0) > 0 || id !== GameDataGuide.getNextGuideId()) return;
    if (!row || GuideCondHandler.canStart(row)) return;
    GameDataGuide.restartLesson();
    GuideManager.tryGuide();
  },

  /**
   * Plans the steps again, because the screen that can't be loaded may be the one that the last step has
   * opened. The guide then points at the screen's button again.
   */
  onLoadFailed() {
    if ((GuideManager.current?.id ?? 0) > 0) return;
    GameDataGuide.planSteps();
    GuideManager.tryGuide();
  },

  onProgress() {
    GuideManager.tryGuide();
    const progress = `${GameDataPlayer.getGamePlayer().MaxProgress}`;
    for (const { id, stages } of PROPERTY_HINTS) {
      const stageList = ConfigLoad.GlobalConfigData?.getOne(stages)?.Value ?? "";
      if (!GuideManager.current && `${stageList}`.split(",").includes(progress))
        return GuideManager.tryGuide(id);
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

/** Whether the next step is waiting for a part of the screen that is still loading. */
const isWaitingForScreen = () =>
  scheduler.isScheduled(GuideManager, GuideManager.retry) &&
  GuideManager.retries.get(GameDataGuide.getNextGuideId()) === 0;

/**
 * Finishes all steps up to this ID. Each login rebuilds the list, which may no longer contain the running
 * step, or may contain earlier ones again.
 */
function finishStepsUpTo(id: number) {
  const isLeft = (next: number) => next > 0 && next <= id;
  let finished: number | undefined;
  while (isLeft(GameDataGuide.getNextGuideId())) finished = GameDataGuide.finishGuide();
  return finished;
}

/** Returns undefined until the tables have loaded, because the first windows close earlier than that. */
const findRow = (id: number) => ConfigLoad.GuideData?.getOne(id) as GuideRow | undefined;

const canStartIn = (id: number, screen = "") =>
  findRow(id)
    ?.startConds.flat()
    .some(({ name }) => name === screen);

/** Returns the next step that isn't done yet, and finishes those before it. */
function findNextRow(): GuideRow | undefined {
  for (;;) {
    const row = findRow(GameDataGuide.getNextGuideId());
    if (!row || !GuideCondHandler.isDone(row)) return row;
    GuideUtils.logGuide("auto finish on start", row.ID);
    GameDataGuide.finishGuide(true);
  }
}

/** Returns the first obstacle that prevents a step from starting; undefined if there is none. */
function findObstacle(entity: GuideEntity) {
  const { row } = entity;
  if (!GuideCondHandler.canStart(row)) return "conditions";
  if (row.target?.type && GuideTargetHandler.getTarget(row.target) === undefined) return "target";
  // A text about a window waits until the window is visible. The first step never waits: it pauses the fight,
  // and new players don't get login windows.
  if (row.ID !== FIRST_STEP_ID && mustPopupWait(getPopupKind(entity))) return "turn";
  return entity.isCovered() ? "window" : undefined;
}

const getPopupKind = (entity: GuideEntity) => (entity.isPartOfLesson() ? "lesson" : "hint");

/**
 * Whether an extra hint, which has a negative ID, points at something that a window covers, although the next
 * step from the list could start.
 */
function isBlockingLesson({ id, target }: GuideEntity) {
  const hidden = GuideTargetHandler.getTarget(target);
  if (id > 0 || !(hidden instanceof Node) || !isCovered(hidden)) return false;
  const next = findNextRow();
  return next !== undefined && GuideCondHandler.canStart(next);
}

providers.isTeaching = () => GuideManager.isTeaching();
providers.isAtGuideStep = () => GuideManager.current !== undefined;

bus.setModule("GuideManager", GuideManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GuideManager: typeof GuideManager;
  }
}
