import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { reportLostFight } from "#scripts/commons/rewards/lost_results";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { getBBQFightType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { decodeFarm, GameDataFarm } from "./farm/gamedata_farm";
import { TerritoryManager } from "./gamedata_territory";
import { type LandFight, OUTDATED_LAND_CODES } from "./territory_const";
import { getBusyGloops, getInitialLineup, SLOT_COUNT, toggleGloop } from "./territory_lineup_draft";
import { TerritoryLineupItem } from "./territory_lineup_item";
import { showFight } from "./territory_replay";
import "./territory_lineup_cell";

const ITEMS_PER_ROW = 3;
/** Seconds after which the window can be closed without a response. */
const CLOSE_AFTER_SECONDS = 5;
/** `Type` of the parameter for an opponent's farm line-up. */
const FARM_LINEUP_TYPE = 4;

type FightName =
  | "DomainConquer"
  | "DomainConquerMaster"
  | "DomainRevolt"
  | "DomainHelpRelease"
  | "DomainBBQOccupy"
  | "DomainFarmCropHelpSteal"
  | "DomainFarmCropTake";
type FightResponse = ResponseFields<(typeof ClientProtocols)[FightName]>;
type EnergyResponse = ResponseFields<typeof ClientProtocols.DomainCheckPh>;

/** The opponent's gloops or their outfits, by slot. */
type BySlot = { values(): Iterable<number> };

/** The fight that the line-up is for. Without it, the window only saves the camp's defenders. */
export interface TerritoryLineupParam {
  fight: LandFight;
  /** Kind of fight. Each kind has a saved line-up of its own. */
  selectedFightType: number;
  /** Message that starts the fight. */
  protoId: (typeof ClientProtocols)[FightName];
  obj: object;
  /** ID of the opponent; 0 for none. */
  aimID: number;
  aimFp: number;
  assistCount?: number;
  bbqType?: number;
  gloopInfo?: BySlot;
  wingGroupIds?: BySlot;
  fashionIds?: BySlot;
  seniorWingIds?: BySlot;
  Type?: number;
  /** Figure of the crop that the fight is about, as "skeleton:growth stage". */
  cropSpinePath?: string;
}

const VIEW_PATHS = ["self_view", "other_view"].map((view) => `layout.${view}`);
const getSlotPaths = (view: string) => [`${view}.f_main[1-3]`, `${view}.f_aid[1-3]`];

/**
 * Lets the player choose the gloops for a territory fight, next to those of the opponent, or for the defense
 * of the player's own camp.
 */
@component("territory_lineup_window")
export class TerritoryLineupWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_lineup_window";

  override displayType = DisplayType.FullCover;
  override animType = AnimationType.None;

  @ncg({ list: getSlotPaths(VIEW_PATHS[0])[0] }) ownMain: Node[];
  @ncg({ list: getSlotPaths(VIEW_PATHS[0])[1] }) ownAid: Node[];
  @ncg({ list: getSlotPaths(VIEW_PATHS[1])[0] }) otherMain: Node[];
  @ncg({ list: getSlotPaths(VIEW_PATHS[1])[1] }) otherAid: Node[];
  @ncg(VIEW_PATHS[1]) otherView: Node;
  @ncg({ list: "layout.self_view.lin_bbq[1-3]" }) barbecueImages: Node[];
  @ncg({ path: "layout.self_view.lin_farm:ske", type: "Skeleton" }) crop: Skeleton;
  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "vs_bg.self_fp:lab", type: "Label" }) ownPowerLabel: Label;
  @ncg({ path: "vs_bg.other_fp:lab", type: "Label" }) otherPowerLabel: Label;
  @ncg({ path: "bottom_bg.btn_fight.layout.btn_name:lab", type: "Label" }) fightLabel: Label;
  @ncg("bottom_bg.btn_fight.layout.bg") cost: Node;
  @ncg({ path: "bottom_bg.btn_fight.layout.bg.cost_num:lab", type: "Label" }) costLabel: Label;
  private param: TerritoryLineupParam | undefined = undefined;
  private busyGloops: number[] = [];
  private isFighting = false;

  override onShow(param?: TerritoryLineupParam) {
    this.param = param;
    this.isFighting = false;
    this.busyGloops = getBusyGloops(this.fightKind);
    TerritoryManager.selectList = getInitialLineup(this.fightKind, this.busyGloops, this.maxHelpers);
    this.fightLabel.text = param ? "i18n_452" : "i18n_1003";
    // Stealing a crop costs no energy.
    this.cost.active = param !== undefined && param.protoId !== ClientProtocols.DomainFarmCropTake;
    const rules =
      this.fightKind === AppConst.DomainFight
        ? ConfigLoad.LandVassalConfigData
        : ConfigLoad.LandMeatConfigData;
    this.costLabel.text = `${rules.getOne(1)?.energyCost ?? 0}`;
    this.ownPowerLabel.text = Util.formatNumber(GameDataPlayer.getFP());
    this.otherPowerLabel.text = Util.formatNumber(param?.aimFp ?? 0);
    this.showPrize();
    this.showOwnSide();
    this.showOpponent();
  }

  @ccg("bottom_bg.btn_fight")
  async onClickFight() {
    if (this.isFighting || FightManager.isLoading) return GF.showTip("i18n_1005");
    const { selectList } = TerritoryManager;
    if (selectList.length === 0) return GF.showTip("i18n_1006");
    // Let players leave immediately if they only save the defenders.
    this.isFighting = this.param !== undefined;
    this.scheduleOnce(this.unlockButtons, CLOSE_AFTER_SECONDS);
    // Start only one fight at a time, however late the responses are. If this only saves defenders, further
    // taps are ignored only while the line-up is the same, so that a changed one is saved, too.
    await runExclusively(this.param ? "territory fight" : `defenders ${selectList}`, async () => {
      // Request the energy before the fight, without waiting for it. If the fight's response is lost, the
      // energy shows later whether the fight has counted.
      const energy = this.param?.aimID ? sendRequest("DomainCheckPh") : undefined;
      const { Code } = await sendRequest("SetBattleLineup", {
        Type: this.fightKind,
        BlopIds: selectList.join(),
      });
      if (Code) return;
      if (this.param) await this.fight(this.param, energy);
      else GF.showTip("i18n_1007");
    });
    this.unschedule(this.unlockButtons);
    this.unlockButtons();
  }

  @ccg("bottom_bg.btn_close")
  onClickClose() {
    if (this.isFighting) GF.showTip("i18n_1005");
    else this.close();
  }

  private unlockButtons() {
    this.isFighting = false;
  }

  private get fightKind() {
    return this.param?.selectedFightType ?? AppConst.DomainFight;
  }

  private get isAboutCrop() {
    return Boolean(this.param?.cropSpinePath);
  }

  private get maxHelpers() {
    return this.param?.assistCount || TerritoryManager.assistCount;
  }

  private async fight(
    { fight, selectedFightType, protoId, obj }: TerritoryLineupParam,
    energy?: Promise<EnergyResponse>,
  ) {
    const response: FightResponse = await sendRequest(protoId.className, obj);
    if (energy && Number(response.Code) < 0) void checkLostFight(energy);
    const isWon = !response.Code;
    if (response.FightInfo) {
      const RescueReward = isWon ? response.Rewards : undefined;
      showFight({ ...fight, fightWin: isWon, RescueReward }, response);
    }
    if (isWon) {
      Notifier.trigger(GameEventType.TERRITORY_FIGHT_WIN, selectedFightType);
      this.onWon(response);
    }
    if (OUTDATED_LAND_CODES.includes(response.Code)) {
      Notifier.trigger(GameEventType.TERRITORY_INFO_NEED_UPDATE);
      this.close();
    }
    Notifier.trigger(GameEventType.TERRITORY_PH_UPDATE);
  }

  private onWon({ FarmData, FightInfo }: FightResponse) {
    if (this.isAboutCrop && FarmData) {
      GameDataFarm.selfFarmInfo = decodeFarm(FarmData);
      Notifier.trigger(GameEventType.FARM_HELP_STEAL_UPDATE);
    }
    if (FightInfo) return;
    GF.showTip("i18n_1008");
    this.close();
  }

  // Drawing

  /**
   * Shows the barbecue or the crop that the fight is about. If it is about neither, shows the largest
   * barbecue.
   */
  private showPrize() {
    const { bbqType = 3, cropSpinePath = "" } = this.param ?? {};
    for (const [slot, image] of this.barbecueImages.entries())
      image.active = !this.isAboutCrop && slot + 1 === bbqType;
    this.crop.node.active = this.isAboutCrop;
    const [figure, stage] = cropSpinePath.split(":");
    if (figure)
      GF.setSpine(this.crop, `animation/farm/${figure}`, (_error, _data, isWanted) => {
        if (isWanted) this.crop.play(`stand_${stage}`, { loop: true });
      });
  }

  private showOwnSide() {
    const candidates = GameDataRole.getOwnRoles().filter((id) => !this.busyGloops.includes(id));
    const entries = candidates.map((ID) => ({ ID, clickcb: this.onPick }));
    this.list.createCellListByData(GF.getTableViewList(entries, ITEMS_PER_ROW));
    for (const [slot, node] of [...this.ownMain, ...this.ownAid].entries())
      getSlotItem(node).updateView(slot, TerritoryManager.selectList, false, this.isOpen(slot));
  }

  private async showOpponent() {
    const { param } = this;
    this.otherView.active = Boolean(param?.aimID);
    if (!param?.aimID) return;
    const { gloopInfo, wingGroupIds, fashionIds, seniorWingIds } = param;
    this.drawOpponent(gloopInfo, wingGroupIds, fashionIds, seniorWingIds);
    if (gloopInfo) return;
    const { Type = 0, aimID: PlayerUid } = param;
    const defaultType = Type === FARM_LINEUP_TYPE ? AppConst.FarmStealType : AppConst.DomainFight;
    const lineup = await sendRequestWithRetry("GetBattleLineup", {
      PlayerUid,
      Type: Type > 0 && Type < FARM_LINEUP_TYPE ? getBBQFightType(Type) : defaultType,
    });
    if (lineup.Code || !this.isAlive || this.param !== param) return;
    const { GloopIds, WingGroupIds, FashionIds, SeniorWingIds } = lineup;
    this.drawOpponent(GloopIds, WingGroupIds, FashionIds, SeniorWingIds);
  }

  private drawOpponent(...lists: (BySlot | undefined)[]) {
    const [gloops, wings, fashions, seniorWings] = lists.map((list) => [...(list?.values() ?? [])]);
    for (const [slot, node] of [...this.otherMain, ...this.otherAid].entries()) {
      const appearance = [wings[slot], fashions[slot], seniorWings[slot]] as const;
      getSlotItem(node).updateView(slot, gloops, true, this.isOpen(slot), ...appearance);
    }
  }

  private isOpen(slot: number) {
    return (
      slot < FIGHTER_COUNT || slot - FIGHTER_COUNT < Math.min(this.maxHelpers, SLOT_COUNT - FIGHTER_COUNT)
    );
  }

  private onPick = (gloopId: number) => {
    const { selectList } = TerritoryManager;
    const refusal = toggleGloop(selectList, gloopId, this.maxHelpers);
    if (refusal) GF.showTip(refusal);
    else Notifier.trigger(GameEventType.TERRITORY_SElECT_HERO_UPDATE, selectList);
  };
}

/**
 * Tells the player that a fight has counted although its response was lost. Only the energy spent shows that.
 */
async function checkLostFight(energy: Promise<EnergyResponse>) {
  const { ph: before = 0 } = await energy;
  const response = await sendRequestWithRetry("DomainCheckPh");
  if (Number(response.ph) < before) reportLostFight();
}

/** Returns the item in a slot. The prefab already contains one in each slot. */
function getSlotItem(slot: Node) {
  const [node] = slot.children;
  return node.getComponent(TerritoryLineupItem) ?? GF.addScriptComponent(node, TerritoryLineupItem);
}
