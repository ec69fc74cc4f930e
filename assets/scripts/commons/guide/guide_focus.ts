import type { Node } from "#engine/node";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GuideUtils } from "./guide_utils";

const TAB_PAGES = ["personal_view", "territory_mine_view", "dungeon_view", "guild_main_view", "shop_view"];

const getVisibleScreens = (layer: string) =>
  GuideUtils.getCanvasChild(layer)?.children.filter((child) => child.activeInHierarchy);

/** Whether the layer is empty, apart from ignored screens that leave the hall usable. */
const isClear = (layer: string, ignored: object) =>
  getVisibleScreens(layer)?.every((child) => child.name in ignored) ?? false;

const hasVisibleScreen = (layer: string, name?: string) =>
  Boolean(name && getVisibleScreens(layer)?.some((child) => child.name === name));

const hasNoWindow = () => isClear("window", SystemInfo.guideIgnoreWindows);

/** Whether the player has opened a page that hasn't loaded yet. */
const isPageLoading = () =>
  TAB_PAGES.some((page) => GameViewFactory.findView(page).some((proxy) => !proxy.getMainComp()));

export function isOnMainView() {
  return (
    !isPageLoading() &&
    hasNoWindow() &&
    isClear("view", SystemInfo.guideIgnoreViews) &&
    hasVisibleScreen("main", "hall_main_view")
  );
}

export function isOnView(name?: string) {
  return hasNoWindow() && hasVisibleScreen("view", name);
}

export function isOnMainOrTab() {
  return isOnMainView() || TAB_PAGES.some(isOnView);
}

/** Windows that the tutorial must not cover, because the player can't continue before they close. */
const BLOCKING_WINDOWS = ["msg_box_window", "stop_server_window", "login_waiting_window"];

/** Whether a window covers the target. Without a target, as for a dialog, only `BLOCKING_WINDOWS` count. */
export function isCovered(target?: Node) {
  const windows = getVisibleScreens("window") ?? [];
  if (windows.some(({ name }) => BLOCKING_WINDOWS.includes(name))) return true;
  if (!target) return false;
  const targetIndex = windows.findIndex((window) => window.isAncestorOf(target));
  return windows.slice(targetIndex + 1).some(({ name }) => !(name in SystemInfo.guideIgnoreWindows));
}

export const hasWindow = (name?: string) => hasVisibleScreen("window", name);

export const isTopWindow = (name?: string) =>
  Boolean(name && getVisibleScreens("window")?.at(-1)?.name === name);
