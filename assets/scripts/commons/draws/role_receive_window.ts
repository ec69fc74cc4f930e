import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import type { Sprite } from "#engine/widgets/sprite";
import { qualityColors } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { ShakeAnim } from "#scripts/global/widgets/shake_anim";
import { isHighQuality } from "./drawn_gloops";
import { RoleReceiveItem } from "./role_receive_item";

export interface Received {
  item: number | string;
  /** Whether the player didn't own the gloop before. */
  isNew?: boolean;
}

interface Options {
  rewards?: Received[];
  /** The same as `rewards`, in the spelling of some server responses. No code passes it. */
  Rewards?: Received[];
  callback?(): void;
}

/** Seconds between two gloops. */
const INTERVAL_SECONDS = 0.4;
/** Duration of one turn of the light, in seconds. */
const SECONDS_PER_TURN = 2;
/** Opacity of the light behind a gloop of common quality. */
const COMMON_LIGHT_OPACITY = 110;
/** Opacity of the light behind a gloop of high quality. */
const HIGH_QUALITY_LIGHT_OPACITY = 190;
/** Scale of a gloop that is presented alone. */
const SINGLE_SCALE = 1.7;
/** Horizontal distance of a gloop from the center, unless it is alone in its row. */
const OFFSET_X = 120;
/** Vertical distance from the center if there are two rows. */
const OFFSET_Y = 135;
/** Total height of the rows. With more than two rows, they are closer together. */
const ROWS_HEIGHT = 4 * OFFSET_Y;

/**
 * Returns the positions of the gloops, in rows of two with an odd one centered, and the scale for all of
 * them.
 */
export function arrangeCards(count: number) {
  const rows = Math.ceil(count / 2);
  const scale = count === 1 ? SINGLE_SCALE : Math.min(1, 2 / rows);
  const positions = Array.from({ length: count }, (_, index) => {
    const row = Math.floor(index / 2);
    const isAlone = index === count - 1 && count % 2 === 1;
    const x = isAlone ? 0 : index % 2 === 0 ? -OFFSET_X : OFFSET_X;
    return { x, y: rows === 1 ? 0 : (((rows - 1) / 2 - row) * ROWS_HEIGHT) / Math.max(rows, 2) };
  });
  return { places: positions, scale };
}

/** Presents the gloops that the player has just received, one after the other. */
@component("role_receive_window")
export class RoleReceiveWIndow extends BaseWindow {
  static readonly resPath: string = "prefab/hall/shop/draw_role/role_receive_window";
  static override readonly values = ["itemPrefab"];

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.light") light: Node;
  @ncg("window.content") content: Node;
  /** A light that announces a gloop of high quality: it grows where the gloop is about to appear. */
  @ncg("window.omen") omen: Node;
  @ncg("window.flash") flash: Node;
  @ncg({ path: "window.ok:but", type: "Node" }) ok: Node;
  @ncg({ list: "window.firework[1-2]", type: "gravity_comp" }) fireworks: GravityComp[];
  declare itemPrefab: Prefab;
  private waiting: Received[] = [];
  private count = 0;

  override onShow() {
    this.ok.active = false;
  }

  override onShowFinish({ rewards, Rewards }: Options = {}) {
    this.unscheduleAll();
    this.clear();
    this.waiting = [...(rewards ?? Rewards ?? [])];
    this.count = this.waiting.length;
    if (this.count === 0) {
      this.ok.active = true;
      return;
    }
    for (const firework of this.fireworks) firework.create();
    tweens.stopTarget(this.light);
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: 360 }))
      .start();
    this.showNextGloop();
  }

  override onClose() {
    this.unscheduleAll();
    this.clear();
    (this.showParam as Options | undefined)?.callback?.();
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }

  private showNextGloop() {
    const item = this.addCard();
    AudioHelper.playEffect(isHighQuality(item) ? "sounds/fight/level_up" : "sounds/fight/chime");
    this.ok.active = this.waiting.length === 0;
    if (this.ok.active) return;
    const next = Number(this.waiting[0].item);
    if (isHighQuality(next)) this.showOmen(next);
    this.scheduleOnce(this.showNextGloop, INTERVAL_SECONDS);
  }

  private get nextPosition() {
    return arrangeCards(this.count).places[this.count - this.waiting.length];
  }

  /** Announces the next gloop at its position, in the color of its quality. */
  private showOmen(itemId: number) {
    const { omen } = this;
    tint(omen, itemId);
    omen.setPosition(this.nextPosition.x, this.nextPosition.y);
    Object.assign(omen, { active: true, scale: 0.1, opacity: 255 });
    tween(omen)
      .to(INTERVAL_SECONDS, { scale: 1, angle: omen.angle + 180 }, { easing: "quadIn" })
      .start();
  }

  /**
   * Reveals a gloop with a flash, and with fireworks if its quality is high. The flash and the light behind
   * the gloops take the color of its quality.
   */
  private revealGloop({ x, y }: Node, itemId: number) {
    const { flash, light, omen } = this;
    const isSpecial = isHighQuality(itemId);
    for (const node of [flash, omen]) tweens.stopTarget(node);
    omen.active = false;
    tint(light, itemId);
    light.opacity = isSpecial ? HIGH_QUALITY_LIGHT_OPACITY : COMMON_LIGHT_OPACITY;
    tint(flash, itemId);
    flash.setPosition(x, y);
    Object.assign(flash, { active: true, scale: 0.4, opacity: 255 });
    tween(flash)
      .to(0.4, { scale: isSpecial ? 5 : 2.5, opacity: 0 }, { easing: "quadOut" })
      .start();
    if (isSpecial) for (const firework of this.fireworks) firework.create();
  }

  private addCard() {
    const { scale } = arrangeCards(this.count);
    const position = this.nextPosition;
    const reward = this.waiting.shift() as Received;
    const shake = this.content.getComponent(ShakeAnim) ?? this.content.addComponent(ShakeAnim);
    shake.play(10, 0.3, 15);
    const card = this.content.addChild(UIUtils.instantiate(this.itemPrefab));
    card.setPosition(position.x, position.y);
    this.fillCard(card, reward);
    card.scale = 0.1;
    tween(card).to(0.25, { scale }, { easing: "backOut" }).start();
    this.revealGloop(card, Number(reward.item));
    return Number(reward.item);
  }

  protected fillCard(card: Node, reward: Received) {
    card.addComponent(RoleReceiveItem).initData(reward);
  }

  private clear() {
    for (const node of [this.flash, this.omen]) {
      tweens.stopTarget(node);
      node.active = false;
    }
    for (const card of [...this.content.children]) {
      tweens.stopTarget(card);
      card.destroy();
    }
  }
}

function tint(node: Node, itemId: number) {
  const sprite = node.getComponent<Sprite>("Sprite");
  if (sprite) sprite.color = qualityColors[ConfigLoad.ItemConfigData.getItemQuality(itemId)];
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    role_receive_window: Options;
  }
}
