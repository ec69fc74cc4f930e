import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { RichText } from "#engine/widgets/rich_text";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { DigGround } from "./dig_ground";
import { getBlockCorner, slotPositionsByCount } from "./dig_positions";
import { DigTreasureData } from "./dig_treasure_data";
import type { DigTreasureRewardCell } from "./dig_treasure_reward_cell";
import type { DigTreasureRewardTips } from "./dig_treasure_reward_tips";
import type { DigResult } from "./dig_treasure_settings";
import type { DigTreasureTopGem } from "./dig_treasure_top_gem";
import { parseFoundItems } from "./found_items";
import { formatLayerTitle } from "./layer_title";

const FADE_SECONDS = 0.5;
/** Distance from the sides of a block to its center. */
const HALF_BLOCK = DigTreasureData.sideLength / 2;

/** The beach: a board of sand with treasures under it, and a chest that opens once all are found. */
@component("dig_treasure_window")
export class DigTreasureWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/dig_treasure/dig_treasure_window";
  static override readonly values = ["tilePrefab", "blockPrefab", "gemPrefab", "burstPrefab", "rewardPrefab"];

  override displayType = DisplayType.FullCover;

  @ncg("bottom.Layout.layer:ric") title: RichText;
  @ncg("bottom.time.txt:lab") time: Label;
  @ncg("box_bg") frame: Node;
  @ncg("box_bg_root") tiles: Node;
  @ncg("gem_root") gems: Node;
  @ncg("box_root") blocks: Node;
  @ncg("ani_root") effects: Node;
  @ncg("gem_ani_root") flights: Node;
  @ncg("gem_bg") panel: Node;
  @ncg({ list: "gem_bg.gem_[1-7]", type: "dig_treasure_top_gem" }) slots: DigTreasureTopGem[];
  @ncg("ani:ske") chest: Skeleton;
  @ncg("ani:ske.top_reward_bg") claimButton: Node;
  @ncg("ani_root.dig:ske") shovel: Skeleton;
  @ncg({ path: "ani_root.reward_tips", type: "dig_treasure_reward_tips" }) tip: DigTreasureRewardTips;
  @ncg("reward_root") milestones: Node;
  @ncg("reward:pro") progress: ProgressBar;
  @ncg({ path: "item.spr_item", type: "Sprite" }) itemIcon: Sprite;
  @ncg("item.num:lab") itemCount: Label;
  @ncg("level_cleared") cleared: Node;
  declare tilePrefab: Prefab;
  declare blockPrefab: Prefab;
  declare gemPrefab: Prefab;
  declare burstPrefab: Prefab;
  declare rewardPrefab: Prefab;
  private ground: DigGround;
  private slotsByKey = new Map<string, DigTreasureTopGem>();
  /** Start time of the event's run that the window shows. */
  private runStart = 0;
  /** Number of treasures that are flying to their slots. */
  private flyingCount = 0;

  override onLoad() {
    super.onLoad();
    const { frame, tiles, gems, blocks, effects, flights: flying } = this;
    this.ground = new DigGround({ frame, tiles, gems, blocks, effects, flying }, this, (work, seconds) =>
      this.scheduleOnce(work, seconds),
    );
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onReconnected, this);
    Notifier.listen(GameEventType.TREASURE_CLICKED_BOX, this.onDug, this);
    Notifier.listen(GameEventType.TREASURE_CLOSE_LEVEL_REWARD, this.onRewardClosed, this);
    Notifier.listen(GameEventType.TREASURE_UPDATE_NEXT_LEVEL, this.onNextLayer, this);
    this.schedule(this.showTime, 1);
  }

  override onShow() {
    this.runStart = DigTreasureData.getActTimeData()?.getTimeCmpInfo().loopStart ?? 0;
    GF.setTexture(this.itemIcon, GF.getLocalItemPath(DigTreasureData.getConsumedItemId()));
    this.showLayer();
    this.showMilestones();
    this.showChest();
    this.showItemCount();
    this.showTime();
  }

  override onDestroy() {
    this.ground?.destroy();
    super.onDestroy();
  }

  // Buttons

  @ccg("ani:ske.top_reward_bg")
  onClickReward() {
    const { Level: level = 0, RewardsRecords } = this.board ?? {};
    // The chest was claimed, but the next layer hasn't arrived, so request it again.
    if (RewardsRecords?.get(level)) return void DigTreasureData.requestNextLayer();
    const rewards = DigTreasureData.TreasurePassRewardConfigData.getOne(level)?.Reward ?? [];
    GameDataGoods.getOptionalBoxIdx(rewards, ({ selectIdx }) =>
      DigTreasureData.requestReceiveLevelReward(level, selectIdx),
    );
  }

  @ccg("bottom.shop")
  onClickShop() {
    if (!DigTreasureData.isOpen()) return GF.showTip("i18n_763");
    openWindow("common_shop_window", {
      storeId: DigTreasureData.getStoreId(),
      itemId: DigTreasureData.getConsumedItemId(),
      taskTitle: "i18n_189",
      taskDes: "i18n_11943",
      jumpCallback: () => {
        this.close();
        openWindow("daily_handbook_window");
      },
    });
  }

  @ccg("help_btn")
  onClickHelp() {
    openWindow("dig_treasure_help");
  }

  @ccg("bottom.close")
  onClickClose() {
    this.close();
  }

  // Drawing

  private get board() {
    return DigTreasureData.getTreasureHuntMgr();
  }

  private get isCleared() {
    const { Level, MaxLevel } = this.board ?? {};
    return Level === MaxLevel;
  }

  private showLayer() {
    const { board } = this;
    if (!board) return;
    this.flyingCount = 0;
    this.title.text = formatLayerTitle(board.Level);
    this.ground.build(board);
    const keys = board.Gem.keys();
    const positions = slotPositionsByCount[keys.length] ?? slotPositionsByCount[7];
    this.slotsByKey.clear();
    for (const [index, slot] of this.slots.entries()) {
      const gem = board.Gem.get(keys[index]);
      slot.node.active = gem !== undefined;
      if (!gem) continue;
      slot.node.setPosition(...positions[index]);
      slot.init(gem);
      this.slotsByKey.set(keys[index], slot);
    }
  }

  private showMilestones() {
    this.milestones.destroyAllChildren();
    for (const { Layer, Reward, boxImage } of DigTreasureData.TreasureLayerRewardConfigData.getArray()) {
      const node = GF.instantiate(this.rewardPrefab, "dig_treasure_reward_cell");
      this.milestones.addChild(node);
      node.getComponent<DigTreasureRewardCell>("dig_treasure_reward_cell")?.init(Layer, Reward, boxImage);
    }
    this.progress.progress = DigTreasureData.getRewardProgress();
  }

  /**
   * Shows the chest: closed and surrounded by the slots, open until the player claims it, or finished once
   * the last layer's chest was claimed.
   */
  private showChest() {
    const last = DigTreasureData.getMaxLevel();
    const { MaxLevel, RewardsRecords } = this.board ?? {};
    const isOver = MaxLevel === last && Boolean(RewardsRecords?.get(last));
    const isReady = this.isCleared && !isOver;
    this.cleared.active = isOver;
    this.claimButton.active = isReady;
    this.panel.active = !isOver && !isReady;
    this.panel.opacity = 255;
    this.chest.play(isOver ? "loop3" : isReady ? "loop2" : "loop", { loop: true });
  }

  private showItemCount() {
    this.itemCount.text = GameDataPlayer.getItemCount(DigTreasureData.getConsumedItemId());
  }

  private showTime() {
    const { state, leftTime = 0, loopStart } = DigTreasureData.getActTimeData()?.getTimeCmpInfo() ?? {};
    if (state !== ActivityTimeState.running || loopStart !== this.runStart)
      return closeEventWindows("dig_treasure_window", "common_shop_window");
    this.time.text = `i18n_12240:${TimeUtils.getFormatTime(leftTime)}`;
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === DigTreasureData.getConsumedItemId()) this.showItemCount();
  }

  /** Requests the board again after a reconnect, because the data manager has dropped it. */
  private async onReconnected() {
    if ((await DigTreasureData.requestBoard()) && this.isAlive && this.isShow) this.onShow();
  }

  // Digging

  private onDug(result?: DigResult) {
    if (!result) return this.ground.burstAll();
    const { x, y } = getBlockCorner(result.blockId);
    this.shovel.node.active = true;
    this.shovel.node.setPosition(x + HALF_BLOCK, y - HALF_BLOCK);
    this.shovel.play("skill").onComplete = () => {
      this.shovel.node.active = false;
    };
    AudioHelper.playEffect("sounds/tiegao");
    this.ground.dig(result.blockId);
    const [foundItem] = result.reward ? parseFoundItems(result.reward) : [];
    if (foundItem)
      this.tip.playAnimInWorldPos(
        Number(foundItem.item),
        foundItem.count ?? 0,
        { x: x + HALF_BLOCK, y },
        () => {
          this.tip.node.active = false;
        },
      );
    if (result.treasureId) this.collectGem(`${result.treasureId}`);
  }

  private collectGem(key: string) {
    this.progress.progress = DigTreasureData.getRewardProgress();
    const slot = this.slotsByKey.get(key);
    const gem = slot && this.ground.takeGem(key);
    if (!slot || !gem) return this.finishLayer();
    this.flyingCount++;
    const { x, y } = slot.node.worldPosition;
    tween(gem)
      .to(0.3, { scale: 1.2 }, { easing: "backOut" })
      .to(0.5, { scale: 0.5, ...this.flights.toLocal(x, y) }, { easing: "quadIn" })
      .call(() => {
        this.flyingCount--;
        this.ground.recycleGem(gem);
        slot.setGemVisibility(true);
        AudioHelper.playEffect("sounds/fly_reward");
        this.finishLayer();
      })
      .start();
  }

  /** Opens the chest after the last treasure has arrived. */
  private finishLayer() {
    if (!this.isCleared || this.flyingCount > 0) return;
    Notifier.trigger(GameEventType.TREASURE_CLICKED_BOX);
    AudioHelper.playEffect("sounds/research_complete");
    this.fadePanel(false);
    this.chest.play("open").onComplete = () => this.showChest();
  }

  private onRewardClosed({ level }: { level: number }) {
    this.cleared.active = this.board?.MaxLevel === DigTreasureData.getMaxLevel();
    if (level !== DigTreasureData.getMaxLevel()) return void DigTreasureData.requestNextLayer();
    this.showChest();
  }

  private onNextLayer() {
    if (this.board?.MaxLevel === DigTreasureData.getMaxLevel()) return;
    this.showLayer();
    this.claimButton.active = false;
    this.fadePanel(true);
    this.chest.play("end").onComplete = () => this.showChest();
  }

  private fadePanel(isIn: boolean) {
    const { panel } = this;
    tweens.stopTarget(panel);
    panel.active = true;
    panel.opacity = isIn ? 0 : 255;
    tween(panel)
      .to(FADE_SECONDS, { opacity: isIn ? 255 : 0 })
      .set({ active: isIn })
      .start();
  }
}
