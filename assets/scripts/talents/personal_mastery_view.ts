import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import GameView from "#scripts/client_core/screens/game_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/facts/const2";
import { MasteryType } from "#scripts/global/facts/game_enums";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import type { CommonItemView } from "#scripts/global/items/common_item_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import gamedata_mastery from "./gamedata_mastery";
import { GEM, PersonalMasteryDetail } from "./personal_mastery_detail";
import { PersonalMasteryTree } from "./personal_mastery_tree";

const { Common, Break } = MasteryType;
const { MASTERY_BREAK } = SystemTargetType;

/** One of the two talent trees, and the talent that is selected in it. */
@component("personal_mastery_view")
export class PersonalMasteryView extends GameView {
  static readonly resPath = "prefab/hall/personal/mastery/personal_mastery_view";

  @ncg({ path: "tabs.toggle_common", type: "Toggle" }) commonTab: Toggle;
  @ncg({ path: "tabs.toggle_break", type: "Toggle" }) breakTab: Toggle;
  @ncg("tabs.toggle_common.redpoint") commonRed: Node;
  @ncg("tabs.toggle_break.redpoint") breakRed: Node;
  @ncg("lock") lock: Node;
  @ncg({ path: "item_bar", type: "common_item_view" }) itemBar: CommonItemView;
  @ncg("common_bg") commonBack: Node;
  @ncg("break_bg") breakBack: Node;
  @ncg({ path: "tree", type: PersonalMasteryTree }) tree: PersonalMasteryTree;
  @ncg({ path: "detail", comp: PersonalMasteryDetail, type: PersonalMasteryDetail })
  detail: PersonalMasteryDetail;
  private type: number = Common;
  /** Since another talent was selected. */
  private upgradeCalls = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MASTERY_POINT_SELECT, this.selectPoint, this);
    Notifier.listen(GameEventType.MASTERY_POINT_UPDATE, this.onPointChanged, this);
    Notifier.listen(GameEventType.MASTERY_REDPOINT, this.updateRedpoint, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    for (const tab of [this.commonTab, this.breakTab]) tab.node.on("toggle", this.onTabChanged, this);
    this.updateLock();
    this.detail.strengthen.setParams({
      interval: 0.1,
      delay: 0.4,
      oneCall: () => this.upgrade(),
      endCall: () => Log.w(" onClickAllUpgrade ", this.upgradeCalls),
    });
  }

  override onEnable() {
    super.onEnable();
    this.showTree();
    this.updateRedpoint();
  }

  override onDisable() {
    super.onDisable();
    this.tree.saveOffset();
  }

  private get selected() {
    return gamedata_mastery.selectMasteryPointId[this.type];
  }

  // The trees

  private onTabChanged() {
    const type = this.breakTab.isChecked ? Break : Common;
    if (type === this.type) return;
    this.tree.saveOffset();
    this.type = type;
    this.showTree();
  }

  private showTree() {
    this.commonBack.active = this.type === Common;
    this.breakBack.active = this.type === Break;
    this.tree.show(this.type);
    this.selectPoint(this.selected);
    this.itemBar.initParams({ itemId: gamedata_mastery.CostItem[this.type] ?? 0 });
  }

  private selectPoint(id: number) {
    this.tree.select(id);
    this.updateDetail();
    this.upgradeCalls = 0;
  }

  private updateDetail() {
    this.detail.show(this.selected);
  }

  // What changes meanwhile

  private onPointChanged({ masteryPointId }: { masteryPointId: number }) {
    if (gamedata_mastery.needReset(this.type)) this.tree.refreshPoint(masteryPointId);
    else this.tree.refresh(true);
    this.updateDetail();
  }

  private onItemChanged(change?: { itemId: number }) {
    if (change?.itemId === GEM) this.updateDetail();
    if (!Object.values(gamedata_mastery.CostItem).includes(change?.itemId)) return;
    this.tree.refresh(true);
    this.updateDetail();
    this.tree.showUpAnimation();
  }

  private updateRedpoint() {
    this.commonRed.active = gamedata_mastery.isMasteryTypeRed(Common);
    this.breakRed.active = gamedata_mastery.isMasteryTypeRed(Break);
  }

  private updateLock() {
    this.lock.active = !SystemLock.isUnlock(MASTERY_BREAK);
    this.updateRedpoint();
  }

  // What the player does

  /** Once for a tap, again and again while the button is held. */
  private upgrade() {
    const id = this.selected;
    if (!id) return;
    this.upgradeCalls++;
    const cost = ConfigLoad.ProficiencyConfigData.getOne(id)?.Costs ?? 0;
    if (gamedata_mastery.getStrengthenItemCount(this.type) < cost) {
      this.detail.strengthen.onBtnTouchEnd();
      return;
    }
    const Stage = gamedata_mastery.getMasteryPointStage(id) + 1;
    messageManager.request(ClientProtocols.MasteryEnhance, { NodeId: id, Stage });
  }

  @ccg("detail.btn_reset")
  onClickReset() {
    const { type } = this;
    if (!gamedata_mastery.needReset(type)) return GF.showTip("i18n_918");
    if (!this.detail.isGemEnough) return GF.showTip("i18n_729");
    const callback = () => messageManager.request(ClientProtocols.MasteryReset, { MasteryType: type });
    GF.msgBox({
      content: "i18n_919",
      showCancel: true,
      btns: [{ content: "i18n_136" }, { content: "i18n_176", callback }],
    });
  }

  @ccg("lock")
  onClickLock() {
    GF.showTip(SystemLock.getDesc(MASTERY_BREAK));
  }

  @ccg("btn_help")
  onClickHelp() {
    openWindow("help_list_window", { title: "i18n_109", name: "mastery" });
  }
}
