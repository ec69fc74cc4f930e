import { Component, component } from "../component";
import { game } from "../game";
import { watchView } from "./view_watch";

/** Root of what a scene shows. Its node is as large as the visible area. */
@component("Canvas")
export class Canvas extends Component {
  private unwatch = () => {};

  override onEnable() {
    this.unwatch = watchView(this.node, () => this.fit());
    this.fit();
  }

  override onDisable() {
    this.unwatch();
  }

  private fit() {
    this.node.setSize(game.visibleSize.width, game.visibleSize.height);
  }
}
