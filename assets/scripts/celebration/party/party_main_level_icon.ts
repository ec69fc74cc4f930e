import { component } from "#engine/component";
import { FrameEvent } from "#scripts/client_core/events/event";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { PartyClaim } from "#scripts/game_data/rules/party_rules";
import { openWindow } from "#scripts/global/windows/open_window";
import { PartyData } from "./party_data";
import { PartyRewardIcon } from "./party_reward_icon";

/** The next reward for a party level that the player hasn't claimed. */
@component("party_main_level_icon")
export class PartyMainLevelIcon extends PartyRewardIcon {
  protected readonly redKey = RedDotKey.BirthdayPartyLevel;
  protected readonly event = FrameEvent.PARTY_LEVEL_RED_POINT;

  protected get nextReward() {
    return PartyData.getCfg(PartyData.rLv + 1);
  }

  protected get lastReward() {
    return PartyData.config.at(-1);
  }

  protected get isAvailable() {
    return PartyData.isBoxAvailable();
  }

  protected claim(choices: number[]) {
    void PartyData.requestLevel(PartyClaim.Own, choices);
  }

  protected showAll() {
    openWindow("party_level_window");
  }
}
