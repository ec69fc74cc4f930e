import { component } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { PartyData } from "./party_data";
import { PartyRewardList } from "./party_reward_list";

/** The rewards for the levels of the cake that all players build. */
@component("party_server_level_window")
export class PartyRewardWindow extends PartyRewardList {
  static readonly resPath = "prefab/hall/celebration/party/party_server_level_window";

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.PARTY_SERVER_LEVEL, this.onShow, this);
  }

  override onShow() {
    const { ServerLevelRewardData: cakes, serverLv } = PartyData;
    this.showRows(cakes, Math.max(0, serverLv - 1));
  }
}
