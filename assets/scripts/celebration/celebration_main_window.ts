import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/network/tcp_event";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { CelebrationActsData, type CelebrationOpening } from "./celebration_acts_data";
import {
  CelebrationPrefabPath,
  CelebrationTheme,
  type CelebrationView,
  CelebrationViewConfig,
} from "./celebration_config";
import type { CelebrationPart } from "./celebration_data";
import { CelebrationThemeBaseView } from "./celebration_theme_base_view";
import { type CelebrationViewBase, TASKS_INDEX } from "./celebration_view_base";

/** Maximum number of seconds for which a page can block the input. */
const MAX_BLOCK_SECONDS = 30;

/** Seconds between the end of a run and the check for the next one. */
const NEXT_RUN_DELAY_SECONDS = 2;

interface SelectedPart {
  part: CelebrationPart;
  view: CelebrationView;
  /** End of the current run, in seconds of server time. */
  end: number;
}

/** All parts of the celebration: a strip of icons, and the page of the selected part. */
@component("celebration_main_window")
export class CelebrationMainWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/celebration/celebration_main_window";

  override displayType = DisplayType.FullCover;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.theme") themeHolder: Node;
  @ncg("windowNode.view_content") pageHolder: Node;
  @ncg({ path: "windowNode.cele_time", optional: true }) time: Node | undefined;
  @ncg({ path: "windowNode.cele_time.txt:lab", optional: true }) timeText: Label | undefined;
  @ncg({ list: "windowNode.node_item.node_item_layout.node_item[1-4]", type: CommonItemView })
  currencies: CommonItemView[];
  @ncg("windowNode.mask") blocker: Node;
  private theme: CelebrationThemeBaseView | undefined = undefined;
  private firstIndex = 0;
  private parts: readonly CelebrationPart[] = [];
  /** Pages that were opened so far, by `ActType`. */
  private readonly pages = new Map<string, CelebrationViewBase>();
  private selectedPart: SelectedPart | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.CELE_THEME_SELECT, this.selectPart, this);
    Notifier.listen(GameEventType.CELE_SHOW_MASK, this.blockInput, this);
    // Unblock the input, because the response that a page was waiting for won't arrive any more.
    Notifier.listen(FrameEvent.TCP_CLOSE, this.unblockInput, this);
    Notifier.listen(FrameEvent.TCP_ERROR, this.unblockInput, this);
    this.unblockInput();
    for (const { node } of this.currencies) node.active = false;
  }

  override onShow({ actId }: CelebrationOpening = {}) {
    this.parts = CelebrationActsData.getShowActs();
    const wantedIndex = this.parts.findIndex(({ ID }) => ID === actId);
    if (wantedIndex >= 0) this.firstIndex = wantedIndex;
    if (this.theme) this.showParts();
    else this.loadTheme();
  }

  private loadTheme() {
    this.themeHolder.destroyAllChildren();
    const path = `${CelebrationPrefabPath}theme/${CelebrationTheme.guoqing.name}`;
    this.loadPrefab(path, this.themeHolder, (node) => {
      // Discard the theme if it was loaded twice, because the window was shown twice in a row.
      if (!this.isAlive || this.theme) return node.destroy();
      this.theme = GF.addScriptComponent(node, CelebrationThemeBaseView);
      this.showParts();
    });
  }

  private showParts() {
    this.theme?.initUI(this, this.parts, this.firstIndex);
    CelebrationActsData.selectedIndex = this.firstIndex;
    Notifier.trigger(GameEventType.CELE_THEME_SELECT, this.firstIndex);
  }

  // Selecting a part

  private selectPart(index: number) {
    if (index === TASKS_INDEX) {
      this.close();
      openWindow("daily_handbook_window");
      return;
    }
    const part = this.parts[index];
    if (!part) return Log.e(this._TAG, "活动已经过期");
    const view = CelebrationViewConfig.get(part.ActType);
    if (!view) return Log.e(this._TAG, "不存在前端活动配置，请检查");
    this.getShowContent()?.hideView();
    if (!view.comp) return Log.e(this._TAG, "没有配置脚本名字");
    this.selectedPart = { part, view, end: CelebrationActsData.getRunEnd(part) };
    this.countDown();
    this.showCurrencies(part);
    this.theme?.refreshShop(view, part);
    const page = this.getShowContent();
    if (page) page.showView(part);
    else this.loadPage(part, view.comp);
  }

  private loadPage(part: CelebrationPart, comp: ComponentName) {
    const { ActType } = part;
    UIUtils.addView(comp, this.pageHolder, part, (node) => {
      // Discard the page if it was requested twice, because the player selected it again while it was
      // loading.
      if (!this.isAlive || this.pages.has(ActType)) return node.destroy();
      const page = node.getComponent<CelebrationViewBase>(comp) as CelebrationViewBase;
      this.pages.set(ActType, page);
      page.initData(part);
      if (this.selectedPart?.part.ActType !== ActType) page.hideView();
    });
  }

  /** The page of the selected part; undefined while it loads. */
  getShowContent() {
    return this.selectedPart && this.pages.get(this.selectedPart.part.ActType);
  }

  private showCurrencies({ itemID, itemID2 }: CelebrationPart) {
    const used = [itemID, itemID2].filter(Boolean);
    for (const [index, currency] of this.currencies.entries()) {
      currency.node.active = index < used.length;
      if (used[index]) currency.initParams({ itemId: used[index] });
    }
  }

  // Time

  private countDown() {
    this.unschedule(this.showTime);
    if (!this.time || !this.selectedPart) return;
    const { part, view } = this.selectedPart;
    this.time.active = view.showTime && Boolean(part.BeginTime && part.RunTime);
    if (!this.time.active) return;
    this.setTimer(1, this.showTime);
  }

  private get secondsLeft() {
    return this.selectedPart ? this.selectedPart.end - ServerTime.getServerTime() : 0;
  }

  private showTime() {
    const secondsLeft = this.secondsLeft;
    if (this.timeText)
      this.timeText.text = secondsLeft > 0 ? TimeUtils.getFormatTime(secondsLeft) : "i18n_1172";
    if (secondsLeft > 0) return;
    // Close the shop, so that nobody pays for an event that has ended.
    ViewFactory.closeWindow("common_shop_window");
    this.unschedule(this.showTime);
    this.scheduleOnce(this.showNextRun, NEXT_RUN_DELAY_SECONDS);
  }

  /**
   * Rebuilds the pages if the next run has started right away. In the new run, the selected part may have
   * another table row.
   */
  private showNextRun() {
    const parts = CelebrationActsData.getShowActs();
    const index = parts.findIndex(({ ActType }) => ActType === this.selectedPart?.part.ActType);
    if (index < 0 || !CelebrationActsData.isOpen()) return;
    for (const { node } of this.pages.values()) node.destroy();
    this.pages.clear();
    this.parts = parts;
    this.firstIndex = index;
    this.showParts();
  }

  // Buttons

  onClickShop() {
    if (this.secondsLeft > 0) this.getShowContent()?.onClickShop();
    else GF.showTip("i18n_12109");
  }

  @ccg("windowNode.help_btn")
  onClickHelp() {
    if (this.selectedPart) this.getShowContent()?.onClickHelp(this.selectedPart.part.ActType);
  }

  // Input

  private blockInput(isBlocked: boolean) {
    if (!isBlocked) return this.unblockInput();
    this.blocker.active = true;
    this.scheduleOnce(this.unblockInput, MAX_BLOCK_SECONDS);
  }

  private unblockInput() {
    this.unschedule(this.unblockInput);
    this.blocker.active = false;
  }
}
