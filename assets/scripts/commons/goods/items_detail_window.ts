import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { RichText } from "#engine/widgets/rich_text";
import { BACKDROP_OPACITY, qualityTextColors } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { type BusinessModules, getFeature } from "#scripts/client_core/modules/business";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { managersWithDetails } from "#scripts/commons/start/gamedata_manager";
import type { GameGoods } from "#scripts/entity/roster_records";
import type { GoodsManager, OwnBonus } from "#scripts/game_data/gamedata_goods";
import { formatPropertyValue } from "#scripts/global/definitions/format_property_value";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Util } from "#scripts/global/definitions/util";
import { getItemRow } from "#scripts/global/items/item_rows";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { stretchPanel } from "#scripts/global/widgets/stretch_panel";
import { PopUp } from "#scripts/global/windows/pop_up";

/**
 * Data manager of equipment, pets or skill books. Only skill books have a description, and only equipment has
 * fixed slots: one for weapons and one for armor.
 */
type Goods = GoodsManager &
  Partial<
    Pick<BusinessModules["gamedata_skill"], "getDescription"> &
      Pick<BusinessModules["gamedata_equip"], "getEquipAddById" | "equipWear">
  >;

const propTextKeys: Record<string, string> = { AttackProp: "i18n_17", HpProp: "i18n_120" };

const ROW_GAP = 12;
/** Total margin above and below a skill's description. */
const SKILL_PADDING = 36;

interface ItemToShow {
  item: number | string;
  /** Whether to show the buttons that equip and upgrade the item. */
  showBtn?: boolean;
  /** Level and count to show. By default, the level of the player's own item, and no count. */
  info?: { count?: number; level?: number } | null;
}

/** Shows the details of a piece of equipment, a pet or a skill book. */
@component("items_detail_window")
export class ItemsDetailWindow extends PopUp {
  static readonly resPath = "prefab/common/items_detail_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;
  override clickHide = true;

  @ncg("window.content") content: Node;
  @ncg("window.content.head.item") holder: Node;
  @ncg("window.content.head.name:lab") nameLabel: Label;
  @ncg("window.content.head.type:lab") typeLabel: Label;
  @ncg("window.content.head.level:lab") levelLabel: Label;
  @ncg("window.content.head.copies:pro") copies: ProgressBar;
  @ncg("window.content.head.copies:pro.text:lab") copiesLabel: Label;
  @ncg("window.content.skill") skill: Node;
  @ncg({ path: "window.content.skill.text", type: "RichText" }) skillText: RichText;
  @ncg("window.content.board.desc:lab") descriptionLabel: Label;
  @ncg({ list: "window.content.[own,worn]" }) bonuses: Node[];
  @ncg({ list: "window.content.[own,worn].value:lab" }) bonusLabels: Label[];
  @ncg("window.content.buttons") buttons: Node;
  @ncg("window.content.buttons.wear:but") wearButton: Button;
  @ncg("window.content.buttons.wear:but.face.label:lab") wearLabel: Label;
  @ncg("window.content.buttons.upgrade:but") upgradeButton: Button;
  private itemId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_GOODS, this.refresh, this);
    registerGuideTargets(this, { item_detail_equip: () => this.wearButton.node });
  }

  override onShow({ item }: ItemToShow) {
    this.itemId = Number(item);
    const row = getItemRow(this.itemId);
    if (!row) return this.close();
    this.nameLabel.text = row.name;
    this.nameLabel.color = qualityTextColors[row.quality] ?? qualityTextColors[1];
    this.typeLabel.text = row.itemTypeDesc;
    this.descriptionLabel.text = row.desc;
    this.refresh();
  }

  @ccg("window.content.buttons.wear:but")
  onClickWear() {
    const { goods, itemId } = this;
    if (goods?.equipWear) goods.equipWear(itemId, this.slotIndex);
    else if (goods?.isBattleById(itemId)) goods.unloadItem(itemId);
    else goods?.selectItemEquip(itemId);
    // Close the window, because the player may have to choose a slot for the item.
    this.close();
  }

  @ccg("window.content.buttons.upgrade:but")
  onClickUpgrade() {
    this.goods?.upgradeItem(this.itemId, this.slotIndex);
  }

  private get goods(): Goods | undefined {
    const name = managersWithDetails[getItemRow(this.itemId)?.itemType ?? 0];
    return name && getFeature(name);
  }

  /** The slot for a piece of equipment. Weapons and armor have one each. */
  private get slotIndex() {
    return getItemRow(this.itemId)?.itemDetailType ?? 0;
  }

  private refresh() {
    const { info, showBtn } = this.showParam as ItemToShow;
    const { goods, itemId } = this;
    const ownedGoods = goods?.getBagInfoById(itemId);
    const level = info?.level || ownedGoods?.Level || 1;
    this.levelLabel.text = `i18n_748(${level})`;
    this.showItem(info?.count);
    this.showSkill(goods?.getDescription?.(itemId, level));
    this.showBonus(0, goods?.getOwnAddById(itemId, level));
    this.showBonus(1, goods?.getEquipAddById?.(itemId, level));
    this.buttons.active = this.copies.node.active = Boolean(showBtn && goods);
    if (showBtn && goods) this.showUpgradeProgress(goods, ownedGoods);
    this.fitPanel();
  }

  private fitPanel() {
    const rows = this.content.children.filter((row) => row.active);
    const height = rows.reduce((sum, row) => sum + row.height + ROW_GAP, -ROW_GAP);
    if (this.windowNode) stretchPanel(this.windowNode, this.content, height);
  }

  private showItem(count = 0) {
    RewardItemFactory.putFromParent(this.holder);
    const data = { item: this.itemId, count };
    RewardItemFactory.createItem({ parent: this.holder, data, noClick: true, scale: 1.2 }, true);
  }

  private showSkill(text = "") {
    this.skill.active = text !== "";
    this.skillText.text = text;
    this.skillText.measure();
    this.skill.height = this.skillText.node.height + SKILL_PADDING;
  }

  private showBonus(index: number, { prop = "", add }: OwnBonus = { add: 0 }) {
    this.bonuses[index].active = add > 0;
    if (add <= 0) return;
    this.bonusLabels[index].text = formatPropertyValue(
      propTextKeys[prop] ?? "",
      `+${Util.formatNumber(100 * add)}%`,
    );
  }

  private showUpgradeProgress(goods: Goods, ownedGoods: GameGoods | undefined) {
    const needed = goods.getUpgradeByLevel(this.itemId, ownedGoods?.Level ?? 1);
    const count = ownedGoods?.Count ?? 0;
    this.copies.progress = needed > 0 ? count / needed : 1;
    this.copiesLabel.text = `${count}/${needed}`;
    const isWorn = goods.isBattleById(this.itemId);
    const isFixed = isWorn && goods.equipWear !== undefined;
    this.wearButton.interactable = ownedGoods !== undefined && !isFixed;
    this.wearLabel.text = isFixed ? "i18n_15711" : isWorn ? "i18n_832" : "i18n_63";
    this.upgradeButton.interactable = goods.isGoodsCanUpgrade(ownedGoods);
  }
}
