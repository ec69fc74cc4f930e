import { classNamed } from "#engine/component";
import { neighbour } from "#scripts/client_core/business";

/* What the gloop draws ask of features that load beside them, or not at all: each is missing while its feature is. */

/** One way to come by gloops, with a page in the hub. */
export interface GloopDraw {
  /** Its key among the things that unlock. */
  lock: string;
  isOpen(): boolean;
  /** The game has it switched on. */
  isgOpen(): boolean;
  isUnLock(): boolean;
  isRed?(): unknown;
}

interface DrawCard {
  canShowEntrance(): boolean;
  isRed(): unknown;
}

/** In the order of the pages. */
export const drawOf = (page: number) => {
  const name = ["gamedata_draw_role_forever", "gamedata_draw_role_legend", "RoleTemple"][page];
  return name ? neighbour<GloopDraw>(name) : undefined;
};

export const drawCard = () => neighbour<DrawCard>("gamedata_draw_role_privilege_card");
export const ratePrompt = () => neighbour<{ popRoleWindow(): void }>("markData");

/** The shop that trades what players collect during an event. */
export const EVENT_SHOP = "activity_shop";
export const hasEventShop = () => classNamed(EVENT_SHOP) !== undefined;
