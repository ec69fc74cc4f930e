import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { CropEventType, SeedType } from "#scripts/game_data/rules/farm_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import type { Member } from "../territory_lands";
import { type CropEvent, findWantedCare, getCropFigure, getGrowth, getWaitingEvents } from "./crop_state";
import type { Crop, Farm } from "./farm_events";
import { FarmSoil } from "./farm_soil";
import { CropGrowState, GameDataFarm, type Plot } from "./gamedata_farm";
import { TerritoryFarmCropsLandTip } from "./territory_farm_crops_land_tip";

const FIGURE_FOLDER = "animation/farm/";
const SEED_FIGURE_PATH = `${FIGURE_FOLDER}seed`;
/** Scale of a crop at the start of each growth stage. */
const START_SCALE = 0.7;
/** Amount by which the scale grows during a growth stage. */
const SCALE_GROWTH = 0.2;
const FRESH_COLOR = "#ffffff";
const THIRSTY_COLOR = "#e8cf8a";

/** One of the four plots of a farm, with its crop. */
@component("territory_farm_crops_land_item")
export class TerritoryFarmCropsLandItem extends FarmSoil {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_crops_land_item";
  static override readonly values = ["cropLandTip"];

  cropLandTip: Prefab;
  @ncg({ path: "root.crop", type: "Skeleton" }) crop: Skeleton;
  @ncg({ path: "root.dan", type: "Skeleton" }) dan: Skeleton;
  @ncg({ path: "root.cropChange", type: "Skeleton" }) cropChange: Skeleton;
  @ncg({ path: "root.land", type: "Skeleton" }) land: Skeleton;
  @ncg({ path: "root.soil", type: "Button" }) soil: Button;
  @ncg("root.wet") wetSoil: Node;
  @ncg("root.pests") pests: Node;
  @ncg("root.robbed") robbed: Node;
  @ncg("root.clock") clock: Node;
  @ncg({ path: "root.clock.time:lab", type: "Label" }) timeLabel: Label;
  private cropInfo: Crop | undefined = undefined;
  private waitingEvents: CropEvent[] = [];
  private landPos = 0;
  private isOther = false;
  private owner: Member;
  /** Growth stage that was drawn last. */
  private cropState: CropGrowState | undefined = undefined;
  private curEvent = CropEventType.None;

  protected get buttons() {
    return [this.soil];
  }

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FARM_CROP_LAND_UPDATE, this.onFarm, this);
    Notifier.listen(GameEventType.FARM_ONE_CROP_UPDATE, this.onCrop, this);
  }

  initData({ cropInfo }: Plot, landPos: number, isOther: boolean, owner: Member) {
    this.initParse();
    this.landPos = landPos;
    this.isOther = isOther;
    this.owner = owner;
    this.showPlot(cropInfo);
    const node = GF.instantiate(this.cropLandTip);
    this.soil.node.parent?.addChild(node);
    const tip = GF.addScriptComponent<TerritoryFarmCropsLandTip>(node, TerritoryFarmCropsLandTip);
    tip.initData({ ...this.prompt, isOther });
  }

  getLandBtnNode() {
    return this.soil.node;
  }

  @ccg("root.soil")
  onClickSoil() {
    const { cropInfo, isOther, owner, landPos } = this;
    if (cropInfo) return GameDataFarm.requestOneCropInfo(cropInfo.CropUid, isOther, owner, landPos);
    if (isOther) return GF.showTip("i18n_12486");
    GameDataSubscribe.subFarm();
    openWindow("territory_farm_seed_bag_window", { seedType: SeedType.Common, landPos });
  }

  private onFarm({ PlayerId, Crops }: Farm) {
    if (PlayerId !== this.owner?.PlayerUid) return;
    this.showPlot(GameDataFarm.getLandList(Crops).cropLandList[this.landPos].cropInfo);
  }

  private onCrop({ playerId, landPos, cropInfo }: { playerId: number; landPos: number; cropInfo?: Crop }) {
    if (playerId === this.owner?.PlayerUid && landPos === this.landPos) this.showPlot(cropInfo);
  }

  private showPlot(crop: Crop | undefined) {
    if (crop?.CropUid !== this.cropInfo?.CropUid) this.cropState = undefined;
    this.cropInfo = crop;
    this.waitingEvents = crop ? getWaitingEvents(crop) : [];
    this.curEvent = CropEventType.None;
    this.robbed.active = Boolean(crop?.BeStealCropInfo.StealCount);
    if (crop) this.showLandEffect(crop);
    else this.clearSoil();
    this.land.node.active = crop !== undefined;
    this.unschedule(this.tick);
    if (crop) this.setTimer(1, this.tick);
    else this.showCare();
    this.notifyPrompt();
  }

  /** Updates the growth, the needed care and the ripeness, which depend on the time. */
  private tick() {
    const { cropInfo, curEvent } = this;
    if (!cropInfo) return;
    const now = ServerTime.getServerTimeMS();
    const { state, fraction, msLeft } = getGrowth(cropInfo, now);
    const isRipe = state === CropGrowState.GrowFinsh;
    this.crop.node.scale = START_SCALE + SCALE_GROWTH * fraction;
    if (state !== this.cropState) this.drawCrop(cropInfo, state);
    this.clock.active = !isRipe;
    this.timeLabel.text = TimeUtils.getFormatTime(msLeft / 1000);
    this.curEvent = isRipe
      ? CropEventType.Harvest
      : (findWantedCare(this.waitingEvents, now)?.type ?? CropEventType.None);
    this.showCare();
    if (this.curEvent !== curEvent) this.notifyPrompt();
    if (isRipe) this.unschedule(this.tick);
  }

  private drawCrop(crop: Crop, state: CropGrowState) {
    const hasGrown = this.cropState !== undefined;
    this.cropState = state;
    const { path, animation } = getCropFigure(crop, state);
    if (GameDataFarm.plantSeed && GameDataFarm.landPos === this.landPos && !this.isOther) {
      GameDataFarm.landPos = -1;
      GameDataFarm.plantSeed = 0;
      return this.sprout(SEED_FIGURE_PATH, () => this.showCrop(path, animation, true));
    }
    if (hasGrown) this.sparkle();
    this.showCrop(path, animation, hasGrown);
  }

  private showLandEffect({ CropId }: Crop) {
    const effect = GameDataFarm.getCropInfo(CropId)?.landEffect;
    if (!effect) {
      this.land.path = "";
      return;
    }
    GF.setSpine(this.land, FIGURE_FOLDER + effect, (_error, _figure, isWanted) => {
      if (isWanted) this.land.play("animation", { loop: true });
    });
  }

  /** Shows a thirsty crop pale in dry soil, and bugs on a crop with pests. */
  private showCare() {
    const isThirsty = this.curEvent === CropEventType.Water;
    this.wetSoil.active = this.cropInfo !== undefined && !isThirsty;
    this.pests.active = this.curEvent === CropEventType.Pest;
    this.crop.color = isThirsty ? THIRSTY_COLOR : FRESH_COLOR;
    if (!this.cropInfo) this.clock.active = false;
  }

  private get prompt() {
    return {
      isOccupied: this.cropInfo !== undefined,
      event: this.curEvent,
      landPos: this.landPos,
      playerOwner: this.owner.PlayerUid,
    };
  }

  private notifyPrompt() {
    Notifier.trigger(GameEventType.FARM_CROP_TIP_UPDATE, this.prompt);
  }
}
