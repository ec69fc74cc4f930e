import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { formatPercent } from "#scripts/commons/goods/bonus_texts";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { EquipDetail } from "./equip_detail";
import { GameDataEquip } from "./gamedata_equip";
import { ListItemFinder } from "./list_item_finder";
import "./personal_equip_cell";
import { type EquipEntry, PersonalEquipItem } from "./personal_equip_item";

const ITEMS_PER_ROW = 5;
/** Seconds until the window and its list have stopped moving. */
const SETTLE_SECONDS = 1;

/** Differences between weapons and armor. */
const equipKinds = {
  weapon: {
    prop: "i18n_17",
    badge: RedDotKey.WeaponBatter,
    getAllIds: () => GameDataEquip.getAllWeapon(),
    getWornId: () => GameDataEquip.getEquipWeapon(),
    getBestId: () => GameDataEquip.getMaxWeapon(),
  },
  armor: {
    prop: "i18n_120",
    badge: RedDotKey.ArmorBatter,
    getAllIds: () => GameDataEquip.getAllArmor(),
    getWornId: () => GameDataEquip.getEquipArmor(),
    getBestId: () => GameDataEquip.getMaxArmor(),
  },
};

/** Lists all weapons or all pieces of armor with their bonuses. The player wears or upgrades them here. */
@component("personal_equip_window")
export class PersonalEquipWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/equip/personal_equip_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override autoRelease = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.ribbon.title:lab") titleLabel: Label;
  @ncg({ path: "windowNode.detail", comp: EquipDetail, type: EquipDetail }) detail: EquipDetail;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.bonus.prop:lab") bonusLabel: Label;
  @ncg({ path: "windowNode.btn_equip", type: "Button" }) equipButton: Button;
  @ncg({ path: "windowNode.btn_enhance", type: "Button" }) enhanceButton: Button;
  @ncg("windowNode.btn_enhance.face.label:lab") enhanceLabel: Label;
  @ncg({ path: "windowNode.btn_enhance_all", type: "Button" }) enhanceAllButton: Button;
  @ncg("windowNode.btn_enhance_all.redpoint") enhanceAllBadge: Node;
  @ncg("windowNode.btn_onekey") wearBestButton: Node;
  @ncg("windowNode.btn_pub") drawButton: Node;
  @ncg("windowNode.btn_pub.face.label:lab") drawLabel: Label;
  @ncg("windowNode.btn_close") closeButton: Node;
  private kind: keyof typeof equipKinds | undefined = undefined;
  private entries: EquipEntry[] = [];
  private selectedId = 0;
  private wornId = 0;

  override onLoad() {
    super.onLoad();
    const itemFinder = new ListItemFinder(this.list, PersonalEquipItem);
    Notifier.listen(GameEventType.SELECT_EQUIP_ITEM, this.onSelected, this);
    Notifier.listen(GameEventType.GAME_DATA_GOODS, this.refresh, this);
    Notifier.listen(
      GameEventType.GUIDE_AUTO_SCROLL,
      ({ name }) => name === "personal_equip_window" && itemFinder.scrollTo(),
      this,
    );
    messageManager.listen(ClientProtocols.EquipUpgrade, this.onUpgraded, this);
    registerGuideTargets(this, {
      max_weapon: () => itemFinder.find(equipKinds.weapon.getBestId()),
      max_armor: () => itemFinder.find(equipKinds.armor.getBestId()),
      equip: () => this.equipButton.node,
      enhanceAll: () => this.enhanceAllButton.node,
      closeEquipWind: () => this.closeButton,
    });
  }

  override onShow(kind: keyof typeof equipKinds) {
    const { name } = Const.EquipType[kind];
    this.titleLabel.text = name;
    this.drawLabel.text = `i18n_938(${name})`;
    this.scheduleOnce(() => Notifier.trigger(GameEventType.GUIDE_TRY_START), SETTLE_SECONDS);
    if (kind === this.kind) return;
    this.kind = kind;
    this.wornId = equipKinds[kind].getWornId();
    this.selectedId = this.wornId || equipKinds[kind].getAllIds()[0];
    this.entries = equipKinds[kind].getAllIds().map((ID) => ({
      ID,
      type: kind,
      select: ID === this.selectedId,
      equip: ID === this.wornId,
    }));
    this.list.createCellListByData(GF.getTableViewList(this.entries, ITEMS_PER_ROW));
    this.refresh();
  }

  @ccg("windowNode.btn_equip")
  onClickEquip() {
    GameDataEquip.equipWear(this.selectedId, this.type);
  }

  @ccg("windowNode.btn_enhance")
  onClickEnhance() {
    GameDataEquip.upgradeItem(this.selectedId, this.type);
  }

  @ccg("windowNode.btn_enhance_all")
  onClickEnhanceAll() {
    GameDataEquip.upgradeItem(0, this.type);
  }

  @ccg("windowNode.btn_onekey")
  onClickWearBest() {
    const best = equipKinds[this.kind ?? "weapon"].getBestId();
    const { type } = this;
    Notifier.trigger(GameEventType.SELECT_EQUIP_ITEM, best);
    this.scheduleOnce(() => GameDataEquip.equipWear(best, type));
  }

  @ccg("windowNode.btn_pub")
  onClickDraw() {
    ViewFactory.closeAllWindow();
    Jump.to(JumpTarget.ShopView, { pages: 0 });
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  private get type() {
    return Const.EquipType[this.kind ?? "weapon"].type;
  }

  private onSelected(itemId: number) {
    this.selectedId = itemId;
    // Store the selection in the entries, because cells are reused.
    for (const entry of this.entries) entry.select = entry.ID === itemId;
    this.showSelectedItem();
  }

  private onUpgraded(response: ResponseFields<typeof ClientProtocols.EquipUpgrade>) {
    if (response.Update && response.Convert) openWindow("items_upgrade_window", response);
  }

  private refresh() {
    if (!this.kind) return;
    const { getWornId, badge, prop } = equipKinds[this.kind];
    this.wornId = getWornId();
    this.showSelectedItem();
    this.bonusLabel.text = `${prop}+${formatPercent(GameDataEquip.getAllOwnAdd(this.type))}`;
    const isBetter = Boolean(RedDotSystem.getInstance().getRedDot(badge));
    this.wearBestButton.active = isBetter;
    this.drawButton.active = !isBetter;
  }

  private showSelectedItem() {
    const canUpgradeAny = GameDataEquip.isBagUpgradeGoods(this.type);
    this.enhanceAllButton.interactable = canUpgradeAny;
    this.enhanceAllBadge.active = canUpgradeAny;
    const ownedItem = GameDataEquip.getBagInfoById(this.selectedId);
    this.equipButton.interactable = ownedItem !== undefined && this.selectedId !== this.wornId;
    this.enhanceButton.interactable = GameDataEquip.isGoodsCanUpgrade(ownedItem);
    this.enhanceLabel.text = this.detail.show(this.selectedId, this.wornId) ? "i18n_749" : "i18n_21";
  }
}
