import type { FontAsset } from "#engine/assets/kinds";
import type { Color } from "#engine/color";
import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { SpriteFrame } from "#engine/sprite_frame";
import { Button } from "#engine/widgets/button";
import { Label, textStyle } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { Toggle } from "#engine/widgets/toggle";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { showLock } from "#scripts/global/widgets/show_lock";

/** Component of a page, optionally followed by ":" and the path of a page that is already in the prefab. */
export type TabPage = ComponentName | `${ComponentName | ""}:${string}`;

declare module "#kit/build" {
  interface ComponentValues {
    tab_container: { names_page_script?: readonly TabPage[] };
  }
}

interface Tab {
  node: Node;
  button?: Button;
  image?: Sprite;
  title?: Label;
  lock?: Node;
  /** Name of the page's component, by which the page is loaded. */
  script: ComponentName | undefined;
  page?: Node;
  /** Data for a page that is still loading. */
  data?: unknown;
}

type PageCallback = (index: number, page: Node) => void;

const LOCKED_TITLE_COLOR = "#B6B6B6";
const OPEN_TITLE_COLOR = "#FFFFFF";

/**
 * Tabs that show one page at a time. Every child of the node is a tab. Its page is part of the prefab, or
 * loads when it is first shown.
 */
@component("tab_container")
export class TabContainer extends BaseView {
  static override readonly values = [
    "reset_on_enable",
    "idx_default_tab",
    "spf_normal",
    "spf_selected",
    "font_normal",
    "font_selected",
    "color_normal",
    "color_selected",
    "normal_outline",
    "select_outline",
    "node_content",
    "node_none",
    "names_page_script",
  ];

  /** Whether the default tab is selected each time the tabs are shown. */
  reset_on_enable = false;
  idx_default_tab = 0;
  spf_normal: SpriteFrame | string | undefined = undefined;
  spf_selected: SpriteFrame | string | undefined = undefined;
  font_normal: FontAsset | undefined = undefined;
  font_selected: FontAsset | undefined = undefined;
  color_normal: Color = "#ffffff";
  color_selected: Color = "#ffffff";
  /** Outline of the titles of unselected tabs. By default, the titles keep their own. */
  normal_outline: Color | undefined = undefined;
  select_outline: Color | undefined = undefined;
  /** Parent of the pages. Default: the node of the tabs. */
  node_content: Node | undefined = undefined;
  /** Shown while the selected tab has no page. */
  node_none: Node | undefined = undefined;
  /** Page of each tab. */
  names_page_script: TabPage[] = [];
  /** Keys of the unlock rules, by tab. */
  lockConfig: Record<number, string | undefined> = {};

  private tabs: Tab[] | undefined = undefined;
  private current = -1;
  private onTabOpened: PageCallback | undefined = undefined;
  private onPageLoaded: PageCallback | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLockInfo, this);
    if (this.current < 0) this.changeTab(this.idx_default_tab);
  }

  override onEnable() {
    super.onEnable();
    if (this.reset_on_enable) this.changeTab(this.idx_default_tab);
    this.updateLockInfo();
  }

  /** Sets a callback that is called each time a page is shown. */
  setOpenTabCallback(callback: PageCallback) {
    this.onTabOpened = callback;
  }

  setPageLoadedCallback(callback: PageCallback) {
    this.onPageLoaded = callback;
  }

  getTab(index: number): Node | undefined {
    return this.allTabs[index]?.node;
  }

  setTabActive(index: number, active: boolean) {
    const tab = this.getTab(index);
    if (tab) tab.active = active;
  }

  getTabIdx() {
    return this.current;
  }

  changeTabStr(index: number, text: string) {
    const title = this.allTabs[index]?.title;
    if (title) title.text = text;
  }

  // Locks

  initLock(keys: Record<number, string | undefined>) {
    this.lockConfig = keys;
  }

  updateLockInfo() {
    if (!this.node.activeInHierarchy) return;
    for (const [index, { node, lock, title }] of this.allTabs.entries()) {
      if (!lock) continue;
      const locked = this.isLocked(index);
      if (this.lockConfig[index] && lock.active !== locked && title)
        title.color = locked ? LOCKED_TITLE_COLOR : OPEN_TITLE_COLOR;
      showLock(node, locked);
    }
  }

  private isLocked(index: number) {
    const key = this.lockConfig[index];
    return key !== undefined && !core.SystemLock.isUnlock(key);
  }

  // Selection

  onTabClicked(_event: unknown, index: string) {
    this.changeTab(Number.parseInt(index, 10));
  }

  /**
   * Selects a tab, and passes the data to its page. If the tab is locked, only tells the player how to unlock
   * it.
   */
  changeTab(index: number, data?: unknown) {
    if (this.isLocked(index)) {
      this.updateToggles();
      UIUtils.showTip(core.SystemLock.getDesc(this.lockConfig[index] ?? ""));
      return;
    }
    if (index === this.current) return this.setOpenData(index, data);
    const previousTab = this.allTabs[this.current];
    const tab = this.allTabs[index];
    if (!tab) return;
    if (previousTab) {
      this.updateAppearance(previousTab, false);
      if (previousTab.page) previousTab.page.active = false;
    }
    this.current = index;
    this.updateAppearance(tab, true);
    this.updateToggles();
    this.showPage(index, tab, data);
  }

  setOpenData(index: number, data?: unknown) {
    const tab = this.allTabs[index];
    if (!tab || data === undefined) return;
    // Keep the latest data for a page that is still loading.
    if (!tab.page) tab.data = data;
    const page = tab.page?.components.find((candidate) => "openData" in candidate);
    (page as { openData?(data: unknown): void } | undefined)?.openData?.(data);
  }

  private updateAppearance({ node, button, image, title }: Tab, isSelected: boolean) {
    const frame = isSelected ? this.spf_selected : this.spf_normal;
    const font = isSelected ? this.font_selected : this.font_normal;
    const outline = isSelected ? this.select_outline : this.normal_outline;
    if (button) button.interactable = !isSelected;
    // Suppress touches, because a disabled button shakes when it is touched, as if the selected tab were
    // locked.
    node.isTouchPaused = isSelected;
    if (image && frame) image.frame = frame;
    if (!title) return;
    title.color = isSelected ? this.color_selected : this.color_normal;
    if (font) UIUtils.setFont(title, font);
    if (outline) title.style = textStyle({ outline }, title.style);
  }

  /**
   * Updates tabs that are toggles, because the selection may come from code, or a lock may have refused it.
   */
  private updateToggles() {
    const toggles = this.allTabs.map(({ button }) => (button instanceof Toggle ? button : undefined));
    toggles[this.current]?.setQuietly(true);
    for (const [index, toggle] of toggles.entries()) if (index !== this.current) toggle?.setQuietly(false);
  }

  // Pages

  private showPage(index: number, tab: Tab, data: unknown) {
    if (this.node_none) this.node_none.active = !tab.page && !tab.script;
    if (!tab.page) {
      tab.data = data ?? tab.data;
      if (tab.script) this.loadPage(index, tab, tab.script);
      return;
    }
    tab.page.active = true;
    this.setOpenData(index, data);
    this.onTabOpened?.(index, tab.page);
  }

  private loadPage(index: number, tab: Tab, script: ComponentName) {
    const parent = this.node_content ?? this.node;
    // The previous page is already hidden, so freeze the display until the new one opens.
    screenReveal.holdUntilNextScreen(parent);
    UIUtils.addView(script, parent, undefined, (page) => {
      if (tab.page || !this.isAlive) return page.destroy();
      tab.page = page;
      const isShown = this.current === index;
      page.active = isShown;
      if (isShown) screenReveal.hideUntilLoaded(page, false);
      this.setOpenData(index, tab.data);
      this.onPageLoaded?.(index, page);
      if (isShown) this.onTabOpened?.(index, page);
    });
  }

  /** All tabs. Created on first use, because the screen may change the names of the pages before that. */
  private get allTabs(): Tab[] {
    this.tabs ??= this.node.children.map((node, index) => this.createTab(node, index));
    return this.tabs;
  }

  private createTab(node: Node, index: number): Tab {
    const [script = "", path] = (this.names_page_script[index] ?? "").split(":");
    const button = node.getComponent(Button);
    if (button?.clickEvents.length === 0)
      button.clickEvents.push({
        target: this.node,
        component: "tab_container",
        handler: "onTabClicked",
        customEventData: String(index),
      });
    const page = path ? (this.node_content ?? this.node).find(path) : undefined;
    if (page) page.active = false;
    return {
      node,
      button,
      image: node.getChildByName("spr_tab")?.getComponent(Sprite),
      title: node.getChildByName("lbl_title")?.getComponent(Label),
      lock: node.getChildByName("lock"),
      script: (script || undefined) as Tab["script"],
      page,
    };
  }
}
