import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import { countOf } from "#server/game/bag";
import { nextDay, seconds } from "#server/game/days";
import { handlers } from "#server/game/features";
import type { AnyHandler } from "#server/game/handler";
import type { Player } from "#server/game/player";
import { happened, type Quest } from "#server/game/quest_book";
import { Refusal } from "#server/game/refusal";
import { tables } from "#server/game/tables";
import { settle, startDayIfDue } from "#server/game/upkeep";

// biome-ignore lint/suspicious/noExplicitAny: whoever asks knows what for
export type Answer = Record<string, any>;

/** Last of the quests that teach the game. Some of them wait for windows that nobody opens here. */
const LAST_LESSON = 51010045;

/** A simulated player: what they request from the server, and where their items come from. */
export class Resident {
  /** By item and by source, since the last reading. */
  gains: Record<string, Record<string, number>> = {};
  /** Total that the player ever got, by item. */
  private readonly earned = new Map<number, number>();
  private readonly firstDayEnd = nextDay();

  constructor(readonly player: Player) {}

  get record(): GamePlayer {
    return this.player.record;
  }

  /** Day of the player's life, beginning with 1. */
  get day() {
    return 1 + Math.round((nextDay() - this.firstDayEnd) / TIME_ONE_DAY_MSEC);
  }

  has(itemId: number) {
    return countOf(this.record, itemId);
  }

  earnedPerDay(itemId: number) {
    return (this.earned.get(itemId) ?? 0) / this.day;
  }

  comeIn() {
    this.record.timeManger.LastLoginTime = seconds();
    startDayIfDue(this.player);
    this.catchUp();
  }

  leave() {
    this.record.timeManger.LastOfflineTime = seconds();
  }

  /** Returns the server's response, or undefined if the request is refused. */
  ask(name: MessageName, claims: object = {}): Answer | undefined {
    try {
      return this.request(name, claims, []);
    } catch (error) {
      if (error instanceof Refusal) return undefined;
      throw error;
    }
  }

  /** Sends a report that the client makes by itself. The server must accept it. */
  tell({ info, fields, values }: ClientRequest) {
    return this.request(info.className as MessageName, fields, values);
  }

  private request(name: MessageName, claims: object, values: readonly unknown[]): Answer {
    return (handlers[name] as AnyHandler)(this.player, claims, values) ?? {};
  }

  does(name: MessageName, claims: object = {}) {
    return this.ask(name, claims) !== undefined;
  }

  /** Repeats a request until it is refused. */
  repeats(name: MessageName, claims: object = {}, most = 100) {
    let times = 0;
    while (times < most && this.does(name, claims)) times++;
    return times;
  }

  /** Draws ten at a time, then the rest. */
  drawsAll(name: MessageName, claims: object = {}) {
    for (const DrawCount of [10, 1]) this.repeats(name, { ...claims, DrawCount }, 500);
  }

  /** Applies the consequences of changes, as the server does before it sends them. */
  settle() {
    if (!this.record._isClean) this.catchUp();
  }

  private catchUp() {
    settle(this.player);
    takeDelta(this.record);
  }

  /** Counts an event that the player's client would have reported. */
  did(event: string, times: number, what?: string | number) {
    happened(this.record, event, times, what);
  }

  /** Does some work, and records what it has gained and cost. */
  during(source: string, work: () => void) {
    const before = this.bag();
    work();
    for (const [id, count] of this.bag()) {
      const gained = count - (before.get(id) ?? 0);
      if (!gained) continue;
      if (gained > 0) this.earned.set(id, (this.earned.get(id) ?? 0) + gained);
      this.gains[id] ??= {};
      this.gains[id][source] = (this.gains[id][source] ?? 0) + gained;
    }
  }

  private bag() {
    const { BagManager } = this.record;
    return new Map(BagManager.values().map(({ ItemId, Count }) => [ItemId, Count]));
  }

  get mainQuest(): Quest | undefined {
    const { TaskConfigData } = tables;
    const task = this.record.GameSimpleTaskManager.values().find(({ ID }) => TaskConfigData.isMainTask(ID));
    return task && TaskConfigData.getOne(task.ID);
  }

  /** Claims the completed main quests, one after the other. */
  claimMainQuests() {
    this.during("main quests", () => {
      for (let quest = this.mainQuest; quest; quest = this.mainQuest) {
        this.settle();
        const task = this.record.GameSimpleTaskManager.get(quest.ID);
        if (task && quest.ID <= LAST_LESSON) task.count = quest.count;
        if (!task || task.count < quest.count || !this.does("TaskGetReward", { TaskId: quest.ID })) return;
      }
    });
  }
}
