import type { TableRow } from "#scripts/game_data/tables/table_rows";

type Price = Pick<TableRow<"ProductsConfigData">, "price" | "us_price">;
type Sum = Pick<TableRow<"AccumulateRechargeConfigData">, "count" | "us_count">;

/** Whether prices and sums are in dollars. Otherwise they are in yuan, for the server and for all clients. */
export const money = { useUSDollar: true };

export const getPrice = ({ price, us_price }: Price) => (money.useUSDollar ? us_price : price);
export const getSum = ({ count, us_count }: Sum) => (money.useUSDollar ? us_count : count);
