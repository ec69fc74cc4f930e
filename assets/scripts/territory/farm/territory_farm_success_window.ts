import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { parseItemStacks } from "#scripts/game_data/item_stacks";
import { Const } from "#scripts/global/definitions/const2";
import { RewardItem } from "#scripts/global/items/reward_item";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import type { Windows } from "#scripts/global/windows/open_window";
import { GameDataFarm } from "./gamedata_farm";

/** Rewards for a theft, or for caring for a crop on any farm. */
@component("territory_farm_success_window")
export class TerritoryFarmSuccessWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_success_window";
  /** Preloaded, otherwise the rewards would appear late the first time. */
  static readonly dependentAssets = [{ path: RewardItem.resPath, type: "prefab" }];

  override mask = 190;
  override animType = AnimationType.Scale;
  /** Allows two of these windows: one for help and one for theft. */
  override duplicate = true;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.ribbon.title", type: "Label" }) title: Label;
  @ncg({ path: "windowNode.farmer", type: "Skeleton" }) farmer: Skeleton;
  @ncg("windowNode.rewards") rewards: Node;

  override onShow({ Rewards, isHelp }: Windows["territory_farm_success_window"]) {
    AudioHelper.playEffect(Const.Music.Complete);
    this.title.text = isHelp ? "i18n_31830004" : "i18n_31830003";
    this.farmer.play(isHelp ? "jiaoshui" : "toucai", { loop: true });
    const entries = parseItemStacks(Rewards).map(({ ItemId, Count }) => ({
      item: ItemId,
      count: Number(Count),
    }));
    RewardItemFactory.createItems(entries, { parent: this.rewards, scale: 1 });
  }

  override onClose() {
    GameDataFarm.checkCanReward();
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("windowNode.btn_ok")
  onClickOk() {
    this.close();
  }
}
