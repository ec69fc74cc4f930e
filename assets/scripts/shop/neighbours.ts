import { neighbour } from "#scripts/client_core/business";

/** What the shop asks of the VIP levels; missing while they are. */
interface Vip {
  getCurVipLevel(): number;
  getMaxLevel(): number;
  getCurExp(): number;
  getExpByLevel(level: number): number;
  getVipIcon(level: number): string;
  canGetDailyExp(): boolean;
  getDailyExp(): void;
  getNextDayLoginExp(): number;
}

export const vip = () => neighbour<Vip>("VipData");
