import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import { type Label, textStyle } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { mayAffectItem } from "#scripts/global/items/item_change";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import {
  type Dungeon,
  DungeonIdToAdId,
  type DungeonListData,
  EnterDungeonWarCostType,
} from "./dungeon_list_data";
import { type Sweep, toDungeonRewards } from "./dungeon_rewards";

export interface DungeonDetail {
  id: number;
  selectedLv?: number | null;
}

const DIMMED_OPACITY = 127;
/** Background image and text outline of the selected level. */
const LEVEL_PLATES = {
  normal: { picture: "bg1", outline: "#6f583f" },
  highest: { picture: "bg2", outline: "#AA6C00" },
} as const;
const PRIVILEGE_CARDS_PAGE = { pIdx: 3, extra: { jumpData: { pIdx: 1 } } };

/**
 * Entrance window of a dungeon: its name and levels, and buttons to enter by ticket or ad, or to sweep it (to
 * get the rewards of a won level again without a fight).
 */
export abstract class DungeonEntrance extends BaseWindow {
  override mask = 204;
  override animType = AnimationType.Scale;
  override coverFight = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.t_content.name:lab") nameLabel: Label;
  @ncg("windowNode.t_content.cornerIcon1:spr") cornerIcon: Sprite;
  @ncg("windowNode.t_content.cornerIcon2:spr") dungeonIcon: Sprite;
  @ncg("windowNode.c_content.lv_node.state_bg:spr") lvPlate: Sprite;
  @ncg("windowNode.c_content.lv_node.lv:lab") levelLabel: Label;
  @ncg({ path: "windowNode.c_content.lv_node.des", type: "Label" }) stageLabel: Label;
  @ncg("windowNode.c_content.lv_node.btn_left:spr") leftButton: Sprite;
  @ncg("windowNode.c_content.lv_node.btn_right:spr") rightButton: Sprite;
  @ncg("windowNode.c_content.progress.cost_icon:spr") costIcon: Sprite;
  @ncg("windowNode.c_content.progress.count:lab") costCountLabel: Label;
  @ncg("windowNode.b_content.Layout.btn_go") goButton: Node;
  @ncg("windowNode.b_content.Layout.btn_vedio") videoButton: Node;
  @ncg("windowNode.b_content.Layout.btn_vedio.face.icon") adMark: Node;
  @ncg("windowNode.b_content.Layout.btn_sweep") sweepButton: Node;
  @ncg({ list: ["plain", "video"].map((mark) => `windowNode.b_content.Layout.btn_sweep.face.${mark}`) })
  sweepMarks: Node[];
  protected id = 0;
  protected lv = 1;
  protected selectedLv = 1;
  /** Window that shows the rewards of a sweep. */
  protected resultWindow: "dungeon_result_window" | "dungeon_result_window2" = "dungeon_result_window";
  /** Whether the tip about a failed ad may appear on top of another tip. */
  protected canStackTips = false;
  private info: Dungeon | undefined = undefined;
  private type = EnterDungeonWarCostType.Forbid;
  private _ticketId = 0;

  protected get config(): DungeonListData {
    return ConfigLoad.DungeonListData;
  }

  protected get sweptLevel() {
    return this.selectedLv;
  }

  /**
   * The button that enters the dungeon. The ad button takes its place if the player has no ticket, but can
   * still watch an ad.
   */
  protected get enterButton() {
    return this.videoButton.active ? this.videoButton : this.goButton;
  }

  protected abstract showReward(level: number): void;
  /** Enters the dungeon. Called if the player has a ticket or has watched an ad. */
  protected abstract enterWar(): void;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.updateSweep, this);
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.updateBtn, this);
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.updateBtn, this);
  }

  override onShow({ id, selectedLv }: DungeonDetail) {
    const { config } = this;
    this.id = id;
    config.selectedId = id;
    this.lv = config.getDungeonLvById(id) ?? 1;
    const wanted = selectedLv || config.getSelectedLvById(id);
    this.selectedLv = wanted > 0 && wanted <= this.lv ? wanted : this.lv;
    this.info = config.getOne(id);
    this.nameLabel.text = this.info?.ZoneName ?? "";
    GF.setTexture(this.cornerIcon, `${Const.DungeonPath}dungeon_corner_${id}`);
    GF.setTexture(this.dungeonIcon, `${Const.DungeonPath}dungeon_icon_${id}`);
    GF.setTexture(this.costIcon, GF.getLocalItemPath(this.info?.Ticket ?? 0));
    this.enableEntry();
    this.updateLv(this.selectedLv);
    this.updateBtn();
  }

  /**
   * Refreshes the window after a login, because the response to a won fight may have been lost with the
   * connection.
   */
  private onLogin() {
    const { id, selectedLv, lv, config } = this;
    if (id) this.onShow({ id, selectedLv: selectedLv < lv ? selectedLv : config.getDungeonLvById(id) });
  }

  // Level

  protected updateLv(level: number) {
    this.selectedLv = level;
    const { picture, outline } = level === this.lv ? LEVEL_PLATES.highest : LEVEL_PLATES.normal;
    this.levelLabel.text = level;
    GF.setTexture(this.lvPlate, Const.DungeonPath + picture);
    for (const label of [this.levelLabel, this.stageLabel]) label.style = textStyle({ outline }, label.style);
    this.leftButton.node.opacity = level === 1 ? DIMMED_OPACITY : 255;
    this.rightButton.node.opacity = level === this.lv ? DIMMED_OPACITY : 255;
    this.showReward(level);
    this.updateSweep();
  }

  @ccg("windowNode.c_content.lv_node.btn_left:spr")
  onClickBtnLeft() {
    if (this.selectedLv > 1) this.updateLv(this.selectedLv - 1);
  }

  @ccg("windowNode.c_content.lv_node.btn_right:spr")
  onClickBtnRight() {
    if (this.selectedLv < this.lv) this.updateLv(this.selectedLv + 1);
  }

  // Buttons

  private onItemChanged({ itemId }: { itemId: number }) {
    if (this.isShow && this.id && mayAffectItem(itemId, this._ticketId)) this.updateBtn();
  }

  protected updateBtn() {
    if (!this.id) return;
    const { type, ownCount, dayLimit, ticketId } = this.config.getNowCost(this.id);
    this.type = type;
    this._ticketId = ticketId;
    this.costCountLabel.text = `${ownCount}/${dayLimit}`;
    const isAd = type === EnterDungeonWarCostType.Ad;
    this.videoButton.active = isAd;
    this.goButton.active = !isAd;
    GF.setNodeGray(this.goButton, type === EnterDungeonWarCostType.Forbid, true);
    if (isAd) this.adMark.active = !this.config.getSweepCount(this.id).isFree;
    this.updateSweep();
  }

  private updateSweep() {
    if (!this.id) return;
    const [plainMark, videoMark] = this.sweepMarks;
    const isOpen = this.config.isCanSweep(this.id, this.selectedLv);
    const { itemCnt, adCnt, isFree } = this.config.getSweepCount(this.id);
    const isPossible = isOpen && itemCnt + adCnt > 0;
    const needsAd = itemCnt <= 0 && !isFree;
    if (isOpen) this.sweepButton.active = true;
    plainMark.active = isOpen && !(isPossible && needsAd);
    videoMark.active = isPossible && needsAd;
    GF.setNodeGray(this.sweepButton, !isPossible, true);
  }

  // Entering the dungeon

  @ccg("windowNode.b_content.Layout.btn_go")
  onClickBtnGo() {
    if (this.type === EnterDungeonWarCostType.Forbid) GF.showObtainWay(this._ticketId, "i18n_852");
    else this.enterWar();
  }

  @ccg("windowNode.b_content.Layout.btn_vedio")
  async onClickBtnVedio() {
    if (await this.watchAd()) this.enterWar();
  }

  protected setEntryEnabled(isEnabled: boolean) {
    const button = this.goButton.getComponent(Button);
    if (button) button.interactable = isEnabled;
  }

  protected enableEntry() {
    this.setEntryEnabled(true);
  }

  /** Shows an ad. Resolves to true if the player has earned its reward and is still viewing this dungeon. */
  private watchAd() {
    const { id } = this;
    return runExclusively(`dungeon ad ${id}`, async () => {
      try {
        await ButtonEventInterface.btnClickEvent(DungeonIdToAdId[id] ?? 0);
        return this.isShow && this.id === id;
      } catch (reason) {
        showRefusal(reason, this.canStackTips);
        return false;
      }
    });
  }

  // Sweeps

  @ccg("windowNode.b_content.Layout.btn_sweep")
  async onClickBtnSweep() {
    const { id, config } = this;
    if (!config.isCanSweep(id, this.selectedLv)) return this.offerQuickPass();
    const { itemCnt, adCnt, isFree } = config.getSweepCount(id);
    const Level = this.sweptLevel;
    if (itemCnt + adCnt <= 0) return;
    if (isFree || itemCnt > 0) {
      const maxCount = isFree ? itemCnt + adCnt : itemCnt;
      const callback = (sweep: Sweep) => void this.doSendSweepMsg(sweep);
      openWindow("dungeon_sweep_window", { Id: id, config, Level, maxCount, callback });
    } else if (await this.watchAd()) await this.doSendSweepMsg({ Id: id, Level, SweepCount: 1 });
  }

  private offerQuickPass() {
    if (this.config.hasQuickPass() || !getFeature("GameDataWelfares").isCanOpenPrivilegeCard()) return;
    openWindow("welfares_main_window", { jumpData: PRIVILEGE_CARDS_PAGE });
  }

  private async doSendSweepMsg(sweep: Sweep) {
    const response = await sendRequestOnce("DungeonSweep", sweep);
    if (!response || response.Code || !response.Update) return;
    openWindow(this.resultWindow, {
      id: sweep.Id,
      lv: sweep.Level,
      sweepCount: sweep.SweepCount,
      rewards: toDungeonRewards(response.Update),
      isSweep: true,
      closeCallBack() {},
    });
  }

  @ccg("windowNode.t_content.btn_tip")
  onClickBtnTip() {
    if (this.info) GF.showTipWindow(this.info.ZoneName, this.info.ZoneText);
  }

  @ccg("windowNode.b_content.btn_close")
  onClickClose() {
    this.close();
  }
}
