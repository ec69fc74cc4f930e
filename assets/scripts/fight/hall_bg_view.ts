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
import { fightNode, toFightLayer } from "./fight_layer";
import { type BgView, HallBgControl, isPrefab, layerPath, piecePath, prefabPath } from "./hall_bg_control";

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

interface Moving {
  node: Node;
  /** Share of the ground's speed. */
  rate: number;
  home: number;
  /** Returns the distance after which the movement starts over. */
  range(): number;
}

/** Hills, trees and grass behind the fight, each moving at its own speed. */
@component("HallBgView")
export class HallBgView extends BaseComponent implements BgView {
  skinName = "";
  private moving: Moving[] = [];
  private scrolled = 0;
  private speed = 0;
  private rate = 1;
  private stage!: Node;
  private sky: Node | undefined = undefined;
  private unwatch = () => {};

  override onLoad() {
    super.onLoad();
    this.stage = this.node.addChild(fightNode("stage"));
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
    for (const layer of this.moving) {
      const range = layer.range();
      const moved = layer.home - this.scrolled * layer.rate;
      layer.node.x = ((((moved + range / 2) % range) + range) % range) - range / 2;
    }
  }

  /**
   * Shakes the background. It only moves up: there is nothing above the sky, but enough ground below the
   * visible part.
   */
  startShake(id: number) {
    tweens.stopTag("shake", this.stage);
    this.stage.setPosition(0, 0);
    const far = Math.min(14, 5 + 3 * id);
    tween(this.stage)
      .withTag("shake")
      .to(0.04, { y: far })
      .to(0.06, { y: 0 })
      .to(0.06, { y: far * 0.6 })
      .to(0.05, { y: 0 })
      .start();
  }

  setBgSkin(name: string, skin: BgSkin) {
    const { bg } = skin;
    this.skinName = name;
    this.stage.destroyAllChildren();
    this.sky = undefined;
    this.moving = [];
    bg.pos.forEach((offset, i) => {
      if (!offset) return;
      const node = isPrefab(skin, i)
        ? this.addTiles(prefabPath(name, i), bg.zIndex[i])
        : this.add(layerPath(name, i), bg.zIndex[i], WIDTH * TILE_COUNT);
      if (i === SKY_LAYER) this.sky = node;
      node.y = offset[1] + TOP_OFFSET;
      this.moving.push({ node, rate: bg.rate[i] / GROUND_SPEED, home: 0, range: () => WIDTH * node.scale });
    });
    this.fitSky();
    this.order();
  }

  setParSkin(name: string, { part }: BgSkin) {
    // Let pieces appear and disappear outside the screen.
    const range = () => Math.max(WIDTH, game.view.width) + MAX_PIECE_WIDTH;
    part.count.forEach((count, group) => {
      const offsets = part.pos[group];
      for (let piece = 0; piece < (count ?? 0); piece++) {
        const [x, y] = Array.isArray(offsets) ? offsets[piece] : [(piece - 1) * 480, -100 - group * 70];
        const node = this.add(piecePath(name, group, piece), part.zIndex[group]);
        node.setPosition(x, y + TOP_OFFSET);
        this.moving.push({ node, rate: part.rate[group] / GROUND_SPEED, home: x, range });
      }
    });
    this.order();
    this.moveBgBy(0);
  }

  /** Scales the sky on wide screens, so that there is only one sun. */
  private fitSky() {
    this.sky?.setScale(Math.max(1, game.view.width / WIDTH));
    this.moveBgBy(0);
  }

  private add(path: string, depth: number, width?: number) {
    const node = this.stage.addChild(fightNode(String(depth)));
    if (width) node.setSize(width, HEIGHT);
    node.addComponent(Sprite, width ? { frame: path, mode: "tiled" } : { frame: path, ownSize: true });
    return node;
  }

  private addTiles(path: string, depth: number) {
    const node = this.stage.addChild(fightNode(String(depth)));
    const prefab = assets.get(path, "prefab");
    if (prefab)
      for (const x of [-1.5, -0.5, 0.5, 1.5]) node.addChild(toFightLayer(instantiate(prefab))).x = x * WIDTH;
    return node;
  }

  /** Sorts the nodes by depth. The name of a node is its depth. */
  private order() {
    const sorted = [...this.stage.children].sort((a, b) => Number(a.name) - Number(b.name));
    for (const [i, node] of sorted.entries()) node.siblingIndex = i;
  }
}
