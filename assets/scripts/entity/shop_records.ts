import { bigint, int, long, mapOf, number, plainMap, record, string } from "./record";

export class ConsumeItem extends record("ConsumeItem", {
  ItemId: int,
  Count: bigint,
  LastResetTime: long,
}) {}

export class FirstRechargeManager extends record("FirstRechargeManager", {
  /**
   * Not 0 once the client has reported a hint to the first-purchase pack. Its window then no longer opens
   * after fights.
   */
  PatFaceFirstPop: number,
  /**
   * Number of hints to the first-purchase pack that the client has reported. The first is the pack's window
   * when it opens automatically.
   */
  IconTipShowCnt: number,
}) {}

export class GameMultiRechargeMgr extends record("GameMultiRechargeMgr", {
  /** By the pack's product row ID. */
  MultiRechargeItems: mapOf("MultiRechargeItem"),
}) {}

export class GamePayStatsManager extends record("GamePayStatsManager", {
  FirstPayProdId: string,
  FirstPayTime: number,
  FirstPayCNY: number,
  /** Total amount paid. Unlocks the chat once it reaches a threshold. */
  TotalPayCNY: number,
  TotalPayCnt: number,
  LastPayProdId: string,
  LastPayTime: number,
  PayDamionCount: number,
}) {}

export class GameReissueOrder extends record("GameReissueOrder", {
  OrderId: string,
  ProductId: string,
  CurrState: number,
  LastUpdateTime: number,
}) {}

export class GameShopManager extends record("GameShopManager", {
  NextRefreshTime: number,
  CircleStats: mapOf("GameShopRecord"),
  Version: number,
}) {}

export class GameShopRecord extends record("GameShopRecord", {
  GoodsId: number,
  /** Purchases since the shop was last refreshed. */
  CircleBuyCount: number,
  /** Price factor; 1: full price. */
  RandomDiscount: number,
}) {}

export class MultiRechargeItem extends record("MultiRechargeItem", {
  /** By day, 0 to 2; not 0 once claimed. */
  ReceiveDays: plainMap,
  /** Time of each claim in seconds, by day, 0 to 2. */
  ReceiveTime: plainMap,
  /** Time of the purchase, in seconds. */
  UnLockTime: int,
}) {}

export class NewVipMgr extends record("NewVipMgr", {
  /** Number of days in a row on which the player has logged in. */
  ContinueLoginDays: number,
  /** Number of packs bought, by VIP level. */
  RewardTimes: plainMap,
}) {}

export class ProductItem extends record("ProductItem", {
  ProductId: string,
  BuyTime: number,
  /** Purchases in the product's current cycle. */
  BuyCount: number,
  ActivityUid: string,
}) {}

export class TimeLimitItem extends record("TimeLimitItem", {
  ID: number,
  ProductId: string,
  Type: number,
  Level: number,
  /** Unix time in seconds. */
  ExpireTime: number,
  /** Start of the offer, in seconds. Of offers with the same priority, the oldest is shown. */
  LockTime: number,
}) {}
