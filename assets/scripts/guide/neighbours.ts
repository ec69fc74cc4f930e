import { neighbour } from "#scripts/client_core/modules/business";
import { ConfigLoad } from "#scripts/game_data/config_load";

/*
 * What the tutorial asks of features. Each is looked up when it is needed; without it the condition does not hold.
 */

export const gear = () => neighbour("gamedata_equip");
export const skills = () => neighbour("gamedata_skill");
export const partners = () => neighbour("gamedata_partner");
export const relics = () => neighbour("gamedata_remains");
export const research = () => neighbour("gamedata_research");
export const mine = () => neighbour("mine_utils");
export const dungeons = () => ConfigLoad.DungeonListData;
export const arena = () => neighbour("pvp_data");
export const territory = () => neighbour("TerritoryManager");
export const farm = () => neighbour("GameDataFarm");
export const lineups = () => neighbour("gamedata_lineup");
