import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { I18N } from "#scripts/client_core/texts/i18n";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FARMTYPE } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { drawAvatar } from "../territory_avatars";
import { decodeMember, getOwnId } from "../territory_lands";
import type { Crop, Farm } from "./farm_events";
import { FarmGiftFlight } from "./farm_gift_flight";
import { FarmPraise } from "./farm_praise";
import { toRewards } from "./farm_rewards";
import { getSpinsLeft } from "./farm_spins_left";
import { FarmWheelDisc } from "./farm_wheel_disc";
import { decodeFarm, GameDataFarm } from "./gamedata_farm";
import { showHarvestRewards, TerritoryFarmWheelRewardItem } from "./territory_farm_wheel_reward_item";
import "./territory_farm_reward_show_window";
import "./territory_farm_seed_tip";

/** Key in the device's storage. "1" shows the result of a spin without the animation. */
const SKIP_ANIMATION_KEY = "LOCAL_TERRITORY_FARM_ANI";

interface Opening {
  cropInfo: Crop;
  isOther: boolean;
  /** Snapshot of the farm's owner, a `GameDomainMember`. */
  selfInfo: SentSnapshot;
}

/** A farm's animal and its wheel of fortune. Every spin makes the animal grow. */
@component("territory_farm_wheel_window")
export class TerritoryFarmWheelWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_wheel_window";
  static override readonly values = ["reward_item"];

  reward_item: Prefab;
  override displayType = DisplayType.FullCover;
  override mask = 180;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode", type: FarmWheelDisc }) wheel: FarmWheelDisc;
  @ncg({ path: "windowNode", type: FarmGiftFlight }) flight: FarmGiftFlight;
  @ncg({ path: "windowNode.page_content.history", type: FarmPraise }) praise: FarmPraise;
  @ncg({ path: "windowNode.crop", type: "Skeleton" }) crop: Skeleton;
  @ncg({ path: "windowNode.cropChange", type: "Skeleton" }) cropChange: Skeleton;
  @ncg({ path: "windowNode.progress", type: "ProgressBar" }) progress: ProgressBar;
  @ncg({ path: "windowNode.progress.exp", type: "Label" }) expLabel: Label;
  @ncg("windowNode.progress.gift") markers: Node;
  @ncg("windowNode.progress.head") ownerAvatar: Node;
  @ncg({ path: "windowNode.title", type: "Label" }) nameLabel: Label;
  @ncg("windowNode.bg-005") spinButton: Node;
  @ncg({ path: "windowNode.bg-005.face.cost.wheel_cost_icon", type: "Sprite" }) costIcon: Sprite;
  @ncg({ path: "windowNode.bg-005.face.cost.wheel_cost", type: "Label" }) costLabel: Label;
  @ncg("windowNode.bg-006") harvestButton: Node;
  @ncg({ path: "windowNode.wheel_cnt", type: "Label" }) countLabel: Label;
  @ncg("windowNode.share") shareButton: Node;
  @ncg("windowNode.share_pop") sharePop: Node;
  @ncg({ path: "windowNode.sponsor", type: "Label" }) sponsorLabel: Label;
  @ncg("windowNode.select.select_dot_icon") skipMark: Node;
  private cropInfo: Crop;
  private isOther = false;
  private owner = decodeMember(undefined);
  private canWater = false;
  private isSpinning = false;
  /** Whether a spin was requested and its result hasn't been shown yet. */
  private isShowReward = false;

  override onShow({ cropInfo, isOther, selfInfo }: Opening) {
    this.cropInfo = cropInfo;
    this.isOther = isOther;
    this.owner = decodeMember(selfInfo);
    this.listen();
    GameDataFarm.cropLv = 0;
    GameDataFarm.resetLastAngle = undefined;
    this.showButtons();
    this.redraw();
    this.wheel.build(GameDataFarm.creatWheel(cropInfo.CropId));
    this.createMarkers();
    this.skipMark.active = this.isAnimationSkipped;
  }

  /** Called once there is an animal, because farm updates may arrive while the window is being built. */
  private listen() {
    Notifier.listen(GameEventType.FARM_WATERING_REWARD, this.onGift, this);
    Notifier.listen(GameEventType.FARM_CROP_UPDATE, this.onFarm, this);
    Notifier.listen(GameEventType.FARM_VIEW_REFRESH, this.redraw, this);
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.showSpins, this);
    // Update the number of spins, because the daily reset brings new ones.
    Notifier.listen(GameEventType.TIME_HOURLY, this.showSpins, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.refreshCrop, this);
    Notifier.listen(GameEventType.TERRITORY_RED_UPDATE, this.onTerritoryUpdate, this);
  }

  /** Reloads the animal after another player was active on the farm, because they may have spun the wheel. */
  private onTerritoryUpdate(kinds: readonly number[] = []) {
    if (!this.isOther && kinds.includes(DomainDataUpdateType.FarmCrop)) void this.refreshCrop();
  }

  // Click handlers

  @ccg("windowNode.bg-005")
  async onClickSpin() {
    if (this.isShowReward) return;
    if (!this.canWater) return GF.showTip("i18n_12373");
    this.isShowReward = true;
    const { CropUid, CropId } = this.cropInfo;
    const owner = this.owner.PlayerUid;
    const response = await GameDataFarm.watering(owner, CropUid, GameDataFarm.farmTypeCheck(owner), CropId);
    if (!this.isShow) {
      if (response) showSpinRewards();
      return;
    }
    if (response) return this.spin();
    this.isShowReward = false;
    void this.refreshCrop();
  }

  @ccg("windowNode.bg-006")
  async onClickHarvest() {
    if (this.isOther) return GF.showTip("i18n_12471");
    if (this.isSpinning || !(await GameDataFarm.harvest(this.cropInfo.CropUid))) return;
    Notifier.trigger(GameEventType.FARM_VIEW_REFRESH, "harvest");
    showHarvestRewards();
  }

  @ccg("windowNode.share")
  onClickShare() {
    const { CropId } = this.cropInfo;
    openWindow("territory_farm_share_window", { cropId: CropId, level: this.levelRow?.level ?? 1 });
  }

  @ccg("windowNode.select")
  onClickSkip() {
    if (this.isSpinning) return;
    core.Storage.setItem(SKIP_ANIMATION_KEY, this.isAnimationSkipped ? "0" : "1");
    this.skipMark.active = this.isAnimationSkipped;
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  // The wheel

  private get isAnimationSkipped() {
    return Number.parseInt(String(core.Storage.getItem(SKIP_ANIMATION_KEY, 0)), 10) > 0;
  }

  private spin() {
    const { EndAngle, WheelObj } = GameDataFarm;
    // Show the rewards even if this wheel doesn't have the sector.
    if (EndAngle === undefined || !WheelObj) return this.showResult(false);
    if (this.isAnimationSkipped) {
      this.wheel.jumpTo(WheelObj);
      return this.showResult(true);
    }
    this.isSpinning = true;
    this.wheel.spin(EndAngle, () => this.isSpinning && this.showResult(true));
  }

  private showResult(isOnWheel: boolean) {
    this.isSpinning = false;
    this.isShowReward = false;
    this.wheel.highlightSector(isOnWheel ? GameDataFarm.WheelObj : undefined);
    showSpinRewards();
  }

  /** Shows the result immediately if the player leaves while the wheel is spinning. */
  override onClose() {
    if (this.isSpinning) this.showResult(true);
  }

  // The animal

  private get levelRow() {
    const { CropId, Exp } = this.cropInfo;
    return ConfigLoad.FarmGrowConfigData.getLevelCfgByFruitIDAndExp(CropId, Exp);
  }

  private onFarm({ Crops }: Farm) {
    const crop = Crops.get(this.cropInfo.CropUid);
    if (!crop) return;
    this.cropInfo = crop;
    this.showButtons();
  }

  /**
   * Reloads the animal. Its owner may have harvested it, or a spin or harvest may have counted although its
   * response was lost.
   */
  private async refreshCrop() {
    const { PlayerUid } = this.owner;
    const farm = await (this.isOther
      ? GameDataFarm.getOtherWheelInfo(PlayerUid)
      : GameDataFarm.getSelfWheelInfo());
    if (!farm || !this.isAlive) return;
    if (!decodeFarm(farm.FarmData).Crops.get(this.cropInfo.CropUid)) this.close();
    // The result of the player's own spin is only shown when the wheel stops.
    else if (!this.isShowReward) Notifier.trigger(GameEventType.FARM_VIEW_REFRESH);
  }

  private showButtons() {
    const isRipe = Boolean(this.levelRow?.ripe);
    this.harvestButton.active = isRipe;
    this.spinButton.active = !isRipe;
    this.shareButton.active = !isRipe && !this.isOther;
  }

  private redraw() {
    const { cropInfo, owner } = this;
    const { CropId, Exp, PlayerWateringRecords } = cropInfo;
    this.showAnimal();
    this.expLabel.text = Exp;
    this.progress.progress = Exp / (ConfigLoad.FarmGrowConfigData.getExperienceByFruitID(CropId) ?? Exp);
    const { turnCost = "", name = "" } = ConfigLoad.FarmSpclCropConfigData.getOne(CropId) ?? {};
    const [cost] = parseItems(turnCost);
    if (cost) GF.setTexture(this.costIcon, GF.getLocalItemPath(cost.itemId));
    this.costLabel.text = cost?.count ?? 0;
    this.showSpins();
    this.praise.show(GameDataFarm.getWaterRecords(PlayerWateringRecords, getOwnId()).waterRecords);
    this.sponsorLabel.text = `i18n_12367：${GameDataFarm.sponsorRecord(PlayerWateringRecords, getOwnId())}`;
    drawAvatar(this.ownerAvatar, owner, { scale: 0.7 });
    this.nameLabel.notI18n$ = true;
    this.nameLabel.text = getNameForSentence(owner.Name) + I18N.getCfgString(`i18n_12470${name}`);
  }

  private showAnimal() {
    const { fruitID = 0, level = 0 } = this.levelRow ?? {};
    const hasGrown = level !== GameDataFarm.cropLv;
    if (!hasGrown && this.crop.path) return;
    GameDataFarm.cropLv = level;
    if (hasGrown) this.sparkle();
    GF.setSpine(this.crop, GameDataFarm.getCropSpine(fruitID, level), (_error, _figure, isWanted) => {
      if (isWanted && this.isAlive) this.crop.play("stand", { loop: true });
    });
  }

  private sparkle() {
    const { cropChange } = this;
    cropChange.node.active = true;
    cropChange.play("animation").onComplete = () => {
      cropChange.node.active = false;
    };
  }

  private showSpins() {
    const { left, maxSpins } = getSpinsLeft(this.cropInfo, this.owner.PlayerUid);
    this.canWater = left > 0;
    const isOwn = GameDataFarm.farmTypeCheck(this.owner.PlayerUid) === FARMTYPE.Self;
    this.sharePop.active = left === 0 && isOwn && this.shareButton.active;
    this.countLabel.text = `i18n_12483：${left}/${maxSpins}`;
  }

  // Rewards by growth stage

  private createMarkers() {
    this.markers.destroyAllChildren();
    const { CropId } = this.cropInfo;
    for (const [index, entry] of GameDataFarm.getWheelRewards(CropId).entries()) {
      const node = this.markers.addChild(GF.instantiate(this.reward_item));
      node.name = this.getMarkerName(index);
      node.setPosition(0, this.progress.node.width * entry.progress);
      node.getComponent(TerritoryFarmWheelRewardItem)?.initData(entry, this.cropInfo, this.isOther);
    }
  }

  private getMarkerName(index: number) {
    return `${this.cropInfo.CropUid}gift${index + 1}`;
  }

  private onGift({ item, stage }: { item: number; stage: number }) {
    const marker = this.markers.getChildByName(this.getMarkerName(stage - 2));
    if (marker) this.flight.fly(item, stage, marker, this.ownerAvatar);
  }
}

const showSpinRewards = () =>
  openWindow("territory_farm_reward_show_window", {
    rewards: toRewards(GameDataFarm.Rewards),
    callback: () => Notifier.trigger(GameEventType.FARM_VIEW_REFRESH, "water"),
  });
