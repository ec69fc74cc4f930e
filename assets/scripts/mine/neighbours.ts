import { neighbour } from "#scripts/client_core/modules/business";

/*
 * What the mine asks of features that load beside it. Each is looked up when it is needed, and missing while its
 * feature is.
 */

export const guide = () => neighbour("GuideManager");
export const research = () => neighbour("gamedata_research");
export const crossover = () => neighbour("Linkage86Manager");
export const cookieFactory = () => neighbour("CookieFactoryData");
