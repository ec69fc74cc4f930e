import { type Node, NodeEvent } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { providers } from "#scripts/global/definitions/providers";
import { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";
import { getItemRow } from "./item_rows";
import { ItemType } from "./item_type";
import type { RewardEntry } from "./reward_entry";

export enum ClaimState {
  Normal = 0,
  Received = 1,
  CanReceive = 2,
}

interface CellAppearance {
  state?: ClaimState;
  isGray?: boolean;
}

/** How to create a cell, and what it shows. */
export interface CellOptions extends CellAppearance {
  parent: Node;
  data?: RewardEntry & CellAppearance;
  /** False creates a new cell instead of reusing one. */
  isPool?: boolean;
  scale?: number;
  showCount?: boolean;
  noClick?: boolean;
  /** Whether a tap doesn't open the item's details. */
  noDetail?: boolean;
  /** Whether the details that a tap opens include this cell's count and level. */
  showOther?: boolean;
  /**
   * Called once the cell is in place, or without a cell if its container was cleared or removed in the
   * meantime. Not called if the cell can't be loaded.
   */
  callback?(cell?: RewardBase): void;
}

/** Default behavior of a cell. */
export const DEFAULT_CELL_OPTIONS = {
  scale: 1,
  showCount: true,
  noClick: false,
  noDetail: false,
  showOther: false,
};

/** Minimum size at which numbers on the screen are easy to read. */
const MIN_FONT_SIZE = 20;

/** A small image of an item. Subclasses define how its parts are drawn. */
export abstract class RewardBase extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("received") received: Node;
  @ncg({ path: "count", type: "Label" }) countLabel: Label;
  @ncg("btn") button: Node;
  itemId = 0;
  count = 0;
  level = 0;
  showCount = true;
  noClick = false;
  noDetail = false;
  showOther = false;
  /** Whether the item is a gloop. */
  isRole = false;
  isGray = false;
  private state = ClaimState.Normal;
  /** Scale of the cell at rest. Animations may change the scale of the node. */
  private scale: number | undefined = undefined;
  /** Position and width of the count in a cell of full size. */
  private countPosition: { y: number; width: number } | undefined = undefined;
  private row: Node | undefined = undefined;

  override onLoad() {
    super.onLoad();
    const button = this.button.getComponent(Button);
    // Move the whole cell when it is pressed.
    if (button) button.face = this.node;
  }

  override onEnable() {
    super.onEnable();
    this.row = this.node.parent;
    // Adjust the count again when its row is scaled down because it is too long.
    this.row?.on(NodeEvent.scale, this.enlargeCount, this);
    this.enlargeCount();
  }

  override onDisable() {
    super.onDisable();
    this.row?.off(NodeEvent.scale, this.enlargeCount, this);
  }

  /**
   * Shows an item. Settings from `DEFAULT_CELL_OPTIONS` that are missing from the options stay as they are.
   * Everything else is reset.
   */
  init(options: Partial<CellOptions>) {
    const { data, state, isGray, scale } = options;
    const itemId = Number(data?.item ?? 0);
    // Remove the old images, because they would look like the new item until its own have loaded.
    if (itemId !== this.itemId) for (const sprite of this.sprites) GF.setSpriteFrame(sprite, undefined);
    this.itemId = itemId;
    this.count = data?.count ?? 0;
    this.level = data?.level ?? 0;
    this.isRole = getItemRow(itemId)?.itemType === ItemType.Hero;
    this.isGray = isGray ?? data?.isGray ?? false;
    this.state = state ?? data?.state ?? ClaimState.Normal;
    for (const name of ["showCount", "noClick", "noDetail", "showOther"] as const)
      this[name] = options[name] ?? this[name];
    if (scale !== undefined) {
      this.node.scale = this.scale = scale;
      this.enlargeCount();
    }
    // Hide the button of a cell that can't be tapped, so that touches reach what is behind the cell.
    this.button.active = !this.noClick;
    this.fresh();
  }

  /** Redraws the cell. Subclasses add what they show in addition, such as the count. */
  fresh() {
    this.showIcon();
    this.showQuality();
    this.showRikeQuality();
    this.updateLevel();
    this.updateState();
    this.updateGray();
  }

  protected abstract readonly sprites: Sprite[];
  protected abstract showIcon(): void;
  protected abstract showQuality(): void;
  protected abstract showRikeQuality(): void;
  protected abstract updateLevel(): void;
  abstract updateCount(): void;

  setNormal() {
    this.received.active = false;
  }

  setReceived() {
    this.received.active = true;
  }

  updateState() {
    if (this.state === ClaimState.Received) this.setReceived();
    else this.setNormal();
    this.showGlow(this.state === ClaimState.CanReceive);
  }

  updateGray() {
    for (const sprite of this.sprites) GF.setSpriteGray(sprite, this.isGray);
  }

  /** Enlarges the count, so that it stays readable in a small cell. It grows from its lower right corner. */
  private enlargeCount() {
    const { node, fontSize } = this.countLabel;
    this.scale ??= this.node.scale;
    this.countPosition ??= { y: node.y, width: node.width };
    const { y, width } = this.countPosition;
    const screenScale = this.scale * (this.node.parent?.scale ?? 1);
    const enlargement = screenScale > 0 ? Math.max(1, MIN_FONT_SIZE / fontSize / screenScale) : 1;
    node.scale = enlargement;
    node.width = width / enlargement;
    node.y = y + ((enlargement - 1) * node.height) / 2;
  }

  @ccg("btn")
  onClickIntroduce() {
    if (this.noDetail) return;
    const info = this.showOther ? { count: this.count, level: this.level } : null;
    providers.showItemInfo(this.itemId, this.quality.node, info);
  }

  private showGlow(on: boolean) {
    if (!on && !this.node.getChildByName("glow_rotate")) return;
    GlowRotateAnim.createGlow(this.node, (glow) => {
      glow.loadFalse = false;
      if (on) glow.play();
      else glow.stop();
    });
  }
}
