import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { addRequiredTables } from "#scripts/commons/start/subscribe_to_tables";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { isLocked, PactPages } from "./pact_pages";
import "./pact_settings";
import { confirmThen } from "#scripts/global/windows/confirm_then";

export enum AutoTaskStatus {
  Init = 0,
  /** The page was signed, and its new attributes haven't arrived yet. */
  Doing = 1,
  Finish = 2,
}

/** An attribute that the player can tick in the settings of auto-sign. */
export interface AutoAttr {
  /** Index of the row in the settings window. */
  idx: number;
  check: boolean;
  attr: string;
}

/**
 * What auto-sign looks for. It signs a page again and again until an attribute has the wanted grade or a
 * better one and, if any attributes are ticked in `attrs`, is one of those.
 */
export interface AutoRefineCfg {
  /** Wanted grade; 0 if none is set. */
  qualityId: number;
  attrs: AutoAttr[];
}

export interface AutoTask {
  isRunning: boolean;
  status: AutoTaskStatus;
  lastTime: number;
  autoRefineCfg: AutoRefineCfg;
}

type ResponseCallback = (response: { Code?: number }) => void;

const TABLE_NAMES = [
  "ContractConfigData",
  "ContractColorPoolConfigData",
  "ContractAttrPoolConfigData",
] as const;
const UNLOCK_KEY_PREFIX = "ContractPos";
const MAX_PAGES = 10;

const getSettingsKey = (page: number) =>
  `auto_refine_setting_uid_${GameDataPlayer.getGamePlayer().PlayerUid}_pid_${page}`;

/** The pacts: pages of random attributes that strengthen the whole account. */
export class ContractModuleClass extends PactPages {
  /** Whether each page is unlocked, by 0-based page number. */
  pageUnLockStates: boolean[] = [];
  private readonly tasks = new Map<number, AutoTask>();
  /**
   * Whether a signing is in progress. Taps are ignored until it ends, because they would refer to the
   * replaced attributes.
   */
  isSigning = false;

  override onModuleInitStart() {
    super.onModuleInitStart();
    register_handler("ContractManager", "ContractItems", () => this.onItemsChanged());
    register_handler("ContractManager", "Count", () => {
      // Watch `Count`, too, because a signing may roll the same attributes as before.
      this.contractChangeCheckAutoTasks();
      this.checkPageLockState();
    });
    register_handler("ContractItem", "lockState", () => Notifier.trigger(GameEventType.CONTRACT_LOCK));
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onLanLoaded, this);
    Notifier.listen(GameEventType.COLLECT_CONFIG_START, this.collectConfig, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initPageUnLockState, this);
  }

  collectConfig() {
    addRequiredTables(TABLE_NAMES);
  }

  override onLanLoaded(tables: LoadedTables) {
    super.onLanLoaded(tables);
    // Check the pages again, because the player's record may have loaded before the tables.
    this.initPageUnLockState();
  }

  // Unlocked pages

  getContractUnLockKey() {
    return `${UNLOCK_KEY_PREFIX}1`;
  }

  getContractPageUnLockKeys(): Record<number, string> {
    return Object.fromEntries(
      Array.from({ length: MAX_PAGES }, (_, index) => [index, `${UNLOCK_KEY_PREFIX}${index + 1}`]),
    );
  }

  initPageUnLockState() {
    this.pageUnLockStates = this.pageNumbers.map((page) => SystemLock.isUnlock(UNLOCK_KEY_PREFIX + page));
  }

  /** Unlocks the next page if its condition is met. Pages unlock one after another. */
  checkPageLockState() {
    const index = this.pageUnLockStates.indexOf(false);
    if (index < 0 || !SystemLock.isUnlock(UNLOCK_KEY_PREFIX + (index + 1))) return;
    this.pageUnLockStates[index] = true;
    Notifier.trigger(GameEventType.CONTRACT_SYSTEM_UNLOCK);
  }

  private get pageNumbers() {
    return Array.from({ length: this.getContractPageCnt() }, (_, index) => index + 1);
  }

  // Signing

  doRefineByBtnClick(page: number) {
    const cost = this.getContractRefineItemInfo(page);
    if (!cost || this.isSigning) return;
    if (cost.lackItemId !== undefined) return GF.showObtainWay(cost.lackItemId);
    if (SystemInfo.contractRefineConfirm && this.checkHightQualityAttr(page))
      this.confirmReplacement(() => this.reqRefine(page, 1));
    else this.reqRefine(page);
  }

  /** Asks whether good attributes may be replaced. Quick taps open only one dialog. */
  confirmReplacement(callback: () => void) {
    if (ViewFactory.findWindow("msg_box_window").length > 0) return;
    confirmThen("i18n_1070 \n i18n_1071", callback);
  }

  /**
   * Signs a page, which rolls its unlocked attributes again. `fromWindow` is 1 if that may replace good
   * attributes, otherwise 0.
   */
  async reqRefine(page: number, fromWindow = 0, callback?: ResponseCallback) {
    if (this.isSigning) return;
    this.isSigning = true;
    const response = await sendRequest("Quen_Ching", { ID: page, FromWindow: fromWindow }).finally(() => {
      this.isSigning = false;
    });
    callback?.(response);
  }

  /**
   * Locks or unlocks the slot. A second tap before the response would undo the first one, so it is ignored.
   */
  async lockContract(page: number, slotId: string, callback?: ResponseCallback) {
    const response = await sendRequestOnce("Lock_Contract", { ID: page, PageIds: slotId });
    if (response) callback?.(response);
  }

  // Auto-sign

  getAutoTaskData(page: number): AutoTask {
    const existing = this.tasks.get(page);
    if (existing) return existing;
    const task: AutoTask = {
      isRunning: false,
      status: AutoTaskStatus.Init,
      lastTime: -1,
      autoRefineCfg: this.getAutoRefineCfg(page) ?? { qualityId: 0, attrs: [] },
    };
    this.tasks.set(page, task);
    return task;
  }

  /** Returns the settings with which auto-sign was last started for the page on this device. */
  getAutoRefineCfg(page: number): AutoRefineCfg | undefined {
    const stored = core.Storage.getItem(getSettingsKey(page));
    if (!stored) return undefined;
    try {
      return JSON.parse(stored);
    } catch {
      return undefined;
    }
  }

  saveAutoRefineCfg({ qualityId, attrs }: AutoRefineCfg, page: number) {
    core.Storage.setItem(getSettingsKey(page), JSON.stringify({ qualityId, attrs }));
  }

  hasAutoTask() {
    return [...this.tasks.values()].some(({ isRunning }) => isRunning);
  }

  beginAutoTask(settings: AutoRefineCfg, page: number) {
    this.saveAutoRefineCfg(settings, page);
    Object.assign(this.getAutoTaskData(page), {
      autoRefineCfg: settings,
      lastTime: ServerTime.getServerTime(),
      status: AutoTaskStatus.Init,
      isRunning: true,
    });
    Notifier.trigger(GameEventType.CONTRACT_AUTO_REFINE);
  }

  stopAutoTask(page: number) {
    Object.assign(this.getAutoTaskData(page), {
      isRunning: false,
      lastTime: ServerTime.getServerTime(),
      status: AutoTaskStatus.Init,
    });
    Notifier.trigger(GameEventType.CONTRACT_AUTO_REFINE);
  }

  stopAllAutoTask() {
    for (const page of this.pageNumbers) this.stopAutoTask(page);
  }

  /** Advances auto-sign by one step on each page where it runs. */
  doUpdate() {
    for (const page of this.pageNumbers) {
      const task = this.getAutoTaskData(page);
      if (!task.isRunning) continue;
      if (task.status === AutoTaskStatus.Init && !this.isSigning) {
        task.status = AutoTaskStatus.Doing;
        this.doRefineByAutoRefine(page);
      } else if (task.status === AutoTaskStatus.Finish && ServerTime.getServerTime() >= task.lastTime) {
        task.status = AutoTaskStatus.Init;
      }
    }
  }

  doRefineByAutoRefine(page: number) {
    if (!this.getAutoTaskData(page).isRunning) return;
    const cost = this.getContractRefineItemInfo(page);
    if (!cost?.isEnough) {
      if (cost?.lackItemId !== undefined) GF.showObtainWay(cost.lackItemId);
      return this.stopAutoTask(page);
    }
    this.reqRefine(page, this.checkHightQualityAttr(page) ? 1 : 0, ({ Code }) => {
      // Also stop if the connection was lost, because nothing else would end the wait.
      if (Code !== 0) this.stopAutoTask(page);
    });
  }

  contractChangeCheckAutoTasks() {
    for (const [page, { isRunning, status }] of this.tasks)
      if (isRunning && status === AutoTaskStatus.Doing) this.doAutoTaskCheck(page);
  }

  /** Stops auto-sign if the page now has an attribute that the player wants. */
  doAutoTaskCheck(page: number) {
    const task = this.getAutoTaskData(page);
    const { qualityId, attrs } = task.autoRefineCfg;
    const wanted = attrs.filter(({ check }) => check).map(({ attr }) => attr);
    const isFound = this.getContractViewListDataByPageIdx(page).some(({ attrData, attrQuality }) => {
      if (!attrData || !attrQuality || isLocked(attrData)) return false;
      return attrQuality.ID <= qualityId && (wanted.length === 0 || wanted.includes(attrData.attr));
    });
    if (isFound) {
      this.stopAutoTask(page);
      GF.showTip("i18n_1072");
      return;
    }
    task.status = AutoTaskStatus.Finish;
    task.lastTime = ServerTime.getServerTime();
  }

  private onItemsChanged() {
    Notifier.trigger(GameEventType.CONTRACT_REFINE);
    this.contractChangeCheckAutoTasks();
  }
}

export const Contract = ContractModuleClass.initInstance(ContractModuleClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Contract: ContractModuleClass;
  }
}
