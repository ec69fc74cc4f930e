import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { screenReveal } from "#engine/screen_reveal";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GF } from "#scripts/global/definitions/global_functions";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { ShakeAnim } from "#scripts/global/widgets/shake_anim";
import { CardForm, CardTables } from "./card_tables";
import type { DrawnCard } from "./gamedata_linkage_card";
import { LinkageCardCellItem } from "./linkage_card_cell_item";

type CardPosition = readonly [x: number, y: number];

/** Positions of the cards, by the number of cards. */
const cardPositions: Record<number, readonly CardPosition[]> = {
  1: [[0, 0]],
  2: [
    [-120, 0],
    [120, 0],
  ],
  3: [
    [-120, 135],
    [120, 135],
    [0, -135],
  ],
  4: [
    [-120, 135],
    [120, 135],
    [-120, -135],
    [120, -135],
  ],
};
const MAX_POSITIONS = 4;

/** Seconds between two cards. */
const INTERVAL_SECONDS = 0.4;
/** How the cards shake when another one is dealt: distance, duration in seconds, and swings per second. */
const SHAKE_OPTIONS = [10, 0.3, 15] as const;
const SPARKLE_SOUND = "sounds/fp_up";
/** Duration of one turn of the light, in seconds. */
const SECONDS_PER_TURN = 2;

export interface CardsToShow {
  rewards?: DrawnCard[];
  Rewards?: DrawnCard[];
  /** Called when the player has seen the cards. */
  callback?: () => void;
}

/** Deals the cards that the player has drawn, or received from another player. */
@component("linkage_card_reward_show_window")
export class LinkageCardRewardShowWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_reward_show_window";
  static override readonly values = ["linkage_card_cell_item"];

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.content", comp: ShakeAnim, type: ShakeAnim }) table: ShakeAnim;
  @ncg("windowNode.btn_ok") okButton: Node;
  @ncg("windowNode.light") light: Node;
  @ncg({ list: ["windowNode.left_yanhua", "windowNode.right_yanhua"], type: "gravity_comp" })
  fireworks: GravityComp[];
  @ncg("windowNode.des:lab") textLabel: Label;
  linkage_card_cell_item: Prefab | undefined = undefined;
  private cards: readonly DrawnCard[] = [];

  override onShow() {
    this.okButton.active = false;
    this.textLabel.text = "";
  }

  override onShowFinish({ rewards, Rewards }: CardsToShow = {}) {
    this.clear();
    this.cards = rewards ?? Rewards ?? [];
    if (this.cards.length === 0) {
      this.okButton.active = true;
      return;
    }
    this.setTimer(INTERVAL_SECONDS, this.dealNextCard);
    for (const firework of this.fireworks) firework.create();
    tweens.stopTarget(this.light);
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: -360 }))
      .start();
  }

  override onClose() {
    this.clear();
    const { callback } = (this.showParam ?? {}) as CardsToShow;
    callback?.();
  }

  @ccg("windowNode.btn_ok")
  onClickOK() {
    this.close();
  }

  private clear() {
    this.unschedule(this.dealNextCard);
    this.table.node.destroyAllChildren();
  }

  private dealNextCard() {
    const { cards } = this;
    const index = this.table.node.children.length;
    this.dealCard(cards[index], getCardPosition(index, cards.length));
    if (index === cards.length - 1) this.unschedule(this.dealNextCard);
  }

  private dealCard(card: DrawnCard, [x, y]: CardPosition) {
    this.table.play(...SHAKE_OPTIONS);
    const node = GF.instantiate(this.linkage_card_cell_item as Prefab);
    this.table.node.addChild(node);
    const cardItem = GF.addScriptComponent(node, LinkageCardCellItem);
    cardItem.isCanTouch = false;
    cardItem.showCardFront(card);
    node.setPosition(x, y);
    screenReveal.hidePartUntilLoaded(node);
    this.textLabel.text = CardTables.getCardConfigById(card.cardId)?.Message ?? "";
    if (card === this.cards.at(-1)) this.okButton.active = true;
    if (card.type !== CardForm.Starred) return;
    AudioHelper.playEffect(SPARKLE_SOUND);
    for (const firework of this.fireworks) firework.create();
  }
}

/** Returns the position of a card. There is space for four. Further cards are stacked on those. */
const getCardPosition = (index: number, count: number) =>
  cardPositions[Math.min(count, MAX_POSITIONS)][index % MAX_POSITIONS];

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    linkage_card_reward_show_window: CardsToShow;
  }
}
