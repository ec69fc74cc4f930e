import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { FundManager } from "./gamedata_fund";

export interface ChapterTab {
  chapter: number;
  title: string;
  isChosen(): boolean;
  choose(): void;
}

@component("fund_tab")
export class FundTab extends CommonTableCell {
  @ncg("tab:but.chosen") chosenMark: Node;
  @ncg("tab:but.title:lab") title: Label;
  @ncg("tab:but.redpoint") redpoint: Node;
  private tab: ChapterTab | undefined = undefined;

  override updateView(_index: number, tab: ChapterTab) {
    this.tab = tab;
    this.title.text = tab.title;
    this.chosenMark.active = tab.isChosen();
    this.redpoint.active = FundManager.bChapterRed(tab.chapter);
  }

  @ccg("tab:but")
  onClickTab() {
    if (!this.tab?.isChosen()) this.tab?.choose();
  }
}
