import { beforeEach, describe, expect, it, vi } from "vitest";
import { GameClient } from "#scripts/battle/client/game_client";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataLineup, LineUpRefusal } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { logIn, requestedWindows, serverRecord, setManager, sync } from "../game_data/signed_in";
import { socket } from "../protocol/scripted_socket";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, setLineup } from "./gloops";

const { MainFieldType, ArenaPVPType, WestJourney, WorldBossType, MountType, TournamentType } = AppConst;

GameDataLineup.init();
const commands = vi.spyOn(GameClient, "doConsoleCommand").mockReturnValue(undefined);
const savedTypes: number[] = [];
Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, (type: number) => void savedTypes.push(type));

beforeEach(() => {
  SystemInfo.openMainLineMultRole = 1;
  setLineup(serverRecord, MainFieldType, [GLOOP_A_ID, GLOOP_S_ID]);
  logIn();
  GameDataPlayer.handleGameData();
  socket.takeRequests();
  commands.mockClear();
  savedTypes.length = 0;
});

describe("a line-up", () => {
  it.each([
    [ArenaPVPType, [GLOOP_A_ID, GLOOP_S_ID]],
    [WestJourney, [0, 19010013, 0, 0, 0, 0]],
    [WorldBossType, []],
    [MountType, []],
  ])("of type %i is %o until the player saves one", (type, expected) => {
    expect(GameDataLineup.getLineByType(type)).toEqual(expected);
    setLineup(serverRecord, type, [GLOOP_SS_ID, 0, GLOOP_A_ID]);
    sync();
    expect(GameDataLineup.getLineByType(type)).toEqual([GLOOP_SS_ID, 0, GLOOP_A_ID]);
  });

  it("contains the player's first gloop by default", () => {
    serverRecord.LineupMgr.remove(MainFieldType);
    sync();
    expect(GameDataLineup.getLineByType(MainFieldType)).toEqual([GLOOP_A_ID]);
  });

  it("is shown with the fighting gloops only, in their costumes", () => {
    addGloop(serverRecord, GLOOP_A_ID, { FashionId: 11170001 });
    setLineup(serverRecord, MountType, [GLOOP_S_ID, GLOOP_A_ID, GLOOP_SS_ID]);
    sync();
    setManager("run_championship_rank_data", { upRunRoles: [GLOOP_SS_ID, GLOOP_A_ID] });
    const shownLineups = [MainFieldType, MountType, TournamentType].map((type) =>
      GameDataLineup.getArrayLineByType(type),
    );
    expect(shownLineups).toEqual([[19020001, GLOOP_S_ID], [GLOOP_S_ID], [GLOOP_SS_ID, 19020001]]);
    SystemInfo.openMainLineMultRole = 0;
    expect(GameDataLineup.getArrayLineByType(MainFieldType)).toEqual([19020001]);
  });

  it("reports which gloops are in it", () => {
    const getMembership = () =>
      [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID].map((id) => GameDataLineup.isInTroop(id));
    expect(getMembership()).toEqual([true, true, false]);
    SystemInfo.openMainLineMultRole = 0;
    expect(getMembership()).toEqual([true, false, false]);
  });

  it.each([
    [undefined, [GLOOP_A_ID], 1],
    [220210105, [GLOOP_A_ID], 1],
    [220210106, [GLOOP_A_ID], 2],
    [220610106, [GLOOP_A_ID], 6],
    [undefined, [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID], 3],
  ])("of the main line has, at stage %s with %o, %i slots", (stage, ids, slotCount) => {
    if (stage) serverRecord.MaxProgress = stage;
    setLineup(serverRecord, MainFieldType, ids);
    sync();
    expect(GameDataLineup.getSlotCount()).toBe(slotCount);
  });
});

describe("saving", () => {
  const takeSentRequests = () => socket.takeRequests().map(({ info, fields }) => [info.className, fields]);

  it("only sends changed line-ups", () => {
    expect(GameDataLineup.setHeroes([], MainFieldType)).toBe(LineUpRefusal.Empty);
    expect(GameDataLineup.setHeroes([GLOOP_A_ID, GLOOP_S_ID], MainFieldType)).toBe(LineUpRefusal.Unchanged);
    expect(takeSentRequests()).toEqual([]);
    expect(GameDataLineup.setHeroes([GLOOP_S_ID, 0, GLOOP_A_ID], ArenaPVPType)).toBeUndefined();
    expect(takeSentRequests()).toEqual([
      ["SetBattleLineup", { Type: ArenaPVPType, BlopIds: `${GLOOP_S_ID},0,${GLOOP_A_ID}` }],
    ]);
    socket.respond("SetBattleLineup", { Code: 0 });
  });

  it("allows removing gloops from a line-up in which only the first one fights", () => {
    setLineup(serverRecord, MountType, [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID]);
    sync();
    expect(GameDataLineup.setHeroes([GLOOP_A_ID], MountType)).toBeUndefined();
    expect(takeSentRequests()).toHaveLength(1);
    socket.respond("SetBattleLineup", { Code: 0 });
  });

  it("can replace the whole line-up by one gloop", () => {
    addGloop(serverRecord, GLOOP_A_ID);
    sync();
    expect(GameDataRole.getBattleRole()?.ID).toBe(GLOOP_A_ID);
    GameDataRole.emBattleRole(GLOOP_S_ID);
    expect(takeSentRequests()).toEqual([
      ["SetBattleLineup", { Type: MainFieldType, BlopIds: `${GLOOP_S_ID}` }],
    ]);
    socket.respond("SetBattleLineup", { Code: 0 });
  });
});

describe("a change", () => {
  it("of the main line's line-up restarts the fight", () => {
    setLineup(serverRecord, MainFieldType, [GLOOP_S_ID]);
    sync();
    SystemInfo.openMainLineMultRole = 0;
    bus.gamedata_lineup.handleLineUpChange(undefined, MainFieldType);
    expect(commands.mock.calls).toEqual([
      [["main_fight_multiple_roles"]],
      [["switch_fight", 1, null, null, 0]],
    ]);
    expect(savedTypes).toEqual([MainFieldType, MainFieldType]);
  });

  it("of another line-up doesn't restart the fight", () => {
    setLineup(serverRecord, WestJourney, [GLOOP_S_ID, 19010013, 0, 0, 0, 0]);
    sync();
    expect(commands).not.toHaveBeenCalled();
    expect(savedTypes).toEqual([WestJourney]);
  });
});

it("the window for the main line opens on demand", () => {
  GameDataLineup.showSelectWindow();
  expect(requestedWindows).toContainEqual(["select_heroes_window", { fieldType: MainFieldType }]);
});
