import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { MineItem } from "#scripts/entity/mine_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getBlockKey } from "#scripts/game_data/rules/mine_rules";
import gamedata_mine from "./gamedata_mine";
import { MineConst } from "./mine_const";
import { getBlockImage } from "./mine_look";
import { mine_utils } from "./mine_utils";

/** Opacity of rewards in blocks that the player hasn't reached yet. */
const DARK_OPACITY = 120;
const FULL_OPACITY = 255;
/** Movement of a treasure that can be picked up, so that the player notices it. */
const BOB_MOTION = { height: 7, seconds: 0.55 };

/** A block of the mine: soil or stone with its contents, or the hole that is left. */
@component("mine_item_comp")
export class MineItemComp extends BaseComponent {
  @ncg("content") content: Node;
  @ncg("content.tile:spr") tile: Sprite;
  @ncg("content.room:spr") room: Sprite;
  @ncg("content.shine") shine: Node;
  @ncg("content.ore:spr") ore: Sprite;
  @ncg("content.glint") glintNode: Node;
  private frame: Node | undefined = undefined;

  /** `frame` marks blocks that the selected tool would reach. */
  initCell(cell: MineItem, frame: Node) {
    this.initParse();
    this.frame = frame;
    this.clearHighlight();
    this.redrawCell(cell);
  }

  redrawCell(cell: MineItem) {
    const { tile, tint } = getBlockImage(cell);
    const isBright = mine_utils.isBright(cell);
    this.content.active = true;
    this.tile.frame = tile;
    this.tile.color = tint;
    this.showRoom(cell, isBright);
    this.showOre(cell, isBright);
  }

  /** Hides a block that was destroyed. What is left of it is drawn with the next update of the mine. */
  hideContent() {
    this.content.active = false;
  }

  /** Whether the block contains a reward, and the player has reached it. */
  get isShiny() {
    return this.content.active && this.ore.node.active && this.ore.node.opacity === FULL_OPACITY;
  }

  glint() {
    const { glintNode } = this;
    tweens.stopTarget(glintNode);
    glintNode.active = true;
    glintNode.scale = 0;
    glintNode.angle = 0;
    tween(glintNode)
      .to(0.25, { scale: 1, angle: 45 }, { easing: "sineOut" })
      .to(0.25, { scale: 0, angle: 90 }, { easing: "sineIn" })
      .hide()
      .start();
  }

  getWorldPosition() {
    return this.node.worldPosition;
  }

  // Marker

  clearHighlight() {
    this.showFrames(false, false);
  }

  showGreen() {
    this.showFrames(true, false);
  }

  showRed() {
    this.showFrames(false, true);
  }

  private showFrames(showsGreen: boolean, showsRed: boolean) {
    for (const [name, on] of Object.entries({ green: showsGreen, red: showsRed })) {
      const part = this.frame?.getChildByName(name);
      if (part) part.active = on;
    }
  }

  // Contents

  private showRoom(cell: MineItem, isBright: boolean) {
    const icon = gamedata_mine.getMoldIcon(getBlockKey(cell.X, cell.Y));
    this.room.node.active = Boolean(icon) && mine_utils.isBlankType(cell);
    if (!icon) return;
    this.room.frame = mine_utils.getRoomIconPath(icon);
    this.room.node.opacity = isBright ? FULL_OPACITY : DARK_OPACITY;
  }

  private showOre(cell: MineItem, isBright: boolean) {
    const icon = ConfigLoad.MineOreData.getField(cell.OreType, "oreIcon");
    const isUncovered = mine_utils.isBlankType(cell) && mine_utils.hasReward(cell);
    const { node } = this.ore;
    node.active = Boolean(icon) && (isUncovered || !mine_utils.isBlankType(cell));
    node.opacity = isBright ? FULL_OPACITY : DARK_OPACITY;
    if (icon) this.ore.frame = MineConst.MineItemPath + icon;
    this.shine.active = isUncovered && isBright;
    tweens.stopTarget(node);
    node.y = 0;
    if (!this.shine.active) return;
    const bob = tween(node)
      .to(BOB_MOTION.seconds, { y: BOB_MOTION.height }, { easing: "sineInOut" })
      .to(BOB_MOTION.seconds, { y: 0 }, { easing: "sineInOut" });
    tween(node).forever(bob).start();
  }
}
