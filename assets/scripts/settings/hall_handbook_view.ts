import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { TabContainer } from "#scripts/global/lists/tab_container";

/** Unlock conditions by tab. Equipment is unlocked from the start. */
const locks = {
  1: SystemTargetType.SKILL_TAB,
  2: SystemTargetType.PARTNER_ICON,
  3: SystemTargetType.Wing,
};

const badgeKeys = [
  RedDotKey.HandbookEquip,
  RedDotKey.HandbookSkill,
  RedDotKey.HandbookPartner,
  RedDotKey.HandbookWing,
];

/** The collection book, as a tab next to the daily tasks. */
@component("hall_handbook_view")
export class HallHandbookView extends BaseView {
  static readonly resPath = "prefab/settings/hall_handbook_view";

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;

  override onLoad() {
    super.onLoad();
    this.tabs.initLock(locks);
    const getBadge = (tab: number) => this.tabs.getTab(tab)?.getChildByName("redpoint") as Node;
    showBadges(Object.fromEntries(badgeKeys.map((key, tab) => [key, getBadge(tab)])));
  }
}
