import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { PartyClaim } from "#scripts/game_data/rules/party_rules";
import type { PartyLevel } from "#scripts/game_data/tables/event_tables";
import { PartyData } from "./party_data";
import { PartyLevelItem } from "./party_level_item";

/** First level in the lists. Level 1 is left out, because it has no reward. */
const FIRST_LEVEL = 2;

/** A party level whose reward is claimed in the list itself. */
@component("party_main_level_item")
export class PartyMainLevelItem extends PartyLevelItem {
  @ncg("red") badge: Node;
  @ncg("claim") claimArea: Node;

  override updateView(index: number, level: PartyLevel) {
    super.updateView(index, level);
    const isReady = PartyData.isBoxAvailableByIdx(index + FIRST_LEVEL);
    this.badge.active = isReady;
    this.claimArea.active = isReady;
  }

  @ccg("claim")
  onClickReward() {
    void PartyData.requestLevel(PartyClaim.Own);
  }
}
