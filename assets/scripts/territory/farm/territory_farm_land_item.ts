import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SeedType } from "#scripts/game_data/rules/farm_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { decodeMember } from "../territory_lands";
import type { Crop, Farm } from "./farm_events";
import { FarmSoil } from "./farm_soil";
import { getSpinsLeft } from "./farm_spins_left";
import { GameDataFarm, type SpecialLand } from "./gamedata_farm";
import { TerritoryFarmLandTip } from "./territory_farm_land_tip";

/** The special plot, where eggs hatch, with its animal. */
@component("territory_farm_land_item")
export class TerritoryFarmLandItem extends FarmSoil {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_land_item";
  static override readonly values = ["landTip"];

  landTip: Prefab;
  @ncg("land") land: Node;
  @ncg({ path: "land.crop", type: "Skeleton" }) crop: Skeleton;
  @ncg({ path: "land.dan", type: "Skeleton" }) dan: Skeleton;
  @ncg({ path: "land.cropChange", type: "Skeleton" }) cropChange: Skeleton;
  @ncg("land.isLock") lock: Node;
  @ncg({ path: "land.soil", type: "Button" }) soil: Button;
  @ncg({ path: "land.t", type: "Button" }) bubbleButton: Button;
  @ncg("land.tip") bubble: Node;
  @ncg({ path: "land.tip.count:lab", type: "Label" }) spinsLabel: Label;
  private data: SpecialLand = {};
  private landPos = 0;
  private isOther = false;
  /** Snapshot of the farm's owner, a `GameDomainMember`. */
  private selfInfo: SentSnapshot = undefined;
  private playerOwner = 0;
  private hasTip = false;

  protected get buttons() {
    return [this.soil, this.bubbleButton];
  }

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FARM_CROP_UPDATE, this.onFarm, this);
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.showSpins, this);
    Notifier.listen(GameEventType.TIME_HOURLY, this.showSpins, this);
    Notifier.listen(GameEventType.FARM_VIEW_REFRESH, this.showSpins, this);
  }

  initData(data: SpecialLand, landPos: number, isOther: boolean, selfInfo: SentSnapshot) {
    this.initParse();
    this.landPos = landPos;
    this.isOther = isOther;
    this.selfInfo = selfInfo;
    this.playerOwner = decodeMember(selfInfo).PlayerUid;
    this.showLand(data.cropInfo);
  }

  @ccg(["land.soil", "land.t"])
  async onClickLand() {
    const { isOther, selfInfo, landPos, playerOwner } = this;
    // The response also updates this plot.
    const response = await (isOther
      ? GameDataFarm.getOtherWheelInfo(playerOwner)
      : GameDataFarm.getSelfWheelInfo());
    if (!response || !this.isAlive) return;
    if (!this.isFarmOpen) return GF.showTip(`${SystemLock.getDesc(SystemTargetType.LandFarm)}i18n_18`);
    const { cropInfo } = this.data;
    if (cropInfo) return openWindow("territory_farm_wheel_window", { cropInfo, isOther, selfInfo });
    if (isOther) return GF.showTip("i18n_12486");
    openWindow("territory_farm_seed_bag_window", { seedType: SeedType.Special, landPos });
  }

  private get isFarmOpen() {
    return this.isOther || SystemLock.isUnlock(SystemTargetType.LandFarm);
  }

  private onFarm({ PlayerId, Crops }: Farm) {
    if (PlayerId !== this.playerOwner) return;
    this.showLand(GameDataFarm.getLandList(Crops).landList[0].cropInfo);
  }

  private showLand(cropInfo: Crop | undefined) {
    this.lock.active = !this.isFarmOpen;
    const before = this.data;
    const growcfg =
      cropInfo && ConfigLoad.FarmGrowConfigData.getLevelCfgByFruitIDAndExp(cropInfo.CropId, cropInfo.Exp);
    this.data = { cropInfo, growcfg };
    this.showSpins();
    const isSame = growcfg !== undefined && growcfg === before.growcfg;
    if (!isSame) this.drawAnimal(before.growcfg !== undefined);
    this.showTip({ isRipe: Boolean(growcfg?.ripe), isOccupied: cropInfo !== undefined });
  }

  private drawAnimal(hasGrown: boolean) {
    const { growcfg } = this.data;
    if (!growcfg) return this.clearSoil();
    const { fruitID, level } = growcfg;
    const figure = GameDataFarm.getCropSpine(fruitID, level) ?? "";
    const seed = GameDataFarm.getSeedConfigById(GameDataFarm.plantSeed);
    if (level === 1 && seed?.type === SeedType.Special && !this.isOther) {
      GameDataFarm.plantSeed = 0;
      return this.sprout(`animation/farm/${seed.fruitRes}`, () => this.showCrop(figure, "stand", true));
    }
    if (hasGrown) this.sparkle();
    this.showCrop(figure, "stand", hasGrown);
  }

  /** Shows the bubble, but only to the owner. */
  private showTip(prompt: { isRipe: boolean; isOccupied: boolean }) {
    if (!this.hasTip && !this.isOther && this.isFarmOpen) {
      this.hasTip = true;
      const node = GF.instantiate(this.landTip);
      this.land.addChild(node);
      GF.addScriptComponent<TerritoryFarmLandTip>(node, TerritoryFarmLandTip).initData(prompt);
    }
    if (!this.isOther) Notifier.trigger(GameEventType.FARM_LAND_TIP_UPDATE, prompt);
  }

  private showSpins() {
    const { cropInfo } = this.data;
    const { left } = cropInfo && this.playerOwner ? getSpinsLeft(cropInfo, this.playerOwner) : { left: 0 };
    this.bubble.active = this.bubbleButton.node.active = left > 0;
    this.spinsLabel.text = left;
  }
}
