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

/** Up to here quests show how the game is played, and some wait for windows that nobody opens here. */
const LAST_LESSON = 51010045;

/** Somebody who lives in the services: what he asks of them, and where his goods come from. */
export class Resident {
  /** By item and by source, since somebody last looked. */
  gains: Record<string, Record<string, number>> = {};
  /** All that he ever got, by item. */
  private readonly earned = new Map<number, number>();
  private readonly firstDayEnd = nextDay();

  constructor(readonly player: Player) {}

  get record(): GamePlayer {
    return this.player.record;
  }

  /** Of his life, the first one being 1. */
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

  /** What the services answer, or nothing when they refuse. */
  ask(name: MessageName, claims: object = {}): Answer | undefined {
    try {
      return this.request(name, claims, []);
    } catch (error) {
      if (error instanceof Refusal) return undefined;
      throw error;
    }
  }

  /** Something that his client tells on its own: the services must take it. */
  tell({ info, fields, values }: ClientRequest) {
    return this.request(info.className as MessageName, fields, values);
  }

  private request(name: MessageName, claims: object, values: readonly unknown[]): Answer {
    return (handlers[name] as AnyHandler)(this.player, claims, values) ?? {};
  }

  does(name: MessageName, claims: object = {}) {
    return this.ask(name, claims) !== undefined;
  }

  /** As often as it goes. */
  repeats(name: MessageName, claims: object = {}, most = 100) {
    let times = 0;
    while (times < most && this.does(name, claims)) times++;
    return times;
  }

  /** Draws ten at a time, then the rest. */
  drawsAll(name: MessageName, claims: object = {}) {
    for (const DrawCount of [10, 1]) this.repeats(name, { ...claims, DrawCount }, 500);
  }

  /** Works out what follows from his changes, as the services do before they tell him. */
  settle() {
    if (!this.record._isClean) this.catchUp();
  }

  private catchUp() {
    settle(this.player);
    takeDelta(this.record);
  }

  /** Something he did that his client would have told. */
  did(event: string, times: number, what?: string | number) {
    happened(this.record, event, times, what);
  }

  /** Does a piece of work, and books what it has brought and cost. */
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

  /** Takes the main quests that are done, one after the other. */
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
