import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { PARTY_PART_ID } from "#scripts/game_data/rules/farm_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import type { Crop, Farm } from "./farm_events";
import { toRewards } from "./farm_rewards";
import { GameDataFarm, type StageReward } from "./gamedata_farm";

/** Reward for a growth stage of an animal. Only the animal's owner can claim it. */
@component("territory_farm_wheel_reward_item")
export class TerritoryFarmWheelRewardItem extends BaseComponent {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_wheel_reward_item";
  static override readonly values = ["spr0", "spr1"];

  // Backgrounds of the rewards: `spr1` for the last growth stage, `spr0` for all others
  spr0 = "";
  spr1 = "";
  @ncg({ path: "bg", type: "Sprite" }) bg: Sprite;
  @ncg("item") item: Node;
  @ncg({ path: "item.item_icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "item.num", type: "Label" }) countLabel: Label;
  @ncg("best") best: Node;
  @ncg("got") claimedMark: Node;
  @ncg("mask") mask: Node;
  @ncg("lock") lock: Node;
  private entry: StageReward;
  private isOther = false;
  private cropUid = 0;
  private exp = 0;
  private stageRewardRecords: Crop["StageRewardRecords"] | undefined = undefined;
  /** Whether the animal was harvested and has left. In that case, nothing more can be claimed. */
  private isHarvested = false;
  /** The rewards if this growth stage has several, otherwise empty. */
  private multipleRewards: { itemId: number; count: number }[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FARM_CROP_UPDATE, this.onFarm, this);
    Notifier.listen(GameEventType.FARM_VIEW_REFRESH, this.onRedraw, this);
    Notifier.listen(GameEventType.RESET_FARM_REWARDS, this.onHarvest, this);
  }

  initData(entry: StageReward, { CropUid, Exp, StageRewardRecords }: Crop, isOther: boolean) {
    this.initParse();
    this.entry = entry;
    this.isOther = isOther;
    this.cropUid = CropUid;
    this.exp = Exp;
    this.stageRewardRecords = StageRewardRecords;
    const { rewards, noActRewards, ripe } = entry.cfg;
    const isParty = getFeature("CelebrationActsData").isActivityOpenByID(PARTY_PART_ID);
    const stageRewards = parseItems(isParty ? rewards : noActRewards);
    this.multipleRewards = stageRewards.length > 1 ? stageRewards : [];
    this.best.active = Boolean(ripe);
    GF.setTexture(this.bg, ripe ? this.spr1 : this.spr0);
    GF.setTexture(this.icon, GF.getLocalItemPath(Number(entry.itemId)));
    this.countLabel.text = stageRewards.length > 1 ? "" : `x${entry.cnt}`;
    this.onRedraw();
  }

  get stage() {
    return this.entry.cfg.level;
  }

  @ccg("btn")
  async onClick() {
    const { entry, cropUid, stage } = this;
    if (this.isOther || this.isLock || this.isGet) return this.showTip();
    if (entry.cfg.ripe) {
      if (await GameDataFarm.harvest(cropUid)) showHarvestRewards();
      return;
    }
    if (!(await GameDataFarm.getStageReward(cropUid, stage))) return;
    if (this.isAlive) this.onRedraw();
    openWindow("territory_farm_reward_show_window", { rewards: toRewards(GameDataFarm.StageRewards) });
  }

  private get isLock() {
    return this.entry.cfg.experience > this.exp;
  }

  private get isGet() {
    return this.isHarvested || Boolean(this.stageRewardRecords?.get(this.stage));
  }

  private showTip() {
    const { entry, multipleRewards, node } = this;
    const { fruitID, ripe } = entry.cfg;
    openWindow("territory_farm_seed_tip", {
      pos: node.worldPosition,
      itemId: Number(entry.itemId),
      name: ripe ? ConfigLoad.FarmSpclCropConfigData.getField(fruitID, "name") : undefined,
      incomeList: multipleRewards,
    });
  }

  private onFarm({ Crops }: Farm) {
    const crop = Crops.get(this.cropUid);
    this.exp = crop?.Exp ?? this.exp;
    this.stageRewardRecords = crop?.StageRewardRecords;
  }

  /**
   * Redraws the reward. A `reason` means that the animal has grown or left, so it may have reached this
   * growth stage.
   */
  private onRedraw(reason?: string) {
    const { isLock, isOther } = this;
    const isReached = isOther ? !isLock : this.isGet;
    if (reason && isOther && isReached && !this.claimedMark.active) {
      const item = Number(this.entry.itemId);
      Notifier.trigger(GameEventType.FARM_WATERING_REWARD, { item, stage: this.stage });
    }
    this.mask.active = this.lock.active = isLock;
    this.claimedMark.active = isReached;
  }

  private onHarvest() {
    this.isHarvested = true;
    this.mask.active = this.lock.active = false;
    this.claimedMark.active = true;
  }
}

/** Shows the rewards of a fully grown animal that has left. After that, its wheel's window closes. */
export function showHarvestRewards() {
  openWindow("territory_farm_reward_show_window", {
    rewards: toRewards(GameDataFarm.HarvestRewards),
    callback: () => ViewFactory.closeWindow("territory_farm_wheel_window"),
  });
}
