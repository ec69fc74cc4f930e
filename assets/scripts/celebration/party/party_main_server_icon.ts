import { component } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { PartyClaim } from "#scripts/game_data/rules/party_rules";
import { openWindow } from "#scripts/global/windows/open_window";
import { PartyData } from "./party_data";
import { PartyRewardIcon } from "./party_reward_icon";

/** The next reward for a level of the cake that the player hasn't claimed. All players can claim it. */
@component("party_main_server_icon")
export class PartyMainServerIcon extends PartyRewardIcon {
  protected readonly redKey = RedDotKey.BirthdayPartyServer;
  protected readonly event = FrameEvent.PARTY_SERVER_LEVEL;

  protected get nextReward() {
    return PartyData.getNextServeLevelCfg();
  }

  protected get lastReward() {
    return PartyData.ServerLevelRewardData.at(-1);
  }

  protected get isAvailable() {
    return PartyData.isServerAvailable();
  }

  protected claim(choices: number[]) {
    void PartyData.requestLevel(PartyClaim.Server, choices);
  }

  protected showAll() {
    openWindow("party_server_level_window");
  }
}
