import { Component, component } from "#engine/component";
import { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { Sprite } from "#engine/widgets/sprite";
import { GF } from "#scripts/global/facts/global_functions";
import { GATHERING } from "./gamedata_farm";

const FRUITS = 5;
/** Seconds between two fruits, and those of a jump. */
const [APART, JUMP] = [0.07, 0.38];
/** How far from the basket they grow, and how high they jump. */
const [WAY, HEIGHT, SIZE] = [74, 96, 46];

/** It stands beside a plot for as long as the fruits jump into it. */
@component("harvest_basket")
export class HarvestBasket extends Component {
  gather(fruit: number) {
    const { node } = this;
    node.active = true;
    node.scale = 0;
    tween(node)
      .to(0.14, { scale: 1 }, { easing: "backOut" })
      .delay(GATHERING - 0.3)
      .to(0.16, { scale: 0 }, { easing: "backIn" })
      .hide()
      .start();
    for (let turn = 0; turn < FRUITS; turn++) this.jump(fruit, turn);
  }

  private jump(fruit: number, turn: number) {
    const node = this.node.parent?.addChild(new Node("fruit"));
    if (!node) return;
    const { x, y } = this.node;
    node.layer = this.node.layer;
    node.setSize(SIZE, SIZE);
    node.setPosition(x - WAY + 18 * (turn - 2), y + 24);
    GF.setTexture(node.addComponent(Sprite), GF.getLocalItemPath(fruit));
    const arc = (share: number, from: number) =>
      from + (y - from) * share + HEIGHT * Math.sin(Math.PI * share);
    tween(node)
      .delay(APART * turn)
      .to(JUMP, { x, y: arc, angle: -200 })
      .call(() => node.destroy())
      .start();
  }
}
