import { beforeEach, expect, it, vi } from "vitest";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataServer, GameDataServerClass } from "#scripts/game_data/gamedata_server";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Code } from "#server/game/request_error";
import { socket } from "../protocol/scripted_socket";
import { publishTables, tables } from "./feature_managers";

const device = { restartMiniProgram: vi.fn(), restartOrExitMiniProgram: vi.fn() };
const storage = { setItem: vi.fn() };
core.setModule("Device", device);
core.setModule("Storage", storage);

const confirmWindows: { title: string; okCallback(): void }[] = [];
Notifier.listen(FrameEvent.VIEW_EVENT, ({ name, param }: ViewRequest) => {
  expect(name).toBe("server_confirm_window");
  confirmWindows.push(param as (typeof confirmWindows)[number]);
});
const listener = vi.fn();
Notifier.listen(GameEventType.SERVER_LIST, listener);

publishTables();
GameDataServer.init();

beforeEach(() => {
  vi.clearAllMocks();
  confirmWindows.length = 0;
  SystemInfo.serverCountPerRegion = undefined;
  Object.assign(GameDataServer, new GameDataServerClass());
});

function receiveServerList() {
  const ServerList = { 3: { 0: 3, 3: 100 }, 41: { 0: 41, 3: 200, 4: 12.5 } };
  socket.respond("MultiServerList", { Code: 0, CurOpenServerId: 45, ServerList });
}

const getRegionIds = () => GameDataServer.getRegionList().map(({ ID }) => ID);
const getServerIds = (region: number) =>
  GameDataServer.getRegionServerList(region).map(({ ServerId }) => ServerId);

it("only has an entry for recent servers before the list has arrived", () => {
  expect(GameDataServer.getRegionList()).toEqual([{ ID: 0, Name: "i18n_1157" }]);
  expect(getServerIds(0)).toEqual([]);
  expect(GameDataServer.getServer(1)).toBeUndefined();
  expect(GameDataServer.selectRegionId).toBe(-1);
});

it("lists new and recently played servers first", () => {
  receiveServerList();
  expect(getRegionIds()).toEqual([0, 3, 2, 1]);
  expect(getServerIds(0)).toEqual([41, 3]);
  expect(getServerIds(3)).toEqual([45, 44, 43, 42, 41]);
  expect(getServerIds(4)).toEqual([]);
  expect(getServerIds(2)[0]).toBe(40);
  expect(getServerIds(2).at(-1)).toBe(21);
  expect(getServerIds(2).length).toBe(20);
  expect(GameDataServer.getServer(41)?.PlayerFp).toBe(12.5);

  SystemInfo.serverCountPerRegion = 30;
  expect(getRegionIds()).toEqual([0, 2, 1]);
  expect(getServerIds(2)[0]).toBe(45);
  SystemInfo.serverCountPerRegion = 1;
  expect(getRegionIds()).toHaveLength(1 + (tables.MultiServerPartitionConfigData?.length ?? 0));
});

it("keeps its data if the server refuses, and notifies its listeners", () => {
  receiveServerList();
  listener.mockClear();
  socket.respond("MultiServerList", { Code: 5 });
  expect(GameDataServer.curOpenServerId).toBe(45);
  expect(getServerIds(0)).toEqual([41, 3]);
  expect(listener).toHaveBeenCalledTimes(1);
});

it("restarts on the server that the player has chosen", () => {
  socket.respond("MultiServerSwitch", { Code: Code.IllegalParameter });
  expect(confirmWindows).toEqual([]);
  socket.respond("MultiServerSwitch", { Code: 0 });
  expect(confirmWindows).toMatchObject([
    { title: "i18n_1155", content: "i18n_1156", showCancel: false, showBlock: true },
  ]);
  confirmWindows[0].okCallback();
  expect(device.restartMiniProgram).toHaveBeenCalledTimes(1);
  expect(storage.setItem).not.toHaveBeenCalled();
});

it("ends the game for a player who was moved to another server", () => {
  Notifier.trigger(GameEventType.SERVER_SWITCHED);
  confirmWindows[0].okCallback();
  expect(storage.setItem).toHaveBeenCalledExactlyOnceWith("PlayerAssetsKey", "");
  expect(device.restartOrExitMiniProgram).toHaveBeenCalledTimes(1);
  Object.assign(SystemInfo, { multiServerExit: 0, serverPlayerAssetsKeyFlag: 1 });
  confirmWindows[0].okCallback();
  expect(storage.setItem).toHaveBeenCalledTimes(1);
  expect(device.restartMiniProgram).toHaveBeenCalledTimes(1);
});
