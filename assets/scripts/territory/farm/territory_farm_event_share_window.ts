import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { CropEventType } from "#scripts/game_data/rules/farm_rules";
import { FarmShareWindow, FRIENDS_CHANNEL, GUILD_CHANNEL, type ShareTarget } from "./farm_share";

interface Opening {
  curEvent: CropEventType;
}

/** Asks other players to care for one of the player's crops. */
@component("territory_farm_event_share_window")
export class TerritoryFarmEventShareWindow extends FarmShareWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_event_share_window";

  @ncg("winNode.water") water: Node;
  @ncg("winNode.pest") pest: Node;
  protected readonly targets: readonly ShareTarget[] = [
    [emChatChannel.World, "i18n_137"],
    GUILD_CHANNEL,
    FRIENDS_CHANNEL,
  ];
  private curEvent = CropEventType.None;

  override onShow({ curEvent }: Opening) {
    this.curEvent = curEvent;
    this.water.active = curEvent === CropEventType.Water;
    this.pest.active = curEvent === CropEventType.Pest;
  }

  protected get shareItemId() {
    return this.curEvent === CropEventType.Water ? "farm_help1" : "farm_help2";
  }
}

export { TerritoryFarmEventShareWindow as default };
