import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";

/** Ends the current fight on this device and continues the main line. */
export function returnToMainLine() {
  const command = [
    "switch_fight",
    AppConst.MainFieldType,
    undefined,
    undefined,
    SystemInfo.openMainLineMultRole,
  ];
  Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, command as [string, ...unknown[]]);
  Notifier.trigger(GameEventType.EXIT_INSTANCE);
}
