import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { type FragmentOffer, type Gloop, RoleTemple } from "./role_temple";
import type { RoleTempleProgress } from "./role_temple_progress";

const NO_FRAGMENTS_TEXT = "i18n_15394";
const NOTHING_SELECTED_TEXT = "i18n_15434";

/** Lets the player choose the fragments to give to the temple. */
@component("role_temple_fragment_window")
export class RoleTempleFragmentWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/role_temple/role_temple_fragment_window";

  override mask = 204;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.progress", type: "role_temple_progress" }) progress: RoleTempleProgress;
  @ncg({ path: "windowNode.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.none") emptyHint: Node;
  @ncg({ path: "windowNode.inject:but", type: "Node" }) injectButton: Node;
  @ncg({ path: "windowNode.auto_select:but", type: "Node" }) autoButton: Node;
  @ncg({ path: "windowNode.goto_summon:but", type: "Node" }) summonButton: Node;
  private target = 0;
  private offers: FragmentOffer[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ROLETEMPLE_FRAGMENT_UPDATE, this.showFragments, this);
    Notifier.listen(GameEventType.ROLETEMPLE_SELECT_UPDATE, this.showButtons, this);
    Notifier.listen(GameEventType.ROLETEMPLE_INJECT_UPDATE, this.showButtons, this);
  }

  override onShow({ roleCfg }: { roleCfg: Gloop }) {
    this.target = roleCfg.ID;
    this.showFragments();
    this.progress.initProgress(roleCfg, true);
    this.showButtons();
  }

  override onClose() {
    RoleTemple.clearSelectCount(this.target);
  }

  @ccg("windowNode.inject:but")
  onClickInject() {
    if (!this.target) return;
    if (this.offers.length === 0) return GF.showTip(NO_FRAGMENTS_TEXT);
    if (!RoleTemple.hasSelectFragment(this.target)) return GF.showTip(NOTHING_SELECTED_TEXT);
    RoleTemple.reqInject(this.target, RoleTemple.getSelectFragments(this.target));
  }

  /** Selects fragments from the top of the list until there are enough. */
  @ccg("windowNode.auto_select:but")
  onClickAutoSelect() {
    if (this.offers.length === 0) return GF.showTip(NO_FRAGMENTS_TEXT);
    RoleTemple.clearSelectCount(this.target);
    let neededCount = RoleTemple.getNeedFragmentCount(this.target);
    if (neededCount <= 0) return;
    for (const { fragmentId, ownCount } of this.offers) {
      const count = Math.min(ownCount, neededCount);
      RoleTemple.setSelectCount(this.target, fragmentId, count);
      neededCount -= count;
      if (neededCount <= 0) break;
    }
    Notifier.trigger(GameEventType.ROLETEMPLE_SELECT_UPDATE);
  }

  @ccg("windowNode.goto_summon:but")
  onClickGotoSummon() {
    this.close();
    void RoleTemple.reqSummon(this.target);
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }

  private showFragments() {
    this.offers = RoleTemple.getShowSSFragments(this.target);
    this.list.createCellListByData(GF.getTableViewList(this.offers), true);
    const isEmpty = this.offers.length === 0;
    this.emptyHint.active = isEmpty;
    // Keep the gray buttons tappable, because a tap shows the reason.
    for (const button of [this.injectButton, this.autoButton]) GF.setNodeGray(button, isEmpty, true);
  }

  private showButtons() {
    const isFull = RoleTemple.isInjectFull(this.target);
    this.summonButton.active = isFull;
    this.injectButton.active = !isFull;
    this.autoButton.active = !isFull;
  }
}
