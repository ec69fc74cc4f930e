import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

const { MINE } = SystemTargetType;

/** Loads the mine, and then opens its window. Resolves to false if it can't be opened. */
export async function enterMine() {
  const response = await sendRequestOnce("MineOpen");
  if (!response || response.Code) return false;
  openWindow("mine_main_window");
  return true;
}

/** Opens the mine from quests about digging. */
JumpModule.registerTarget("mine", {
  onHandleJump: () => (SystemLock.isUnlock(MINE) ? void enterMine() : GF.showTip(SystemLock.getDesc(MINE))),
});
