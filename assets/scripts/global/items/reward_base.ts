import { type Node, NodeEvent } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { answers } from "#scripts/global/facts/answers";
import { GF } from "#scripts/global/facts/global_functions";
import { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";
import { itemRow } from "./item_rows";
import { ItemType } from "./item_type";
import type { RewardEntry } from "./reward_entry";

/** How a cell stands to its player. */
export enum CellState {
  Normal = 0,
  Received = 1,
  CanReceive = 2,
}

interface CellLook {
  state?: CellState;
  isGray?: boolean;
}

/** How a cell is to be made, and what it shows. */
export interface CellOptions extends CellLook {
  parent: Node;
  data?: RewardEntry & CellLook;
  /** Off: a new cell, not one that was in use before. */
  isPool?: boolean;
  scale?: number;
  showCount?: boolean;
  noClick?: boolean;
  /** A tap opens nothing. */
  noDetail?: boolean;
  /** What a tap opens tells of this cell's count and level too. */
  showOther?: boolean;
  /** Called once the cell is in its place, without one when the place is gone by then. */
  callback?(cell?: RewardBase): void;
}

/** What a cell does while nobody says otherwise. */
export const usualCell = { scale: 1, showCount: true, noClick: false, noDetail: false, showOther: false };

/** Numbers that are smaller on the screen are hard to read. */
const READABLE = 20;

/** A small picture of an item. Subclasses say how its parts are drawn. */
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
  /** The item is a gloop. */
  isRole = false;
  isGray = false;
  private state = CellState.Normal;
  /** Of the cell at rest: it may pop out or give way. */
  private scale: number | undefined = undefined;
  /** Where the count stands in a cell of full size. */
  private countPlace: { y: number; width: number } | undefined = undefined;
  private row: Node | undefined = undefined;

  override onLoad() {
    super.onLoad();
    const button = this.button.getComponent(Button);
    // The whole cell gives way under the finger.
    if (button) button.face = this.node;
  }

  override onEnable() {
    super.onEnable();
    this.row = this.node.parent;
    // A row that gets too long is shown smaller as a whole.
    this.row?.on(NodeEvent.scale, this.growCount, this);
    this.growCount();
  }

  override onDisable() {
    super.onDisable();
    this.row?.off(NodeEvent.scale, this.growCount, this);
  }

  /** Shows an item. What the options leave out of how the cell behaves stays as it is. */
  init(options: Partial<CellOptions>) {
    const { data, state, isGray, scale } = options;
    const itemId = Number(data?.item ?? 0);
    // The old pictures must not pass for the new ones until those are there.
    if (itemId !== this.itemId) for (const sprite of this.pictures) GF.setSpriteFrame(sprite, undefined);
    this.itemId = itemId;
    this.count = data?.count ?? 0;
    this.level = data?.level ?? 0;
    this.isRole = itemRow(itemId)?.itemType === ItemType.Hero;
    this.isGray = isGray ?? data?.isGray ?? false;
    this.state = state ?? data?.state ?? CellState.Normal;
    for (const name of ["showCount", "noClick", "noDetail", "showOther"] as const)
      this[name] = options[name] ?? this[name];
    if (scale !== undefined) {
      this.node.scale = this.scale = scale;
      this.growCount();
    }
    // What lies behind the cell gets the touch then.
    this.button.active = !this.noClick;
    this.fresh();
  }

  /** Draws everything anew. */
  fresh() {
    this.showIcon();
    this.showQuality();
    this.showRikeQuality();
    this.updateLevel();
    this.updateState();
    this.updateGray();
  }

  protected abstract readonly pictures: Sprite[];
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
    if (this.state === CellState.Received) this.setReceived();
    else this.setNormal();
    this.showGlow(this.state === CellState.CanReceive);
  }

  updateGray() {
    for (const sprite of this.pictures) GF.setSpriteGray(sprite, this.isGray);
  }

  /** However small the cell is, its count stays readable; it grows from its lower right corner. */
  private growCount() {
    const { node, fontSize } = this.countLabel;
    this.scale ??= this.node.scale;
    this.countPlace ??= { y: node.y, width: node.width };
    const { y, width } = this.countPlace;
    const shown = this.scale * (this.node.parent?.scale ?? 1);
    const grown = shown > 0 ? Math.max(1, READABLE / fontSize / shown) : 1;
    node.scale = grown;
    node.width = width / grown;
    node.y = y + ((grown - 1) * node.height) / 2;
  }

  @ccg("btn")
  onClickIntroduce() {
    if (this.noDetail) return;
    const info = this.showOther ? { count: this.count, level: this.level } : null;
    answers.introduceItem(this.itemId, this.quality.node, info);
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
