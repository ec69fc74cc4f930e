import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/base_component";
import { bus } from "#scripts/client_core/business";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { GF } from "./global_functions";
import { GlowRotateAnim } from "./glow_rotate_anim";
import { ItemKind, itemRow } from "./item_rows";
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

interface ItemIntroduction {
  clickItemIntroduce(itemId: number, node: Node, info: object | null): void;
}

const introduction = () => bus.getModule("GameDataManager" as string, false) as ItemIntroduction | undefined;

/** A small picture of an item. Subclasses say how its parts are drawn; each call of `init` begins anew. */
export abstract class RewardBase extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("received") received: Node;
  @ncg({ path: "count", type: "Label" }) countLabel: Label;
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

  init(options: Partial<CellOptions>) {
    const { data, showCount = true, noClick = false, noDetail = false, showOther = false, scale } = options;
    const itemId = Number(data?.item ?? 0);
    // The old pictures must not pass for the new ones until those are there.
    if (itemId !== this.itemId) for (const sprite of this.pictures) GF.setSpriteFrame(sprite, undefined);
    this.itemId = itemId;
    this.count = data?.count ?? 0;
    this.level = data?.level ?? 0;
    this.isRole = itemRow(itemId)?.itemType === ItemKind.Gloop;
    this.isGray = options.isGray ?? data?.isGray ?? false;
    this.state = options.state ?? data?.state ?? CellState.Normal;
    Object.assign(this, { showCount, noClick, noDetail, showOther });
    this.node.scale = scale ?? 1;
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

  @ccg("btn")
  onClickIntroduce() {
    if (this.noClick || this.noDetail) return;
    const info = this.showOther ? { count: this.count, level: this.level } : null;
    introduction()?.clickItemIntroduce(this.itemId, this.quality.node, info);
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
