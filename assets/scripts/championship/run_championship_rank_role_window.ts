import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { getOwnGloops } from "#scripts/commons/heroes/lineup_draft";
import { SelectHeroesItem } from "#scripts/commons/heroes/select_heroes_item";
import { SelectHeroesTopCell } from "#scripts/commons/heroes/select_heroes_top_cell";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { Page } from "#scripts/global/windows/page";
import { selectDefaultRunners } from "./race";
import run_championship_rank_data from "./run_championship_rank_data";

/** What the player chooses: the runners, or the gloop on the podium. */
export enum GloopPage {
  Runners = 1,
  Podium = 2,
}

const ITEMS_PER_ROW = 3;

/** Lets the player choose gloops for the championship: the runners, or the one on the podium. */
@component("run_championship_rank_role_window")
export class RunChampionshipRankRoleWindow extends Page {
  static readonly resPath = "prefab/hall/activity/run_championship_rank/run_championship_rank_role_window";

  @ncg("hint.text:lab") hintLabel: Label;
  @ncg("runners") runnersNode: Node;
  @ncg({ list: "runners.place[1-5]" }) slotNodes: Node[];
  @ncg({ list: "runners.place[1-5].cell", comp: SelectHeroesTopCell, type: SelectHeroesTopCell })
  cells: SelectHeroesTopCell[];
  @ncg("podium") podiumNode: Node;
  @ncg({ path: "podium.place", comp: SelectHeroesTopCell, type: SelectHeroesTopCell })
  podiumCell: SelectHeroesTopCell;
  @ncg({ path: "sheet.list", type: "common_table_view" }) list: CommonTableView;
  private page = GloopPage.Runners;
  private chosenGloopId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RUNCHAMPION_POS_UPDATE, this.showChosenGloops, this);
  }

  override onShow({ pageType }: { pageType: GloopPage }) {
    this.page = pageType;
    this.chosenGloopId = run_championship_rank_data.getShowRoleId();
    selectDefaultRunners();
    const isRunners = pageType === GloopPage.Runners;
    this.runnersNode.active = isRunners;
    this.podiumNode.active = !isRunners;
    this.hintLabel.text = isRunners ? "i18n_31580003" : "i18n_31580004";
    this.showChosenGloops();
    const entries = getOwnGloops().map((ID) => ({ ID, clickcb: this.onPick }));
    this.list.createCellListByData(GF.getTableViewList(entries, ITEMS_PER_ROW));
  }

  @ccg("sheet.save:but")
  async onClickSave() {
    const { upRunRoles } = run_championship_rank_data;
    const isRunners = this.page === GloopPage.Runners;
    if (isRunners && upRunRoles.length === 0) return GF.showTip("i18n_1006");
    const { selectList } = GameDataLineup;
    const close = ({ Code }: { Code?: number }) => {
      // Stay open if the selection was changed again after it was sent.
      if (!Code && selectList.join() === GameDataLineup.selectList.join()) this.close();
    };
    if (isRunners) await run_championship_rank_data.requestSetUpRank(upRunRoles, close);
    else await run_championship_rank_data.requestSetShowRole(this.chosenGloopId, close);
  }

  private readonly onPick = (gloopId: number) => {
    if (this.page === GloopPage.Runners) return run_championship_rank_data.updateUpRunRoles(gloopId);
    this.chosenGloopId = gloopId;
    this.showChosenGloops();
  };

  private showChosenGloops() {
    const { upRunRoles } = run_championship_rank_data;
    const isRunners = this.page === GloopPage.Runners;
    GameDataLineup.selectList = isRunners ? [...upRunRoles] : [this.chosenGloopId];
    if (isRunners) this.showRunners(upRunRoles);
    else this.podiumCell.initData({ gloopId: this.chosenGloopId });
    for (const item of this.list.node.getComponentsInChildren(SelectHeroesItem)) item.markIfChosen();
  }

  private showRunners(runners: readonly number[]) {
    const count = run_championship_rank_data.getPosShowNum();
    for (const [slot, cell] of this.cells.entries()) {
      const gloopId = runners[slot] ?? 0;
      this.slotNodes[slot].active = slot < count;
      cell.initData({
        gloopId,
        isLocked: !run_championship_rank_data.isPosUnLock(slot),
        clickcb: () => this.onClickSlot(slot, gloopId),
      });
    }
  }

  private onClickSlot(slot: number, gloopId: number) {
    if (gloopId) run_championship_rank_data.updateUpRunRoles(gloopId);
    else if (!run_championship_rank_data.isPosUnLock(slot)) run_championship_rank_data.showPosUnLockTip(slot);
  }
}
