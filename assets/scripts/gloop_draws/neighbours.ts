import { bus } from "#scripts/client_core/business";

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

const service = <Service>(name: string) => bus.getModule(name as never, false) as Service | undefined;

/** In the order of the pages. */
export const drawOf = (page: number) => {
  const name = ["gamedata_draw_role_forever", "gamedata_draw_role_legend", "RoleTemple"][page];
  return name ? service<GloopDraw>(name) : undefined;
};

export const drawCard = () => service<DrawCard>("gamedata_draw_role_privilege_card");
export const ratePrompt = () => service<{ popRoleWindow(): void }>("markData");
