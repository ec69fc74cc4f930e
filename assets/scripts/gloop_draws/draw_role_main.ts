import { bus, getFeature } from "#scripts/client_core/modules/business";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";

/** A way to get gloops, with a page in the window for draws. */
interface GloopDraw {
  /** Key of the draw's unlock condition. */
  lock: string;
  isOpen(): boolean;
  /** Whether the draw is enabled in the game's settings. */
  isgOpen(): boolean;
  isUnLock(): boolean;
  isRed?(): unknown;
}

/** Modules of the draws, in the order of their pages. */
const DRAW_MODULES = ["gamedata_draw_role_forever", "gamedata_draw_role_legend", "RoleTemple"] as const;
const PAGES = [...DRAW_MODULES.keys()];

const getGloopDraw = (page: number): GloopDraw => getFeature(DRAW_MODULES[page]);

export interface DrawPageOptions {
  jumpData?: { pIdx?: number };
}

/** All ways to get gloops: the Trace Summon, the Legend Summon and the Awakening Temple. */
export class DrawRoleMainWindowClass {
  getLocks() {
    return PAGES.map((page) => getGloopDraw(page).lock);
  }

  isOpenByIdx(page: number) {
    return getGloopDraw(page).isOpen();
  }

  isgOpenByIdx(page: number) {
    return getGloopDraw(page).isgOpen();
  }

  isUnLockByIdx(page: number) {
    return getGloopDraw(page).isUnLock();
  }

  isOpen() {
    return PAGES.some((page) => this.isOpenByIdx(page));
  }

  isgOpen() {
    return PAGES.some((page) => this.isgOpenByIdx(page));
  }

  isUnLock() {
    return PAGES.some((page) => this.isUnLockByIdx(page));
  }

  getUnLockDes() {
    return SystemLock.getDesc(SystemTargetType.GLOOPDRAW);
  }

  /** State of the badge for all draws. The temple has no badge. */
  isRed() {
    const isAnyRed =
      getGloopDraw(0).isRed?.() ||
      getFeature("gamedata_draw_role_privilege_card").isRed() ||
      getGloopDraw(1).isRed?.();
    return isAnyRed ? RedDotState.Red : RedDotState.None;
  }

  tryOpenWindow(options?: DrawPageOptions) {
    if (this.isOpen()) openWindow("draw_role_main_window", options);
  }
}

export const DrawRoleMain = new DrawRoleMainWindowClass();

bus.setModule("DrawRoleMainWindow", DrawRoleMain);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    DrawRoleMainWindow: DrawRoleMainWindowClass;
  }
}
