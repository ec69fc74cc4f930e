import { neighbour } from "#scripts/client_core/business";

/*
 * What the settings ask of features that load beside them, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

interface Vip {
  getShowVip(): boolean;
  /** 1 hides the level, 0 shows it. */
  setVipShow(hidden: 0 | 1): void;
}

interface VipService {
  reqVip(): void;
  isOpen(): boolean;
  isVip?: unknown;
}

export const vip = () => neighbour<Vip>("VipData");
export const vipService = () => neighbour<VipService>("gamedata_vip");
export const chat = () => neighbour<{ updateUserInfo(): void }>("ChatMgr");
export const research = () => neighbour<{ isRed(): boolean; isResearching(): boolean }>("gamedata_research");
