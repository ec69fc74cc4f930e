import type { Node } from "#engine/node";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GuideUtils } from "./guide_utils";

const TABS = ["personal_view", "territory_mine_view", "dungeon_view", "guild_main_view", "shop_view"];

const shownIn = (layer: string) =>
  GuideUtils.getCanvasChild(layer)?.children.filter((child) => child.activeInHierarchy);

/** Some screens may be open and still leave the hall to the player. */
const isClear = (layer: string, ignored: object) =>
  shownIn(layer)?.every((child) => child.name in ignored) ?? false;

const shows = (layer: string, name?: string) =>
  Boolean(name && shownIn(layer)?.some((child) => child.name === name));

const hasNoWindow = () => isClear("window", SystemInfo.guideIgnoreWindows);

/** The player has tapped for a page that isn't there yet. */
const isLeaving = () =>
  TABS.some((page) => GameViewFactory.findView(page).some((proxy) => !proxy.getMainComp()));

export function isOnMainView() {
  return (
    !isLeaving() &&
    hasNoWindow() &&
    isClear("view", SystemInfo.guideIgnoreViews) &&
    shows("main", "hall_main_view")
  );
}

export function isOnView(name?: string) {
  return hasNoWindow() && shows("view", name);
}

export function isOnMainOrTab() {
  return isOnMainView() || TABS.some(isOnView);
}

/** Nothing of the tutorial may lie over these: the game does not go on before they are answered. */
const QUESTIONS = ["msg_box_window", "stop_server_window", "login_waiting_window"];

/** Whether a window keeps the player from a target, or from hearing a dialog out, which has none. */
export function isCovered(target?: Node) {
  const windows = shownIn("window") ?? [];
  if (windows.some(({ name }) => QUESTIONS.includes(name))) return true;
  if (!target) return false;
  const own = windows.findIndex((window) => window.isAncestorOf(target));
  return windows.slice(own + 1).some(({ name }) => !(name in SystemInfo.guideIgnoreWindows));
}

export const hasWindow = (name?: string) => shows("window", name);

export const isTopWindow = (name?: string) => Boolean(name && shownIn("window")?.at(-1)?.name === name);
