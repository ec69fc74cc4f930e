import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { findTheft } from "#scripts/game_data/rules/farm_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Crop } from "./farm_events";
import { GameDataFarm, type Plot } from "./gamedata_farm";

/** Distance that a thief walks during a theft. */
const WALK_DISTANCE = 350;
/** Seconds between two steps of a thief. */
const STEP_SECONDS = 0.05;

const findCurrentTheft = ({ BeStealCropInfo }: Crop) =>
  findTheft(ConfigLoad.FarmStealTimeConfigData, BeStealCropInfo, ServerTime.getServerTimeMS());

/** Shows thieves sneaking along the field, each according to the progress of their theft. */
@component("farm_thieves")
export class FarmThieves extends BaseComponent {
  @ncg({ list: "farm_plant.thief_[1-4]" }) thieves: Node[];
  private plots: readonly Plot[] = [];
  private origin = { x: 0, y: 0 };

  override onLoad() {
    super.onLoad();
    this.origin = this.thieves[0].position;
  }

  initThief(plots: readonly Plot[]) {
    this.unschedule(this.moveThieves);
    this.plots = plots;
    for (const [plot, { cropInfo }] of plots.entries()) this.positionThief(this.thieves[plot], cropInfo);
    if (this.thieves.some(({ active }) => active)) this.schedule(this.moveThieves, STEP_SECONDS);
  }

  /** Updates the crops only, so that thieves who have left don't appear again. */
  updatePlots(plots: readonly Plot[]) {
    this.plots = plots;
  }

  private positionThief(thief: Node, crop: Crop | undefined) {
    const theft = crop && findCurrentTheft(crop);
    thief.active = Boolean(theft?.left);
    if (!theft?.left || !crop) return;
    const progress = 1 - theft.left / theft.needs;
    thief.setPosition(this.origin.x, this.origin.y - WALK_DISTANCE * progress);
    const [figure, animation] = (GameDataFarm.getCropInfo(crop.CropId)?.stealMan ?? "").split(":");
    const skeleton = thief.getComponent(Skeleton);
    GF.setSpine(skeleton, `animation/farm/${figure}`, (_error, _data, isWanted) => {
      if (isWanted && this.isAlive) skeleton?.play(animation, { loop: true });
    });
  }

  private moveThieves() {
    for (const [plot, thief] of this.thieves.entries()) {
      if (!thief.active) continue;
      const { cropInfo } = this.plots[plot];
      const theft = cropInfo && findCurrentTheft(cropInfo);
      if (theft) thief.y -= (1000 * WALK_DISTANCE * STEP_SECONDS) / theft.needs;
      thief.active = theft !== undefined && thief.y > this.origin.y - WALK_DISTANCE;
    }
    if (!this.thieves.some(({ active }) => active)) this.unschedule(this.moveThieves);
  }
}
