import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";

/** Codes that `onJumpCheck` receives from the temple. */
enum JumpCheck {
  Opens = 0,
  /** The temple isn't unlocked yet. The message tells how to unlock it. */
  Locked = 2,
}

const WATCH_EVENTS_TEXT = "i18n_951";
const LOCKED_TEXT = "i18n_1081";

function openShop(page: number) {
  closeAllWindows();
  Jump.to(JumpTarget.ShopView, { pages: page });
}

function openTemple() {
  if (!(SystemInfo.showShop ?? true)) return GF.showTip(WATCH_EVENTS_TEXT);
  if (!JumpModule.getJumpHandle(JumpTarget.RoleTemple)) return GF.showTip(LOCKED_TEXT);
  Jump.to(JumpTarget.RoleTemple, undefined, {
    onJumpCheck(code, message) {
      if (code === JumpCheck.Opens) closeAllWindows();
      else GF.showTip(code === JumpCheck.Locked && message ? message : LOCKED_TEXT);
    },
  });
}

const screenOpeners: Record<string, (() => void) | undefined> = {
  shop: () => openShop(2),
  special: () => openShop(4),
  seven: () => GF.showTip("i18n_950"),
  firstpay: () => openWindow("first_recharge_window"),
  pantheon: openTemple,
};

/** Returns how to get a gloop according to its item's table row, or undefined if the row doesn't say. */
function findItemSource(id: number) {
  const itemId = GameDataRole.getRoleCfgDataById(id)?.noumenonId ?? 0;
  const screenPath = ConfigLoad.ItemConfigData.getItemInfo(itemId)?.goToSystem;
  return screenPath ? { itemId, way: screenPath } : undefined;
}

/** Returns how to get a gloop, such as "shop", or "" if that isn't possible now. */
export function getGloopSource(id: number) {
  const path = GameDataRole.getRoleCfgDataById(id)?.getPath ?? "";
  const isClosed = path === "firstpay" && SystemInfo.closeFirstRecharge;
  return findItemSource(id)?.way ?? (isClosed ? "" : path);
}

/** Opens the screen on which the player can get the gloop. If there is none, shows a hint. */
export function openGloopSource(id: number) {
  const item = findItemSource(id);
  if (item) return Jump.goToItemGetWay(item.itemId);
  const openScreen = screenOpeners[getGloopSource(id)];
  if (openScreen) openScreen();
  else GF.showTip(WATCH_EVENTS_TEXT);
}
