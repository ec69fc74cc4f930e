import "#scripts/load_list";
import "#scripts/settings/data";
import { afterEach, vi } from "vitest";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { openGameWithRoster } from "../roster/game_with_roster";

const PLAYER_ID = 7;
/** A message that disappears by itself. */
const TIP_WINDOW = "msg_box_tip";
const openedWindows: [name: string, param: unknown][] = [];
const watcher = {};

/** Starts the game with a player who is about to log in, and collects the windows that the game requests. */
export async function openGameWithSettings() {
  const game = await openGameWithRoster();
  Object.assign(game.player, { PlayerUid: PLAYER_ID, ServerId: 3 });
  openedWindows.length = 0;
  const { parseLoginData } = core.UserInfo;
  vi.spyOn(core.UserInfo, "parseLoginData").mockImplementation(function (this: typeof core.UserInfo, login) {
    parseLoginData.call(this, { ...login, loginChannelTypeS: "device" });
  });
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ action, name, param }: ViewRequest) =>
      void (action === "show" && name !== TIP_WINDOW && openedWindows.push([`${name}`, param])),
    watcher,
  );
  return {
    ...game,
    /** Returns the windows that were requested since the last call. */
    takeOpenedWindows: () => openedWindows.splice(0),
    getStoredValue: (key: string) => core.Storage.getItem(key),
  };
}

/** Replaces a feature with a stand-in. Without `manager`, the feature is missing. */
export function replaceFeature(name: string, manager?: object) {
  if (manager) bus.subModules.set(name, manager);
  else bus.subModules.delete(name);
}

export type GameWithSettings = Awaited<ReturnType<typeof openGameWithSettings>>;

afterEach(() => {
  Notifier.ignoreScope(watcher);
  vi.restoreAllMocks();
});
