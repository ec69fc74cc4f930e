import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import type { NodesOf, nodesKey } from "#scripts/client_core/binding/bound_types";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showItems } from "#scripts/commons/goods/show_items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { showGrants } from "./shop_vip_add_item";
import { VipData, type VipLevel } from "./vip_data";

const GIFT_SCALE = 0.7;
/** Height that the card needs in addition to the list of privileges. */
const GRANTS_PADDING = 102;
const CLAIM_TEXT = "i18n_201";
const CLAIMED_TEXT = "i18n_210";

const getCountText = (items: readonly string[]) => String(parseReward(items[0] ?? "").count);

/**
 * Adds the VIP levels to a view, one page per level. Used by a shop page and by a window. `giftPath` is the
 * path of the node that shows the items of the pack for sale at each level.
 */
// biome-ignore lint/suspicious/noExplicitAny: TypeScript requires this for mixins
export function withVipLevels<Base extends new (...args: any[]) => BaseView>(Parent: Base, giftPath: string) {
  class VipLevels extends Parent {
    /** Lets the compiler check the paths below. The generated types can't reach a class inside a function. */
    declare [nodesKey]?: NodesOf<"prefab/hall/shop/vip/shop_vip_view", VipLevels>;
    @ncg({ path: "top.level", type: "Sprite" }) levelImage: Sprite;
    @ncg("top.current:lab") currentLevelText: Label;
    @ncg("top.btn_day.red") dailyExpBadge: Node;
    @ncg("top.btn_day.finished") dailyExpDoneMark: Node;
    @ncg("top.btn_day.exp:lab") dailyExpText: Label;
    @ncg({ path: "top.progress", type: "ProgressBar" }) progress: ProgressBar;
    @ncg("top.progress.exp:lab") expText: Label;
    @ncg("center") grantsCard: Node;
    @ncg("center.line.layout.privilege:lab") grantsTitle: Label;
    @ncg("center.line.layout.take") lockedMark: Node;
    @ncg("center.add_content") grants: Node;
    @ncg("center.arrow.left") leftArrow: Node;
    @ncg("center.arrow.right") rightArrow: Node;
    @ncg("bottom") giftsCard: Node;
    @ncg("bottom.daily.layout") dailyGift: Node;
    @ncg("bottom.daily.get_btn") dailyButton: Node;
    @ncg("bottom.daily.get_btn.red") dailyBadge: Node;
    @ncg("bottom.daily.get_btn.get:lab") dailyText: Label;
    @ncg("bottom.daily.des:lab") dailyTitle: Label;
    @ncg(giftPath) levelGift: Node;
    @ncg("bottom.limit.buy_btn") buyButton: Node;
    @ncg("bottom.limit.buy_btn.buy") buyContent: Node;
    @ncg("bottom.limit.buy_btn.buy.price0:lab") formerPriceLabel: Label;
    @ncg("bottom.limit.buy_btn.buy.struck") strikethrough: Node;
    @ncg("bottom.limit.buy_btn.buy.price:lab") price: Label;
    @ncg({ path: "bottom.limit.buy_btn.buy.icon", type: "Sprite" }) currency: Sprite;
    @ncg("bottom.limit.buy_btn.sold_out") soldOut: Node;
    @ncg("bottom.limit.des1:lab") limitText: Label;
    @ncg("bottom.limit.des2:lab") levelGiftTitle: Label;
    /** Prefab for the line of a single privilege. */
    declare linePre: Prefab;
    /** The player's level. */
    curLevel = 0;
    /** The level whose page is shown. */
    showLevel = 0;
    /** Level whose page opens next. -1 stands for the player's own level. */
    jumpLevel = -1;
    /** Level whose gifts are shown. They are only rebuilt for another level. */
    shownGiftLevel = 0;

    override onLoad() {
      super.onLoad();
      Notifier.listen(GameEventType.VIP_DATA_USER, this.onChange, this);
    }

    override onEnable() {
      super.onEnable();
      this.showCurrentLevel();
      this.schedule(this.updateTimes, 1);
    }

    override onDisable() {
      super.onDisable();
      this.unschedule(this.updateTimes);
    }

    /** Shows the page of a level. The level may be a string, because it may come from a table. */
    openData(level?: number | string) {
      if (level === undefined || level === "" || !Number.isInteger(Number(level))) return;
      this.jumpLevel = Number(level);
      this.showCurrentLevel();
    }

    @ccg("top.btn_day")
    onClickDailyExp() {
      if (VipData.canGetDailyExp()) void VipData.getDailyExp();
      else GF.showTip(`i18n_13188(${VipData.getNextDayLoginExp()})`);
    }

    @ccg("center.arrow.left")
    onClickLeft() {
      this.showPage(this.showLevel - 1);
    }

    @ccg("center.arrow.right")
    onClickRight() {
      this.showPage(this.showLevel + 1);
    }

    @ccg("bottom.daily.get_btn")
    onClickDailyGift() {
      if (this.showLevel !== this.curLevel) return;
      if (VipData.canGetDailyGift()) VipData.getDailyGift();
      else GF.showTip(CLAIMED_TEXT);
    }

    @ccg("bottom.limit.buy_btn")
    onClickLimit() {
      if (this.canBuy()) VipData.getLimitGift(this.showLevel);
    }

    showCurrentLevel() {
      this.curLevel = VipData.getCurVipLevel();
      const level = this.jumpLevel >= 0 ? this.jumpLevel : this.curLevel;
      this.jumpLevel = -1;
      this.showPage(level);
    }

    /** Shows the page of a level. For level 0, which has no page, shows that of level 1. */
    showPage(level: number) {
      this.showLevel = Math.min(Math.max(level, 1), VipData.getMaxLevel());
      this.redraw();
    }

    /** Stays on the same page, even if the player's level has risen. */
    onChange() {
      if (!this.node.activeInHierarchy) return;
      this.curLevel = VipData.getCurVipLevel();
      this.redraw();
    }

    redraw() {
      const { showLevel, curLevel } = this;
      const row = VipData.getVipDataByLevel(showLevel);
      if (!row) return;
      this.showExperience();
      this.grantsTitle.text = `i18n_13077(${showLevel})`;
      this.lockedMark.active = curLevel < showLevel;
      showGrants(this.grants, this.linePre, VipData.get2LevelDiff(showLevel, curLevel));
      this.fitGrants();
      this.showGifts(row);
      this.leftArrow.active = showLevel > 1;
      this.rightArrow.active = showLevel < VipData.getMaxLevel();
      this.updateTimes();
    }

    /** Fits the card's height to the privileges, and moves the gifts below it. */
    fitGrants() {
      this.grants.getComponent(Layout)?.updateLayout();
      const change = this.grants.height + GRANTS_PADDING - this.grantsCard.height;
      this.grantsCard.height += change;
      this.grantsCard.y -= change / 2;
      this.giftsCard.y -= change;
    }

    showExperience() {
      const { showLevel, curLevel } = this;
      const exp = VipData.getCurExp();
      const bound = VipData.getExpByLevel(curLevel);
      const maxLevel = VipData.getMaxLevel();
      GF.setTexture(this.levelImage, VipData.getVipIcon(showLevel));
      this.currentLevelText.text = `i18n_13081(${curLevel})`;
      this.progress.progress = curLevel >= maxLevel ? 1 : Math.min(exp / bound, 1);
      this.expText.text = `${exp}/${showLevel >= maxLevel ? "MAX" : bound}`;
    }

    showGifts({ VipGift, VipGiftConsume, Consumenone, DailyRewards, Cyclecount }: VipLevel) {
      const { showLevel } = this;
      if (showLevel !== this.shownGiftLevel) {
        this.shownGiftLevel = showLevel;
        showItems(this.levelGift, VipGift, { scale: GIFT_SCALE });
        showItems(this.dailyGift, DailyRewards, { scale: GIFT_SCALE });
      }
      this.dailyTitle.text = `i18n_13078(${showLevel})`;
      const remaining = Cyclecount - VipData.getLimitBuyCount(showLevel);
      this.limitText.text = Cyclecount > 1 ? `i18n_644 ${remaining}/${Cyclecount}` : "i18n_13079";
      this.levelGiftTitle.text = `i18n_13080(${showLevel})`;
      this.formerPriceLabel.text = getCountText(Consumenone);
      // Hide the former price of packs without a discount.
      for (const node of [this.formerPriceLabel.node, this.strikethrough])
        node.active = Consumenone.length > 0;
      this.price.text = getCountText(VipGiftConsume);
      GF.setTexture(this.currency, GF.getLocalItemPath(Number(parseReward(VipGiftConsume[0]).item)));
      const canBuy = this.canBuy();
      this.buyContent.active = canBuy || showLevel > this.curLevel;
      this.soldOut.active = !this.buyContent.active;
      GF.setNodeGray(this.buyButton, !canBuy, true);
    }

    canBuy() {
      return this.showLevel <= this.curLevel && VipData.canBuyLimitRewards(this.showLevel);
    }

    updateTimes() {
      const end = TimeUtils.getResetTimeStamp() / TIME_ONE_SEC;
      const timeText = TimeUtils.getFormatTime(ServerTime.getDisSeconds(end));
      const hasExp = VipData.canGetDailyExp();
      this.dailyExpBadge.active = hasExp;
      this.dailyExpDoneMark.active = !hasExp;
      this.dailyExpText.text = hasExp ? CLAIM_TEXT : timeText;
      const isOwn = this.showLevel === this.curLevel;
      const hasGift = isOwn && VipData.canGetDailyGift();
      this.dailyBadge.active = hasGift;
      this.dailyText.text = hasGift || !isOwn ? CLAIM_TEXT : timeText;
      GF.setNodeGray(this.dailyButton, !hasGift, true);
    }
  }
  return VipLevels;
}
