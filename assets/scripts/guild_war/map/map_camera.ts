import { type Node, NodeEvent } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { GVGConst, type TileData } from "../gvt_tile_data";

/** Distance from the center of the outermost tiles to the edge of the map. */
const EDGE_DISTANCE = GVGConst.TileOffsetX / 2;
const MAX_TEXT_SCALE = 1.7;
/** Duration of a camera movement in seconds, long enough for the player to follow it. */
const MOVE_SECONDS = 0.35;

/** The visible part of the map. It uses a scroll view, which handles the touches. */
export class MapCamera {
  minX = 0;
  maxX = 0;
  minY = 0;
  maxY = 0;
  /** Zoom: 2 shows twice the width and height that 1 shows. */
  private zoomFactor = 1;

  constructor(
    private readonly view: ScrollView,
    private readonly map: Node,
  ) {
    view.node.on(NodeEvent.size, this.onResize, this);
  }

  /** Sizes the map's node so that it holds all tiles, with its origin in the center of the first. */
  fitMap({ width, height }: { width: number; height: number }) {
    this.map.setSize(width + 2 * EDGE_DISTANCE, height + 2 * EDGE_DISTANCE);
    this.map.setAnchor(EDGE_DISTANCE / this.map.width, EDGE_DISTANCE / this.map.height);
  }

  /** Scale that keeps texts readable at the current zoom. */
  get readingScale() {
    return Math.min(MAX_TEXT_SCALE, 1 / this.map.scale ** 0.7);
  }

  /** Updates the visible part. Returns whether it has changed. */
  updateBounds() {
    const { x, y, width, height } = this.view.node.box;
    const { map } = this;
    const minX = (x - map.x) / map.scale;
    const minY = (y - map.y) / map.scale;
    const maxX = minX + width / map.scale;
    const maxY = minY + height / map.scale;
    if (minX === this.minX && minY === this.minY && maxX === this.maxX && maxY === this.maxY) return false;
    this.minX = minX;
    this.minY = minY;
    this.maxX = maxX;
    this.maxY = maxY;
    return true;
  }

  lookAt({ px, py }: Pick<TileData, "px" | "py">, seconds = MOVE_SECONDS) {
    const { map } = this;
    const { width, height } = this.view.node;
    const top = map.height - EDGE_DISTANCE;
    this.view.scrollToOffset(
      { x: (px + EDGE_DISTANCE) * map.scale - width / 2, y: (top - py) * map.scale - height / 2 },
      seconds,
    );
  }

  /**
   * Zooms around the middle of the screen. A `zoomFactor` of 2 shows twice the width and height that 1 shows.
   */
  zoom(zoomFactor: number, seconds = MOVE_SECONDS) {
    const { map } = this;
    this.zoomFactor = zoomFactor;
    this.updateBounds();
    const { center, scale } = this;
    const keepCenter = () => this.lookAt(center, 0);
    tweens.stopTarget(map);
    tween(map).to(seconds, { scale }, { easing: "sineInOut", onUpdate: keepCenter }).start();
  }

  private get center() {
    return { px: (this.minX + this.maxX) / 2, py: (this.minY + this.maxY) / 2 };
  }

  /**
   * Scale of the map's node for the current zoom, but at least large enough for the map to fill the screen.
   */
  private get scale() {
    const { map, view } = this;
    return Math.max(1 / this.zoomFactor, view.node.width / map.width, view.node.height / map.height);
  }

  /** Called when the screen changes its size, for example when a phone is turned. */
  private onResize() {
    tweens.stopTarget(this.map);
    this.map.scale = this.scale;
    this.lookAt(this.center, 0);
  }
}
