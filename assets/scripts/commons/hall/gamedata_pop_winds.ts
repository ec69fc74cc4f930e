import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { neighbour } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/client_core/time/time_scheduler";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { PopUpOffer } from "#scripts/global/facts/event_payloads";
import { GameEventType } from "#scripts/global/facts/game_event";
import { inTurn, reserve } from "#scripts/global/windows/turns";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";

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
/** Those with a price: the player hears one a login, and only on some days. */
const PRICED: readonly string[] = ["battlepass", "popgift", "firstrecharge"];
/** Worth an extra window when their answer comes after all others were shown. */
const SHOWN_LATE: readonly string[] = ["7days_login"];
/** Seconds in which all have answered what they have to show: some ask the services first. */
const ANSWERS = 6;

@regSysConfig("GameDataPopWnds")
class PopUpSettings {
  popWnds = 1;
  popType: number = PopType.Chained;
}

type Kind = "present" | "offer" | "price";

/** Gathers what features have to say at a login, and lets them greet the player one after another. */
export class GameDataPopWindsClass {
  stage = PopStage.none;
  private readonly offers = new Map<string, PopUpOffer>();
  private expected = 0;
  /** What this visit has brought already. A broken line doesn't end it, and whoever leaves opens a new page. */
  private readonly brought = new Set<Kind>();
  /** Comes when nobody else had an offer. */
  lastOffer: () => void = () => {};

  constructor() {
    Notifier.listen(GameEventType.POP_WINDOW_COLLECT, this.onCollect, this);
    Notifier.listen(FrameEvent.TIME_ZERO, this.onNewDay, this);
    const start = () => {
      SystemInfo.popWnds = 1;
      this.startCollectWindow();
    };
    regDebugList([{ title: "登陆弹框开启", callfunc: start }], "登陆弹框");
  }

  /** Opens only if it is the first with a price since the login. */
  offerInPlay(show: () => void) {
    inTurn("offer", () => {
      if (this.brought.has("price")) return;
      this.brought.add("price");
      show();
    });
  }

  /** Before the features are asked: the guide already has to wait. */
  expectGreeting() {
    if (!SystemInfo.popWnds) return;
    this.stage = PopStage.collecting;
    reserve("greeting", ANSWERS);
  }

  startCollectWindow() {
    if (!SystemInfo.popWnds) return;
    this.expectGreeting();
    Notifier.trigger(GameEventType.POP_WINDOW_START);
  }

  /** It brings presents and offers of its own, but no second price. */
  private onNewDay() {
    this.brought.delete("present");
    this.brought.delete("offer");
    this.startCollectWindow();
  }

  private onCollect(offer: PopUpOffer) {
    const { type } = offer;
    if (this.stage === PopStage.ended && offer.show && SHOWN_LATE.includes(type)) {
      inTurn("news", offer.popCallback);
      return;
    }
    this.offers.set(type, offer);
    this.expected ||= countExpected();
    Log.d("[PopWinds]", "已收集的弹框: ", type);
    if (this.stage !== PopStage.collecting || this.offers.size < this.expected) return;
    this.stage = PopStage.poping;
    reserve("greeting", 0);
    inTurn("firstGreeting", () => (SystemInfo.popType === PopType.Single ? this.popOne() : this.popNext()));
  }

  private end() {
    this.offers.clear();
    this.stage = PopStage.ended;
  }

  private popOne() {
    for (const row of queue()) {
      const offer = this.offers.get(row.name);
      if (!offer?.show || !offer.popCallback || wasShownToday(row) || rests(row)) continue;
      show(offer, row);
      break;
    }
    this.end();
    if (!this.brought.has("offer")) this.lastOffer();
  }

  private popNext() {
    for (const row of queue()) {
      const offer = this.offers.get(row.name);
      if (!offer) continue;
      this.offers.delete(row.name);
      const isDue = offer.show && (SHOWN_AGAIN.includes(row.name) || !wasShownToday(row));
      if (!isDue || offer.popCallback === undefined || rests(row)) continue;
      const kinds = kindsOf(row.name);
      if (kinds.some((kind) => this.brought.has(kind))) continue;
      for (const kind of kinds) this.brought.add(kind);
      // There is one offer at most, so it is the last. A lesson that is due comes first.
      if (kinds.includes("offer")) {
        inTurn("lastGreeting", () => show(offer, row));
        break;
      }
      show(offer, row);
      return inTurn("greeting", () => this.popNext());
    }
    this.end();
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }
}

function kindsOf(name: string): Kind[] {
  if (name === EARNED) return [];
  if (PRESENTS.includes(name)) return ["present"];
  return PRICED.includes(name) ? ["offer", "price"] : ["offer"];
}

/** Whoever doesn't want to buy isn't asked at every login. */
const rests = ({ name }: QueueRow) =>
  PRICED.includes(name) && neighbour("BattlePassData").getOfferDay() === undefined;

const queue = () =>
  Object.values(ConfigLoad.PopqueueConfigData.getAll()).sort((a, b) => a.priorityID - b.priorityID);

function countExpected() {
  const names = queue().map(({ name }) => name);
  Log.w("[PopWinds]", `所有弹框: ${names.map((name) => `${name}\n`).join("")}`);
  return names.length;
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
