import type { ComponentName } from "#engine/component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { CrossoverPart } from "#scripts/game_data/rules/crossover_rules";
import { Linkage86Manager } from "./gamedata_linkage86";

export interface HubTab {
  /** Component of the tab's page. */
  page: ComponentName;
  badge?: string;
  /** Part of the event that the tab shows. The tab closes when this part ends. */
  part?: CrossoverPart;
  /** Whether the tab is hidden, because its page would be empty. */
  isEmpty?: boolean;
}

/**
 * Returns the second tab: links to the game's web pages while that part of the event is running, otherwise
 * gifts for players who join the club or follow the game.
 */
function getSecondTab(): HubTab {
  if (Linkage86Manager.isLinkageCommunityOpen())
    return { page: "linkage86_tab1_hw_window", badge: RedDotKey.LinkageCommunity };
  if (!SystemInfo.linkageHW86) return { page: "linkage86_tab2_window", badge: RedDotKey.Linkage86GameClub };
  const badge = Linkage86Manager.isEasterOpen() ? RedDotKey.LinkageEaster : RedDotKey.Linkage86GameClub;
  return { page: "linkage86_tab2_hw_window", badge, isEmpty: !Linkage86Manager.clubUrl };
}

/** Returns the tabs of the event's window, from left to right. */
export const getHubTabs = (): HubTab[] => [
  { page: "linkage86_tab1_window", badge: RedDotKey.Linkage86GroupShare },
  getSecondTab(),
  { page: "linkage_card_page_list_view", part: CrossoverPart.Cards },
  { page: "linkage_card_page_task_view", badge: RedDotKey.LinkageCardTask, part: CrossoverPart.Tasks },
  { page: "linkage86_tab3_window", badge: RedDotKey.Linkage86EveryShare, part: CrossoverPart.Gifts },
  { page: "linkage86_tab4_window", badge: RedDotKey.Linkage86Collect, part: CrossoverPart.Hunt },
];

export const isShown = ({ part, isEmpty }: HubTab) =>
  !isEmpty && (part === undefined || Linkage86Manager.bActivityOpen(part));
