import { Notifier } from "#scripts/client_core/events/notifier";
import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { Const } from "./const2";
import { GameEventType } from "./game_event";
import { type JumpExtra, JumpModule } from "./jump_module";

/** Targets that a button can lead the player to. The tables refer to them by these strings. */
export const JumpTarget = {
  Dungeon: "dungeon",
  Shop: "shop",
  Skill: "skill",
  Contract: "contract",
  HOMELAND: "homeland",
  ShopView: "ShopView",
  PersonalView: "PersonalView",
  TerritoryMineView: "TerritoryMineView",
  GuildView: "GuildView",
  ShopDraw: "ShopDraw",
  ShopSpecial: "ShopSpecial",
  ShopVip: "ShopVip",
  SubScribeWindow: "SubScribeWindow",
  WingDraw: "wingdraw",
  ArtifactForge: "artifactforge",
  NationalDay: "NationalDayWindow",
  RoleTemple: "RoleTemple",
} as const;

const tabs = Const.BOTTOM_TOGGLE;

/** Targets on the hall's tabs: the tab, and how to convert the given data for its view. */
const hallTabs: Record<string, [tab: number, jumpData?: (data: unknown) => unknown] | undefined> = {
  [JumpTarget.Dungeon]: [tabs.DUNGEON],
  [JumpTarget.Shop]: [tabs.SHOP],
  [JumpTarget.Skill]: [tabs.PERSONAL, () => ({ pages: 1 })],
  [JumpTarget.Contract]: [tabs.PERSONAL, () => ({ pages: 4 })],
  [JumpTarget.ShopView]: [tabs.SHOP, (data) => data],
  [JumpTarget.PersonalView]: [tabs.PERSONAL, (data) => data],
  [JumpTarget.TerritoryMineView]: [tabs.TERRITORY_MINE, (data) => data],
  [JumpTarget.HOMELAND]: [tabs.GUILD, (data) => data],
  [JumpTarget.GuildView]: [tabs.GUILD, (data) => data],
};

/** Pages of the shop that are targets of their own. */
const shopPages: Record<string, ((data: unknown) => object) | undefined> = {
  [JumpTarget.ShopDraw]: () => ({ pages: 0 }),
  [JumpTarget.ShopSpecial]: () => ({ pages: 4 }),
  [JumpTarget.ShopVip]: (jumpData) => ({ pages: 1, jumpData }),
};

/** Sends the player to a target. `extra` only has an effect if the feature registered the target itself. */
function to(target: string, data?: unknown, extra?: JumpExtra) {
  const page = shopPages[target];
  const hallTab = hallTabs[target];
  if (JumpModule.getJumpHandle(target)) {
    JumpModule.handleJump(target, data, extra);
  } else if (page) {
    to(JumpTarget.ShopView, page(data), extra);
  } else if (target === JumpTarget.SubScribeWindow) {
    openWindow("subscribe_window", { jumpData: data });
  } else if (hallTab) {
    const [tab, jumpData] = hallTab;
    Notifier.trigger(GameEventType.HALL_SELECT_VIEW, tab, { checkIndex: true, jumpData: jumpData?.(data) });
  }
}

/**
 * Sends the player to where an item can be obtained. The item's row contains the target, optionally followed
 * by ":" and unparsed data.
 */
function goToItemGetWay(itemId: number) {
  const screenPath = getGameTables()?.ItemConfigData?.getItemInfo(itemId)?.goToSystem;
  if (!screenPath) return;
  closeAllWindows();
  const [target, ...data] = screenPath.split(":");
  to(target, data.join(":"));
}

/** Sends the player to a target, or to where an item can be obtained. */
export const Jump = { to, goToItemGetWay };
