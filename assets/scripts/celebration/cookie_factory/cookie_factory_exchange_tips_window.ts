import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardBase } from "#scripts/global/items/reward_base";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PopUp } from "#scripts/global/windows/pop_up";
import { CookieFactoryData } from "./cookie_factory_data";
import { getCookiePrice } from "./cookie_factory_exchange_item";

const STEPS = [-10, -1, 1, 10];
/** Maximum number of exchanges in one go, which matters for items without a limit. */
const MAX_PER_PURCHASE = 1000;

/** Asks how many times the player wants to exchange cookies for an item. */
@component("cookie_factory_exchange_tips_window")
export class CookieFactoryExchangeTipsWindow extends PopUp {
  static readonly resPath = "prefab/hall/activity/cookie_factory/cookie_factory_exchange_tips_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;
  override clickHide = true;

  @ncg("window.reward") reward: Node;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.count:lab") countLabel: Label;
  @ncg({ list: "window.step[1-4]" }) steps: Node[];
  @ncg("window.sure:but.face.cost.cost:lab") costLabel: Label;
  private goodsId = 0;
  private count = 1;
  private maxCount = 1;
  private cell: RewardBase | undefined = undefined;

  override onShow({ goodsId }: { goodsId: number }) {
    this.goodsId = goodsId;
    const affordableCount = Math.floor(
      GameDataPlayer.getItemCount(Const.ITEMS.Cookie) / getCookiePrice(goodsId),
    );
    this.maxCount = Math.max(
      1,
      Math.min(affordableCount, CookieFactoryData.getExchangeCount(goodsId), MAX_PER_PURCHASE),
    );
    const { content } = this;
    this.nameLabel.text = ConfigLoad.ItemConfigData.getItemInfo(content?.itemId ?? 0)?.name ?? "";
    RewardItemFactory.putFromParent(this.reward);
    RewardItemFactory.createItem({
      parent: this.reward,
      data: { item: content?.itemId ?? 0 },
      callback: (cell) => {
        this.cell = cell;
        this.setCount(this.count);
      },
    });
    this.setCount(1);
  }

  @ccg(STEPS.map((step, index) => ({ node: `window.step${index + 1}`, customEventData: step })))
  onClickStep(_touch: unknown, step: number) {
    this.setCount(this.count + step);
  }

  @ccg("window.sure:but")
  onClickSure() {
    if (!this.isShow) return;
    this.close();
    void CookieFactoryData.exchange(this.goodsId, this.count);
  }

  private get content() {
    return ConfigLoad.ExchangeGoodsConfigData.getFirstExchangeItem(this.goodsId);
  }

  private setCount(count: number) {
    this.count = Math.max(1, Math.min(this.maxCount, count));
    this.countLabel.text = this.count;
    this.costLabel.text = this.count * getCookiePrice(this.goodsId);
    for (const [index, step] of this.steps.entries())
      GF.setNodeGray(step, STEPS[index] < 0 ? this.count <= 1 : this.count >= this.maxCount, true);
    const { content } = this;
    if (content) this.cell?.init({ data: { item: content.itemId, count: content.count * this.count } });
  }
}
