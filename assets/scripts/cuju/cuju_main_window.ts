import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType, TouchMode } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { showItems } from "#scripts/commons/goods/show_items";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { showRewards } from "#scripts/game_data/show_rewards";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SimplePool } from "#scripts/global/lists/simple_pool";
import type { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import "#scripts/commons/shop/offer_switches";
import { CuJuBox, doorImages } from "./cuju_box";
import CujuData, { type DoorResult, LevelState } from "./cuju_data";
import type { CuJuRewardItem } from "./cuju_reward_item";

const DOORS_PER_COLUMN = 4;
const DOOR_STEP = 140;
const FIRST_DOOR_POSITION = { x: -212, y: 208 };
/** Seconds between the appearance of two doors of a new tier. */
const DOOR_INTERVAL_SECONDS = 0.02;

/** The Sky City: its doors, the grand prize, and the rewards for spent tickets. */
@component("cuju_main_window")
export class CuJuMainWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/cuju/cuju_main_window";
  static override readonly values = ["boxPrefab"];
  /** Loaded first, because a door must not open while its image is still loading. */
  static readonly dependentAssets = doorImages.map((path) => ({ path, type: "frame" }));

  override displayType = DisplayType.FullCover;
  override touchMode = TouchMode.Window;

  @ncg("winNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "winNode.lab.level_lab", type: "Label" }) levelLabel: Label;
  @ncg({ path: "winNode.itemCount", type: "common_item_view" }) tickets: CommonItemView;
  @ncg("winNode.item_root") doors: Node;
  @ncg("winNode.big_unselect") unselected: Node;
  @ncg("winNode.big_select") selected: Node;
  @ncg("winNode.big_select.item") prize: Node;
  @ncg("winNode.big_select.unget") notWonMark: Node;
  @ncg("winNode.big_select.get") wonMark: Node;
  @ncg({ path: "winNode.progress_rewad.ProgressBar", type: "ProgressBar" }) bar: ProgressBar;
  @ncg({ path: "winNode.progress_rewad.ProgressBar.lab", type: "Label" }) barLabel: Label;
  @ncg({ path: "winNode.progress_rewad.cuju_reward_item", type: "cuju_reward_item" })
  milestone: CuJuRewardItem;
  @ncg("winNode.progress_rewad.get") claimButton: Node;
  @ncg({ path: "winNode.progress_rewad.box_effect", type: "glow_rotate_anim" }) glow: GlowRotateAnim;
  @ncg("winNode.progress_rewad.received") received: Node;
  @ncg("winNode.shop") shop: Node;
  @ncg({ path: "winNode.fireworks", type: "gravity_comp" }) fireworks: GravityComp;
  declare boxPrefab: Prefab;
  private pool: SimplePool;
  private boxes = new Map<string, CuJuBox>();
  /** Start time of the event's run that the window shows. */
  private runStart = 0;

  override onLoad() {
    super.onLoad();
    this.pool = new SimplePool(() => GF.instantiate(this.boxPrefab, "cuju_box"));
    this.glow.loadFalse = false;
    // Redraw everything after a login, because responses may have been lost with the connection.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.showAll, this);
    Notifier.listen(FrameEvent.CuJuProgress, this.showProgress, this);
    Notifier.listen(FrameEvent.CujuItemDataBack, this.onDoorOpened, this);
    Notifier.listen(FrameEvent.CuJuLevel, this.onNextTier, this);
    Notifier.listen(FrameEvent.CuJuBigRewardSelect, this.showGrandPrize, this);
    this.shop.active = Boolean(SystemInfo.showShop);
    this.showAll();
  }

  override onShow() {
    const time = CujuData.getActivityTime();
    this.runStart = time?.getTimeCmpInfo().loopStart ?? 0;
    if (time?.isActiviting()) this.schedule(this.closeIfEnded, 1);
  }

  override onDestroy() {
    this.pool?.clear();
    super.onDestroy();
  }

  // Buttons

  @ccg("winNode.close")
  onClickClose() {
    this.close();
  }

  @ccg("winNode.help_btn")
  onClickHelp() {
    openWindow("cuju_help_window");
  }

  @ccg(["winNode.big_unselect", "winNode.big_select.unget"])
  onClickChoose() {
    openWindow("cuju_reward_select_window");
  }

  @ccg("winNode.shop")
  onClickShop() {
    const { actId, costItemData } = CujuData;
    if (costItemData) openWindow("activity_shop", { actId, itemId: costItemData.itemId });
  }

  @ccg("winNode.progress_rewad.get")
  async onClickClaim() {
    const response = await sendRequestOnce("CujuProgressAward");
    if (response?.Code === 0) showRewards(response.Data);
  }

  // Drawing

  private showAll() {
    this.tickets.initParams({ itemId: CujuData.costItemData?.itemId ?? 0 });
    this.levelLabel.text = `i18n_772(${CujuData.getCurLevel()})`;
    this.showGrandPrize();
    this.showDoors();
    this.showProgress();
  }

  private showGrandPrize() {
    const prize = CujuData.getBigReward();
    this.unselected.active = prize === undefined;
    this.selected.active = prize !== undefined;
    if (!prize) return;
    showItems(this.prize, { item: prize.itemId, count: prize.itemCount });
    const isWon = CujuData.checkLevelState() === LevelState.Got;
    this.notWonMark.active = !isWon;
    this.wonMark.active = isWon;
  }

  private showDoors() {
    for (const node of this.doors.children.toReversed()) {
      node.getComponent(CuJuBox)?.reset();
      this.pool.put(node);
    }
    const keys = CujuData.getCurLevelGrids()?.keys() ?? [];
    this.boxes = new Map(keys.map((key, index) => [key, this.addDoor(key, index)]));
  }

  private addDoor(key: string, index: number) {
    const node = this.pool.get() as Node;
    this.doors.addChild(node);
    node.setPosition(
      FIRST_DOOR_POSITION.x + DOOR_STEP * Math.floor(index / DOORS_PER_COLUMN),
      FIRST_DOOR_POSITION.y - DOOR_STEP * (index % DOORS_PER_COLUMN),
    );
    const box = GF.addScriptComponent(node, CuJuBox);
    box.init(key);
    return box;
  }

  private showProgress() {
    const { item, count = 1, curNum = 0, maxNum = 1, state, proIndex, maxProIndex } = CujuData.getMinReward();
    if (item) this.milestone.init({ data: { item, count } });
    const ratio = curNum / maxNum;
    this.bar.progress = Math.min(ratio, 1);
    this.barLabel.text = `${curNum}/${maxNum}`;
    const isReady = ratio >= 1 && state === 1;
    this.claimButton.active = isReady;
    if (isReady) this.glow.play();
    else this.glow.stop();
    const claimed = GameDataPlayer.getGamePlayer().CujuActManager.ProgressAwardNum;
    this.received.active = proIndex === maxProIndex && ratio >= 1 && claimed === maxNum;
  }

  private onDoorOpened(result: DoorResult) {
    this.boxes.get(`${result.key}`)?.setSel(result, () => {
      if (result.isBig) this.fireworks.create();
    });
    CujuData.isSelecting = false;
  }

  /** Shows the doors of the next tier one after the other. */
  private onNextTier() {
    this.showAll();
    this.fireworks.create();
    for (const [index, { node }] of [...this.boxes.values()].entries()) {
      tweens.stopTarget(node);
      node.scale = 0;
      tween(node)
        .delay(index * DOOR_INTERVAL_SECONDS)
        .to(0.2, { scale: 1 }, { easing: "backOut" })
        .start();
    }
  }

  private closeIfEnded() {
    const { state, loopStart } = CujuData.getActivityTime()?.getTimeCmpInfo() ?? {};
    if (state !== ActivityTimeState.running || loopStart !== this.runStart)
      closeEventWindows("cuju_main_window", "cuju_reward_select_window", "activity_shop");
  }
}
