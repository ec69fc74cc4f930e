import { bigint, number, record, string } from "./record";

/** A counter that restarts in each cycle. */
export class CycleItem extends record("CycleItem", {
  CurrValue: bigint,
  CurrString: string,
  LastChange: bigint,
}) {}

export class ExchangeItem extends record("ExchangeItem", {
  ID: number,
  ExchangeTime: number,
  /** Number of exchanges in the current cycle. */
  ExchangeCount: number,
}) {}
