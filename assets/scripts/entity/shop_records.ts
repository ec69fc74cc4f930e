import { bigint, int, long, mapOf, number, plainMap, record, string } from "./record";

export class ConsumeItem extends record("ConsumeItem", {
  ItemId: int,
  Count: bigint,
  LastResetTime: long,
}) {}

export class FirstRechargeManager extends record("FirstRechargeManager", {
  /** Not 0 once the window popped up by itself. */
  PatFaceFirstPop: number,
  /** How often the entrance gave its hint after a lost fight. */
  IconTipShowCnt: number,
}) {}

export class GameMultiRechargeMgr extends record("GameMultiRechargeMgr", {
  /** By the pack's product row. */
  MultiRechargeItems: mapOf("MultiRechargeItem"),
}) {}

export class GamePayStatsManager extends record("GamePayStatsManager", {
  FirstPayProdId: string,
  FirstPayTime: number,
  FirstPayCNY: number,
  /** Opens the chat from a certain amount on. */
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
  /** Since the shop's last refresh. */
  CircleBuyCount: number,
  /** Price factor; 1 is the full price. */
  RandomDiscount: number,
}) {}

export class MultiRechargeItem extends record("MultiRechargeItem", {
  /** By day, 0 to 2; not 0 once taken. */
  ReceiveDays: plainMap,
  /** By day, 0 to 2. */
  ReceiveTime: plainMap,
  /** When the pack was bought, in seconds. */
  UnLockTime: int,
}) {}

export class NewVipMgr extends record("NewVipMgr", {
  /** In a row. */
  ContinueLoginDays: number,
  /** Gifts taken, by VIP level. */
  RewardTimes: plainMap,
}) {}

export class ProductItem extends record("ProductItem", {
  ProductId: string,
  BuyTime: number,
  /** In the product's current cycle. */
  BuyCount: number,
  ActivityUid: string,
}) {}

export class TimeLimitItem extends record("TimeLimitItem", {
  ID: number,
  ProductId: string,
  Type: number,
  Level: number,
  /** Seconds. */
  ExpireTime: number,
  /** Among equal offers the smaller one is shown. */
  LockTime: number,
}) {}
