import { beforeEach, describe, expect, it, vi } from "vitest";
import { GameClient } from "#scripts/battle/client/game_client";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataLineup, LineUpRefusal } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/facts/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { logIn, server, setManager, sync, windows } from "../game_data/signed_in";
import { socket } from "../protocol/scripted_socket";
import { A, lineUp, own, S, SS } from "./gloops";

const { MainFieldType, ArenaPVPType, WestJourney, WorldBossType, MountType, TournamentType } = AppConst;

GameDataLineup.init();
const commands = vi.spyOn(GameClient, "doConsoleCommand").mockReturnValue(undefined);
const saved: number[] = [];
Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, (type: number) => void saved.push(type));

beforeEach(() => {
  SystemInfo.openMainLineMultRole = 1;
  lineUp(server, MainFieldType, [A, S]);
  logIn();
  GameDataPlayer.handleGameData();
  socket.requests();
  commands.mockClear();
  saved.length = 0;
});

describe("a line-up", () => {
  it.each([
    [ArenaPVPType, [A, S]],
    [WestJourney, [0, 19010013, 0, 0, 0, 0]],
    [WorldBossType, []],
    [MountType, []],
  ])("of type %i is %o until the player saves one", (type, expected) => {
    expect(GameDataLineup.getLineByType(type)).toEqual(expected);
    lineUp(server, type, [SS, 0, A]);
    sync();
    expect(GameDataLineup.getLineByType(type)).toEqual([SS, 0, A]);
  });

  it("contains the player's first gloop by default", () => {
    server.LineupMgr.remove(MainFieldType);
    sync();
    expect(GameDataLineup.getLineByType(MainFieldType)).toEqual([A]);
  });

  it("is shown with the fighting gloops only, in their costumes", () => {
    own(server, A, { FashionId: 11170001 });
    lineUp(server, MountType, [S, A, SS]);
    sync();
    setManager("run_championship_rank_data", { upRunRoles: [SS, A] });
    const drawn = [MainFieldType, MountType, TournamentType].map((type) =>
      GameDataLineup.getArrayLineByType(type),
    );
    expect(drawn).toEqual([[19020001, S], [S], [SS, 19020001]]);
    SystemInfo.openMainLineMultRole = 0;
    expect(GameDataLineup.getArrayLineByType(MainFieldType)).toEqual([19020001]);
  });

  it("reports which gloops are in it", () => {
    const inTroop = () => [A, S, SS].map((id) => GameDataLineup.isInTroop(id));
    expect(inTroop()).toEqual([true, true, false]);
    SystemInfo.openMainLineMultRole = 0;
    expect(inTroop()).toEqual([true, false, false]);
  });

  it.each([
    [undefined, [A], 1],
    [220210105, [A], 1],
    [220210106, [A], 2],
    [220610106, [A], 6],
    [undefined, [A, S, SS], 3],
  ])("of the main line has, at stage %s with %o, %i slots", (stage, ids, places) => {
    if (stage) server.MaxProgress = stage;
    lineUp(server, MainFieldType, ids);
    sync();
    expect(GameDataLineup.getSlotCount()).toBe(places);
  });
});

describe("saving", () => {
  const sent = () => socket.requests().map(({ info, fields }) => [info.className, fields]);

  it("only sends changed line-ups", () => {
    expect(GameDataLineup.setHeroes([], MainFieldType)).toBe(LineUpRefusal.Empty);
    expect(GameDataLineup.setHeroes([A, S], MainFieldType)).toBe(LineUpRefusal.Unchanged);
    expect(sent()).toEqual([]);
    expect(GameDataLineup.setHeroes([S, 0, A], ArenaPVPType)).toBeUndefined();
    expect(sent()).toEqual([["SetBattleLineup", { Type: ArenaPVPType, BlopIds: `${S},0,${A}` }]]);
    socket.answer("SetBattleLineup", { Code: 0 });
  });

  it("allows removing gloops from a line-up in which only the first one fights", () => {
    lineUp(server, MountType, [A, S, SS]);
    sync();
    expect(GameDataLineup.setHeroes([A], MountType)).toBeUndefined();
    expect(sent()).toHaveLength(1);
    socket.answer("SetBattleLineup", { Code: 0 });
  });

  it("can replace the whole line-up by one gloop", () => {
    own(server, A);
    sync();
    expect(GameDataRole.getBattleRole()?.ID).toBe(A);
    GameDataRole.emBattleRole(S);
    expect(sent()).toEqual([["SetBattleLineup", { Type: MainFieldType, BlopIds: `${S}` }]]);
    socket.answer("SetBattleLineup", { Code: 0 });
  });
});

describe("a change", () => {
  it("of the main line's line-up restarts the fight", () => {
    lineUp(server, MainFieldType, [S]);
    sync();
    SystemInfo.openMainLineMultRole = 0;
    bus.gamedata_lineup.handleLineUpChange(undefined, MainFieldType);
    expect(commands.mock.calls).toEqual([
      [["main_fight_multiple_roles"]],
      [["switch_fight", 1, null, null, 0]],
    ]);
    expect(saved).toEqual([MainFieldType, MainFieldType]);
  });

  it("of another line-up doesn't restart the fight", () => {
    lineUp(server, WestJourney, [S, 19010013, 0, 0, 0, 0]);
    sync();
    expect(commands).not.toHaveBeenCalled();
    expect(saved).toEqual([WestJourney]);
  });
});

it("the window for the main line opens on demand", () => {
  GameDataLineup.showSelectWindow();
  expect(windows).toContainEqual(["select_heroes_window", { fieldType: MainFieldType }]);
});
