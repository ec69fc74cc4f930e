import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadges } from "#scripts/commons/badges/badges";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Linkage86Manager } from "./gamedata_linkage86";
import { HubClubButton } from "./hub_club_button";
import { getHubTabs, type HubTab, isShown } from "./hub_tabs";

/** Index of the tab that is selected first if the default one is hidden. */
const HOME_TAB = 0;
/** Index of the tab that is selected first. */
const DEFAULT_TAB = 1;
const TOGGLE_NAMES = [1, 2, 3, 4, 5, 6].map((number) => `Toggle${number}`);

/** The window of the crossover event, with pages for its cards, gifts and games. */
@component("linkage86_window")
export class Linkage86Window extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg("bg.content") content: Node;
  @ncg("bg.top_bg") bar: Node;
  @ncg("bg.btn_gameClub") clubNode: Node;
  @ncg("bg.btn_gameClub.redpoint") clubBadge: Node;
  @ncg("bg.btn_name") clubName: Node;
  @ncg("bg.layout") timeRow: Node;
  @ncg("bg.layout.layout.lefttime:lab") leftTime: Label;
  private tabs: HubTab[] = [];
  private selectedTab = DEFAULT_TAB;
  private endTime = 0;
  private club: HubClubButton;
  private readonly loadingPages = new Set<string>();

  override onLoad() {
    super.onLoad();
    this.tabs = getHubTabs();
    if (!isShown(this.tabs[DEFAULT_TAB])) this.selectedTab = HOME_TAB;
    const getTabBadge = ({ badge }: HubTab, index: number): [string, Node][] =>
      badge ? [[badge, this.bar.find(`${TOGGLE_NAMES[index]}.redpoint`) as Node]] : [];
    showBadges(Object.fromEntries(this.tabs.flatMap(getTabBadge)));
    this.club = new HubClubButton({
      button: this.clubNode,
      name: this.clubName,
      redpoint: this.clubBadge,
    });
    Notifier.listen(GameEventType.SETUP_SHOW_GAMECLUB, () => this.club.showNative(), this);
    Notifier.listen(GameEventType.SETUP_HIDE_GAMECLUB, () => this.club.hideNative(), this);
    Notifier.listen(GameEventType.WINDOW_OPACITY_CHANGE, this.onOpacity, this);
  }

  override onShow() {
    this.refreshBar();
    this.bar.children[this.selectedTab].getComponent(Toggle)?.setQuietly(true);
    this.showPage();
  }

  override onDisable() {
    this.club.hideNative();
    super.onDisable();
  }

  override onDestroy() {
    this.club?.destroy();
    super.onDestroy();
  }

  @ccg(TOGGLE_NAMES.map((name, tab) => ({ node: `bg.top_bg.${name}`, customEventData: tab })))
  onClickToggle(_event: unknown, tab: number) {
    if (tab === this.selectedTab) return;
    this.selectedTab = tab;
    this.showPage();
  }

  @ccg("bg.btn_gameClub")
  onGameClubClick() {
    this.club.click();
  }

  @ccg("bg.bg.btn_close")
  onClickClose() {
    this.club.hideNative();
    this.close();
  }

  /** Hides the tabs of parts that aren't running, and those whose page would be empty. */
  private refreshBar() {
    for (const [index, toggle] of this.bar.children.entries()) {
      toggle.active = isShown(this.tabs[index]);
      const { mark } = toggle.getComponent(Toggle) ?? {};
      if (mark) mark.width = toggle.width;
    }
    this.bar.getComponent(Layout)?.updateLayout();
  }

  private showPage() {
    const tab = this.tabs[this.selectedTab];
    for (const page of this.content.children) page.active = page.name === tab.page;
    if (!this.content.getChildByName(tab.page)) this.loadPage(tab.page);
    this.showTime(tab);
    this.club.showFor(tab);
  }

  private loadPage(name: ComponentName) {
    if (this.loadingPages.has(name)) return;
    this.loadingPages.add(name);
    const onFinished = () => this.loadingPages.delete(name);
    const onLoaded = (page: Node) => {
      onFinished();
      // Hide the page if the player has selected another tab in the meantime.
      page.active = name === this.tabs[this.selectedTab].page;
    };
    GF.addView(name, this.content, undefined, onLoaded, onFinished);
  }

  private showTime(tab: HubTab) {
    this.unschedule(this.tick);
    const hasEnd = tab.part !== undefined && isShown(tab);
    this.timeRow.active = hasEnd;
    if (!hasEnd || tab.part === undefined) return;
    this.endTime = Linkage86Manager.getEndTime(tab.part);
    this.setTimer(1, this.tick);
  }

  /** Updates the countdown. A part that has ended loses its tab, but an open page stays. */
  private tick() {
    const secondsLeft = this.endTime - ServerTime.getServerTime();
    if (secondsLeft > 0) {
      this.leftTime.text = TimeUtils.getFormatTime5(secondsLeft);
      return;
    }
    this.unschedule(this.tick);
    this.refreshBar();
  }

  private onOpacity() {
    this.club.showNative((this.root?.opacity ?? 0) > 0);
  }
}
