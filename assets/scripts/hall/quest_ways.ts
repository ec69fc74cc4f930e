import { neighbour } from "#scripts/client_core/modules/business";
import { Jump, JumpTarget } from "#scripts/global/facts/jump";
import { JumpModule } from "#scripts/global/facts/jump_module";
import { openWindow } from "#scripts/global/windows/open_window";

/** The page of the relics among those about the player's strength. */
const RELICS = 3;

/** Where main quests lead that has no target of its own, by the names that their table gives. */
const ways: Record<string, () => void> = {
  arena: () => neighbour("pvp_data").showWindow(),
  blessings: () => void openWindow("blessing_window"),
  heroes: () => neighbour("DrawRoleMainWindow").tryOpenWindow(),
  idle: () => neighbour("gamedata_idle_reward").getHookReward(),
  journey: () => neighbour("tiangong_data").showWindow(),
  relics: () => Jump.to(JumpTarget.PersonalView, { pages: RELICS }),
};

for (const [target, go] of Object.entries(ways)) JumpModule.registerTarget(target, { onHandleJump: go });
