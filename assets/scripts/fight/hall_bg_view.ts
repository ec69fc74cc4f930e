import { assets } from "#engine/assets/assets";
import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { instantiate } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import { Sprite } from "#engine/widgets/sprite";
import { watchView } from "#engine/widgets/view_watch";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { BgSkin } from "#scripts/global/widgets/bg_skins";
import { assignToFightLayer, createFightNode } from "./fight_layer";
import {
  type BgView,
  getLayerPath,
  getPiecePath,
  getPrefabPath,
  HallBgControl,
  isPrefabLayer,
} from "./hall_bg_control";

/** Width of the images of all layers, which repeat endlessly. */
const WIDTH = 1440;
const HEIGHT = 560;
/** Number of repetitions. Enough for the widest screens at any offset. */
const TILE_COUNT = 4;
const MAX_PIECE_WIDTH = 300;
const SKY_LAYER = 0;

/** Speed of the ground; the other layers move in proportion. */
const GROUND_SPEED = 5;

/** Offset with which the background reaches the upper edge. */
const TOP_OFFSET = 7;

interface MovingLayer {
  node: Node;
  /** Share of the ground's speed. */
  rate: number;
  startX: number;
  /** Returns the distance after which the movement starts over. */
  getRange(): number;
}

/** Hills, trees and grass behind the fight, each moving at its own speed. */
@component("HallBgView")
export class HallBgView extends BaseComponent implements BgView {
  skinName = "";
  private movingLayers: MovingLayer[] = [];
  private scrolled = 0;
  private speed = 0;
  private rate = 1;
  private container!: Node;
  private sky: Node | undefined = undefined;
  private unwatch = () => {};

  override onLoad() {
    super.onLoad();
    this.container = this.node.addChild(createFightNode("stage"));
    HallBgControl.initView(this);
  }

  override onEnable() {
    super.onEnable();
    this.unwatch = watchView(this.node, () => this.fitSky());
  }

  override onDisable() {
    this.unwatch();
    super.onDisable();
  }

  /** Disconnects the view, so that a background that is still loading isn't shown in it any more. */
  override onDestroy() {
    super.onDestroy();
    if (HallBgControl.view === this) HallBgControl.view = undefined;
  }

  startMoveBg(speed?: unknown) {
    this.speed = Number(speed) || 120;
  }

  stopMoveBg() {
    this.speed = 0;
  }

  setRate(rate: number) {
    this.rate = rate;
  }

  setSpots(_value: unknown) {}

  resetBgPos() {
    this.node.x = 0;
    this.scrolled = 0;
  }

  override update(seconds: number) {
    if (this.speed) this.moveBgBy(this.speed * seconds);
  }

  moveBgBy(distance: number) {
    this.scrolled += distance * this.rate;
    for (const layer of this.movingLayers) {
      const range = layer.getRange();
      const moved = layer.startX - this.scrolled * layer.rate;
      layer.node.x = ((((moved + range / 2) % range) + range) % range) - range / 2;
    }
  }

  /**
   * Shakes the background. It only moves up: there is nothing above the sky, but enough ground below the
   * visible part.
   */
  startShake(id: number) {
    tweens.stopTag("shake", this.container);
    this.container.setPosition(0, 0);
    const height = Math.min(14, 5 + 3 * id);
    tween(this.container)
      .withTag("shake")
      .to(0.04, { y: height })
      .to(0.06, { y: 0 })
      .to(0.06, { y: height * 0.6 })
      .to(0.05, { y: 0 })
      .start();
  }

  setBgSkin(name: string, skin: BgSkin) {
    const { bg } = skin;
    this.skinName = name;
    this.container.destroyAllChildren();
    this.sky = undefined;
    this.movingLayers = [];
    bg.pos.forEach((offset, i) => {
      if (!offset) return;
      const node = isPrefabLayer(skin, i)
        ? this.addTiles(getPrefabPath(name, i), bg.zIndex[i])
        : this.addSprite(getLayerPath(name, i), bg.zIndex[i], WIDTH * TILE_COUNT);
      if (i === SKY_LAYER) this.sky = node;
      node.y = offset[1] + TOP_OFFSET;
      this.movingLayers.push({
        node,
        rate: bg.rate[i] / GROUND_SPEED,
        startX: 0,
        getRange: () => WIDTH * node.scale,
      });
    });
    this.fitSky();
    this.sortByDepth();
  }

  setParSkin(name: string, { part }: BgSkin) {
    // Let pieces appear and disappear outside the screen.
    const getPieceRange = () => Math.max(WIDTH, game.visibleSize.width) + MAX_PIECE_WIDTH;
    part.count.forEach((count, group) => {
      const offsets = part.pos[group];
      for (let piece = 0; piece < (count ?? 0); piece++) {
        const [x, y] = Array.isArray(offsets) ? offsets[piece] : [(piece - 1) * 480, -100 - group * 70];
        const node = this.addSprite(getPiecePath(name, group, piece), part.zIndex[group]);
        node.setPosition(x, y + TOP_OFFSET);
        this.movingLayers.push({
          node,
          rate: part.rate[group] / GROUND_SPEED,
          startX: x,
          getRange: getPieceRange,
        });
      }
    });
    this.sortByDepth();
    this.moveBgBy(0);
  }

  /** Scales the sky on wide screens, so that there is only one sun. */
  private fitSky() {
    this.sky?.setScale(Math.max(1, game.visibleSize.width / WIDTH));
    this.moveBgBy(0);
  }

  private addSprite(path: string, depth: number, width?: number) {
    const node = this.container.addChild(createFightNode(String(depth)));
    if (width) node.setSize(width, HEIGHT);
    node.addComponent(Sprite, width ? { frame: path, mode: "tiled" } : { frame: path, takesFrameSize: true });
    return node;
  }

  private addTiles(path: string, depth: number) {
    const node = this.container.addChild(createFightNode(String(depth)));
    const prefab = assets.get(path, "prefab");
    if (prefab)
      for (const x of [-1.5, -0.5, 0.5, 1.5])
        node.addChild(assignToFightLayer(instantiate(prefab))).x = x * WIDTH;
    return node;
  }

  /** Sorts the nodes by depth. The name of a node is its depth. */
  private sortByDepth() {
    const sorted = [...this.container.children].sort((a, b) => Number(a.name) - Number(b.name));
    for (const [i, node] of sorted.entries()) node.siblingIndex = i;
  }
}
