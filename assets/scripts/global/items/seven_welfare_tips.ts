import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { getItemRow, getTilePath } from "./item_rows";
import { ItemType } from "./item_type";

/** Types of items with a preview: those that the player wears or rides. */
const TYPES_WITH_PREVIEW: readonly number[] = [
  ItemType.Fashion,
  ItemType.Mount,
  ItemType.Wing,
  ItemType.SeniorWing,
];

const PREVIEW_WINDOW = "item_skin_mount_wing_window";

/** Space beside the bubble, and between the point and the bubble's arrow. */
const MARGIN = 10;

export interface ItemTip {
  itemId: number;
  /** World position that the bubble points at. */
  pos: Point;
  isBox?: boolean;
  /** Contents of the item, shown instead of the description. */
  itemList?: readonly { ItemId: number; Count: number }[];
  [detail: string]: unknown;
}

/** A bubble that describes an item. Any touch closes it. */
@component("seven_welfare_tips")
export class SevenWelfareTips extends BaseWindow {
  static readonly resPath: string = "prefab/hall/seven_welfare/seven_welfare_tips";

  @ncg("tip_bg") tipBg: Node;
  @ncg("tip_arrow") tipArrow: Node;
  @ncg("tip_bg.layout.icon:spr") icon: Sprite;
  @ncg("tip_bg.layout.labs.name:lab") nameLabel: Label;
  @ncg({ path: "tip_bg.layout.labs.typeNd", optional: true }) typeNode: Node | undefined;
  @ncg("tip_bg.des:lab") descriptionLabel: Label;
  @ncg("tip_bg.item_view") contents: Node;
  @ncg("tip_bg.item_view.item") template: Node;
  @ncg({ path: "tip_bg.btnDetails", optional: true }) detailsButton: Node | undefined;
  protected itemId = 0;

  override onLoad() {
    super.onLoad();
    this.tipBg.active = this.tipArrow.active = false;
  }

  override onShow({ itemId, itemList = [], pos }: ItemTip) {
    this.tipBg.active = this.tipArrow.active = true;
    this.itemId = itemId;
    const row = getItemRow(itemId);
    this.showTexts(row?.name, row?.desc, row?.itemTypeDesc);
    if (this.detailsButton) this.detailsButton.active = this.isCanShowPreview(itemId);
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.showContents(itemList);
    this.positionAt(this.node.toLocal(pos.x, pos.y));
  }

  isCanShowPreview(itemId: number) {
    return TYPES_WITH_PREVIEW.includes(getItemRow(itemId)?.itemType ?? 0);
  }

  override onTouchEnded() {
    this.close();
  }

  @ccg("tip_bg.btnDetails")
  onBtnDetailsClick() {
    if (this.isCanShowPreview(this.itemId)) openWindow(PREVIEW_WINDOW, { itemId: this.itemId });
  }

  protected showTexts(name = "", description = "", type = "") {
    this.nameLabel.text = name;
    this.descriptionLabel.text = description;
    if (!this.typeNode) return;
    this.typeNode.active = type !== "";
    const label = this.typeNode.getComponent(Label) ?? this.typeNode.children[0]?.getComponent(Label);
    if (label && type) label.text = `i18n_14172(${type})`;
  }

  protected showContents(items: NonNullable<ItemTip["itemList"]>) {
    this.descriptionLabel.node.active = items.length === 0;
    this.contents.active = items.length > 0;
    for (const [index, { ItemId, Count }] of items.entries()) {
      const node = this.contents.children[index] ?? this.contents.addChild(GF.instantiate(this.template));
      node.active = true;
      GF.setTexture(node, getTilePath(getItemRow(ItemId)?.quality));
      GF.setTexture(node.getChildByName("item_icon"), GF.getLocalItemPath(ItemId));
      const count = node.getChildByName("num")?.getComponent(Label);
      if (count) count.text = `X${Count}`;
    }
    for (const spare of this.contents.children.slice(Math.max(1, items.length))) spare.active = false;
  }

  /** Places the bubble below the point, moved sideways if it would leave the screen. */
  private positionAt({ x, y }: Point) {
    this.tipBg.getComponent(Layout)?.updateLayout();
    this.tipArrow.setPosition(x, y + MARGIN);
    const halfWidth = this.tipBg.width / 2;
    const room = game.visibleSize.width / 2;
    const tipX = Math.abs(x) + halfWidth > room ? Math.sign(x || -1) * (room - halfWidth - MARGIN) : x;
    this.tipBg.setPosition(tipX, y - (1 - this.tipBg.anchorY) * this.tipBg.height);
  }
}
