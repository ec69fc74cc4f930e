import { Notifier } from "#scripts/client_core/events/notifier";
import { BusinessModuleCreate } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { addRequiredTables } from "#scripts/commons/start/subscribe_to_tables";
import type { ContractItem } from "#scripts/entity/collection_records";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { LOCKED_STATE } from "#scripts/game_data/rules/growth_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { ContractConfigData } from "#scripts/game_data/tables/contract_config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import "./pact_settings";

type SlotRow = TableRow<"ContractConfigData">;
type Grade = TableRow<"ContractColorPoolConfigData">;
/** A property and its maximum as in the pool tables: "AttackProp", "500%". */
export type PoolAttr = [name: string, maximum: string];

export interface SlotEntry {
  config: SlotRow;
  attrData?: ContractItem;
  /** Number of signings until the slot opens. */
  activeTime: number;
  /** Value as a share of the attribute's maximum. */
  attrRatio: number;
  attrQuality?: Grade;
}

export interface CostPart {
  itemId: number;
  needCnt: number;
  curCnt: number;
}

interface RefineCost {
  refine: CostPart;
  lock: CostPart;
  isEnough: boolean;
  lackItemId?: number;
}

interface Recommendation {
  name: string;
  /** How strongly the page recommends the property, as a number of marks. */
  value: number;
}

/** Recommendations from the tables for all slots of a page. */
interface PageRecommendations {
  sole: string[];
  recommended: Recommendation[];
}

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
/** Maximum number of attributes in a pool. */
const MAX_POOL_ATTRS = 20;
/** Grade of values above their maximum, or below the lowest grade's range. */
const FALLBACK_GRADE_ID = 7;
/** Grade S. Better grades have lower IDs. */
const GRADE_S_ID = 3;
/** Decimal places of a ratio. More would miss the exact limits of the grades. */
const RATIO_DECIMALS = 9;

export const isLocked = ({ lockState }: ContractItem) => lockState === LOCKED_STATE;

const getSettingsKey = (page: number) =>
  `auto_refine_setting_uid_${GameDataPlayer.getGamePlayer().PlayerUid}_pid_${page}`;

/**
 * The pacts: pages of random attributes that strengthen the whole account. Each attribute is in a slot.
 * Signing a page rolls its attributes again, except for those in locked slots.
 */
export class ContractModuleClass extends BusinessModuleCreate("Contract") {
  ContractConfigData = new ContractConfigData();
  ContractColorPoolConfigData = new ConfigData<Grade>();
  ContractAttrPoolConfigData = new ConfigData<TableRow<"ContractAttrPoolConfigData">>();
  private recommendationsByPage: Record<number, PageRecommendations> | undefined = undefined;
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

  onLanLoaded(tables: LoadedTables) {
    this.ContractConfigData = new ContractConfigData(tables.ContractConfigData);
    this.ContractColorPoolConfigData = new ConfigData(tables.ContractColorPoolConfigData);
    this.ContractAttrPoolConfigData = new ConfigData(tables.ContractAttrPoolConfigData);
    this.recommendationsByPage = undefined;
    // Check the pages again, because the player's record may have loaded before the tables.
    this.initPageUnLockState();
  }

  private onItemsChanged() {
    Notifier.trigger(GameEventType.CONTRACT_REFINE);
    this.contractChangeCheckAutoTasks();
  }

  // Pages

  getContractPageCnt() {
    return this.ContractConfigData.pageCnt;
  }

  private get pageNumbers() {
    return Array.from({ length: this.getContractPageCnt() }, (_, index) => index + 1);
  }

  /** Returns the page's data in the record, or undefined if the page was never signed. */
  getContractData(page: number) {
    return GameDataPlayer.getGamePlayer().ContractMgr.get(page);
  }

  getCfgByRefineCnt(page: number, count: number): SlotRow | undefined {
    return this.ContractConfigData.getContractCfg(page).find(({ quenching }) => {
      const [from, to] = quenching.split(",").map(Number);
      return from <= count && (to === -1 || to >= count);
    });
  }

  /** The row with the cost and the attribute pool of the next signing. */
  getContractCfg(page: number) {
    return this.getCfgByRefineCnt(page, this.getContractData(page)?.Count ?? 0);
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

  // Slots

  getContractViewListDataByPageIdx(page: number): SlotEntry[] {
    const pact = this.getContractData(page);
    return this.ContractConfigData.getContractCfg(page).map((config) => {
      const attrData = pact?.ContractItems.get(config.ID);
      const attrRatio = attrData ? this.getAttrRatio(config, attrData) : 0;
      return {
        config,
        attrData,
        activeTime: Math.max(0, Number(config.quenching.split(",")[0]) - (pact?.Count ?? 0)),
        attrRatio,
        attrQuality: attrData && this.getAttrColor(attrRatio),
      };
    });
  }

  getAttrRatio({ attrPoolId }: SlotRow, { attr, value }: Pick<ContractItem, "attr" | "value">) {
    const poolAttr = this.getContractPoolAttrNames(attrPoolId).find(([name]) => name === attr);
    return poolAttr ? Number((value / parseMaximum(poolAttr[1])).toFixed(RATIO_DECIMALS)) : 1;
  }

  getAttrColor(ratio: number): Grade | undefined {
    const grades = this.ContractColorPoolConfigData.getAll();
    const grade = Object.values(grades).find(
      ({ min_value, max_value }) => min_value < ratio && ratio <= max_value,
    );
    return grade ?? grades[FALLBACK_GRADE_ID];
  }

  private getItems(page: number) {
    return this.getContractData(page)?.ContractItems.values() ?? [];
  }

  getLockCharacerCnt(page: number) {
    return this.getItems(page).filter(isLocked).length;
  }

  getCanRefineCharacerCnt(page: number) {
    return this.getItems(page).length - this.getLockCharacerCnt(page);
  }

  /** Whether a signing may replace an attribute of this grade or a better one. */
  checkHightQualityAttr(page: number, threshold = GRADE_S_ID) {
    return this.getContractViewListDataByPageIdx(page).some(
      ({ attrData, attrQuality }) =>
        attrData && !isLocked(attrData) && attrQuality && attrQuality.ID <= threshold,
    );
  }

  /**
   * Locks or unlocks the slot. A second tap before the response would undo the first one, so it is ignored.
   */
  async lockContract(page: number, slotId: string, callback?: ResponseCallback) {
    const response = await sendRequestOnce("Lock_Contract", { ID: page, PageIds: slotId });
    if (response) callback?.(response);
  }

  // Attributes that a page can roll

  getContractPoolAttrNames(poolId: number): PoolAttr[] {
    const pool = this.ContractAttrPoolConfigData.getOne(poolId) as Record<string, unknown> | undefined;
    const columns = Array.from({ length: MAX_POOL_ATTRS }, (_, index) => pool?.[`attr_${index + 1}_name`]);
    return columns.filter(Boolean).map((text) => {
      const [name, maximum = ""] = String(text).split(":");
      return [name, maximum];
    });
  }

  /** Attributes that the next signing may roll. */
  getCanRineAttrs(page: number) {
    const row = this.getContractCfg(page);
    return row ? this.getContractPoolAttrNames(row.attrPoolId) : [];
  }

  getPageAllPoolIds(page: number) {
    return [...new Set(this.ContractConfigData.getContractCfg(page).map(({ attrPoolId }) => attrPoolId))];
  }

  getPageAllAttrs(page: number) {
    return this.getContractPoolAttrNames(this.getPageAllPoolIds(page)[0]);
  }

  /** Properties that no other page has. */
  getSoleProps(page: number) {
    return this.getPageRecommendations(page)?.sole ?? [];
  }

  getRecommendProps(page: number) {
    return this.getPageRecommendations(page)?.recommended ?? [];
  }

  private getPageRecommendations(page: number): PageRecommendations | undefined {
    this.recommendationsByPage ??= Object.fromEntries(
      Object.entries(this.ContractConfigData.getAllContractCfg()).map(([id, slots]) => [
        id,
        {
          sole: slots.flatMap(({ soleProps }) => soleProps.filter(Boolean)),
          recommended: slots.flatMap(({ recommendProps }) => parseRecommendations(recommendProps)),
        },
      ]),
    );
    return this.recommendationsByPage[page];
  }

  // Signing

  /** Reads a cost such as "11011003:5", and adds the number of these items that the player has. */
  getRefineItemInfo(cost: string): CostPart {
    const [itemId, needCnt] = cost.split(":").map(Number);
    return { itemId, needCnt, curCnt: GameDataPlayer.getItemCount(itemId) };
  }

  getContractRefineItemInfo(page: number): RefineCost | undefined {
    const row = this.getContractCfg(page);
    if (!row) return undefined;
    const refine = this.getRefineItemInfo(row.LevelItem);
    const lock = this.getRefineItemInfo(row.lockItem);
    lock.needCnt *= this.getLockCharacerCnt(page);
    const lackItemId = findLackingItem(refine, lock);
    return { refine, lock, isEnough: lackItemId === undefined, lackItemId };
  }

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
}

/** Converts a maximum to a number: "500%" is 5. */
function parseMaximum(text: string) {
  return text.indexOf("%") > 0 ? Number(text.replace("%", "")) / 100 : Number(text);
}

function parseRecommendations(texts: readonly string[]): Recommendation[] {
  return texts.flatMap((text) => {
    const [name, value, ...rest] = text.split(":");
    return value === undefined || rest.length > 0 ? [] : { name, value: Number(value) };
  });
}

function findLackingItem(refine: CostPart, lock: CostPart) {
  if (refine.curCnt < refine.needCnt) return refine.itemId;
  if (lock.curCnt < lock.needCnt) return lock.itemId;
  // Compare with the sum of both costs if they are for the same item.
  const isShort = refine.itemId === lock.itemId && refine.curCnt < refine.needCnt + lock.needCnt;
  return isShort ? refine.itemId : undefined;
}

export const Contract = ContractModuleClass.initInstance(ContractModuleClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Contract: ContractModuleClass;
  }
}
