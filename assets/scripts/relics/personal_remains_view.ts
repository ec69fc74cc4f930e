import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import GameView from "#scripts/client_core/screens/game_view";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GameDataRemains } from "./gamedata_remains";
import { PersonalRemains } from "./personal_remains";
import { PersonalRemainsItem } from "./personal_remains_item";
import "./personal_remains_open_time";

/** Position of the collection's button when there is no relic left to find. */
const LONE_BUTTON_POSITION = { x: 0, y: -375 };
const TALL_SCREEN_EXTRA_HEIGHT = 100;
const COUNTDOWN_GAP_SHIFT = 32;
/** Position of an image that players can find on this page during the crossover event. */
const HIDDEN_VISITOR = { index: 7, pos: { x: 200, y: -145 }, rotate: 10 };

/** The relics: the worn one of each type, and the next one to find. */
@component("personal_remains_view")
export class PersonalRemainsView extends GameView {
  static readonly resPath = "prefab/hall/personal/remains/personal_remains_view";

  @ncg("board") background: Node;
  @ncg("relics") relics: Node;
  @ncg({ list: "relics.item[1-7]", comp: PersonalRemainsItem, type: PersonalRemainsItem })
  items: PersonalRemainsItem[];
  @ncg("open_time") openTime: Node;
  @ncg({ path: "cost_item", type: "common_item_view" }) costItem: CommonItemView;
  @ncg("found:lab") foundCountLabel: Label;
  @ncg("bonus") bonus: Node;
  @ncg("bonus.value:lab") bonusLabel: Label;
  @ncg("btn_book") bookButton: Node;
  @ncg("btn_find") searchButton: Node;
  @ncg("btn_find.redpoint") searchBadge: Node;
  @ncg("btn_find.face.cost.cost:lab") costLabel: Label;
  @ncg("btn_find.face.cost.costIcon:spr") costIcon: Sprite;
  private costItemId = 0;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.RemainsFindNew, this.onFindNew, this);
    Notifier.listen(GameEventType.GAME_DATA_REMAINS, this.updateUI, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.updateDrawCost, this);
    registerGuideTargets(this, {
      remain_find: () => this.getRemainFindGuideTarget(),
      remain_type: () => this.getRemainTypeGuideTarget(),
    });
    this.updateRedState();
    this.costItemId = GameDataRemains.getDrawCostItem();
    this.costItem.initParams({ itemId: this.costItemId });
    if (GF.isFullPhone()) this.background.height += TALL_SCREEN_EXTRA_HEIGHT;
    for (const [position, item] of this.items.entries()) item.initData(position + 1, position);
    this.updateUI();
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.relics });
    this.openTime.active = PersonalRemains.isOpen();
    if (!this.openTime.active) this.closeCountdownGap();
  }

  override onEnable() {
    super.onEnable();
    this.updateDrawCost();
  }

  getRemainFindGuideTarget() {
    return this.searchButton;
  }

  getRemainTypeGuideTarget() {
    return this.items.find((item) => item.isUnlock)?.node;
  }

  updateRedState() {
    showBadge(this.searchBadge, RedDotKey.PersonalRemainsFind);
  }

  updateUI() {
    this.updateFind();
    this.updateOwnAdd();
    this.updateDrawCost();
  }

  updateFind() {
    const { everyCount, typeCount } = GameDataRemains;
    this.foundCountLabel.text = `i18n_940(${GameDataRemains.hasRemainsCount()},${everyCount * typeCount})`;
  }

  updateOwnAdd() {
    this.bonusLabel.text = GameDataRemains.getAllOwnAdd()
      .map(({ prop, add }) => `${GameDataConst.FightBaseProp[prop].name} +${Util.formatNumber(add)}%\n`)
      .join("");
  }

  updateDrawCost(change?: { itemId: number }) {
    if (!this.isValid) return;
    const isTimed = PersonalRemains.isOpen();
    if (!isTimed && change && change.itemId !== this.costItemId) return;
    const drawInfo = GameDataRemains.getDrawInfo();
    this.searchButton.active = drawInfo !== undefined;
    if (!drawInfo) {
      this.bookButton.setPosition(LONE_BUTTON_POSITION.x, LONE_BUTTON_POSITION.y);
      return;
    }
    (this.searchButton.getComponent("Button") as Button).actionKey = drawInfo.ID;
    const [itemId, price] = drawInfo.Consume;
    const canPay = GameDataPlayer.getItemCount(itemId) >= price;
    this.costLabel.text = Util.formatNumber(price);
    this.costLabel.color = canPay ? palette.white : palette.lack;
    GF.setSpriteGray(
      this.searchButton.getComponent(Sprite) as Sprite,
      isTimed ? this.secondsToWait > 0 : !canPay,
    );
    GF.setTexture(this.costIcon, GameDataGoods.getItemIconPath(itemId));
  }

  @ccg("btn_find")
  onClickDraw() {
    const waitSeconds = this.secondsToWait;
    if (waitSeconds > 0) return GF.showTip(`${TimeUtils.getFormatTime5(waitSeconds)}i18n_9000413`);
    const drawInfo = GameDataRemains.getDrawInfo();
    if (!drawInfo) return;
    const [itemId, price] = drawInfo.Consume;
    if (GameDataPlayer.getItemCount(itemId) < price) return GF.showObtainWay(itemId);
    void sendRequestOnce("RemainsFindNew");
  }

  @ccg("btn_book")
  onClickBook() {
    openWindow("personal_remains_illustration");
  }

  onFindNew({ Code, Msg, NewRemains }: ResponseFields<typeof ClientProtocols.RemainsFindNew>) {
    if (Code) Log.e(this._TAG, Msg);
    else if (NewRemains) openWindow("remains_show_reward", NewRemains ?? 0);
  }

  /** Moves the relics and their bonus into the space of the hidden countdowns. */
  private closeCountdownGap() {
    this.relics.y -= COUNTDOWN_GAP_SHIFT;
    this.bonus.y += COUNTDOWN_GAP_SHIFT;
  }

  /** Seconds until the next relic can be found, because its type is still locked; 0 if it isn't. */
  private get secondsToWait() {
    return PersonalRemains.isOpen() ? PersonalRemains.getLeftOpenTime() : 0;
  }
}
