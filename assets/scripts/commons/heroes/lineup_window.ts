import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { Page } from "#scripts/global/windows/page";
import { GameDataLineup, LineUpOperatingEnum, LineUpRefusal } from "./gamedata_lineup";
import { type DraftRules, getOwnGloops, LineupDraft } from "./lineup_draft";
import { SelectHeroesItem } from "./select_heroes_item";
import { SelectHeroesTopAid } from "./select_heroes_top_aid";
import { SelectHeroesTopCell } from "./select_heroes_top_cell";

const ITEMS_PER_ROW = 3;

/** Base of the line-up windows: slots above, the player's gloops below. A tap moves a gloop between them. */
export abstract class LineupWindow<Param> extends Page {
  @ncg("main") main: Node;
  @ncg("aid") aid: Node;
  @ncg({ list: "main.place[1-3]", comp: SelectHeroesTopCell, type: SelectHeroesTopCell })
  mainSlots: SelectHeroesTopCell[];
  @ncg({ list: "aid.place[1-3]", comp: SelectHeroesTopAid, type: SelectHeroesTopAid })
  aidSlots: SelectHeroesTopAid[];
  @ncg({ path: "sheet.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("sheet.save:but") saveButton: Button;

  protected draft: LineupDraft;

  /** Type of fight whose line-up is edited. */
  protected abstract getFightType(param: Param): number;
  protected abstract getRules(param: Param): DraftRules;
  /** The line-up before the player changes it. */
  protected getSavedLineup(_param: Param, type: number): readonly number[] {
    return GameDataLineup.getLineByType(type);
  }
  /** Text that says why a slot is locked. */
  protected getLockText(_slot: number) {
    return "i18n_1004";
  }

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, this.onSaved, this);
  }

  override onShow(param: Param) {
    const type = this.getFightType(param);
    GameDataLineup.selectedFightType = type;
    this.draft = new LineupDraft(this.getSavedLineup(param, type), this.getRules(param));
    this.showSlots();
    const entries = getOwnGloops().map((ID) => ({ ID, clickcb: this.onPick }));
    this.list.createCellListByData(GF.getTableViewList(entries, ITEMS_PER_ROW));
  }

  @ccg("sheet.save:but")
  onClickSave() {
    const { result } = this.draft;
    if (result.length > 0 && !result[0]) return GF.showTip("i18n_10171");
    this.save(result);
  }

  protected save(gloopIds: readonly number[]) {
    const refusal = GameDataLineup.setHeroes(gloopIds, GameDataLineup.selectedFightType);
    if (refusal === LineUpRefusal.Empty) GF.showTip("i18n_1006");
    else if (refusal === LineUpRefusal.Unchanged) this.close();
  }

  protected optimize() {
    this.draft.optimize(GameDataLineup.operatingParam === LineUpOperatingEnum.autoComplete);
    this.showDraft();
  }

  private onSaved(type: number) {
    if (!this.isShow || type !== GameDataLineup.selectedFightType) return;
    GF.showTip("i18n_753");
    // Stay open if the line-up was changed again after it was sent.
    if (this.getSavedLineup(this.showParam, type).join() === this.draft.result.join()) this.close();
  }

  private onPick = (gloopId: number) => {
    if (!this.draft.toggle(gloopId)) GF.showTip(`i18n_752(${this.draft.slots.length})`);
    this.showDraft();
  };

  private onClickSlot(slot: number) {
    if (!this.draft.slots.includes(slot)) GF.showTip(this.getLockText(slot));
    else if (this.draft.clear(slot)) this.showDraft();
  }

  private showDraft() {
    this.showSlots();
    for (const item of this.list.node.getComponentsInChildren(SelectHeroesItem)) item.markIfChosen();
  }

  protected showSlots() {
    GameDataLineup.selectList = this.draft.ids;
    const type = GameDataLineup.selectedFightType;
    for (const [part, cells] of [
      ["top", this.mainSlots],
      ["aid", this.aidSlots],
    ] as const) {
      for (const [index, slot] of GameDataLineup.getLineUpTypeIdxByType(type, part).entries())
        this.showSlot(cells[index], slot);
    }
  }

  private showSlot(cell: SelectHeroesTopCell, slot: number) {
    const gloopId = this.draft.ids[slot] ?? 0;
    cell.initData({
      gloopId,
      isCaptain: slot === 0,
      isLocked: !gloopId && !this.draft.slots.includes(slot),
      clickcb: () => this.onClickSlot(slot),
    });
  }
}
