import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { FarmShareWindow, FRIENDS_CHANNEL, GUILD_CHANNEL, type ShareTarget } from "./farm_share";
import { GameDataFarm } from "./gamedata_farm";

interface Opening {
  /** ID of the animal. */
  cropId: number;
  /** Level that the animal has reached. */
  level: number;
}

/**
 * Asks others to spin the wheel for the player's animal. Sharing outside the game also gives the player more
 * spins.
 */
@component("territory_farm_share_window")
export class TerritoryFarmShareWindow extends FarmShareWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_share_window";

  @ncg("winNode.jump_btn3") platformButton: Node;
  @ncg("winNode.jump_btn3.tip") platformTip: Node;
  protected readonly targets: readonly ShareTarget[] = [
    [emChatChannel.Activity, "i18n_8001868"],
    GUILD_CHANNEL,
    FRIENDS_CHANNEL,
  ];
  private cropId = 0;

  override onLoad() {
    super.onLoad();
    const canShare = GameDataFarm.bWxPlatform();
    this.platformButton.active = canShare;
    this.platformTip.active = canShare && !ButtonEventInterface.getBtnAdStatus(FUNCID.TERRITORY_FARM).cnt;
  }

  override onShow({ cropId, level }: Opening) {
    this.cropId = cropId;
    GF.setSpine(this.crop, GameDataFarm.getCropSpine(cropId, level), (_error, _figure, isWanted) => {
      if (isWanted && this.isAlive) this.crop.play("stand", { loop: true });
    });
  }

  @ccg("winNode.jump_btn3")
  onClickPlatform() {
    const shareId = ConfigLoad.FarmSpclCropConfigData.getField(this.cropId, "shareID");
    return runExclusively(this, async () => {
      await ButtonEventInterface.btnClickEvent(FUNCID.TERRITORY_FARM, 0, shareId, true);
      if (this.isAlive) this.close();
    }).catch(showRefusal);
  }

  protected get shareItemId() {
    return `farm_${this.cropId}`;
  }
}

export { TerritoryFarmShareWindow as default };
