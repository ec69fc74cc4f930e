import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import GameView from "#scripts/client_core/screens/game_view";
import { formatPactBonus } from "#scripts/commons/goods/bonus_texts";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { TabContainer } from "#scripts/global/lists/tab_container";
import { openWindow } from "#scripts/global/windows/open_window";
import { Contract } from "./gamedata_contract";
import "./personal_contract_cell";
import { PersonalContractCustomItem } from "./personal_contract_custom_item";

/** `GlobalConfigData` row that enables auto-sign. */
const AUTO_SIGN_SETTING_ID = 11205;
/** Seconds between two steps of auto-sign. */
const AUTO_SIGN_INTERVAL_SECONDS = 0.5;
/** Degrees per second by which the icon turns during auto-sign. */
const DEGREES_PER_SECOND = 240;
const TAB_IMAGE_PREFIX = "images/hall/role/contract_page";
/** Width of the sign button, depending on whether the auto-sign button is next to it. */
const SIGN_BUTTON_WIDTH = { alone: 200, shared: 180 };

/** The pacts, page by page, with buttons to sign them and to lock attributes. */
@component("personal_contract_view")
export class PersonalContractView extends GameView {
  static readonly resPath = "prefab/hall/personal/contract/personal_contract_view";

  @ncg({ path: "tabs", type: "tab_container" }) tabs: TabContainer;
  @ncg({ path: "pages.page.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("pages.page.passive.value:lab") passiveBonusLabel: Label;
  @ncg({
    list: "pages.page.costs.[refine,lock]_item",
    comp: PersonalContractCustomItem,
    type: PersonalContractCustomItem,
  })
  costs: PersonalContractCustomItem[];
  @ncg("pages.page.buttons.btn_refined") refineButton: Node;
  @ncg("pages.page.buttons.btn_auto") autoButton: Node;
  @ncg("pages.page.buttons.btn_auto.face.line.icon:spr") autoSignIcon: Sprite;
  private pageIndex = 1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.CONTRACT_REFINE, this.updateView, this);
    Notifier.listen(GameEventType.CONTRACT_LOCK, this.refreshItem, this);
    Notifier.listen(GameEventType.CONTRACT_AUTO_REFINE, this.updateBtns, this);
    // Update the buttons, because a privilege card enables auto-sign.
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.updateBtns, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.CONTRACT_SYSTEM_UNLOCK, this.onPageUnlocked, this);
    this.initTabs();
  }

  override onEnable() {
    super.onEnable();
    this.updateView();
    this.schedule(this.runAutoSign, AUTO_SIGN_INTERVAL_SECONDS);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.runAutoSign);
    Contract.stopAllAutoTask();
  }

  override update(seconds: number) {
    if (this.isAutoSignRunning()) this.autoSignIcon.node.angle -= DEGREES_PER_SECOND * seconds;
  }

  isCanAutoSign() {
    const isOn = ConfigLoad.GlobalConfigData.getInt(AUTO_SIGN_SETTING_ID) !== 0;
    return isOn && GameDataPlayer.getGamePlayer().OtherPropMgr.AutoSignProp.Value !== 0;
  }

  isAutoSignRunning() {
    return this.isCanAutoSign() && Contract.getAutoTaskData(this.pageIndex).isRunning;
  }

  // Pages

  onOpenTableCallback(index: number) {
    Contract.stopAllAutoTask();
    this.pageIndex = index + 1;
    this.updateView();
  }

  private initTabs() {
    const { tabs } = this;
    const count = Contract.getContractPageCnt();
    const [first] = tabs.node.children;
    while (tabs.node.children.length < count) tabs.node.addChild(GF.instantiate(first));
    for (const [index, tab] of tabs.node.children.entries())
      GF.setTexture(tab.find("icon:spr")?.getComponent(Sprite), TAB_IMAGE_PREFIX + index);
    // Use the same page for all tabs.
    tabs.names_page_script = tabs.node.children.map(() => tabs.names_page_script[0]);
    tabs.initLock(Contract.getContractPageUnLockKeys());
    tabs.setOpenTabCallback((index) => this.onOpenTableCallback(index));
    this.showTabs();
  }

  /** Shows the tabs of unlocked pages, and of the next page to unlock. */
  private showTabs() {
    const { pageUnLockStates: states } = Contract;
    const next = states.indexOf(false);
    for (const index of this.tabs.node.children.keys())
      this.tabs.setTabActive(index, states[index] || index === next);
  }

  private onPageUnlocked() {
    this.tabs.updateLockInfo();
    this.showTabs();
  }

  // Drawing

  updateView() {
    if (!this.node.activeInHierarchy) return;
    const slots = Contract.getContractViewListDataByPageIdx(this.pageIndex);
    if (this.list.isItemInitCompleted()) {
      this.list.initCellDataList(slots);
      this.list.refreshCells();
    } else this.list.createCellListByData(slots);
    this.refreshItem();
    this.refreshFixCharacer();
  }

  refreshItem() {
    const cost = Contract.getContractRefineItemInfo(this.pageIndex);
    for (const widget of this.costs) widget.node.active = cost !== undefined;
    if (cost) {
      this.costs[0].initParams(cost.refine);
      this.costs[1].initParams(cost.lock);
    }
    this.updateBtns();
  }

  updateBtns() {
    const canAuto = this.isCanAutoSign();
    const isRunning = this.isAutoSignRunning();
    const isEnough = Contract.getContractRefineItemInfo(this.pageIndex)?.isEnough ?? false;
    GF.setNodeGray(this.refineButton, !isEnough || isRunning, true);
    this.refineButton.width = canAuto ? SIGN_BUTTON_WIDTH.shared : SIGN_BUTTON_WIDTH.alone;
    this.autoButton.active = canAuto;
    if (!isRunning) this.autoSignIcon.node.angle = 0;
  }

  refreshFixCharacer() {
    const bonuses = Contract.getContractData(this.pageIndex)?.FixContractItems.values() ?? [];
    this.passiveBonusLabel.text = bonuses.map((bonus) => `${formatPactBonus(bonus)}   `).join("") || "0";
  }

  private onItemChanged(change?: { itemId: number }) {
    if (this.costs.some(({ itemId }) => itemId === change?.itemId)) this.refreshItem();
  }

  private runAutoSign() {
    Contract.doUpdate();
  }

  // Click handlers

  @ccg("pages.page.buttons.btn_refined")
  onClickRefined() {
    if (!this.isAutoSignRunning()) Contract.doRefineByBtnClick(this.pageIndex);
  }

  @ccg("pages.page.buttons.btn_auto")
  onClickAutoBtn() {
    const pIdx = this.pageIndex;
    if (!this.isCanAutoSign()) return this.offerAutoSign();
    if (this.isAutoSignRunning()) return Contract.stopAutoTask(pIdx);
    if (Contract.isSigning) return undefined;
    const openSettings = () => openWindow("personal_contract_auto_setting_window", { pIdx });
    if (Contract.checkHightQualityAttr(pIdx)) Contract.confirmReplacement(openSettings);
    else openSettings();
  }

  @ccg("pages.page.btn_tip")
  onClickBtnTip() {
    openWindow("personal_contract_info_view");
  }

  @ccg("pages.page.hint.btn_attr_tip")
  onClickBtnAttrTip() {
    openWindow("personal_contract_attr_window", { pIdx: this.pageIndex });
  }

  @ccg("pages.page.costs.refine_item")
  onItemTipClick() {
    this.showItemTip(0);
  }

  @ccg("pages.page.costs.lock_item")
  onItemTip2Click() {
    this.showItemTip(1);
  }

  private showItemTip(index: number) {
    const { itemId, node } = this.costs[index];
    GF.showItemTips(itemId, node);
  }

  /** Leads to the card that enables auto-sign. The card may have expired while the page was open. */
  private offerAutoSign() {
    if (!getFeature("GameDataWelfares").isCanOpenPrivilegeCard()) return;
    const jumpData = { pIdx: WelfaresWindowPageIdx.PrivilegeCard, extra: { jumpData: { pIdx: 0 } } };
    openWindow("welfares_main_window", { jumpData });
  }
}
