import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendMessage } from "#scripts/protocol/send_message";
import { ConfigLoad } from "./config_load";
import { GuideFlagMask } from "./guide_flags";
import { getPlayerRecord } from "./own_record";

/** Progress that is stored when the player skips the tutorial. Higher than the ID of any step. */
const ALL_DONE_ID = 99999;

/** Maximum number of steps skipped at a time because they were finished automatically. */
const MAX_SKIPPED_STEPS = 10;

/** The last fight that was lost against a boss. Used to decide when another attempt makes sense. */
export interface Defeat {
  /** Fighting power for which another attempt makes sense. */
  power: number;
  /** Attack for which another attempt makes sense. If the hero fell, attack multiplied by health. */
  strength: number;
  /** Whether the hero fell. Otherwise, the time ran out. */
  byFall: boolean;
}

/** The player's progress in the tutorial, as stored on the server, and the next step. */
export class GameDataGuideClass {
  /** All steps up to this one are done. */
  private serverGuideId = 0;
  /**
   * Other data stored with the progress on the server. All but `flag` and `defeat` is sent back unchanged.
   */
  private savedState: Record<string, unknown> & { defeat?: Partial<Defeat> | null } = {};
  private flags = 0;
  /** Remaining steps, in order. */
  private steps: number[] = [];
  private autoFinishedId = 0;
  private isLoggedIn = false;
  /** Player ID and registration date that the progress belongs to. */
  private progressOwner = "";
  private isDrawRewardClosed = false;
  private hasDug = false;

  /** Whether the player has dug since the mine was last closed. */
  get mineDigged() {
    return this.hasDug;
  }

  init() {
    messageManager.listen(ClientProtocols.Login, this.onLogin, this);
    Notifier.listen(GameEventType.CONFIG_LOADED, this.planSteps, this);
    Notifier.listen(GameEventType.GUIDE_CLOSE_DRAWREWARD, this.onDrawRewardClosed, this);
    Notifier.listen(GameEventType.MINE_FINISH_DIG, this.onMineDug, this);
    Notifier.listen(GameEventType.MINE_CLOSE_WINDOW, this.onMineClosed, this);
  }

  /** Returns the ID of the next step; 0 if there is none. */
  getNextGuideId() {
    for (let pass = 0; pass < MAX_SKIPPED_STEPS; pass++) {
      const [next] = this.steps;
      if (next === undefined) return 0;
      if (next > this.autoFinishedId || SystemInfo.guideIgnoreAutoFinishe) return next;
      this.steps.shift();
    }
    return 0;
  }

  /** Finishes the current step. `auto`: the step was already done before it began. */
  finishGuide(auto = false) {
    const step = this.steps.shift();
    if (step === undefined) return;
    const reachedId = ConfigLoad.GuideData.getField(step, "server_guide_id");
    if (reachedId) {
      this.serverGuideId = reachedId;
      if (auto) this.autoFinishedId = reachedId;
      this.reqSyncGuide();
    }
    GALog.ga("c_guide", { guide_id: step });
    return step;
  }

  /**
   * Restarts the current lesson, which is a series of steps that the server only stores at its end. Does
   * nothing if it is already stored.
   */
  restartLesson() {
    if (this.getNextGuideId() > this.serverGuideId) this.planSteps();
  }

  skipGuide() {
    this.serverGuideId = ALL_DONE_ID;
    this.steps = [];
    this.reqSyncGuide();
  }

  /** Sets a flag and stores it on the server. Returns false if there is no flag with this name. */
  setGuideFlag(name: string) {
    const bit = GuideFlagMask[name];
    if (!bit) return false;
    this.flags |= bit;
    this.reqSyncGuide();
  }

  getGuideFlag(name: string) {
    return (this.flags & (GuideFlagMask[name] ?? 0)) !== 0;
  }

  get lastDefeat(): Defeat {
    return { power: 0, strength: 0, byFall: false, ...this.savedState.defeat };
  }

  set lastDefeat(defeat: Defeat) {
    this.savedState.defeat = defeat;
    this.reqSyncGuide();
  }

  hasClosedDrawReward() {
    return this.isDrawRewardClosed;
  }

  reqSyncGuide() {
    const Data = JSON.stringify({ ...this.savedState, flag: this.flags });
    sendMessage("Synchronization_Guide", { ID: this.serverGuideId, Data });
  }

  /**
   * Reads the progress from the player's record. The record is already up to date, because the player's
   * manager is notified first.
   */
  private onLogin({ Code }: { Code?: number }) {
    if (Code) return;
    const { GuideMgr, PlayerUid, timeManger } = getPlayerRecord();
    const { ID, Data } = GuideMgr;
    // Discard progress from another player on this device, or from before this player started over.
    const owner = `${PlayerUid} ${timeManger.CreateTime}`;
    if (owner !== this.progressOwner) {
      this.progressOwner = owner;
      this.autoFinishedId = 0;
      this.isDrawRewardClosed = false;
      this.hasDug = false;
    }
    this.serverGuideId = ID;
    this.savedState = parseObject(Data);
    this.flags = Math.trunc(Number(this.savedState.flag)) || 0;
    this.isLoggedIn = true;
    this.planSteps();
  }

  private onDrawRewardClosed() {
    this.isDrawRewardClosed = true;
  }

  private onMineDug() {
    this.hasDug = true;
  }

  private onMineClosed() {
    this.hasDug = false;
  }

  /**
   * Plans the remaining steps, beginning with the first unfinished lesson. Called after the login and after
   * the tables have loaded, in any order.
   */
  planSteps() {
    if (!this.isLoggedIn) return;
    const ids = Object.keys(ConfigLoad.GuideData?.getAll() ?? {}).map(Number);
    this.steps = ids.filter((id) => id > Math.max(0, this.serverGuideId)).sort((a, b) => a - b);
  }
}

/** Parses a JSON object. Returns an empty one if the text is anything else. */
function parseObject(text: string): Record<string, unknown> {
  try {
    const value = JSON.parse(text || "{}");
    return typeof value === "object" && !Array.isArray(value) ? (value ?? {}) : {};
  } catch {
    Log.d("[Guide]", "parse json error");
    return {};
  }
}

export const GameDataGuide = new GameDataGuideClass();

bus.setModule("gamedata_guide", GameDataGuide);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_guide: GameDataGuideClass;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig {
    /** Whether to also show steps that were finished automatically. */
    guideIgnoreAutoFinishe?: boolean | number;
  }
}
