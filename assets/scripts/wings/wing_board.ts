import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWing } from "./gamedata_wing";
import { WingList } from "./wing_list";

/** The gloop that will wear the wings, and the wing to select first. */
export interface WingChoice {
  gloopId: number;
  groupId: number;
}

/** All wings in the game. A gloop can wear one pair. */
@component("wing_board")
export class WingBoard extends BaseComponent {
  @ncg("sums.count:lab") countLabel: Label;
  @ncg("sums.bonus:lab") bonusLabel: Label;
  @ncg({ path: "list", type: WingList }) list: WingList;
  @ncg({ path: "btn_equip", type: "Button" }) equipButton: Button;
  @ncg("btn_equip.face.label:lab") equipTitleLabel: Label;
  @ncg("btn_detail.redpoint") redpoint: Node;
  private _openGloop = -1;
  private _showGroupId = 0;
  /** ID of the gloop that wears the selected wing; 0 for none. */
  private _useGloop = -1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_WING_ITEM, this.select, this);
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.refresh, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showState, this);
  }

  initData({ gloopId, groupId }: WingChoice, onBuilt?: () => void) {
    this._openGloop = gloopId;
    this._showGroupId = groupId;
    GameDataWing.setShowingGroupId(groupId);
    this.showTotals();
    this.showState();
    this.list.build(GameDataWing.getShowData(), onBuilt);
  }

  private get isShown() {
    return this.node.activeInHierarchy && this._openGloop >= 0;
  }

  /** Selects a wing. Ignored while this page is hidden, because wings are selected on other pages, too. */
  private select(groupId: number) {
    if (!this.isShown) return;
    this._showGroupId = groupId;
    GameDataWing.setShowingGroupId(groupId);
    this.showState();
  }

  private refresh() {
    if (!this.isShown) return;
    this.showTotals();
    this.showState();
    this.list.refresh(GameDataWing.getShowData());
  }

  private showTotals() {
    const { AttackProp = 0, HpProp = 0 } = GameDataWing.getOwnAllProperties();
    this.countLabel.text = `${GameDataWing.getOwnCnt()}/${GameDataWing.getTotalCnt()}`;
    this.bonusLabel.text = `i18n_17+${AttackProp}% i18n_120+${HpProp}%`;
  }

  private showState() {
    const { _showGroupId: group } = this;
    this._useGloop = GameDataWing.WingsManager.WingToGloop.get(group) ?? 0;
    const isWornByGloop = this._useGloop === this._openGloop;
    this.equipTitleLabel.text = !this._useGloop ? "i18n_63" : isWornByGloop ? "i18n_832" : "i18n_833";
    this.equipButton.actionKey = isWornByGloop;
    GF.setNodeGray(this.equipButton.node, !GameDataWing.isHaveItem(group));
    const row = GameDataWing.getWingCfg(GameDataWing.getIdByGroupId(group));
    const canUpgrade = GameDataWing.getWingLevel(group) < GameDataWing.getMaxLvl(group);
    this.redpoint.active =
      canUpgrade && row !== undefined && GameDataPlayer.getItemCount(row.DebrisID) >= row.CostCount;
  }

  @ccg("btn_equip")
  onClickEquip() {
    const { _showGroupId: group, _openGloop: gloop, _useGloop: wearer } = this;
    if (!GameDataWing.isHaveItem(group)) return;
    const wingId = GameDataWing.getIdByGroupId(group);
    const hasWing = Boolean(GameDataWing.WingsManager.GloopToWing.get(gloop));
    if (wearer === gloop) void GameDataWing.unwear(wingId);
    else if (hasWing || wearer) void GameDataWing.replace(wingId, gloop, wearer);
    else void GameDataWing.wear(wingId, gloop);
  }

  @ccg("btn_detail")
  onClickDetail() {
    openWindow("wing_detail_window", { groupId: this._showGroupId });
  }

  @ccg("btn_help")
  onClickHelp() {
    openWindow("welfares_help_window", { title: "i18n_281", name: "Wings" });
  }
}
