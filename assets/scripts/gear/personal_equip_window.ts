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
import { GuideCells } from "./guide_cells";
import "./personal_equip_cell";
import { type EquipEntry, PersonalEquipItem } from "./personal_equip_item";

const PER_ROW = 5;
/** Seconds until the window and its list have stopped moving. */
const SETTLE_SECONDS = 1;

/** Differences between weapons and armor. */
const sorts = {
  weapon: {
    prop: "i18n_17",
    badge: RedDotKey.WeaponBatter,
    all: () => GameDataEquip.getAllWeapon(),
    worn: () => GameDataEquip.getEquipWeapon(),
    best: () => GameDataEquip.getMaxWeapon(),
  },
  armor: {
    prop: "i18n_120",
    badge: RedDotKey.ArmorBatter,
    all: () => GameDataEquip.getAllArmor(),
    worn: () => GameDataEquip.getEquipArmor(),
    best: () => GameDataEquip.getMaxArmor(),
  },
};

/** Lists all weapons or all pieces of armor with their bonuses, and lets the player choose one to wear. */
@component("personal_equip_window")
export class PersonalEquipWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/equip/personal_equip_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override autoRelease = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.ribbon.title:lab") title: Label;
  @ncg({ path: "windowNode.detail", comp: EquipDetail, type: EquipDetail }) detail: EquipDetail;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("windowNode.bonus.prop:lab") bonus: Label;
  @ncg({ path: "windowNode.btn_equip", type: "Button" }) equipButton: Button;
  @ncg({ path: "windowNode.btn_enhance", type: "Button" }) enhanceButton: Button;
  @ncg("windowNode.btn_enhance.face.label:lab") enhanceLabel: Label;
  @ncg({ path: "windowNode.btn_enhance_all", type: "Button" }) enhanceAllButton: Button;
  @ncg("windowNode.btn_enhance_all.redpoint") enhanceAllRed: Node;
  @ncg("windowNode.btn_onekey") oneKeyButton: Node;
  @ncg("windowNode.btn_pub") drawButton: Node;
  @ncg("windowNode.btn_pub.face.label:lab") drawLabel: Label;
  @ncg("windowNode.btn_close") closeButton: Node;
  private sort: keyof typeof sorts | undefined = undefined;
  private entries: EquipEntry[] = [];
  private selected = 0;
  private worn = 0;

  override onLoad() {
    super.onLoad();
    const cells = new GuideCells(this.list, PersonalEquipItem);
    Notifier.listen(GameEventType.SELECT_EQUIP_ITEM, this.onSelected, this);
    Notifier.listen(GameEventType.GAME_DATA_GOODS, this.refresh, this);
    Notifier.listen(
      GameEventType.GUIDE_AUTO_SCROLL,
      ({ name }) => name === "personal_equip_window" && cells.scrollTo(),
      this,
    );
    messageManager.listen(ClientProtocols.EquipUpgrade, this.onUpgraded, this);
    registerGuideTargets(this, {
      max_weapon: () => cells.find(sorts.weapon.best()),
      max_armor: () => cells.find(sorts.armor.best()),
      equip: () => this.equipButton.node,
      enhanceAll: () => this.enhanceAllButton.node,
      closeEquipWind: () => this.closeButton,
    });
  }

  override onShow(sort: keyof typeof sorts) {
    const { name } = Const.EquipType[sort];
    this.title.text = name;
    this.drawLabel.text = `i18n_938(${name})`;
    this.scheduleOnce(() => Notifier.trigger(GameEventType.GUIDE_TRY_START), SETTLE_SECONDS);
    if (sort === this.sort) return;
    this.sort = sort;
    this.worn = sorts[sort].worn();
    this.selected = this.worn || sorts[sort].all()[0];
    this.entries = sorts[sort].all().map((ID) => ({
      ID,
      type: sort,
      select: ID === this.selected,
      equip: ID === this.worn,
    }));
    this.list.createCellListByData(GF.getTableViewList(this.entries, PER_ROW));
    this.refresh();
  }

  @ccg("windowNode.btn_equip")
  onClickEquip() {
    GameDataEquip.equipWear(this.selected, this.type);
  }

  @ccg("windowNode.btn_enhance")
  onClickEnhance() {
    GameDataEquip.upgradeItem(this.selected, this.type);
  }

  @ccg("windowNode.btn_enhance_all")
  onClickEnhanceAll() {
    GameDataEquip.upgradeItem(0, this.type);
  }

  @ccg("windowNode.btn_onekey")
  onClickOneKey() {
    const best = sorts[this.sort ?? "weapon"].best();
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
    return Const.EquipType[this.sort ?? "weapon"].type;
  }

  private onSelected(itemId: number) {
    this.selected = itemId;
    // Store the selection in the entries, because cells are reused.
    for (const entry of this.entries) entry.select = entry.ID === itemId;
    this.showSelected();
  }

  private onUpgraded(response: ResponseFields<typeof ClientProtocols.EquipUpgrade>) {
    if (response.Update && response.Convert) openWindow("items_upgrade_window", response);
  }

  private refresh() {
    if (!this.sort) return;
    const { worn, badge, prop } = sorts[this.sort];
    this.worn = worn();
    this.showSelected();
    this.bonus.text = `${prop}+${formatPercent(GameDataEquip.getAllOwnAdd(this.type))}`;
    const isBetter = Boolean(RedDotSystem.getInstance().getRedDot(badge));
    this.oneKeyButton.active = isBetter;
    this.drawButton.active = !isBetter;
  }

  private showSelected() {
    const canRaiseAny = GameDataEquip.isBagUpgradeGoods(this.type);
    this.enhanceAllButton.interactable = canRaiseAny;
    this.enhanceAllRed.active = canRaiseAny;
    const ownedGoods = GameDataEquip.getBagInfoById(this.selected);
    this.equipButton.interactable = ownedGoods !== undefined && this.selected !== this.worn;
    this.enhanceButton.interactable = GameDataEquip.isGoodsCanUpgrade(ownedGoods);
    this.enhanceLabel.text = this.detail.show(this.selected, this.worn) ? "i18n_749" : "i18n_21";
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    personal_equip_window: "weapon" | "armor";
  }
}
