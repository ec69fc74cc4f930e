import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { formatMinutes } from "#scripts/client_core/time/minutes_text";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getBlockKey, isPickaxe } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import gamedata_mine from "./gamedata_mine";
import type { MineCommonItemView } from "./mine_common_item_view";
import { MineConst } from "./mine_const";
import type { MineDigEffects } from "./mine_dig_effects";
import type { MineDigShow } from "./mine_dig_show";
import type { MineDigging } from "./mine_digging";
import type { MineGrid } from "./mine_grid";
import type { MineItemTiegaoView } from "./mine_item_tiegao_view";
import { MineMessage } from "./mine_message";
import type { MineScenery } from "./mine_scenery";

const { Tiegao, HuangjinTeigao, Zuantou, Zhayao, Lingshi, Coin, Diamond } = MineConst.ItemId;

const DEPTH_UNIT_TEXT = "i18n_993";
/** Visitor from the Card World that players can find on this screen. */
const HIDDEN_VISITOR = { index: 5, pos: { x: 130, y: 530 }, scale: { x: -1, y: 1, z: 1 } };

const bindCounter = (name: string, itemId: number, isUpdateItemIcon = true) => ({
  path: `item_node.${name}`,
  comp: "common_item_view" as const,
  params: { itemId, isUpdateItemIcon },
});

interface MineOpening {
  /**
   * Whether to open the laboratory on top of the mine. Players who lack the ore for research can then close
   * it and dig.
   */
  isForLab?: boolean;
}

/** Window of the mine, in which players dig down through blocks. */
@component("mine_main_window")
export class MineMainWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/mine/mine_main_window";

  override autoRelease = false;
  override displayType = DisplayType.FullCover;

  @ncg({ path: "mine_area", type: "mine_grid" }) grid: MineGrid;
  @ncg({ path: "", type: "mine_scenery" }) scenery: MineScenery;
  @ncg({ path: "", type: "mine_dig_effects" }) effects: MineDigEffects;
  @ncg({ path: "", type: "mine_dig_show" }) digShow: MineDigShow;
  @ncg({ path: "", type: "mine_digging" }) digging: MineDigging;
  @ncg({ path: "depth.text", type: "Label" }) depth: Label;
  @ncg("countdown") countdownBox: Node;
  @ncg({ path: "countdown.time:lab", type: "Label" }) countdown: Label;
  @ncg(bindCounter("top.layout.node_item_coin", Coin)) coin: Node;
  @ncg(bindCounter("top.layout.node_item_diamond", Diamond)) diamond: Node;
  @ncg(bindCounter("top.layout.node_item_cookie", Const.ITEMS.Cookie)) cookie: Node;
  @ncg(bindCounter("item_huangjin_tiegao_top", HuangjinTeigao, false)) goldenPickaxes: Node;
  @ncg(bindCounter("item_lingshi", Lingshi)) ore: Node;
  @ncg({ path: "item_node.item_tiegao_top", type: "mine_item_tiegao_view" }) pickaxes: MineItemTiegaoView;
  @ncg({ path: "item_node.item_tiegao_bottom", type: "mine_common_item_view" }) pickaxe: MineCommonItemView;
  @ncg({ path: "item_node.item_zuantou", type: "mine_common_item_view" }) drill: MineCommonItemView;
  @ncg({ path: "item_node.item_zhayao", type: "mine_common_item_view" }) dynamite: MineCommonItemView;
  @ncg("research_btn") researchButton: Node;
  @ncg("research_btn.redpoint") researchBadge: Node;

  override onLoad() {
    super.onLoad();
    this.grid.onMove = (y, rows) => this.scenery.moveTo(y, rows);
    this.grid.onUpdated = () => this.showDepth();
    this.digging.onToolUsed = () => this.selectPickaxe();
    const { flyPos } = this.effects;
    flyPos.set(Lingshi, this.getIcon("item_lingshi.spr_item"));
    flyPos.set(Zuantou, this.getIcon("item_zuantou.move.spr_item"));
    flyPos.set(Zhayao, this.getIcon("item_zhayao.move.spr_item"));
    flyPos.set(Tiegao, this.getIcon("item_tiegao_bottom.move.spr_item"));
    flyPos.set(Coin, this.getIcon("top.layout.node_item_coin.spr_item"));
    flyPos.set(Diamond, this.getIcon("top.layout.node_item_diamond.spr_item"));
    Notifier.listen(GameEventType.MINE_RECOVERY_UPDATE, this.updateCountdown, this);
    Notifier.listen(GameEventType.MINE_CD_UPDATE, this.updateCountdown, this);
    Notifier.listen(GameEventType.MINE_TIEGAO_SWITCH, this.onPickaxeSwitch, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showResearch, this);
    Notifier.listen(GameEventType.RESEARCH_REDPOINT, this.showResearch, this);
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.node });
    registerGuideTargets(this, {
      mine_block: ({ x, depth }) => this.grid.mineItemComps.get(getBlockKey(x, depth))?.node,
      research: () => this.researchButton,
    });
  }

  private getIcon(path: string) {
    return this.node.find(`item_node.${path}`) as Node;
  }

  override onShow({ isForLab }: MineOpening = {}) {
    this.digShow.queue.isPopRewardWindow = false;
    this.digShow.lingshiAddition = getFeature("gamedata_research").getLingshiAddition();
    this.pickaxes.initParams({ itemId: Tiegao });
    for (const [view, itemId] of [
      [this.pickaxe, Tiegao],
      [this.drill, Zuantou],
      [this.dynamite, Zhayao],
    ] as const)
      view.initMineItem({ itemId }, true, {
        select: (tool) => this.selectTool(tool),
        move: (event) => this.dragTool(event),
        end: (event) => this.dropTool(event),
        cancel: () => {
          this.digging.clearAim();
          this.selectPickaxe();
        },
      });
    this.selectPickaxe();
    this.effects.fillPools();
    this.grid.updateGrid();
    this.updateCountdown();
    this.cookie.active = Boolean(getFeature("CookieFactoryData").isOpen());
    this.showResearch();
    // Request the mine's data if none has arrived yet. Usually, the button that opens the mine has already
    // requested it.
    if (!gamedata_mine.lastRecoveryTime) void sendRequest("MineOpen");
    GALog.ga("c_open_view", { name: "mine" });
    if (isForLab) this.onClickResearch();
  }

  override onClose() {
    this.grid.requireRebuild();
    Notifier.trigger(GameEventType.MINE_CLOSE_WINDOW);
  }

  private showDepth() {
    this.depth.text = `${GameDataPlayer.getGamePlayer().MineManager.Deep} ${DEPTH_UNIT_TEXT}`;
  }

  // Tools

  selectTool(itemId: number) {
    this.digging.curDigItemId = itemId;
    this.pickaxe.setSelected(isPickaxe(itemId));
    this.drill.setSelected(itemId === Zuantou);
    this.dynamite.setSelected(itemId === Zhayao);
  }

  private selectPickaxe() {
    this.selectTool(this.pickaxe.getUseItemId());
  }

  /**
   * Called with every update of the pickaxes. `itemId` is the kind in use: golden once there are no normal
   * ones.
   */
  private onPickaxeSwitch(itemId: number) {
    if (this.isShow && isPickaxe(this.digging.curDigItemId)) this.selectTool(itemId);
  }

  private isOverMine({ touch }: TouchEvent) {
    const { node } = this.grid;
    return GF.nodeContainsPos(node, node.toLocal(touch.x, touch.y));
  }

  private dragTool(event: TouchEvent) {
    if (this.isOverMine(event)) this.digging.aim(event);
    else this.digging.clearAim();
  }

  private dropTool(event: TouchEvent) {
    if (this.isOverMine(event)) this.digging.useTool(event);
    this.selectPickaxe();
  }

  /** Shows the time until the next pickaxe, such as "09:59". Hidden if the player has the maximum number. */
  private updateCountdown() {
    const { lastRecoveryTime, cd } = gamedata_mine;
    if (!lastRecoveryTime || !cd) return;
    const addedCount = gamedata_mine.getRecoveryNum();
    // Pickaxes have been added, but the bag is still empty, so let the server put them there.
    if (addedCount > 0 && GameDataPlayer.getItemCount(Tiegao) === 0) MineMessage.reqCheckTiegao();
    const secondsLeft = Math.floor(lastRecoveryTime + cd * (addedCount + 1) - ServerTime.getServerTime());
    const isCounting = secondsLeft > 0 && !gamedata_mine.hasMaxPickaxes();
    this.countdownBox.active = isCounting;
    this.countdown.text = isCounting ? formatMinutes(secondsLeft) : "";
  }

  // Buttons

  private showResearch() {
    this.researchButton.active = SystemLock.isUnlock(SystemTargetType.RESEARCH);
    this.researchBadge.active = Boolean(getFeature("gamedata_research").isRed());
  }

  @ccg("research_btn")
  onClickResearch() {
    openWindow("research_main_window");
    if (getFeature("gamedata_research").isResearching()) GameDataSubscribe.subReserch();
  }

  @ccg("item_node.item_tiegao_top")
  onClickPickaxes() {
    GF.showItemTips(Tiegao, this.pickaxes.node);
  }

  @ccg("help_btn")
  onClickHelp() {
    openWindow("mine_help_window");
  }

  @ccg("close_btn")
  onClickClose() {
    this.close();
  }
}
