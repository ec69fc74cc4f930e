import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { takeDelta } from "#scripts/entity/delta";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { MessageName } from "#scripts/protocol/client_protocols";
import type { ClientRequest } from "#scripts/protocol/frame_codec";
import { countItem } from "#server/game/bag";
import { getDayEnd, getNowInSeconds } from "#server/game/days";
import { handlers } from "#server/game/features";
import type { AnyHandler } from "#server/game/handler";
import type { Player } from "#server/game/player";
import { advanceQuests, type Quest } from "#server/game/quest_progress";
import { RequestError } from "#server/game/request_error";
import { settle, startDayIfDue } from "#server/game/settle";
import { tables } from "#server/game/tables";

// biome-ignore lint/suspicious/noExplicitAny: each caller knows the fields of its response
export type ResponseData = Record<string, any>;

/**
 * Last of the quests that teach the game. Some of them require the player to open windows, which a simulated
 * player can't.
 */
const LAST_LESSON_QUEST_ID = 51010045;

/** Simulates a player by sending requests to the server. Records where the player's items come from. */
export class AutoPlayer {
  /**
   * Number of items gained today, by item ID and source. Negative for sources that cost more than they bring.
   */
  gains: Record<string, Record<string, number>> = {};
  /** Total number of each item that the player has ever gained, by item ID. */
  private readonly earnedItems = new Map<number, number>();
  private readonly firstDayEnd = getDayEnd();

  constructor(readonly player: Player) {}

  get record(): GamePlayer {
    return this.player.record;
  }

  /** Day of the player's life, beginning with 1. */
  get day() {
    return 1 + Math.round((getDayEnd() - this.firstDayEnd) / TIME_ONE_DAY_MSEC);
  }

  getItemCount(itemId: number) {
    return countItem(this.record, itemId);
  }

  getDailyIncome(itemId: number) {
    return (this.earnedItems.get(itemId) ?? 0) / this.day;
  }

  logIn() {
    this.record.timeManger.LastLoginTime = getNowInSeconds();
    startDayIfDue(this.player);
    this.applyChanges();
  }

  logOut() {
    this.record.timeManger.LastOfflineTime = getNowInSeconds();
  }

  /** Returns the server's response, or undefined if the request is refused. */
  request(name: MessageName, fields: object = {}): ResponseData | undefined {
    try {
      return this.handle(name, fields, []);
    } catch (error) {
      if (error instanceof RequestError) return undefined;
      throw error;
    }
  }

  /** Sends a report that the client makes by itself. The server must accept it. */
  report({ info, fields, values }: ClientRequest) {
    return this.handle(info.className as MessageName, fields, values);
  }

  private handle(name: MessageName, fields: object, values: readonly unknown[]): ResponseData {
    return (handlers[name] as AnyHandler)(this.player, fields, values) ?? {};
  }

  tryRequest(name: MessageName, fields: object = {}) {
    return this.request(name, fields) !== undefined;
  }

  /**
   * Repeats a request until it is refused, at most `limit` times. Returns the number of successful requests.
   */
  repeatRequest(name: MessageName, fields: object = {}, limit = 100) {
    let times = 0;
    while (times < limit && this.tryRequest(name, fields)) times++;
    return times;
  }

  /** Draws ten at a time, then the rest. */
  drawAll(name: MessageName, fields: object = {}) {
    for (const DrawCount of [10, 1]) this.repeatRequest(name, { ...fields, DrawCount }, 500);
  }

  /** Applies the consequences of changes, as the server does before it sends them. */
  settle() {
    if (!this.record._isClean) this.applyChanges();
  }

  private applyChanges() {
    settle(this.player);
    takeDelta(this.record);
  }

  /** Counts an event that the player's client would have reported. */
  reportEvent(event: string, times: number, target?: string | number) {
    advanceQuests(this.record, event, times, target);
  }

  /** Runs `work`, and records which items it has gained and cost. */
  trackGains(source: string, work: () => void) {
    const before = this.countItems();
    work();
    for (const [id, count] of this.countItems()) {
      const gained = count - (before.get(id) ?? 0);
      if (!gained) continue;
      if (gained > 0) this.earnedItems.set(id, (this.earnedItems.get(id) ?? 0) + gained);
      this.gains[id] ??= {};
      this.gains[id][source] = (this.gains[id][source] ?? 0) + gained;
    }
  }

  private countItems() {
    const { BagManager } = this.record;
    return new Map(BagManager.values().map(({ ItemId, Count }) => [ItemId, Count]));
  }

  get mainQuest(): Quest | undefined {
    const { TaskConfigData } = tables;
    const task = this.record.GameSimpleTaskManager.values().find(({ ID }) => TaskConfigData.isMainTask(ID));
    return task && TaskConfigData.getOne(task.ID);
  }

  /** Claims the completed main quests, one after the other. Those that teach the game count as completed. */
  claimMainQuests() {
    this.trackGains("main quests", () => {
      for (let quest = this.mainQuest; quest; quest = this.mainQuest) {
        this.settle();
        const task = this.record.GameSimpleTaskManager.get(quest.ID);
        if (task && quest.ID <= LAST_LESSON_QUEST_ID) task.count = quest.count;
        if (!task || task.count < quest.count || !this.tryRequest("TaskGetReward", { TaskId: quest.ID }))
          return;
      }
    });
  }
}
