import { clock } from "#engine/clock";
import { component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import { tapGuard } from "#engine/tap_guard";
import type { TouchEvent } from "#engine/touch";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import type { MineItem } from "#scripts/entity/mine_records";
import { isPickaxe } from "#scripts/game_data/rules/mine_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import gamedata_mine from "./gamedata_mine";
import { MineConst } from "./mine_const";
import type { Dig, MineDigShow } from "./mine_dig_show";
import type { MineGrid } from "./mine_grid";
import { MineMessage } from "./mine_message";
import { mine_utils } from "./mine_utils";

const { Tiegao } = MineConst.ItemId;

const MIN_DIG_INTERVAL_MS = 1000;

/** Returns the text that says why the tool can't be used on the block, or undefined if it can. */
function getRefusalText(cell: MineItem, tool: number): string | undefined {
  const isBlank = mine_utils.isBlankType(cell);
  if (!mine_utils.isBright(cell)) return "i18n_930";
  // An uncovered reward is picked up without a tool.
  if (isBlank && mine_utils.hasReward(cell)) return undefined;
  if (gamedata_mine.getItemCount(tool) <= 0) return "i18n_729";
  if (isPickaxe(tool)) return isBlank ? "i18n_931" : undefined;
  return isBlank ? undefined : "i18n_932";
}

/** Handles touches on the blocks: aiming, digging and picking up. */
@component("mine_digging")
export class MineDigging extends BaseComponent {
  @ncg({ path: "mine_area", type: "mine_grid" }) grid: MineGrid;
  @ncg({ path: "", type: "mine_dig_show" }) digShow: MineDigShow;
  curDigItemId: number = Tiegao;
  /** Time of the last dig in milliseconds; 0 if none is in progress. */
  lastDiggingTime = 0;
  /** Whether the last dig is still waiting for its response. */
  private isAwaitingResponse = false;
  /** Called after each attempt to use a tool. The window sets it, to select the pickaxe again. */
  onToolUsed = () => {};
  /** Position of the block that the touch points at. */
  private aimedPosition: { x: number; y: number } | undefined = undefined;
  /** The dig that still has to be animated, if any. */
  private dig: Dig | undefined = undefined;

  override onLoad() {
    super.onLoad();
    const { grids } = this.grid;
    grids.on(NodeEvent.touchStart, this.startAiming, this);
    grids.on(NodeEvent.touchMove, this.aim, this);
    grids.on(NodeEvent.touchEnd, this.useTool, this);
    grids.on(NodeEvent.touchCancel, this.clearAim, this);
    Notifier.listen(GameEventType.GAME_DATA_MINE, this.onMineChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_ERROR, this.onRefused, this);
    messageManager.listen(ClientProtocols.MineDig, this.onDigResponse, this);
  }

  /** Forgets a dig that is under way, because it won't be shown any more. */
  override onDisable() {
    super.onDisable();
    this.lastDiggingTime = 0;
    this.clearAim();
  }

  // Aiming

  /**
   * Starts aiming. Ignores the second tap of a double tap that has opened the mine or closed a window,
   * because digging costs a pickaxe.
   */
  private startAiming(event: TouchEvent) {
    const { touch } = event;
    if (tapGuard.isTooEarlyFor(this.grid.grids, touch)) touch.isIgnored = true;
    else this.aim(event);
  }

  aim({ touch }: TouchEvent) {
    if (touch.isIgnored) return;
    const position = this.grid.getCellPosition(touch.x, touch.y);
    if (position.x === this.aimedPosition?.x && position.y === this.aimedPosition.y) return;
    this.clearAim();
    this.aimedPosition = position;
    const cell = mine_utils.getMineItemByPosition(position.x, position.y);
    if (!cell) return;
    const isUsable = getRefusalText(cell, this.curDigItemId) === undefined;
    this.grid.highlight(cell, this.curDigItemId, isUsable);
    Notifier.trigger(isUsable ? GameEventType.MINE_SELECT_GREEN : GameEventType.MINE_SELECT_RED);
  }

  clearAim() {
    this.aimedPosition = undefined;
    this.grid.clearHighlight();
    Notifier.trigger(GameEventType.MINE_SELECT_NONE);
  }

  // Digging

  /** Uses the selected tool. After that, the pickaxe is always selected again. */
  useTool({ touch }: TouchEvent) {
    if (touch.isIgnored) return;
    this.clearAim();
    const { x, y } = this.grid.getCellPosition(touch.x, touch.y);
    const cell = mine_utils.getMineItemByPosition(x, y);
    if (cell) this.useToolOn(cell);
    this.onToolUsed();
  }

  private useToolOn(cell: MineItem) {
    const tool = this.curDigItemId;
    const refusalText = getRefusalText(cell, tool);
    if (refusalText) return GF.showTip(refusalText, false);
    if (mine_utils.isBlankType(cell) && mine_utils.hasReward(cell)) return void this.pickUp(cell);
    const isRecent = this.lastDiggingTime > 0 && clock.now() - this.lastDiggingTime < MIN_DIG_INTERVAL_MS;
    if (isRecent || this.isAwaitingResponse) return GF.showTip("i18n_928", false);
    this.lastDiggingTime = clock.now();
    const { firstVisibleDepth: firstDepth, lastVisibleDepth: lastDepth } = this.grid;
    this.dig = { cell, tool, firstDepth, lastDepth };
    // The tap also continues the tutorial, but the dig's rewards have to be shown before the tutorial's next
    // text.
    holdPopups("result", MIN_DIG_INTERVAL_MS / 1000);
    const isLast = tool === Tiegao && gamedata_mine.getItemCount(tool) === 1;
    void this.requestDig(cell, tool);
    if (isLast) GameDataSubscribe.subMine();
  }

  private async requestDig({ X, Y }: MineItem, tool: number) {
    this.isAwaitingResponse = true;
    await MineMessage.reqOpen(Y, X, tool);
    this.isAwaitingResponse = false;
  }

  private async pickUp(cell: MineItem) {
    const response = await MineMessage.reqGetItem(cell.Y, cell.X);
    if (response?.MineReward) this.digShow.showPickUp(cell, response.MineReward);
  }

  private onDigResponse({ MineRewardData, ActRewardData }: ResponseFields<typeof ClientProtocols.MineDig>) {
    this.digShow.takeRewards(MineRewardData, ActRewardData);
    // If the dig isn't visible, only show its rewards.
    if (!this.node.activeInHierarchy) this.digShow.queue.run();
  }

  private onRefused(messageId: number) {
    if (messageId === ClientProtocols.MineDig.protoId) this.lastDiggingTime = 0;
  }

  /** Redraws the blocks after a change, such as an opened chest. After a dig, its animation comes first. */
  private onMineChanged() {
    if (!this.node.activeInHierarchy) return;
    if (!this.lastDiggingTime || this.isAwaitingResponse) return this.grid.updateGrid();
    const { dig } = this;
    this.dig = undefined;
    // The animation is already running, and redraws the blocks at its end.
    if (!dig) return;
    this.digShow.playDig(dig, () => {
      // Don't reset the time if the next dig is already under way, as can happen on a slow connection.
      if (!this.dig) this.lastDiggingTime = 0;
      if (!this.node.activeInHierarchy) return;
      this.grid.updateGrid();
      Notifier.trigger(GameEventType.MINE_FINISH_DIG);
    });
  }
}
