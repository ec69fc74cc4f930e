import type { ComponentName } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tweens } from "#engine/tween";
import { Layout } from "#engine/widgets/layout";
import type { TreasureHuntActManager } from "#scripts/entity/mini_game_records";
import { GF } from "#scripts/global/definitions/global_functions";
import { SimplePool } from "#scripts/global/lists/simple_pool";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { getBlockCorner, getBoardSize } from "./dig_positions";
import { DigTreasureBox } from "./dig_treasure_box";
import { DigTreasureBoxBg } from "./dig_treasure_box_bg";
import { DigTreasureGem } from "./dig_treasure_gem";
import { BoxClick } from "./dig_treasure_settings";

/** Nodes that hold the parts of the ground, from bottom to top. */
export interface GroundHolders {
  frame: Node;
  tiles: Node;
  gems: Node;
  blocks: Node;
  effects: Node;
  flying: Node;
}

export interface GroundPrefabs {
  tilePrefab: Prefab;
  blockPrefab: Prefab;
  gemPrefab: Prefab;
  burstPrefab: Prefab;
}

/** How much wider and higher the frame is than the board. */
const FRAME_PADDING = 32;
/** Seconds after which a burst of sand is over. */
const SETTLE_SECONDS = 3;

/** The ground in which players dig: tiles, treasures on them, and blocks of sand on top. */
export class DigGround {
  /** Nodes of the treasures that are still in the ground, by the treasure's key in the board's `Gem`. */
  readonly gems = new Map<string, Node>();
  /** Blocks that weren't dug since the board was built. They burst once the layer is cleared. */
  private blocksToBurst = new Set<number>();
  private readonly tilePool: SimplePool;
  private readonly blockPool: SimplePool;
  private readonly gemPool: SimplePool;
  private readonly burstPool: SimplePool;

  constructor(
    private readonly holders: GroundHolders,
    prefabs: GroundPrefabs,
    /** Runs `work` after a delay, unless the window has closed by then. */
    private readonly runLater: (work: () => void, seconds: number) => void,
  ) {
    const createPool = (prefab: Prefab, name?: ComponentName) =>
      new SimplePool(() => GF.instantiate(prefab, name));
    this.tilePool = createPool(prefabs.tilePrefab, "dig_treasure_box_bg");
    this.blockPool = createPool(prefabs.blockPrefab, "dig_treasure_box");
    this.gemPool = createPool(prefabs.gemPrefab, "dig_treasure_gem");
    this.burstPool = createPool(prefabs.burstPrefab);
  }

  build(board: TreasureHuntActManager) {
    const blocks = Array.from({ length: board.width * board.height }, (_, block) => block);
    this.blocksToBurst = new Set(blocks);
    this.resize();
    this.fillHolder(this.holders.tiles, this.tilePool, blocks, (node) => {
      node.active = true;
    });
    // Treat all blocks of a cleared layer as dug away.
    const isCleared = board.Level === board.MaxLevel;
    const getState = (block: number) => (isCleared ? BoxClick.Clicked : (board.BlockRecords.get(block) ?? 0));
    this.fillHolder(this.holders.blocks, this.blockPool, blocks, (node, block) =>
      node.getComponent(DigTreasureBox)?.init(block, getState(block)),
    );
    this.buryGems(board);
  }

  /** Shows a burst of sand where a block was. */
  dig(block: number) {
    this.blocksToBurst.delete(block);
    this.burst(getBlockCorner(block));
  }

  burstAll() {
    for (const block of this.blocksToBurst) this.burst(getBlockCorner(block));
    this.blocksToBurst.clear();
  }

  /** Takes an uncovered treasure out of the ground, and puts its node on top of everything else. */
  takeGem(key: string) {
    const node = this.gems.get(key);
    this.gems.delete(key);
    if (node) this.holders.flying.addChild(node);
    return node;
  }

  /** Returns a treasure's node, which may still be moving, to the pool. */
  recycleGem(node: Node) {
    tweens.stopTarget(node);
    node.getComponent(DigTreasureGem)?.reset();
    this.gemPool.put(node);
  }

  destroy() {
    for (const pool of [this.tilePool, this.blockPool, this.gemPool, this.burstPool]) pool.clear();
  }

  private resize() {
    const { width, height } = getBoardSize();
    const { frame, ...others } = this.holders;
    frame.setSize(width + FRAME_PADDING, height + FRAME_PADDING);
    for (const holder of Object.values(others)) holder.setSize(width, height);
  }

  private fillHolder(
    holder: Node,
    pool: SimplePool,
    blocks: readonly number[],
    init: (node: Node, block: number) => void,
  ) {
    for (const node of holder.children.toReversed()) {
      node.getComponent(DigTreasureBoxBg)?.reset();
      node.getComponent(DigTreasureBox)?.reset();
      pool.put(node);
    }
    for (const block of blocks) {
      const node = pool.get() as Node;
      holder.addChild(node);
      init(node, block);
    }
    holder.getComponent(Layout)?.updateLayout();
  }

  private buryGems({ Gem }: TreasureHuntActManager) {
    for (const node of [...this.holders.gems.children, ...this.holders.flying.children])
      this.recycleGem(node);
    this.gems.clear();
    for (const key of Gem.keys()) {
      const gem = Gem.get(key);
      if (!gem?.GemPosInfo.has(BoxClick.Normal)) continue;
      const node = this.gemPool.get() as Node;
      this.holders.gems.addChild(node);
      node.getComponent(DigTreasureGem)?.init(gem);
      this.gems.set(key, node);
    }
  }

  private burst(position: Point) {
    const node = this.burstPool.get() as Node;
    this.holders.effects.addChild(node, 0);
    const sand = node.getComponent<GravityComp>("gravity_comp");
    sand?.create(position);
    this.runLater(() => {
      sand?.stop();
      this.burstPool.put(node);
    }, SETTLE_SECONDS);
  }
}
