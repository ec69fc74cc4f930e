import { neighbour } from "#scripts/client_core/modules/business";
import { ConfigLoad } from "#scripts/game_data/config_load";

/*
 * What the hall asks of features that load beside it, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

export const guide = () => neighbour("GuideManager");
export const lineups = () => neighbour("gamedata_lineup");
export const guild = () => neighbour("GuildManager");
export const vip = () => neighbour("VipData");
export const vipService = () => neighbour("gamedata_vip");
export const chat = () => neighbour("ChatMgr");
export const ratePrompt = () => neighbour("markData");
export const pushGifts = () => neighbour("GameDataPushGift");
export const firstRecharge = () => neighbour("gamedata_first_recharge");
export const signIn = () => neighbour("SevenSinInData");
export const subscriptions = () => neighbour("gamedata_subscribe");
export const invitations = () => neighbour("gamedata_linkage_card");
export const sceneReport = () => neighbour("gamedata_report_scene");
export const banners = () => neighbour("BannerListData");
export const survey = () => neighbour("gamedata_questionnaire");
export const sideBar = () => neighbour("gamedata_ttsidebar");
/** The answer opens its window. */
export const idleRewards = () => neighbour("gamedata_idle_reward");
export const powerSaving = () => neighbour("power_saving_control");

interface GloopTable {
  getNoumenonId(gloopId: number): number;
}

/** The item whose picture stands for a gloop. */
export function gloopItemId(gloopId: number) {
  const table = (ConfigLoad as { GloopHandBookData?: GloopTable }).GloopHandBookData;
  return table?.getNoumenonId(gloopId) ?? gloopId;
}
