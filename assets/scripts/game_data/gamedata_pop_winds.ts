import { clock } from "#engine/clock";
import { type ComponentClass, nameOfClass } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type BusinessModules, bus } from "#scripts/client_core/modules/business";
import { listenLate, type WindowNotice } from "#scripts/client_core/modules/late_events";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/client_core/time/time_scheduler";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import type { PopUpOffer } from "#scripts/global/facts/event_payloads";
import { GameEventType } from "#scripts/global/facts/game_event";
import { afterResults } from "#scripts/global/windows/after_results";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { ConfigLoad } from "./config_load";
import { GameDataCycle } from "./gamedata_cycle";
import type { TableRow } from "./tables/table_rows";

type QueueRow = TableRow<"PopqueueConfigData">;

enum PopStage {
  none,
  collecting,
  poping,
  ended,
}

const PopType = { Single: 1, Chained: 2 } as const;

/** Shown whenever their feature wants to, however often that is. */
const SHOWN_AGAIN: readonly string[] = ["idle_reward", "blessing"];
/** What was earned comes whatever else there is. */
const EARNED = "idle_reward";
/**
 * They only give. Everything else is an offer. One present and one offer a login are enough: the others wait on their
 * buttons.
 */
const PRESENTS: readonly string[] = ["7days_login", "SevenDaysLogin"];
/** Those with a price. */
const PRICED: readonly string[] = ["battlepass", "popgift", "firstrecharge"];
/** Worth an extra window when their answer comes after all others were shown. */
const SHOWN_LATE: readonly string[] = ["7days_login"];
const IDLE_REWARDS = "idle_reward_window";
/** Seconds for whatever the closed window opens next. What follows the idle rewards is asked of the services first. */
const [PAUSE, LONG_PAUSE] = [0.2, 1.5];
/** Milliseconds in which the next window stands, if there is one. */
const GAP = 2500;

/** Who answers for a pop-up. Nobody waits for a feature that this build lacks. */
const REPORTERS: Readonly<Record<string, keyof BusinessModules>> = {
  "7days_login": "SevenSinInData",
  SevenDaysLogin: "seven_days_login_data",
  FreeADsWeek: "FreeADsWeekData",
  idle_reward: "gamedata_idle_reward",
  battlepass: "BattlePassData",
  blessing: "GameDataBlessing",
  popgift: "TimeLimitGift",
  guildwar: "GameDataGVG",
  firstrecharge: "gamedata_first_multi_recharge",
};

@regSysConfig("GameDataPopWnds")
class PopUpSettings {
  popWnds = 1;
  popType: number = PopType.Chained;
}

/** Greets the player in the hall: asks every feature whether it has something to show, then shows one after another. */
export class GameDataPopWindsClass {
  stage = PopStage.none;
  private readonly offers = new Map<string, PopUpOffer>();
  private expected = 0;
  private hasGiven = false;
  private hasOffered = false;
  private hasNamedPrice = false;
  /** Comes when nobody else had an offer. */
  lastOffer: () => void = () => {};
  private followsWindows = false;
  private gapEnds = 0;

  constructor() {
    Notifier.listen(GameEventType.POP_WINDOW_COLLECT, this.onCollect, this);
    Notifier.listen(FrameEvent.TIME_ZERO, this.startCollectWindow, this);
    const start = () => {
      SystemInfo.popWnds = 1;
      this.startCollectWindow();
    };
    regDebugList([{ title: "登陆弹框开启", callfunc: start }], "登陆弹框");
  }

  /** Whether windows greet the player at this moment, or one has just made room for the next. */
  get isGreeting() {
    const isBusy = ViewManager.windows.length > 0 || clock.steady() < this.gapEnds;
    return this.stage === PopStage.poping && isBusy;
  }

  /** An offer that comes up during play opens only if it is the first with a price since the login. */
  offerInPlay(show: () => void) {
    if (this.hasNamedPrice) return;
    this.hasNamedPrice = true;
    show();
  }

  startCollectWindow() {
    if (!SystemInfo.popWnds) return;
    this.hasNamedPrice = false;
    this.hasGiven = false;
    this.stage = PopStage.collecting;
    Notifier.trigger(GameEventType.POP_WINDOW_START);
  }

  private onCollect(offer: PopUpOffer) {
    const { type } = offer;
    if (this.stage === PopStage.ended && offer.show && SHOWN_LATE.includes(type)) {
      afterResults(offer.popCallback);
      return;
    }
    this.offers.set(type, offer);
    this.expected ||= countExpected();
    Log.d("[PopWinds]", "已收集的弹框: ", type);
    if (this.offers.size >= this.expected) this.startPopping();
  }

  private startPopping() {
    this.stage = PopStage.poping;
    if (SystemInfo.popType === PopType.Single) this.popOne();
    else this.popNext();
    if (this.followsWindows) return;
    this.followsWindows = true;
    listenLate("WINDOW_CLOSE", this.onWindowClose, this);
  }

  private popOne() {
    for (const row of queue()) {
      const offer = this.offers.get(row.name);
      if (!offer?.show || !offer.popCallback || wasShownToday(row)) continue;
      show(offer, row);
      break;
    }
    this.offers.clear();
    this.stage = PopStage.ended;
    if (!this.hasOffered) this.lastOffer();
  }

  private popNext() {
    for (const row of queue()) {
      const offer = this.offers.get(row.name);
      if (!offer) continue;
      this.offers.delete(row.name);
      const isDue = offer.show && (SHOWN_AGAIN.includes(row.name) || !wasShownToday(row));
      if (!isDue || offer.popCallback === undefined || !this.isWelcome(row.name)) continue;
      this.hasNamedPrice ||= PRICED.includes(row.name);
      show(offer, row);
      return;
    }
    this.offers.clear();
    this.stage = PopStage.ended;
  }

  /** Whether there is still room for one of its kind, which it takes. */
  private isWelcome(name: string) {
    if (name === EARNED) return true;
    const kind = PRESENTS.includes(name) ? "hasGiven" : "hasOffered";
    if (this[kind]) return false;
    this[kind] = true;
    return true;
  }

  private onWindowClose({ window }: WindowNotice) {
    if (this.stage !== PopStage.poping || SystemInfo.popType !== PopType.Chained) return;
    this.gapEnds = clock.steady() + GAP;
    const isIdle = nameOfClass(window.constructor as ComponentClass) === IDLE_REWARDS;
    scheduler.once(this, this.goOn, isIdle ? LONG_PAUSE : PAUSE);
  }

  private goOn() {
    if (ViewManager.windows.length === 0) this.popNext();
  }
}

const queue = () =>
  Object.values(ConfigLoad.PopqueueConfigData.getAll()).sort((a, b) => a.priorityID - b.priorityID);

function countExpected() {
  const names = queue().map(({ name }) => name);
  Log.w("[PopWinds]", `所有弹框: ${names.map((name) => `${name}\n`).join("")}`);
  return names.filter((name) => bus.getModule(REPORTERS[name] ?? name, false)).length;
}

function wasShownToday({ ID }: QueueRow) {
  return Boolean(GameDataCycle.getDailyCycleByType(ID)?.CurrValue);
}

function show(offer: PopUpOffer, { ID }: QueueRow) {
  offer.popCallback();
  messageManager.request(ClientProtocols.PopQueueSetMap, { Type: 1, QueueId: ID });
}

export const GameDataPopWinds = new GameDataPopWindsClass();

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PopUpSettings {}
}
