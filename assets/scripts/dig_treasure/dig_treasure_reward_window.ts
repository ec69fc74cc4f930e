import { component } from "#engine/component";
import { frameRate } from "#engine/frame_rate";
import { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Relax } from "#scripts/client_core/modules/relax";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GlobalDeviceAdapter } from "#scripts/global/definitions/global_device_adapter";
import { RewardItem } from "#scripts/global/items/reward_item";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import type { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { type FoundItem, parseFoundItems } from "./found_items";

interface LayerReward {
  rewards?: unknown;
  Rewards?: unknown;
  level: number;
  title?: string;
}

interface AddItemTask {
  window: RewardShowWindow;
  item: FoundItem;
  index: number;
}

/** Maximum number of rewards that fit without scrolling. */
const MAX_WITHOUT_SCROLLING = 4;
/** Number of rewards in a row of the list that scrolls. It plays a sound for each row. */
const ITEMS_PER_ROW = 5;
const REWARD_INTERVAL_SECONDS = 0.02;
/** Duration of one turn of the light, in seconds. */
const SECONDS_PER_TURN = 2;
/** Item type of a gloop, as sent by the server. */
const GLOOP_ITEM_TYPE = 1;
/** The fireworks are left out if the game is limited to this many frames per second, or to fewer. */
const MAX_SLOW_FRAME_RATE = 30;
/** Confetti for weaker devices, with fewer pieces of each sort. */
const REDUCED_CONFETTI = "2:4;2:3;1:3;1:2;2:3;1:2;1:2;1:3;1:3;2:3;2:3;1:2";

const tasks = Relax.getRelax("RewardShowComp", ({ window, item, index }: AddItemTask) => {
  if (!window.isAlive || !window.isShow) return false;
  window.addItem(item, index);
  return true;
});

/** Shows the contents of a layer's chest. Closing the window leads to the next layer, if there is one. */
@component("dig_treasure_reward_window")
export class RewardShowWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/dig_treasure/dig_treasure_reward_window";
  /** Loaded first, because the reward cells would otherwise appear late the first time. */
  static readonly dependentAssets = [{ path: RewardItem.resPath, type: "prefab" }];

  override mask = 204;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.title", type: "Label" }) title: Label;
  @ncg("windowNode.content_4") row: Node;
  @ncg({ path: "windowNode.scroll_view", type: "ScrollView" }) list: ScrollView;
  @ncg("windowNode.light") light: Node;
  @ncg({ list: ["windowNode.left_yanhua", "windowNode.right_yanhua"], type: "gravity_comp" })
  fireworks: GravityComp[];
  @ncg("windowNode.block_node") blocker: Node;
  @ncg("windowNode.layout.btn_ok") okButton: Node;
  private level = 0;
  private count = 0;

  override onLoad() {
    super.onLoad();
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: 360 }))
      .start();
  }

  override onShow({ title = "i18n_123", level }: LayerReward) {
    this.blocker.active = true;
    this.okButton.active = false;
    this.title.text = title;
    this.level = level;
    tasks.setInterval(REWARD_INTERVAL_SECONDS);
  }

  override onShowFinish({ rewards, Rewards }: LayerReward) {
    this.clear();
    const items = parseFoundItems(rewards ?? Rewards);
    this.count = items.length;
    if (items.length === 0) return this.finish();
    this.startFireworks();
    this.row.active = items.length <= MAX_WITHOUT_SCROLLING;
    this.list.node.active = !this.row.active;
    for (const [index, item] of items.entries()) tasks.addTask({ window: this, item, index });
  }

  override onClose() {
    this.clear();
    Notifier.trigger(GameEventType.TREASURE_CLOSE_LEVEL_REWARD, { level: this.level });
  }

  @ccg("windowNode.layout.btn_ok")
  onClickOk() {
    this.close();
  }

  addItem(item: FoundItem, index: number) {
    const parent = this.row.active ? this.row : (this.list.content as Node);
    const gloop = item.type === GLOOP_ITEM_TYPE ? GameDataRole.getDataByItemId(Number(item.item)) : undefined;
    if (gloop) showFigure(parent.addChild(new Node("gloop")).addComponent(Skeleton), gloop.ID);
    else RewardItemFactory.createItem({ parent, data: item });
    const hasSound = this.row.active || index % ITEMS_PER_ROW === 1;
    if (hasSound) AudioHelper.playEffect(Const.Music.Complete);
    if (hasSound && !this.row.active) this.list.scrollToBottom(0.1);
    if (index === this.count - 1) this.finish();
  }

  private finish() {
    this.blocker.active = false;
    this.okButton.active = true;
  }

  private startFireworks() {
    const particleRatio = GlobalDeviceAdapter.getConfig("$gravityBoneRatio");
    if (!particleRatio || frameRate.limit <= MAX_SLOW_FRAME_RATE) return;
    for (const firework of this.fireworks) {
      if (particleRatio < 1) firework.setCount(REDUCED_CONFETTI);
      firework.create();
    }
  }

  private clear() {
    for (const holder of [this.row, this.list.content]) RewardItemFactory.putFromParent(holder, true);
  }
}
