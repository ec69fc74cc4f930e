import { BusinessModuleCreate } from "#scripts/client_core/modules/business";
import type { ContractItem } from "#scripts/entity/collection_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { LOCKED_STATE } from "#scripts/game_data/rules/growth_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { ContractConfigData } from "#scripts/game_data/tables/contract_config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";

export type SlotRow = TableRow<"ContractConfigData">;
export type Grade = TableRow<"ContractColorPoolConfigData">;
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

export interface RefineCost {
  refine: CostPart;
  lock: CostPart;
  isEnough: boolean;
  lackItemId?: number;
}

export interface Recommendation {
  name: string;
  /** How strongly the page recommends the property, as a number of marks. */
  value: number;
}

/** Recommendations from the tables for all slots of a page. */
interface PageRecommendations {
  sole: string[];
  recommended: Recommendation[];
}

/** Maximum number of attributes in a pool. */
const MAX_POOL_ATTRS = 20;
/** Grade of values above their maximum, or below the lowest grade's range. */
const FALLBACK_GRADE_ID = 7;
/** Grade S. Better grades have lower IDs. */
const GRADE_S_ID = 3;
/** Decimal places of a ratio. More would miss the exact limits of the grades. */
const RATIO_DECIMALS = 9;

export const isLocked = ({ lockState }: ContractItem) => lockState === LOCKED_STATE;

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

/** The pages of pacts: their slots, the attributes in them with their grades, and the cost of a signing. */
export class PactPages extends BusinessModuleCreate("Contract") {
  ContractConfigData = new ContractConfigData();
  ContractColorPoolConfigData = new ConfigData<Grade>();
  ContractAttrPoolConfigData = new ConfigData<TableRow<"ContractAttrPoolConfigData">>();
  private recommendationsByPage: Record<number, PageRecommendations> | undefined = undefined;

  onLanLoaded(tables: LoadedTables) {
    this.ContractConfigData = new ContractConfigData(tables.ContractConfigData);
    this.ContractColorPoolConfigData = new ConfigData(tables.ContractColorPoolConfigData);
    this.ContractAttrPoolConfigData = new ConfigData(tables.ContractAttrPoolConfigData);
    this.recommendationsByPage = undefined;
  }

  getContractPageCnt() {
    return this.ContractConfigData.pageCnt;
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

  private getItems(page: number) {
    return this.getContractData(page)?.ContractItems.values() ?? [];
  }

  // Attributes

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

  // Costs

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
}

function findLackingItem(refine: CostPart, lock: CostPart) {
  if (refine.curCnt < refine.needCnt) return refine.itemId;
  if (lock.curCnt < lock.needCnt) return lock.itemId;
  // Compare with the sum of both costs if they are for the same item.
  const isShort = refine.itemId === lock.itemId && refine.curCnt < refine.needCnt + lock.needCnt;
  return isShort ? refine.itemId : undefined;
}
