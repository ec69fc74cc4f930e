import { component } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { PartyData } from "./party_data";
import { PartyRewardList } from "./party_reward_list";

/** The rewards of the party levels. */
@component("party_level_window")
export class PartyLevelWindow extends PartyRewardList {
  static readonly resPath = "prefab/hall/celebration/party/party_level_window";

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.PARTY_LEVEL_RED_POINT, this.onShow, this);
  }

  override onShow() {
    // Leave out the first level, which has no reward.
    const levels = PartyData.config.slice(1);
    this.showRows(levels, Math.min(levels.length, PartyData.rLv) - 1);
  }
}
