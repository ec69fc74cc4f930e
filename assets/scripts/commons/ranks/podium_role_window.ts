import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { getOwnGloops } from "#scripts/commons/heroes/lineup_draft";
import { SelectHeroesItem } from "#scripts/commons/heroes/select_heroes_item";
import { SelectHeroesTopCell } from "#scripts/commons/heroes/select_heroes_top_cell";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { Page } from "#scripts/global/windows/page";
import { runExclusively } from "#scripts/protocol/run_exclusively";

const ITEMS_PER_ROW = 3;

/** Loads and saves the gloop that a championship's podium shows for the player. */
export interface PodiumSource {
  getShowRoleId(): number;
  /** Resolves to false if the server refuses. */
  setShowRole(gloopId: number): Promise<boolean>;
}

/** Lets the player choose the gloop that the podium shows for them. */
export abstract class PodiumRoleWindow extends Page {
  static readonly resPath = "prefab/hall/activity/progressChampion/progress_champion_role_window";

  @ncg({ path: "podium.place", comp: SelectHeroesTopCell, type: SelectHeroesTopCell })
  shownCell: SelectHeroesTopCell;
  @ncg({ path: "sheet.list", type: "common_table_view" }) list: CommonTableView;
  protected abstract readonly podiumSource: PodiumSource;
  private chosenGloopId = 0;

  override onShow() {
    this.choose(this.podiumSource.getShowRoleId());
    const entries = getOwnGloops().map((ID) => ({ ID, clickcb: this.choose }));
    this.list.createCellListByData(GF.getTableViewList(entries, ITEMS_PER_ROW));
  }

  @ccg("sheet.save:but")
  async onClickSave() {
    const { chosenGloopId } = this;
    const isSaved = await runExclusively(`podium ${chosenGloopId}`, () =>
      this.podiumSource.setShowRole(chosenGloopId),
    );
    // Stay open if another gloop was chosen after this one was sent.
    if (isSaved && chosenGloopId === this.chosenGloopId) this.close();
  }

  private readonly choose = (gloopId: number) => {
    this.chosenGloopId = gloopId;
    GameDataLineup.selectList = [gloopId];
    this.shownCell.initData({ gloopId });
    for (const item of this.list.node.getComponentsInChildren(SelectHeroesItem)) item.markIfChosen();
  };
}
