import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";
import { getTileData } from "../gvt_tile_data";

/** Dots between two tiles. */
const DOTS = 3;
const SIZE = 24;

/** The way that an army still has before it. */
@component("gvg_army_line")
export class GvgArmyLine extends BaseComponent {
  /** Those behind the army are gone. */
  private passed = 0;

  draw(path: readonly GVGTile[], color: string) {
    this.node.destroyAllChildren();
    this.passed = 0;
    const places = path.flatMap(({ uuid }) => getTileData(uuid) ?? []);
    for (const [step, to] of places.slice(1).entries()) {
      const from = places[step];
      for (let dot = 1; dot <= DOTS; dot++) {
        const share = dot / DOTS;
        this.addDot(from.px + (to.px - from.px) * share, from.py + (to.py - from.py) * share, color);
      }
    }
  }

  follow({ x, y }: Point) {
    const { children } = this.node;
    let nearest = this.passed;
    const distance = (dot: Node) => Math.hypot(dot.x - x, dot.y - y);
    for (let i = this.passed + 1; i < children.length; i++)
      if (distance(children[i]) < distance(children[nearest])) nearest = i;
    while (this.passed < nearest) children[this.passed++].active = false;
  }

  private addDot(x: number, y: number, color: string) {
    const dot = new Node("dot");
    dot.setSize(SIZE, SIZE);
    dot.setPosition(x, y);
    dot.addComponent(Sprite, { frame: "gvg/images/map/step", color });
    this.node.addChild(dot);
  }
}
