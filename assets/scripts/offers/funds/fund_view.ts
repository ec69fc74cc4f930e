import { component } from "#engine/component";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import type { ChapterTab } from "./fund_tab";
import { FundManager } from "./gamedata_fund";

/** The mine's chapters have numbers from 201, those of the main line from 1. */
const MINE_CHAPTER_OFFSET = 200;

/** Page of the Gloop Guide, whose chapters reward the player's progress, with a tab for each chapter. */
@component("fund_view")
export class FundView extends BaseView {
  static readonly resPath = "prefab/hall/shop/welfares/fund_view";

  @ncg({ path: "tabs", type: "common_table_view" }) tabs: CommonTableView;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  private chapter = 0;
  private acceptsUpdates = false;
  /** Changes whenever the page opens or closes, so that responses to an earlier opening are ignored. */
  private openCount = 0;
  /** Number of chapters that the player had reached when the tabs were created. */
  private reachedChapterCount = 0;

  override onLoad() {
    super.onLoad();
    FundManager.parseAllChapter();
    Notifier.listen(GameEventType.FUND_INFO_UPDATE, this.onUpdate, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
  }

  override onEnable() {
    super.onEnable();
    void this.open();
  }

  override onDisable() {
    super.onDisable();
    this.openCount++;
    this.acceptsUpdates = false;
    FundManager.dropFirstShow();
    Notifier.trigger(GameEventType.FUND_TOGGLE_SHOW, false);
  }

  @ccg("help:but")
  onClickHelp() {
    openWindow("welfares_help_window", { name: "GuideBook" });
  }

  /** Requests the chapters again after a login if the last request was lost with the connection. */
  private onLogin() {
    if (this.node.activeInHierarchy && !this.acceptsUpdates) void this.open();
  }

  private async open() {
    const openNumber = ++this.openCount;
    this.acceptsUpdates = false;
    this.tabs.createCellListByData([]);
    this.list.createCellListByData([]);
    const response = await sendRequest("RefreshChapter");
    if (openNumber !== this.openCount || !this.isAlive) return;
    if (response.Code) return Log.e(this._TAG, "RefreshChapter", response.Code);
    FundManager.holdFirstShow(response);
    this.showTabs();
    this.acceptsUpdates = true;
  }

  private showTabs() {
    this.reachedChapterCount = FundManager.countChapters();
    const tabs = getChapterTabs().map(
      ({ chapter, title }): ChapterTab => ({
        chapter,
        title,
        isChosen: () => chapter === this.chapter,
        choose: () => this.choose(chapter),
      }),
    );
    const current = tabs.find(({ isChosen }) => isChosen()) ?? tabs[0];
    if (!current) return;
    this.chapter = current.chapter;
    this.tabs.createCellListByData(tabs);
    this.tabs.scrollToIndexItem(tabs.indexOf(current));
    this.showChapter();
  }

  private choose(chapter: number) {
    this.chapter = chapter;
    this.tabs.refreshCells();
    this.showChapter();
  }

  private showChapter() {
    FundManager.showChapterIndex = this.chapter;
    this.list.createCellListByData(FundManager.chapterMap.get(this.chapter));
    this.list.scrollToIndexItem(FundManager.getIndex(this.chapter));
    Notifier.trigger(GameEventType.FUND_TOGGLE_SHOW, true);
  }

  /** A pass changes many steps at once, each with its own event, so refresh only once. */
  private onUpdate() {
    if (this.acceptsUpdates) this.scheduleOnce(this.refresh);
  }

  private refresh() {
    if (!this.acceptsUpdates) return;
    if (FundManager.countChapters() > this.reachedChapterCount) return void this.open();
    this.list.refreshCells();
    this.list.scrollToIndexItem(FundManager.getIndex(this.chapter));
    this.tabs.refreshCells();
  }
}

/**
 * Returns the chapters with a tab. Those of the main line and of the mine alternate: level 1, mine 1, level
 * 2, and so on.
 */
function getChapterTabs() {
  const { currentChapter, currentMineChapter } = FundManager;
  const chapterTabs: { chapter: number; title: string }[] = [];
  for (let n = 1; n <= Math.max(currentChapter, currentMineChapter - MINE_CHAPTER_OFFSET); n++) {
    if (n === currentChapter || (n < currentChapter && FundManager.isChapterShow(n)))
      chapterTabs.push({ chapter: n, title: `i18n_8000009(${n})` });
    if (MINE_CHAPTER_OFFSET + n <= currentMineChapter && FundManager.isChapterShow(MINE_CHAPTER_OFFSET + n))
      chapterTabs.push({ chapter: MINE_CHAPTER_OFFSET + n, title: `i18n_8000010(${n})` });
  }
  return chapterTabs;
}
