import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { MineItem } from "#scripts/entity/mine_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  getBlockKey,
  getReachedBlocks,
  isPickaxe,
  type MineOffset,
  MineTool,
} from "#scripts/game_data/rules/mine_rules";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { MineConst } from "./mine_const";
import type { MineDigEffects } from "./mine_dig_effects";
import { BLOCK_STEP, type MineGrid } from "./mine_grid";
import { type CellRewards, type EventRewards, MineRewardQueue } from "./mine_reward_queue";
import { mine_utils } from "./mine_utils";

/** A dig to animate: the block, the tool, and the first and last visible row at that time. */
export interface Dig {
  cell: MineItem;
  tool: number;
  firstDepth: number;
  lastDepth: number;
}

/** The drill's starting height above the blocks, and its seconds per block. */
const DRILL_MOTION = { top: 100, seconds: 0.12 };
const HANDLE_OFFSET = { x: 66, y: 22 };
/** Seconds between the inner and the outer part of a blast. */
const SECOND_WAVE_DELAY_SECONDS = 0.1;
/**
 * Heights of the texts with rewards from events. `oneLine` and `twoLines`: above the block, depending on the
 * number of lines that the block's own text has. `apart`: from one event's text to the next.
 */
const TIP_HEIGHTS = { oneLine: 60, twoLines: 100, apart: 60 };

const { OreShowType } = MineConst;

/** Animates a dig that the server has already carried out. */
@component("mine_dig_show")
export class MineDigShow extends BaseComponent {
  @ncg({ path: "", type: "mine_dig_effects" }) effects: MineDigEffects;
  @ncg({ path: "mine_area", type: "mine_grid" }) grid: MineGrid;
  @ncg({ path: "mine_area.mask.move_anim_up.item_dig.tiegao_dig_spine", type: "Skeleton" }) pickaxe: Skeleton;
  @ncg({ path: "mine_area.mask.anim.item_dig.zhayao_dig_spine", type: "Skeleton" }) dynamite: Skeleton;
  @ncg("mine_area.mask.anim.item_dig.zuantou_dig_node") drill: Node;
  readonly queue = new MineRewardQueue((key) => this.grid.lastMineItemData.get(key)?.showType);
  rewardData: CellRewards = {};
  actRewardData: EventRewards = {};
  /** Additional ore from research, as a share: 0.1 for 10%. */
  lingshiAddition = 0;

  override onDestroy() {
    super.onDestroy();
    this.queue.stop();
  }

  /** Stores a dig's rewards, which arrive shortly before the blocks break. */
  takeRewards(rewards: CellRewards = {}, events: EventRewards = {}) {
    this.rewardData = rewards;
    this.actRewardData = events;
    this.queue.addChests(rewards);
    this.queue.addEvents(events);
  }

  showPickUp(cell: MineItem, reward: CellRewards[string]) {
    const rewards = { [getBlockKey(cell.X, cell.Y)]: reward };
    this.queue.addChests(rewards);
    this.queue.run();
    // If the player has left the mine in the meantime, only the chest's window is shown.
    if (this.node.activeInHierarchy) this.showReward(cell, rewards, {});
  }

  /**
   * Animates a dig. Calls `done` when the blocks can be redrawn, which may be before the tool's animation has
   * ended.
   */
  playDig(dig: Dig, done: () => void) {
    const { cell, tool } = dig;
    this.showRewardsLeftBehind();
    if (!this.findView(cell)) done();
    else if (isPickaxe(tool)) this.swingPickaxe(dig, done);
    else if (tool === MineTool.Dynamite) this.lightDynamite(cell, done);
    else this.runDrill(dig, done);
  }

  /**
   * Shows the rewards of uncovered treasures in rows that scroll out of view. The server has collected them.
   */
  private showRewardsLeftBehind() {
    for (const key of Object.keys(this.rewardData)) {
      const cell = GameDataPlayer.getGamePlayer().MineManager.Items.get(key);
      if (cell && this.findDrawnCell(cell)?.boxId) this.showReward(cell);
    }
  }

  private findView = ({ X, Y }: MineItem) => this.grid.mineItemComps.get(getBlockKey(X, Y));

  private findDrawnCell = ({ X, Y }: MineItem) => this.grid.lastMineItemData.get(getBlockKey(X, Y));

  // Tools

  private swingPickaxe({ cell, tool }: Dig, done: () => void) {
    const { pickaxe } = this;
    const { node } = pickaxe;
    pickaxe.path = `animation/mine/${tool === MineTool.GoldenPickaxe ? "pickaxe_gold" : "pickaxe"}`;
    node.worldPosition = this.findView(cell)?.getWorldPosition() ?? node.worldPosition;
    // Shift the pickaxe by its handle, so that its head hits the block.
    node.setPosition(node.x - HANDLE_OFFSET.x, node.y - HANDLE_OFFSET.y);
    node.active = true;
    pickaxe.play("skill").onComplete = () => {
      node.active = false;
    };
    tweens.stopTarget(node);
    node.angle = 50;
    tween(node)
      .to(0.07, { angle: -28 }, { easing: "quadIn" })
      .to(0.3, { angle: 20 }, { easing: "sineOut" })
      .start();
    AudioHelper.playEffect("sounds/tiegao");
    this.queue.run();
    const updatedCell = mine_utils.getMineItemByPosition(cell.X, cell.Y) ?? cell;
    this.breakCell(updatedCell);
    done();
  }

  private lightDynamite(cell: MineItem, done: () => void) {
    const { node } = this.dynamite;
    node.worldPosition = this.findView(cell)?.getWorldPosition() ?? node.worldPosition;
    node.active = true;
    let isLit = true;
    const blast = () => {
      if (!isLit) return;
      isLit = false;
      this.explode(cell, done);
    };
    const playing = this.dynamite.play("skill");
    playing.onEvent = (name) => {
      if (name === "hit") blast();
    };
    playing.onComplete = () => {
      node.active = false;
      // If the animation has no "hit" event, the dynamite explodes at its end.
      blast();
    };
    AudioHelper.playEffect("sounds/zhayao");
  }

  private explode(cell: MineItem, done: () => void) {
    const position = this.findView(cell)?.getWorldPosition();
    if (position) this.effects.throwBlast(position);
    this.queue.run();
    const reach = getReachedBlocks(MineTool.Dynamite, cell.Y, 0);
    const isNear = ([dx, dy]: MineOffset) => Math.max(Math.abs(dx), Math.abs(dy)) <= 1;
    const blowUpAll = (offsets: readonly MineOffset[]) => () => {
      for (const [dx, dy] of offsets) this.blowUp(mine_utils.getMineItemByPosition(cell.X + dx, cell.Y + dy));
    };
    // Use another node for the timing, because the dynamite's own may be hidden before the second wave.
    tween(this.grid.node)
      .call(blowUpAll(reach.filter(isNear)))
      .delay(SECOND_WAVE_DELAY_SECONDS)
      .call(blowUpAll(reach.filter((offset) => !isNear(offset))))
      .call(done)
      .start();
  }

  private runDrill({ cell, firstDepth, lastDepth }: Dig, done: () => void) {
    const { drill } = this;
    const column = this.findView(cell)?.getWorldPosition();
    const x = column && drill.parent ? drill.parent.toLocal(column.x, column.y).x : drill.x;
    tweens.stopTarget(drill);
    drill.setPosition(x, DRILL_MOTION.top);
    drill.active = true;
    AudioHelper.playEffect("sounds/zuantou");
    const motion = tween(drill);
    for (let y = firstDepth; y <= lastDepth; y++)
      motion
        .to(DRILL_MOTION.seconds, { y: DRILL_MOTION.top - (y - firstDepth + 1) * BLOCK_STEP })
        .call(() => this.drillThrough(cell.X, y, y === lastDepth));
    motion.hide().call(done).start();
  }

  private drillThrough(x: number, y: number, isEnd: boolean) {
    const cell = mine_utils.getMineItemByPosition(x, y);
    if (!cell) return;
    this.blowUp(cell);
    if (!isEnd) return;
    const position = this.findView(cell)?.getWorldPosition();
    if (position) this.effects.throwBlast(position);
    for (const side of [x - 1, x + 1]) this.blowUp(mine_utils.getMineItemByPosition(side, y));
    this.queue.run();
  }

  // Blocks

  private blowUp(cell: MineItem | undefined) {
    if (!cell) return;
    this.breakCell(cell);
    const drawn = this.findDrawnCell(cell);
    const position = this.findView(cell)?.getWorldPosition();
    const wasEmpty = !drawn || (drawn.slotType === MineConst.SlotType.Blank && !drawn.boxId);
    if (position && !wasEmpty) this.effects.boom(position);
  }

  private breakCell(cell: MineItem) {
    const drawnCell = this.findDrawnCell(cell);
    const view = this.findView(cell);
    if (!drawnCell?.hp || cell.HP > 0 || !view) return;
    view.hideContent();
    const isStone = drawnCell.slotType === MineConst.SlotType.Stone;
    if (drawnCell.slotType !== MineConst.SlotType.Blank)
      this.effects.throwDebris(view.getWorldPosition(), isStone);
    this.showReward(cell);
  }

  private showReward(cell: MineItem, rewards = this.rewardData, events = this.actRewardData) {
    const key = getBlockKey(cell.X, cell.Y);
    const [itemId = 0, count = 0] = rewards[key] ?? [];
    const position = this.findView(cell)?.getWorldPosition();
    if (!itemId || !position) return;
    const isOre = itemId === MineConst.ItemId.Lingshi;
    const share = isOre ? this.lingshiAddition / (this.lingshiAddition + 1) : 0;
    const bonus = Math.round(count * share);
    this.effects.showTip(position, itemId, count - bonus, bonus);
    const above = bonus ? TIP_HEIGHTS.twoLines : TIP_HEIGHTS.oneLine;
    for (const [i, [item, number]] of Object.values(events[key] ?? {}).entries())
      this.effects.showTip({ x: position.x, y: position.y + above + i * TIP_HEIGHTS.apart }, item, number);
    const type = getFlyAnimType(this.findDrawnCell(cell)?.showType, itemId);
    if (type === undefined) return;
    if (type === FlyAnimType.Big) AudioHelper.playEffect("sounds/fly_reward");
    this.effects.fly(type, itemId, count, position);
  }
}

/** Returns the fly animation of a mined reward, or undefined if it doesn't fly. */
function getFlyAnimType(showType: number | undefined, itemId: number) {
  if (showType === OreShowType.Pile) return FlyAnimType.Big;
  const flies =
    showType === OreShowType.Num || (showType === OreShowType.Box && mine_utils.isEquipment(itemId));
  return flies ? FlyAnimType.Concrete : undefined;
}
