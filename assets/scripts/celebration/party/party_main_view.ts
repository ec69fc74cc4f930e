import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Skeleton } from "#engine/widgets/skeleton";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "#scripts/client_core/texts/i18n";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { showItems } from "#scripts/commons/goods/show_items";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { UNNAMED_TEXT_KEY } from "#scripts/global/widgets/name_text";
import { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { openWindow } from "#scripts/global/windows/open_window";
import { CelebrationViewBase } from "../celebration_view_base";
import { PartyCake } from "./party_cake";
import { PartyData } from "./party_data";
import { PartyMainLevelIcon } from "./party_main_level_icon";
import { PartyMainServerIcon } from "./party_main_server_icon";

/** Numbers of items that a tap can add to the cake. The largest that the player can afford is used. */
const CAKE_PORTIONS = [100, 50, 10, 1];
const PODIUM_SIZE = 3;
const TILE_SCALE = 0.44;
const GIFT_SCALE = 0.8;

/** The cake that all players build, and the rewards for it. */
@component("party_main_view")
export class PartyMainView extends CelebrationViewBase {
  static readonly resPath = "prefab/hall/celebration/party/party_main_view";

  @ncg("top.names:lab") namesLabel: Label;
  @ncg("top.rank:lab") rank: Label;
  @ncg("top.rewards") rankRewards: Node;
  @ncg({ path: "stage.party_cake", type: PartyCake }) cake: PartyCake;
  @ncg({ list: "stage.guest[1-2]", type: "Skeleton" }) guests: Skeleton[];
  @ncg("board.caption.title:lab") cakeLevel: Label;
  @ncg("daily.items") gifts: Node;
  @ncg("daily.btn") giftButton: Node;
  @ncg("daily.red") giftBadge: Node;
  @ncg("daily.mask") giftOverlay: Node;
  @ncg("daily.check") giftCheck: Node;
  @ncg({ path: "board.server.progress", type: "ProgressBar" }) serverBar: ProgressBar;
  @ncg("board.server.progress.text:lab") serverText: Label;
  @ncg({ path: "board.server.icon", type: PartyMainServerIcon }) serverIcon: PartyMainServerIcon;
  @ncg("board.level.level:lab") level: Label;
  @ncg({ path: "board.level.progress", type: "ProgressBar" }) levelBar: ProgressBar;
  @ncg("board.level.progress.text:lab") score: Label;
  @ncg({ path: "board.level.icon", type: PartyMainLevelIcon }) levelIcon: PartyMainLevelIcon;
  @ncg("board.level.burst:ske") burst: Skeleton;
  @ncg({ path: "board.build", comp: TouchCountNode, type: TouchCountNode }) build: TouchCountNode;
  @ncg({ path: "board.build", type: "Button" }) buildButton: Button;
  @ncg("board.build.face.cost.cost:lab") portionLabel: Label;
  /** Number of items that the next tap adds to the cake. */
  private count = 1;
  private shownScore = 0;
  private isRankRequestScheduled = false;
  /** Points that the other players had contributed to the cake when it was last shown. */
  private shownOthersScore = Number.POSITIVE_INFINITY;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.PARTY_LEVEL_RED_POINT, this.showLevelUp, this);
    Notifier.listen(FrameEvent.PARTY_SCORE, this.onScore, this);
    Notifier.listen(FrameEvent.PARTY_CAKE_DATA_READY, this.showAll, this);
    Notifier.listen(FrameEvent.PARTY_RANK_DATA_READY, this.showRanking, this);
    Notifier.listen(FrameEvent.PARTY_SERVER_LEVEL, this.onServerLevel, this);
    Notifier.listen(FrameEvent.PARTY_DAILY_RED_POINT, this.showDailyGift, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showCount, this);
    showBadge(this.giftBadge, RedDotKey.BirthdayPartyDaily);
    this.burst.node.active = false;
    RewardItemFactory.createItems(PartyData.daily.split(","), { parent: this.gifts, scale: GIFT_SCALE });
    this.build.setParams({ oneCall: () => this.onBuild() });
  }

  override initComplete() {
    this.showAll();
    void PartyData.requestRank();
    void PartyData.requestInfo();
  }

  private showAll() {
    this.showCount();
    this.showDailyGift();
    this.showProgress();
    this.level.text = `Lv${PartyData.lv}`;
    this.showCake();
    this.levelIcon.initUI();
    this.serverIcon.initUI();
  }

  // Building

  private get ownedCount() {
    return this.data ? GameDataPlayer.getItemCount(this.data.itemID) : 0;
  }

  private showCount() {
    const { ownedCount } = this;
    this.count = CAKE_PORTIONS.find((portion) => portion <= ownedCount) ?? 1;
    this.portionLabel.text = this.count;
    this.portionLabel.color = ownedCount < this.count ? palette.brightRed : palette.white;
    setButtonReady(this.buildButton, ownedCount >= this.count);
  }

  private onBuild() {
    if (!PartyData.inOpenTime()) return this.refuseToBuild(() => GF.showTip("i18n_763"));
    if (this.ownedCount < 1) return this.refuseToBuild(() => GF.showObtainWay(this.data.itemID));
    void PartyData.requestBuild(this.count);
  }

  /** Shows why nothing was added. Ends the touch, so that a held button doesn't repeat the message. */
  private refuseToBuild(notify: () => void) {
    this.build.onBtnTouchEnd();
    notify();
  }

  private onScore() {
    if (PartyData.total > this.shownScore) {
      this.throwIngredient(this.build.node);
      for (const guest of this.guests) cheer(guest);
      this.requestRankSoon();
    }
    this.showProgress();
  }

  /** Requests the player's rank at most once per second, because a held button adds many portions. */
  private requestRankSoon() {
    if (this.isRankRequestScheduled) return;
    this.isRankRequestScheduled = true;
    this.scheduleOnce(() => {
      this.isRankRequestScheduled = false;
      void PartyData.requestRank();
    }, 1);
  }

  /** Updates the cake. If other players have added items, a guest throws one onto it. */
  private onServerLevel() {
    const othersScore = PartyData.allServerLv - PartyData.total;
    // Compare with at least 0, because the stored number is negative while the server's total doesn't include
    // the player's last items.
    if (othersScore > Math.max(0, this.shownOthersScore)) {
      const guest = this.guests[othersScore % this.guests.length];
      this.throwIngredient(guest.node);
      cheer(guest);
    }
    this.showCake();
  }

  private throwIngredient({ worldPosition }: Node) {
    if (this.data && this.node.activeInHierarchy)
      this.cake.throwItem(GF.getLocalItemPath(this.data.itemID), worldPosition);
  }

  // The player's own level

  private showProgress() {
    const { total, exp, lv } = PartyData;
    const max = PartyData.getCfg()?.max ?? -1;
    this.shownScore = total;
    this.levelBar.progress = max < 0 ? 1 : exp / max;
    this.score.text = max < 0 ? total : `${total}/${PartyData.getCfg(lv + 1)?.experience}`;
  }

  private showLevelUp() {
    this.level.text = `Lv${PartyData.lv}`;
    const { burst } = this;
    burst.node.active = true;
    burst.play("animation").onComplete = () => {
      burst.node.active = false;
    };
  }

  // The cake of all players

  private showCake() {
    const cake = PartyData.getServerLevelCfg();
    if (!cake) return;
    const next = PartyData.getNextServeLevelCfg(cake.ID);
    const { serverLevel, cakeLevel } = next ?? cake;
    const { allServerLv, total } = PartyData;
    this.shownOthersScore = allServerLv - total;
    this.cake.show(cake, next, (allServerLv - cake.serverLevel) / (serverLevel - cake.serverLevel || 1));
    this.cakeLevel.text = `i18n_12473(${cake.cakeLevel})`;
    this.serverBar.progress = Math.min(1, allServerLv / serverLevel);
    this.serverText.text = `Lv.${cake.cakeLevel}/Lv.${cakeLevel}`;
  }

  @ccg("board.shop")
  override onClickShop() {
    super.onClickShop();
  }

  // The gift of the day

  private showDailyGift() {
    const isReady = PartyData.isDailyRed();
    this.giftButton.active = isReady;
    this.giftOverlay.active = !isReady;
    this.giftCheck.active = !isReady;
  }

  @ccg("daily.btn")
  onClickDay() {
    void PartyData.requestDaily();
  }

  // The ranking

  private showRanking() {
    const { list, self, reward } = PartyData;
    const names = Array.from(
      { length: PODIUM_SIZE },
      (_, index) => list[index] && getShortName(list[index].Name),
    );
    // Show names as they were typed, not translated.
    this.namesLabel.notI18n$ = true;
    this.namesLabel.text = names.join("\n");
    this.rank.text = self < 0 ? "-" : self || "";
    showItems(this.rankRewards, reward, { scale: TILE_SCALE });
  }

  /** Opens the ranking. The rewards in this area handle their own taps. */
  @ccg("top")
  onClickTop({ target }: TouchEvent) {
    if (target.name === "top") openWindow("party_rank_window");
  }
}

function cheer(guest: Skeleton) {
  guest.play("win");
  guest.queue("stand", { loop: true });
}

const getShortName = (name: string) =>
  name ? GF.limitString("number", name, Const.NameLimitLength, "...") : I18N.getCfgString(UNNAMED_TEXT_KEY);
