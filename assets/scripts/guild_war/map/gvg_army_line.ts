import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GVGUtil } from "../gvg_util";
import { getTileData } from "../gvt_tile_data";

const DOTS_PER_TILE = 3;
const DOT_WIDTH = 24;

/** The rest of an army's route, as a dotted line. */
@component("gvg_army_line")
export class GvgArmyLine extends BaseComponent {
  /** Number of dots that the army has passed. They are hidden. */
  private passedCount = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GVG_MAP_MOVE, this.updateVisibleDots, this);
  }

  draw(path: readonly GVGTile[], color: string) {
    this.node.destroyAllChildren();
    this.passedCount = 0;
    const tiles = path.flatMap(({ uuid }) => getTileData(uuid) ?? []);
    for (const [step, to] of tiles.slice(1).entries()) {
      const from = tiles[step];
      for (let dot = 1; dot <= DOTS_PER_TILE; dot++) {
        const fraction = dot / DOTS_PER_TILE;
        this.addDot(from.px + (to.px - from.px) * fraction, from.py + (to.py - from.py) * fraction, color);
      }
    }
    this.updateVisibleDots();
  }

  /** Hides the dots outside the screen, which are most of a long route. */
  private updateVisibleDots() {
    const { map } = GVGUtil;
    const { children } = this.node;
    if (!map) return;
    for (let i = this.passedCount; i < children.length; i++) {
      const { x, y } = children[i];
      children[i].active =
        x + DOT_WIDTH > map.minX &&
        x - DOT_WIDTH < map.maxX &&
        y + DOT_WIDTH > map.minY &&
        y - DOT_WIDTH < map.maxY;
    }
  }

  follow({ x, y }: Point) {
    const { children } = this.node;
    let nearestIndex = this.passedCount;
    let minDistance = Number.POSITIVE_INFINITY;
    for (let i = this.passedCount; i < children.length; i++) {
      const dot = children[i];
      const distance = (dot.x - x) ** 2 + (dot.y - y) ** 2;
      if (distance < minDistance) [nearestIndex, minDistance] = [i, distance];
    }
    while (this.passedCount < nearestIndex) children[this.passedCount++].active = false;
  }

  private addDot(x: number, y: number, color: string) {
    const dot = new Node("dot");
    dot.setSize(DOT_WIDTH, DOT_WIDTH);
    dot.setPosition(x, y);
    dot.addComponent(Sprite, { frame: "gvg/images/map/step", color });
    this.node.addChild(dot);
  }
}
