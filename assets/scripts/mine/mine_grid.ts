import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Relax } from "#scripts/client_core/modules/relax";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { MineItem } from "#scripts/entity/mine_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  getBlockKey,
  getReachedBlocks,
  getVisibleRows,
  MINE_COLUMNS,
} from "#scripts/game_data/rules/mine_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { SimplePool } from "#scripts/global/lists/simple_pool";
import { MineItemComp } from "./mine_item_comp";
import { mine_utils } from "./mine_utils";

/** Distance from one block to the next. They overlap slightly. */
export const BLOCK_STEP = 90;
const HALF_BLOCK_WIDTH = 47;

const GLINT_INTERVAL_SECONDS = 0.5;

export const SCROLL_SECONDS = 0.5;

/** A block as it was last drawn. */
export interface DrawnCell {
  slotType: number;
  hp: number;
  boxId: number;
  showType: number | undefined;
}

/** Called when the view starts to move down by a number of rows, or with 0 rows if it is only redrawn. */
type OnMove = (targetY: number, rows: number) => void;

/** The visible blocks. The node's origin is the upper left corner of the mine. */
@component("mine_grid")
export class MineGrid extends BaseComponent {
  static override readonly values = ["soilPrefab", "stonePrefab", "selectPrefab"];

  @ncg("mask.grids") grids: Node;
  @ncg("mask.grids.shake") shake: Node;
  @ncg("mask.grids.shake.soil_bg") soilLayer: Node;
  @ncg("mask.grids.shake.stone_bg") stoneLayer: Node;
  @ncg("mask.grids.shake.select") selectLayer: Node;
  @ncg("mask.move_anim_down") animDown: Node;
  @ncg("mask.move_anim_up") animUp: Node;
  declare soilPrefab: Prefab;
  declare stonePrefab: Prefab;
  declare selectPrefab: Prefab;

  firstVisibleDepth = 1;
  lastVisibleDepth = 0;
  /** The last visible row at the previous update. It is kept when the window closes. */
  viewDepth = -1;
  /** Whether the blocks have been built since the window was opened. */
  gridsInited = false;
  readonly mineItemComps = new Map<number, MineItemComp>();
  readonly lastMineItemData = new Map<number, DrawnCell>();
  onMove: OnMove = () => {};
  /** Called when the blocks are updated to the current state of the mine. */
  onUpdated = () => {};

  private readonly soilPool = new SimplePool(() => GF.instantiate(this.soilPrefab));
  private readonly stonePool = new SimplePool(() => GF.instantiate(this.stonePrefab));
  private readonly framePool = new SimplePool(() => GF.instantiate(this.selectPrefab));
  private readonly rowQueue = Relax.create("doMineComp", (y: number) => this.buildRow(y));

  override onDestroy() {
    super.onDestroy();
    this.rowQueue.destroy();
    for (const pool of [this.soilPool, this.stonePool, this.framePool]) pool.clear();
  }

  private get mine() {
    return GameDataPlayer.getGamePlayer().MineManager;
  }

  /** Shows the current state of the mine, and moves the view down if the player has dug deeper. */
  updateGrid() {
    this.rowQueue.clearTaskList();
    const { first, last } = getVisibleRows(this.mine.Deep);
    const shift = this.viewDepth > 0 ? Math.max(0, last - this.viewDepth) : 0;
    this.firstVisibleDepth = first;
    this.lastVisibleDepth = this.viewDepth = last;
    this.lastMineItemData.clear();
    if (shift > 0 || !this.gridsInited || this.mineItemComps.size === 0) this.rebuild(shift);
    else for (let y = first; y <= last + 1; y++) this.refreshRow(y);
    this.onUpdated();
  }

  override onEnable() {
    super.onEnable();
    this.schedule(this.glintRandomBlock, GLINT_INTERVAL_SECONDS);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.glintRandomBlock);
  }

  /** Makes the reward in a random block glint, among the blocks that the player has reached. */
  private glintRandomBlock() {
    const shiny = [...this.mineItemComps.values()].filter((view) => view.isShiny);
    shiny[Math.floor(Math.random() * shiny.length)]?.glint();
  }

  /** Makes the grid rebuild all blocks when the window opens again. */
  requireRebuild() {
    this.gridsInited = false;
  }

  private rebuild(shift: number) {
    this.removeBlocks();
    // Include the rows that leave the view, because they are visible until it has moved.
    for (let y = Math.max(1, this.firstVisibleDepth - shift); y <= this.lastVisibleDepth + 1; y++)
      if (mine_utils.getMineItemByPosition(1, y)) this.queueRow(y);
    this.gridsInited = true;
    this.grids.height = BLOCK_STEP * (this.lastVisibleDepth + 1);
    this.moveTo((this.firstVisibleDepth - 1) * BLOCK_STEP, shift);
  }

  /** Builds a row immediately if the mine is already visible, so that no row is missing even for a frame. */
  private queueRow(y: number) {
    if (this.gridsInited) this.buildRow(y);
    else this.rowQueue.addTask(y);
  }

  private removeBlocks() {
    this.mineItemComps.clear();
    for (const [layer, pool] of [
      [this.soilLayer, this.soilPool],
      [this.stoneLayer, this.stonePool],
      [this.selectLayer, this.framePool],
    ] as const)
      for (const node of [...layer.children].reverse()) pool.put(node);
  }

  private buildRow(y: number) {
    for (let x = 1; x <= MINE_COLUMNS; x++) {
      const cell = mine_utils.getMineItemByPosition(x, y);
      if (!cell) continue;
      const isStone = mine_utils.isStoneType(cell);
      const node = (isStone ? this.stonePool : this.soilPool).get() as Node;
      const frame = this.framePool.get() as Node;
      const position = {
        x: (x - 1) * BLOCK_STEP + HALF_BLOCK_WIDTH,
        y: -(y - 1) * BLOCK_STEP - HALF_BLOCK_WIDTH,
      };
      (isStone ? this.stoneLayer : this.soilLayer).addChild(node);
      this.selectLayer.addChild(frame);
      node.position = position;
      frame.position = position;
      const view = GF.addScriptComponent<MineItemComp>(node, MineItemComp);
      view.initCell(cell, frame);
      this.mineItemComps.set(getBlockKey(x, y), view);
      this.storeDrawnCell(cell);
    }
  }

  /**
   * Updates a row, or builds it if it is missing: a second tap on the mine's button can come before all rows
   * are built.
   */
  private refreshRow(y: number) {
    if (!this.mineItemComps.has(getBlockKey(1, y))) return this.buildRow(y);
    for (let x = 1; x <= MINE_COLUMNS; x++) {
      const cell = mine_utils.getMineItemByPosition(x, y);
      if (!cell) continue;
      this.mineItemComps.get(getBlockKey(x, y))?.redrawCell(cell);
      this.storeDrawnCell(cell);
    }
  }

  private storeDrawnCell(cell: MineItem) {
    this.lastMineItemData.set(getBlockKey(cell.X, cell.Y), {
      slotType: cell.SlotType,
      hp: cell.HP,
      boxId: cell.BoxId,
      showType: mine_utils.getOreShowType(cell),
    });
  }

  // Moving down

  private moveTo(y: number, rows: number) {
    const movingNodes = [this.grids, this.animDown, this.animUp];
    for (const node of [...movingNodes, this.shake]) tweens.stopTarget(node);
    this.shake.setPosition(0, 0);
    this.onMove(y, rows);
    if (rows === 0) {
      for (const node of movingNodes) node.y = y;
      return;
    }
    this.startShaking();
    for (const node of movingNodes) tween(node).to(SCROLL_SECONDS, { y }).start();
    tween(this.shake).delay(SCROLL_SECONDS).call(this.stopShaking).start();
  }

  private startShaking() {
    const createStep = (x: number) => tween(this.shake).by(0.08, { x }, { easing: "elasticOut" });
    tween(this.shake)
      .withTag("rattle")
      .forever(tween(this.shake).sequence(createStep(-2), createStep(2), createStep(2), createStep(-2)))
      .start();
  }

  private stopShaking = () => {
    tweens.stopTag("rattle", this.shake);
    this.shake.setPosition(0, 0);
  };

  // Aiming

  /** Returns the 1-based column and row of the block at a position on the screen. */
  getCellPosition(x: number, y: number) {
    const position = this.grids.toLocal(x, y);
    return { x: Math.floor(position.x / BLOCK_STEP) + 1, y: Math.floor(-position.y / BLOCK_STEP) + 1 };
  }

  clearHighlight() {
    for (const view of this.mineItemComps.values()) view.clearHighlight();
  }

  /** Marks all blocks that the tool would reach from this block. */
  highlight({ X, Y }: MineItem, tool: number, isUsable: boolean) {
    for (const [dx, dy] of getReachedBlocks(tool, Y, this.mine.Deep)) {
      const view = this.mineItemComps.get(getBlockKey(X + dx, Y + dy));
      if (isUsable) view?.showGreen();
      else view?.showRed();
    }
  }
}
