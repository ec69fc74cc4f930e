import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataRemains } from "./gamedata_remains";
import { PersonalRemains } from "./personal_remains";
import { getNextLevels } from "./relic_upgrade";

/** Tab of the relics on the personal screen. */
const RELICS_TAB = 3;

/**
 * Opens the place to spend relic dust: the search for the next relic, or else the window that upgrades
 * relics. With too little dust, shows how to get more.
 */
function openPlaceToSpendDust() {
  Jump.to(JumpTarget.PersonalView, { pages: RELICS_TAB });
  if (GameDataRemains.isRed()) return;
  const type = PersonalRemains.getUnlockIds().find(
    (id) => getNextLevels(GameDataRemains.getShownRelic(id))?.canPay,
  );
  if (type) openWindow("personal_remains_window", type);
  else GF.showObtainWay(GameDataRemains.getDrawCostItem());
}

JumpModule.registerTarget("relics", { onHandleJump: openPlaceToSpendDust });
