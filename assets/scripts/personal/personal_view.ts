import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import GameView from "#scripts/client_core/screens/game_view";
import type { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { TabContainer } from "#scripts/global/lists/tab_container";

/** Badges in the order of the tabs. Pacts have none. */
const badgeKeys = [
  RedDotKey.PersonalRole,
  RedDotKey.PersonalSkill,
  RedDotKey.Partner,
  RedDotKey.PersonalRemains,
];

/** Options with which the hall opens the page. `pages` is the index of the tab to show. */
interface PersonalViewOptions {
  jumpData?: { pages?: number };
}

/** The page about the player's own strength: gloops, skill books, pets, relics, pacts. */
@component("personal_view")
export class PersonalView extends GameView {
  static readonly resPath = "prefab/hall/personal/personal_view";

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;

  override onLoad() {
    super.onLoad();
    this.tabs.initLock({
      1: SystemTargetType.SKILL_TAB,
      2: SystemTargetType.PARTNER_ICON,
      3: SystemTargetType.REMAINS,
      4: getFeature("Contract").getContractUnLockKey(),
    });
    const getBadge = (tab: number) => this.tabs.getTab(tab)?.find("redpoint") as Node;
    showBadges(Object.fromEntries(badgeKeys.map((key, tab) => [key, getBadge(tab)])));
    registerGuideTargets(this, { personal_tab: ({ index }) => this.tabs.getTab(index) });
    getFeature("GuideManager").registerCondHandler(
      "personal_tab_selected",
      ({ index }) => this.tabs.getTabIdx() === index,
      this,
    );
  }

  override onShow({ jumpData }: PersonalViewOptions = {}) {
    if (jumpData?.pages !== undefined) this.tabs.changeTab(jumpData.pages);
  }

  /** Sets how much of the hall the page covers, and notifies the hall. */
  updateDisplay(type: DisplayType) {
    this.displayType = type;
    Notifier.trigger(GameEventType.MAX_DISPLAY_TYPE, type);
  }
}
