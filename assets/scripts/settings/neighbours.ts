import { neighbour } from "#scripts/client_core/modules/business";

/*
 * What the settings ask of features that load beside them, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

export const vip = () => neighbour("VipData");
export const vipService = () => neighbour("gamedata_vip");
export const chat = () => neighbour("ChatMgr");
export const research = () => neighbour("gamedata_research");
