import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import GameView from "#scripts/client_core/screens/game_view";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import gamedata_mastery from "#scripts/commons/talents/gamedata_mastery";
import { PersonalMasteryTree } from "#scripts/commons/talents/personal_mastery_tree";
import { TreePages } from "#scripts/commons/talents/tree_pages";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendMessage } from "#scripts/protocol/send_message";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { PersonalMasteryDetail } from "./personal_mastery_detail";

const { MASTERY_BREAK } = SystemTargetType;

/** One of the two talent trees, with the selected talent. */
@component("personal_mastery_view")
export class PersonalMasteryView extends GameView {
  static readonly resPath = "prefab/hall/personal/mastery/personal_mastery_view";

  @ncg({ path: "tabs.toggle_common", type: "Toggle" }) commonTab: Toggle;
  @ncg({ path: "tabs.toggle_break", type: "Toggle" }) breakTab: Toggle;
  @ncg("tabs.toggle_common.redpoint") commonBadge: Node;
  @ncg("tabs.toggle_break.redpoint") breakBadge: Node;
  @ncg("lock") lock: Node;
  @ncg({ path: "item_bar", type: "common_item_view" }) itemBar: CommonItemView;
  @ncg("common_bg") commonBackground: Node;
  @ncg("break_bg") breakBackground: Node;
  @ncg({ path: "tree", type: PersonalMasteryTree }) tree: PersonalMasteryTree;
  @ncg({ path: "detail", comp: PersonalMasteryDetail, type: PersonalMasteryDetail })
  detail: PersonalMasteryDetail;
  private readonly pages = new TreePages(this, gamedata_mastery);
  /** Number of attempts to upgrade the talent since it was selected. */
  private upgradeCalls = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MASTERY_POINT_SELECT, this.selectPoint, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    const { MASTERY_POINT_UPDATE: point, MASTERY_REDPOINT: badges } = GameEventType;
    this.pages.subscribe({ point, badges }, () => this.showTree());
    this.updateLock();
    this.detail.upgradeButton.setParams({
      interval: 0.1,
      delay: 0.4,
      oneCall: () => this.upgrade(),
      endCall: () => Log.w(" onClickAllUpgrade ", this.upgradeCalls),
    });
  }

  override onEnable() {
    super.onEnable();
    this.showTree();
    this.pages.showBadges();
  }

  override onDisable() {
    super.onDisable();
    this.tree.saveOffset();
  }

  private showTree() {
    this.pages.show();
    this.upgradeCalls = 0;
    this.itemBar.initParams({ itemId: gamedata_mastery.CostItem[this.pages.type] ?? 0 });
  }

  private selectPoint(id: number) {
    this.pages.select(id);
    this.upgradeCalls = 0;
  }

  private updateLock() {
    this.lock.active = !SystemLock.isUnlock(MASTERY_BREAK);
    this.pages.showBadges();
  }

  // Buttons

  /** Called once for a tap, and repeatedly while the button is held. */
  private upgrade() {
    const { selected: id, type } = this.pages;
    if (!id) return;
    this.upgradeCalls++;
    const cost = ConfigLoad.ProficiencyConfigData.getOne(id)?.Costs ?? 0;
    if (gamedata_mastery.getStrengthenItemCount(type) < cost) {
      this.detail.upgradeButton.onBtnTouchEnd();
      return;
    }
    const Stage = gamedata_mastery.getMasteryPointStage(id) + 1;
    sendMessage("MasteryEnhance", { NodeId: id, Stage });
  }

  @ccg("detail.btn_reset")
  onClickReset() {
    const { type } = this.pages;
    this.pages.reset(
      this.detail.isGemEnough,
      () => void sendRequestOnce("MasteryReset", { MasteryType: type }),
    );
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
