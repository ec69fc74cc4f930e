import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";
import { ConfigLoad } from "#scripts/game_data/config_load";

/*
 * What the hall asks of features that load beside it, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

/** Which node a step of the guide points at. */
type GuideTarget = Node | number | undefined;

interface Guide {
  // biome-ignore lint/suspicious/noExplicitAny: each target has fields of its own
  registerTargetHandler(type: string, getter: (target: any) => GuideTarget, owner: object): void;
  sendFinishEvent(event: string): void;
  isGuiding(): boolean;
}

interface Lineups {
  getSlotCount(): number;
  /** Gloop ids by position. */
  getLineByType(type: number): ArrayLike<number | undefined>;
  showSelectWindow(): void;
}

interface Guild {
  isJoinGuild(): boolean;
  c2sGetMyGuildData(): void;
}

interface Vip {
  getCurShowVipLevel(): number;
  getVipHeadDi(level: number): string;
}

interface VipService {
  isOpen(): boolean;
  isVip?: unknown;
  checkPopVipWindow(): void;
}

interface Recharge {
  init(entrance: object): void;
}

/** A feature that decides for itself when the hall shows the way to it. */
interface Offer {
  canShow(): boolean;
  showWindow(): void;
}

export const guide = () => neighbour<Guide>("GuideManager");
export const lineups = () => neighbour<Lineups>("gamedata_lineup");
export const guild = () => neighbour<Guild>("GuildManager");
export const vip = () => neighbour<Vip>("VipData");
export const vipService = () => neighbour<VipService>("gamedata_vip");
export const chat = () => neighbour<{ getSystemUnlock(): boolean }>("ChatMgr");
export const ratePrompt = () => neighbour<{ popMainLevelWindow(): void }>("markData");
export const pushGifts = () => neighbour<{ init(): void }>("GameDataPushGift");
export const firstRecharge = () => neighbour<Recharge>("gamedata_first_recharge");
export const signIn = () => neighbour<{ sevenSignInCheck(): void }>("SevenSinInData");
export const subscriptions = () => neighbour<{ updateAlways(): void }>("gamedata_subscribe");
export const invitations = () => neighbour<{ tryShowCdKeyWindow(): void }>("gamedata_linkage_card");
export const sceneReport = () =>
  neighbour<{ init(): void; onEnterHallMainView(): void }>("gamedata_report_scene");
export const banners = () => neighbour<{ canShowTypeEntrance(tab: number): boolean }>("BannerListData");
export const survey = () => neighbour<Offer>("gamedata_questionnaire");
export const sideBar = () => neighbour<Offer>("gamedata_ttsidebar");
/** The answer opens its window. */
export const idleRewards = () => neighbour<{ getHookReward(): void }>("gamedata_idle_reward");
export const powerSaving = () =>
  neighbour<{ updateTouchTime(): void; openWindow(): boolean }>("power_saving_control");

interface GloopTable {
  getNoumenonId(gloopId: number): number;
}

/** The item whose picture stands for a gloop. */
export function gloopItemId(gloopId: number) {
  const table = (ConfigLoad as { GloopHandBookData?: GloopTable }).GloopHandBookData;
  return table?.getNoumenonId(gloopId) ?? gloopId;
}
