import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { preloadScreen } from "#scripts/client_core/screens/preload_screen";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import type { HallGuildTab } from "#scripts/commons/hall/hall_slots";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import type { HallTabOptions } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { showLock } from "#scripts/global/widgets/show_lock";

const { PERSONAL, GUILD, SHOP } = Const.BOTTOM_TOGGLE;

interface Tab {
  /** Name of the toggle's node. Some are named after a different page. */
  node: string;
  page: ComponentName;
  badge: string;
  /** Feature that has to be unlocked first. */
  lock?: string;
}

/** In order of `Const.BOTTOM_TOGGLE`. */
const tabs: Tab[] = [
  { node: "toggle_personal", page: "personal_view", badge: RedDotKey.Personal },
  {
    node: "toggle_partner",
    page: "territory_mine_view",
    badge: RedDotKey.Territory,
    lock: SystemTargetType.TERRITORY_ICON,
  },
  {
    node: "toggle_dungeon",
    page: "dungeon_view",
    badge: RedDotKey.Dungeon,
    lock: SystemTargetType.DUNGEON_ICON,
  },
  { node: "toggle_homeland", page: "guild_main_view", badge: RedDotKey.Guild, lock: SystemTargetType.GUILD },
  { node: "toggle_pub", page: "shop_view", badge: RedDotKey.Shop, lock: SystemTargetType.SHOP_ICON },
];
const toggles = tabs.map(({ node }) => `toggleContainer.${node}`);

/** Returns the key of a tab's badge. While the shop is closed, its tab only leads to the draws, and has their badge. */
const getBadge = ({ page, badge }: Tab) =>
  page === "shop_view" && !SystemInfo.showShop ? RedDotKey.Draw : badge;

const isLocked = ({ lock }: Tab) => lock !== undefined && !SystemLock.isUnlock(lock);

/** Extra width of the selected tab, taken from the others. */
const EXTRA_TAB_WIDTH = 40;
/** Duration of the change in the tabs' widths, in seconds. */
const RESIZE_SECONDS = 0.225;

/** The five tabs at the bottom of the hall. A tap opens a tab's page, a second tap closes it. */
@component("hall_bottom_view")
export class HallBottomView extends BaseComponent {
  @ncg({ list: toggles, type: "Toggle" }) toggles: Toggle[];
  /** Index of the open tab; null if none is open. */
  selectIdx: number | null = null;
  private initialWidth = 0;
  private initialDividerX = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.HALL_SELECT_VIEW, this.onSelectView, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, this.onLineupChanged, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLocks, this);
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.onGuildChanged, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onReportOver, this);
    Notifier.listen(UIEvents.VIEW_LOAD_FAILED, this.onPageFailed, this);
    for (const [index, tab] of tabs.entries()) showBadge(this.getPart(index, "redpoint"), getBadge(tab));
    registerGuideTargets(this, {
      personal_close: () => this.getPart(PERSONAL, "Checkmark"),
      main_tab: ({ index }) => this.toggles[index]?.node,
    });
    this.startGuildEntrance();
  }

  override start() {
    this.initialWidth = this.toggles[0].node.width;
    this.initialDividerX = this.getPart(0, "line").x;
    this.updateLocks();
  }

  /** Name of the open tab's page; "" if none is open. */
  getSelectView() {
    return this.selectIdx === null ? "" : tabs[this.selectIdx].page;
  }

  /** Node of the open tab. A tap on it closes the page. */
  getOpenTab() {
    return this.selectIdx === null ? undefined : this.toggles[this.selectIdx].node;
  }

  @ccg(toggles.map((node, tab) => ({ node, customEventData: tab })))
  onClickBottom(_touch: unknown, tab: number) {
    this.toggleTab(tab);
  }

  /** Opens a tab's page, or closes it if it is open. */
  private toggleTab(tab: number, options?: HallTabOptions) {
    let isChanged = true;
    if (this.selectIdx === tab) this.closeTab();
    else isChanged = this.openTab(tab, options);
    // Set all toggles, because a tap switches its toggle even if no page opens.
    this.toggles.forEach((toggle, i) => {
      toggle.setQuietly(i === this.selectIdx);
    });
    if (!isChanged) return;
    this.resizeTabs();
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
    Notifier.trigger(GameEventType.HALL_BOTTOM_CHANGE, this.selectIdx ?? -1);
    if (options?.event) Notifier.trigger(options.event, options.eventParam);
  }

  /** Opens a tab's page. Returns false if the tab is locked. */
  private openTab(tab: number, options?: HallTabOptions) {
    const { page, lock } = tabs[tab];
    if (isLocked(tabs[tab])) {
      GF.showTip(SystemLock.getDesc(lock as string) || "i18n_912");
      return false;
    }
    // Hide a previous page that is still loading, because it would open later, on top of the new one.
    const previousPage = this.getSelectView();
    if (previousPage && GameViewFactory.findView(previousPage).some((proxy) => !proxy.getMainComp()))
      GameViewFactory.hideView(previousPage);
    this.selectIdx = tab;
    GameViewFactory.showView(page, options);
    return true;
  }

  private closeTab() {
    this.selectIdx = null;
    // Hide all pages, because the previous one stays open while the next is loading.
    for (const { page } of tabs) GameViewFactory.hideView(page);
  }

  private closeIfOpen(tab: number, options?: HallTabOptions) {
    if (this.selectIdx === tab) this.toggleTab(tab, options);
  }

  // Requests from the rest of the game

  private onSelectView(tab: number, options: HallTabOptions = {}) {
    if (this.staysOnOpenTab(tab, options)) return;
    this.scheduleOnce(() => {
      if (options.close) this.closeIfOpen(tab, options);
      // Check again, because another request may have opened the tab in the meantime.
      else if (!this.staysOnOpenTab(tab, options)) this.toggleTab(tab, options);
    });
  }

  /** Whether a jump can stay on the open tab. The shop then only switches between its own tabs. */
  private staysOnOpenTab(tab: number, options: HallTabOptions) {
    if (!options.checkIndex || this.selectIdx !== tab) return false;
    if (tab === SHOP) Notifier.trigger(GameEventType.SHOP_JUMP_DATA, options);
    return true;
  }

  private onLineupChanged() {
    this.closeIfOpen(PERSONAL);
  }

  private onGuildChanged() {
    if (!this.isInGuild) this.closeIfOpen(GUILD);
  }

  /** Opens the page again, because the screen of a replay has closed it. */
  private onReportOver() {
    if (this.selectIdx !== null) GameViewFactory.showView(tabs[this.selectIdx].page);
  }

  private onPageFailed(page: string) {
    if (this.selectIdx !== null && page === this.getSelectView()) this.closeIfOpen(this.selectIdx);
  }

  private get isInGuild() {
    return GameDataPlayer.getGamePlayer().GuildManager.GuildId > 0;
  }

  private startGuildEntrance() {
    const { node } = this.toggles[GUILD];
    GF.addScriptComponent<BaseComponent & HallGuildTab>(node, "guild_main_entrance").initGuildMainEntrance();
    if (this.isInGuild) getFeature("GuildManager").c2sGetMyGuildData();
  }

  // Appearance

  private getPart(tab: number, name: string) {
    return this.toggles[tab].node.getChildByName(name) as Node;
  }

  private updateLocks() {
    tabs.forEach((tab, index) => {
      if (!isLocked(tab)) preloadScreen(tab.page);
      showLock(this.toggles[index].node, isLocked(tab));
    });
  }

  private resizeTabs() {
    const isSlow = core.Device.lowBenchMarkLevel();
    this.toggles.forEach(({ node }, tab) => {
      const share = this.selectIdx === tab ? 1 : -1 / tabs.length;
      const growth = this.selectIdx === null ? 0 : EXTRA_TAB_WIDTH * share;
      const width = this.initialWidth + growth;
      const x = this.initialDividerX + growth / 2;
      const line = this.getPart(tab, "line");
      const spread = () => this.stretchParts(tab);
      for (const part of [node, line]) tweens.stopTag("resize", part);
      if (isSlow) {
        node.width = width;
        line.x = x;
        spread();
        return;
      }
      tween(node).withTag("resize").to(RESIZE_SECONDS, { width }, { onUpdate: spread }).start();
      tween(line).withTag("resize").to(RESIZE_SECONDS, { x }).start();
    });
  }

  private stretchParts(tab: number) {
    const { width } = this.toggles[tab].node;
    this.getPart(tab, "lock").width = width;
    this.getPart(tab, "Checkmark").width = width + 2;
  }
}
