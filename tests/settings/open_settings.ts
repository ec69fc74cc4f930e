import "#scripts/load_list";
import "#scripts/settings/data";
import { afterEach, vi } from "vitest";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { openRoster } from "../roster/open_roster";

const PLAYER = 7;
/** Words that pass by themselves. */
const TIP = "msg_box_tip";
const opened: [name: string, param: unknown][] = [];
const watcher = {};

/** The game with a player who is about to sign in, with the windows that the game asks for. */
export async function openSettings() {
  const game = await openRoster();
  Object.assign(game.player, { PlayerUid: PLAYER, ServerId: 3 });
  opened.length = 0;
  const { parseLoginData } = core.UserInfo;
  vi.spyOn(core.UserInfo, "parseLoginData").mockImplementation(function (this: typeof core.UserInfo, login) {
    parseLoginData.call(this, { ...login, loginChannelTypeS: "device" });
  });
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ action, name, param }: ViewRequest) =>
      void (action === "show" && name !== TIP && opened.push([`${name}`, param])),
    watcher,
  );
  return {
    ...game,
    /** The windows that were asked for since the last call. */
    opened: () => opened.splice(0),
    stored: (key: string) => core.Storage.getItem(key),
  };
}

/** Stands in for a feature that other people build; without a manager it is missing. */
export function setFeature(name: string, manager?: object) {
  if (manager) bus.subModules.set(name, manager);
  else bus.subModules.delete(name);
}

export type OpenSettings = Awaited<ReturnType<typeof openSettings>>;

afterEach(() => {
  Notifier.ignoreScope(watcher);
  vi.restoreAllMocks();
});
