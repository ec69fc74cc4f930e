import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { screenReveal } from "#engine/screen_reveal";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import {
  ErrandState,
  FarmSetting,
  getTheftDuration,
  PLOT_IDS,
  SPECIAL_PLOT_ID,
} from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { TerritoryManager } from "../gamedata_territory";
import { decodeMember, type OtherLand, type OwnLand } from "../territory_lands";
import type { Crop, Farm } from "./farm_events";
import { FarmHelpers } from "./farm_helpers";
import { FarmThieves } from "./farm_thieves";
import { decodeFarm, GameDataFarm, type Plot, type SpecialLand } from "./gamedata_farm";
import { TerritoryFarmCropsLandItem } from "./territory_farm_crops_land_item";
import { TerritoryFarmItem } from "./territory_farm_item";
import { TerritoryFarmLandItem } from "./territory_farm_land_item";

type Land = OwnLand & OtherLand;

/** The farm of the shown camp: animal, plots, helpers, thieves, and the player's own tasks on farms. */
@component("territory_farm_section")
export class TerritoryFarmSection extends BaseComponent {
  @ncg("farm") landHolder: Node;
  @ncg({ list: "farm_plant.plant[1-4]" }) plotHolders: Node[];
  @ncg("farm_plant") plotArea: Node;
  /** The countdowns of all plots, in front of the crops: ripe corn reaches up to the plot behind it. */
  @ncg("farm_plant.clocks") clocks: Node;
  @ncg("func_bgs.farm") landBackground: Node;
  @ncg("func_lock.farm") landLock: Node;
  @ncg("func_bgs.farm_plant") plotBackground: Node;
  @ncg("func_lock.farm_plant") plotLock: Node;
  @ncg("farm_title") title: Node;
  @ncg({ path: ":pro", type: "ProgressBar" }) levelBar: ProgressBar;
  @ncg({ path: ":pro.icon.lv:lab", type: "Label" }) levelLabel: Label;
  @ncg({ path: ":pro.exp:lab", type: "Label" }) experienceLabel: Label;
  @ncg("state_layout.farm_view") errands: Node;
  @ncg("farm_state") errandTemplate: Node;
  private landItem: Prefab | undefined = undefined;
  private cropsLandItem: Prefab | undefined = undefined;
  private thieves: FarmThieves;
  private helpers: FarmHelpers;
  private land: Land | undefined = undefined;
  private isOther = false;
  private owner = decodeMember(undefined);
  private plots: readonly Plot[] = [];

  override onLoad() {
    super.onLoad();
    this.thieves = GF.addScriptComponent(this.node, FarmThieves);
    this.helpers = GF.addScriptComponent(this.node, FarmHelpers);
    this.load(TerritoryFarmLandItem, (prefab) => {
      this.landItem = prefab;
    });
    this.load(TerritoryFarmCropsLandItem, (prefab) => {
      this.cropsLandItem = prefab;
    });
    Notifier.listen(GameEventType.FARM_CROP_SPINE_UPDATE, this.updateFarmLandsSpane, this);
    Notifier.listen(GameEventType.FARM_HELP_STEAL_UPDATE, this.initFarmInfo, this);
    Notifier.listen(GameEventType.FARM_CROP_LAND_UPDATE, this.onFarm, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.updateFarmLevel, this);
    Notifier.listen(GameEventType.TERRITORY_RED_UPDATE, this.onFarmUpdate, this);
  }

  /** Sets the shared `isOther` again, because the player may have returned from a visit to another camp. */
  override onEnable() {
    super.onEnable();
    if (this.land) GameDataFarm.isOther = this.isOther;
  }

  initFarmLand(land: Land, isOther: boolean) {
    this.land = land;
    this.isOther = isOther;
    this.owner = decodeMember(land.Self);
    const farm = decodeFarm(land.FarmData);
    GameDataFarm.isOther = isOther;
    GameDataFarm.selfFarmInfo = isOther ? decodeFarm(land.SelfFarmData) : farm;
    const { landList, cropLandList } = GameDataFarm.getLandList(farm.Crops);
    this.plots = cropLandList;
    this.createPlots(landList[0]);
    this.updateFarmLevel();
    this.claimFinishedErrands();
    this.updateFarmLandsSpane();
    this.thieves.initThief(this.plots);
    this.showOpenParts();
  }

  /** Shows how long the player is still helping or stealing on farms, no matter which camp is shown. */
  initFarmInfo() {
    if (!this.isAlive) return;
    this.errands.active = GameDataFarm.isFarmOpen;
    const { HelpCrop, StealCrop } = GameDataFarm.selfFarmInfo ?? {};
    const event =
      HelpCrop?.HelpState === ErrandState.UnderWay && GameDataFarm.getEventInfo(HelpCrop.HelpEventId);
    const help = this.showErrand(0, Boolean(event));
    if (HelpCrop && event) help?.initEvent(event, HelpCrop.HelpStartTime, HelpCrop.MasterId);
    const isStealing = StealCrop?.StealState === ErrandState.UnderWay && StealCrop.StealStartTime > 0;
    const theft = this.showErrand(1, isStealing);
    if (!StealCrop || !isStealing) return;
    const durationMs = getTheftDuration(ConfigLoad.FarmStealTimeConfigData, StealCrop.StealCount);
    theft?.initSteal(StealCrop.StealStartTime + durationMs, StealCrop.MasterId);
  }

  @ccg(
    PLOT_IDS.flatMap((plot) =>
      [`thief_${plot + 1}`, `farmer${plot + 1}:ske`].map((name) => ({
        node: `farm_plant.${name}`,
        customEventData: plot,
      })),
    ),
  )
  onClickWorker(_event: unknown, plot: number) {
    const crop = this.plots[plot]?.cropInfo;
    if (crop) GameDataFarm.requestOneCropInfo(crop.CropUid, this.isOther, this.owner, plot);
  }

  @ccg([
    { node: "func_lock.farm.lock:but", customEventData: SystemTargetType.LandFarm },
    { node: "func_lock.farm_plant.lock:but", customEventData: SystemTargetType.LandFarmCrop },
  ])
  onClickLock(_event: unknown, part: string) {
    if (!this.isOther) GF.showTip(SystemLock.getDesc(part));
  }

  // The farm

  private load({ resPath }: { resPath: string }, keep: (prefab: Prefab) => void) {
    AssetsLoader.loadPrefab(resPath, (_error, prefab) => {
      if (!prefab || !this.isAlive) return;
      AssetsLoader.retainAssetRef(prefab);
      keep(prefab);
      // Draw the farm now if it was requested before its prefabs had loaded.
      if (this.land && this.landItem && this.cropsLandItem) this.initFarmLand(this.land, this.isOther);
    });
  }

  private createPlots(special: SpecialLand) {
    const { landItem, cropsLandItem, isOther, owner } = this;
    for (const holder of [this.landHolder, ...this.plotHolders, this.clocks]) holder.destroyAllChildren();
    if (!landItem || !cropsLandItem) return;
    const land = this.landHolder.addChild(GF.instantiate(landItem));
    screenReveal.hidePartUntilLoaded(land);
    land.getComponent(TerritoryFarmLandItem)?.initData(special, SPECIAL_PLOT_ID, isOther, this.land?.Self);
    for (const [plot, holder] of this.plotHolders.entries()) {
      const node = holder.addChild(GF.instantiate(cropsLandItem));
      screenReveal.hidePartUntilLoaded(node);
      const item = node.getComponent(TerritoryFarmCropsLandItem);
      item?.initData(this.plots[plot], plot, isOther, owner);
      item?.clock.moveToParent(this.clocks);
    }
  }

  private showOpenParts() {
    const { isOther, owner } = this;
    const isOpen = (part: TerritorySubFuncType) =>
      TerritoryManager.isSubFuncUnlock(part, !isOther, owner.PlayerUid);
    const hasLand = isOpen(TerritorySubFuncType.Farm);
    const hasPlots = isOpen(TerritorySubFuncType.FramCrop);
    this.landHolder.active = this.landBackground.active = hasLand;
    this.landLock.active = !hasLand;
    this.plotArea.active = this.plotBackground.active = hasPlots;
    this.plotLock.active = !hasPlots;
    this.levelBar.node.active = hasPlots && !isOther;
    this.title.active = false;
  }

  private updateFarmLevel(change?: { itemId: number }) {
    if (change && change.itemId !== ConfigLoad.GlobalConfigData.getInt(FarmSetting.ExperienceItem)) return;
    const { curLv, curExp, curNeedExp } = GameDataFarm.getFarmLevel();
    this.levelBar.progress = curExp / curNeedExp;
    this.levelLabel.text = curLv;
    this.experienceLabel.text = `${curExp}/${curNeedExp}`;
  }

  private onFarm({ PlayerId, Crops }: Farm) {
    // Ignore other farms. During a visit, the player's own camp below the visited one receives this event,
    // too.
    if (PlayerId !== this.owner.PlayerUid) return;
    this.plots = GameDataFarm.getLandList(Crops).cropLandList;
    this.thieves.updatePlots(this.plots);
  }

  /** Shows the helpers at one plot, or at all of them. */
  private updateFarmLandsSpane(changedPlot?: { landPos: number; cropInfo?: Crop; playerId: number }) {
    if (!changedPlot)
      for (const [plot, { cropInfo }] of this.plots.entries()) this.helpers.updateFarmer(plot, cropInfo);
    else if (changedPlot.playerId === this.owner.PlayerUid)
      this.helpers.updateFarmer(changedPlot.landPos, changedPlot.cropInfo);
  }

  // The player's tasks

  private showErrand(index: number, isShown: boolean) {
    const holder = this.errands.children[index];
    const [existing] = holder.children;
    if (existing) existing.active = isShown;
    if (!isShown) return undefined;
    const node = existing ?? holder.addChild(GF.instantiate(this.errandTemplate));
    node.active = true;
    node.setPosition(0, 0);
    return GF.addScriptComponent<TerritoryFarmItem>(node, TerritoryFarmItem);
  }

  private onFarmUpdate(kinds?: number[]) {
    if (this.isOther || !kinds) return;
    this.queueClaims({
      steal: kinds.includes(DomainDataUpdateType.FarmSteal),
      help: kinds.includes(DomainDataUpdateType.FarmEventTake),
    });
  }

  private claimFinishedErrands() {
    const { HelpCrop, StealCrop } = GameDataFarm.selfFarmInfo ?? {};
    this.queueClaims({
      help: HelpCrop?.HelpState === ErrandState.Done,
      steal: StealCrop?.StealState === ErrandState.Done,
    });
  }

  /** Runs the claims in the given order, one window after the other. */
  private queueClaims(done: { help: boolean; steal: boolean }) {
    const { rewardQueue } = GameDataFarm;
    const claims = { help: GameDataFarm.requestHelpRewards, steal: GameDataFarm.requestStealRewards };
    for (const [errand, isDone] of Object.entries(done)) {
      const claim = claims[errand as keyof typeof claims];
      if (isDone && !rewardQueue.includes(claim)) rewardQueue.push(claim);
    }
    GameDataFarm.checkCanReward();
  }
}
