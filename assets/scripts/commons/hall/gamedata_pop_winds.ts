import { scheduler } from "#engine/scheduler";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { WindowNotice } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import "#scripts/client_core/time/time_scheduler";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { PopUpOffer } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { hasPendingNews, holdPopups, mustPopupWait, queuePopup } from "#scripts/global/windows/popup_queue";
import { sendMessage } from "#scripts/protocol/send_message";

type QueueRow = TableRow<"PopqueueConfigData">;

enum PopStage {
  none,
  collecting,
  poping,
  ended,
}

const PopType = { Single: 1, Chained: 2 } as const;

/** Popups that may be shown several times a day. */
const REPEATED_POPUPS: readonly string[] = ["idle_reward", "blessing"];
/** Popups that are still shown if their data arrives after all others were shown. */
const POPUPS_SHOWN_LATE: readonly string[] = ["7days_login"];
/**
 * Closing this window doesn't show the next popup, because the offer of an extra reward may open instead. The
 * next popup follows when another window is closed.
 */
const WINDOW_WITHOUT_NEXT_POPUP = "idle_reward_window";
/** Seconds between the closing of a window and the next popup, because the window may open another one. */
const NEXT_WINDOW_DELAY_SECONDS = 0.2;
/**
 * Maximum number of seconds to wait until all features have reported what they want to show. Some send a
 * request first.
 */
const REPORT_TIMEOUT_SECONDS = 6;

@regSysConfig("GameDataPopWnds")
class PopUpSettings {
  popWnds = 1;
  popType: number = PopType.Chained;
}

/**
 * Collects the popups that features want to show at login and on a new day. Shows them one after another, or
 * only the first one, depending on `popType`.
 */
export class GameDataPopWindsClass {
  stage = PopStage.none;
  private readonly offers = new Map<string, PopUpOffer>();
  private expectedCount = 0;

  constructor() {
    Notifier.listen(GameEventType.POP_WINDOW_COLLECT, this.onCollect, this);
    Notifier.listen(GameEventType.WINDOW_CLOSE, this.onWindowClose, this);
    Notifier.listen(FrameEvent.TIME_ZERO, this.onNewDay, this);
    const start = () => {
      SystemInfo.popWnds = 1;
      this.startCollectWindow();
    };
    regDebugList([{ title: "登陆弹框开启", callfunc: start }], "登陆弹框");
  }

  queueOffer(show: () => void) {
    queuePopup("offer", show);
  }

  /**
   * Starts to collect popups, which holds back the tutorial. The hall calls this before the features report
   * their popups, so that no lesson starts in between.
   */
  startCollecting() {
    if (!SystemInfo.popWnds) return;
    this.offers.clear();
    this.stage = PopStage.collecting;
    holdPopups("greeting", REPORT_TIMEOUT_SECONDS);
  }

  startCollectWindow() {
    if (!SystemInfo.popWnds) return;
    this.startCollecting();
    Notifier.trigger(GameEventType.POP_WINDOW_START);
  }

  private onNewDay() {
    const hasSlept = ServerTime.getServerTime() > ServerTime.getCurDayStartTime().sec + TIME_ONE_MIN_SEC;
    // After sleep mode the connection may only seem open, so wait for a heartbeat.
    if (hasSlept) Notifier.listen(FrameEvent.HEAD_BEAT, this.collectForNewDay, this, true);
    else this.collectForNewDay();
  }

  /**
   * Collects popups again on a new day. Without a connection it waits for the login, because the record is
   * still that of the day before.
   */
  private collectForNewDay() {
    if (core.LoginManager.isContentServer) this.startCollectWindow();
    else Notifier.listen(GameEventType.ON_GAME_LOGINED, this.startCollectWindow, this, true);
  }

  private onCollect(offer: PopUpOffer) {
    const { type } = offer;
    if (this.stage === PopStage.ended && offer.show && POPUPS_SHOWN_LATE.includes(type)) {
      queuePopup("greeting", offer.popCallback);
      return;
    }
    this.offers.set(type, offer);
    this.expectedCount ||= countExpectedPopups();
    Log.d("[PopWinds]", "已收集的弹框: ", type);
    if (!this.isReady) return;
    holdPopups("greeting", 0);
    queuePopup("greeting", this.startPopping);
  }

  private get isReady() {
    return this.stage === PopStage.collecting && this.offers.size >= this.expectedCount;
  }

  private readonly startPopping = () => {
    // Don't show anything if a new day has started in the meantime, because the popups are being collected
    // again.
    if (!this.isReady) return false;
    this.stage = PopStage.poping;
    return SystemInfo.popType === PopType.Single ? this.popOne() : this.popNextWindow();
  };

  private popOne() {
    const first = getQueueRows().find((row) => this.offers.get(row.name)?.show && !wasShownToday(row));
    const isShown = first !== undefined && this.show(first);
    this.offers.clear();
    this.stage = PopStage.ended;
    return isShown;
  }

  private readonly popNextWindow = () => {
    if (this.offers.size === 0) this.stage = PopStage.ended;
    for (const row of getQueueRows()) {
      const isDue =
        this.offers.get(row.name)?.show && (REPEATED_POPUPS.includes(row.name) || !wasShownToday(row));
      if (isDue && this.show(row)) return true;
      this.offers.delete(row.name);
    }
    return false;
  };

  private show({ ID, name }: QueueRow) {
    const offer = this.offers.get(name);
    this.offers.delete(name);
    if (offer?.popCallback() === false) return false;
    sendMessage("PopQueueSetMap", { Type: 1, QueueId: ID });
    return true;
  }

  private onWindowClose({ window }: WindowNotice) {
    const isChained = SystemInfo.popType === PopType.Chained;
    if (this.stage !== PopStage.poping || !isChained || window.node?.name === WINDOW_WITHOUT_NEXT_POPUP)
      return;
    scheduler.once(this, this.showNextPopup, NEXT_WINDOW_DELAY_SECONDS);
  }

  /** Shows the next popup, or waits until other windows are closed. */
  private showNextPopup() {
    if (this.stage !== PopStage.poping || ViewManager.windows.length > 0) return;
    // Try again later while something else comes first, such as a window that the last popup has triggered.
    if (mustPopupWait("greeting") || hasPendingNews())
      scheduler.once(this, this.showNextPopup, NEXT_WINDOW_DELAY_SECONDS);
    else queuePopup("greeting", this.popNextWindow);
  }
}

const getQueueRows = () =>
  Object.values(ConfigLoad.PopqueueConfigData.getAll()).sort((a, b) => a.priorityID - b.priorityID);

function countExpectedPopups() {
  const names = getQueueRows().map(({ name }) => name);
  Log.w("[PopWinds]", `所有弹框: ${names.map((name) => `${name}\n`).join("")}`);
  return names.length;
}

function wasShownToday({ ID }: QueueRow) {
  return Boolean(GameDataCycle.getDailyCycleByType(ID)?.CurrValue);
}

export const GameDataPopWinds = new GameDataPopWindsClass();

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PopUpSettings {}
}
