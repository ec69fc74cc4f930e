import { classNamed } from "#engine/component";
import { neighbour } from "#scripts/client_core/modules/business";

/* What the gloop draws ask of features that load beside them, or not at all: each is missing while its feature is. */

/** One way to come by gloops, with a page in the hub of the draws. */
interface GloopDraw {
  /** Its key among the things that unlock. */
  lock: string;
  isOpen(): boolean;
  /** The game has it switched on. */
  isgOpen(): boolean;
  isUnLock(): boolean;
  isRed?(): unknown;
}

/** In the order of the pages. */
export const drawOf = (page: number): GloopDraw | undefined => {
  const name = (["gamedata_draw_role_forever", "gamedata_draw_role_legend", "RoleTemple"] as const)[page];
  return name && neighbour(name);
};

export const drawCard = () => neighbour("gamedata_draw_role_privilege_card");
export const ratePrompt = () => neighbour("markData");

/** The shop that trades what players collect during an event. */
export const EVENT_SHOP = "activity_shop";
export const hasEventShop = () => classNamed(EVENT_SHOP) !== undefined;
