import { beforeEach, describe, expect, it, vi } from "vitest";
import "#scripts/game_data/systemLock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { RoleSkinManager } from "#scripts/commons/heroes/role_skin_manager";
import type { GameGloop } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { logIn, publishTables, serverRecord, sync, tables } from "../game_data/signed_in";
import { socket } from "../protocol/scripted_socket";
import { CROWN_ID } from "../support/items";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID, setItem } from "./gloops";

publishTables();
GameDataRole.init();

const FASHION = { ID: 11170001, look: 19020001 };

const getGloop = (id: number) => GameDataRole.getRoleOwnDataById(id) as GameGloop;

/** Logs in a player who owns gloops with these values. */
function logInWith(...gloops: [id: number, values: Partial<GameGloop>][]) {
  for (const [id, values] of gloops) addGloop(serverRecord, id, values);
  logIn();
  GameDataPlayer.handleGameData();
}

beforeEach(() => {
  Object.assign(SystemInfo, { roleUpgradeCheckMax: 1 });
});

describe("levels", () => {
  it("have a maximum that depends on quality and stars", () => {
    logInWith([GLOOP_A_ID, { Level: 100 }], [GLOOP_S_ID, { Star: 1 }], [GLOOP_SSS_ID, { Star: 9 }]);
    const limits = [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID].map((id) => [
      GameDataRole.getCurrentStarMaxLevel(id),
      GameDataRole.getMaxLevel(id),
      GameDataRole.getNextStar(id),
      GameDataRole.isStarCapable(id),
    ]);
    expect(limits).toEqual([
      [100, 100, 0, false],
      [120, 280, 2, true],
      [100, 280, 1, true],
      [280, 280, 9, true],
    ]);
  });

  it("rise by a crystal's experience before the server responds", () => {
    logInWith([GLOOP_S_ID, { Level: 99, Exp: 390, Star: 1 }], [GLOOP_A_ID, { Level: 1 }]);
    expect(GameDataRole.localUpgradeRole(GLOOP_S_ID)).toBe(true);
    expect(getGloop(GLOOP_S_ID)).toMatchObject({ Level: 100, Exp: 47 });
    GameDataRole.localUpgradeRole(GLOOP_S_ID);
    expect(getGloop(GLOOP_S_ID)).toMatchObject({ Level: 100, Exp: 97 });

    const bonus = vi.spyOn(GameDataPlayer, "getGamePlayerPropValue").mockReturnValue(0.04);
    GameDataRole.localUpgradeRole(GLOOP_A_ID);
    bonus.mockRestore();
    expect(getGloop(GLOOP_A_ID)).toMatchObject({ Level: 2, Exp: 22 });
  });

  it("can exceed the maximum by one crystal, which the return value reports", () => {
    logInWith([GLOOP_A_ID, { Level: 100, Exp: 900 }]);
    expect(GameDataRole.localUpgradeRole(GLOOP_A_ID)).toBe(false);
    expect(getGloop(GLOOP_A_ID).Level).toBe(101);
    Object.assign(SystemInfo, { roleUpgradeCheckMax: 0 });
    expect(GameDataRole.localUpgradeRole(GLOOP_A_ID)).toBeUndefined();
  });

  it("end at the table's last level", () => {
    logInWith([GLOOP_SSS_ID, { Level: 280, Exp: 7499, Star: 9 }]);
    GameDataRole.localUpgradeRole(GLOOP_SSS_ID);
    expect(getGloop(GLOOP_SSS_ID).Level).toBe(281);
    GameDataRole.localUpgradeRole(GLOOP_SSS_ID);
    expect(getGloop(GLOOP_SSS_ID).Level).toBe(281);
  });

  it("are requested with the number of crystals", () => {
    void GameDataRole.upgradeRole(GLOOP_S_ID, 31);
    expect(socket.takeRequests().map(({ info, fields }) => [info.className, fields])).toEqual([
      ["GloopUpgrade", { GloopId: GLOOP_S_ID, Count: 31 }],
    ]);
  });
});

describe("stars", () => {
  it("cost crowns, and later fragments as well", () => {
    expect(GameDataRole.getBreakConsume(GLOOP_SS_ID, 1)).toEqual([[CROWN_ID, 20]]);
    expect(GameDataRole.getBreakConsume(GLOOP_SS_ID, 4)).toEqual([
      [CROWN_ID, 50],
      [11062002, 5],
    ]);
    expect(GameDataRole.getBreakConsume(GLOOP_A_ID, 1)).toEqual([]);
  });

  it.each([
    [GLOOP_S_ID, { Level: 120, Star: 1 }, 30, true],
    [GLOOP_S_ID, { Level: 120, Star: 1 }, 29, false],
    [GLOOP_S_ID, { Level: 119, Star: 1 }, 30, false],
    [GLOOP_S_ID, { Level: 280, Star: 9 }, 99, false],
    [GLOOP_A_ID, { Level: 100 }, 99, false],
  ])("are available for %i with %o and %i crowns: %s", (id, values, crowns, isReady) => {
    setItem(serverRecord, CROWN_ID, crowns);
    logInWith([id, values]);
    expect(GameDataRole.canBreak(id)).toBe(isReady);
  });

  it("multiply their bonuses", () => {
    logInWith([GLOOP_S_ID, { Star: 1 }], [GLOOP_SS_ID, { Star: 2 }], [GLOOP_A_ID, {}]);
    expect(GameDataRole.getPromoteTotalValue()).toBeCloseTo(1.21);
  });

  it("list their effects", () => {
    const getEffect = (id: number, star: number) => {
      const rows = ConfigLoad.GloopPromoteConfigData;
      const getRow = (number: number) => rows.getOneByQualityAndStar(GameDataRole.getQuality(id), number);
      return GameDataRole.getShowPromoteEffect(id, getRow(star) as never, getRow(star - 1));
    };
    const none = { isNewSkill: false, baseSkillId: 0, showSkillId: 0, extraIndex: 0 };
    expect(getEffect(GLOOP_SSS_ID, 1)).toEqual({ showAttr: true, skillEffects: [none] });
    expect(getEffect(GLOOP_SSS_ID, 3)).toEqual({
      showAttr: false,
      skillEffects: [
        { isNewSkill: false, baseSkillId: 913037001, showSkillId: 913037002, extraIndex: 0 },
        { isNewSkill: false, baseSkillId: 913137001, showSkillId: 913137002, extraIndex: 1 },
      ],
    });
    expect(getEffect(GLOOP_SSS_ID, 7).skillEffects).toEqual([
      { isNewSkill: true, baseSkillId: 913437001, showSkillId: 913437001, extraIndex: 3 },
    ]);
    expect(getEffect(GLOOP_SS_ID, 5).skillEffects).toEqual([
      { isNewSkill: false, baseSkillId: 913202001, showSkillId: 913202002, extraIndex: 1 },
    ]);
  });
});

describe("skills", () => {
  it.each<[id: number, values: Partial<GameGloop>, skills: number[]]>([
    [GLOOP_A_ID, { Level: 30 }, []],
    [GLOOP_A_ID, { Level: 35 }, [913001001]],
    [GLOOP_S_ID, { Star: 2 }, [913004001]],
    [GLOOP_SS_ID, { Star: 3 }, [913002002]],
    [GLOOP_SS_ID, { Star: 8 }, [913002002, 913202003, 913402002]],
    [GLOOP_SSS_ID, { Star: 0 }, [913037001, 913137001]],
    [GLOOP_SSS_ID, { Star: 4 }, [913037002, 913137002, 913237001]],
  ])("of %i with %o are %o", (id, values, skills) => {
    logInWith([id, values]);
    expect(GameDataRole.getGloopSkill(id)).toEqual(skills);
    expect(GameDataRole.getGloopSkill(id, true)).toEqual(skills);
  });

  it("are those of the gloop, whatever costume it wears", () => {
    logInWith([GLOOP_A_ID, { Level: 40 }]);
    expect(GameDataRole.getGloopSkill(FASHION.look)).toEqual([913001001]);
    expect(GameDataRole.getGloopSkill(GLOOP_SS_ID)).toEqual([]);
  });

  it("have an index, a level, and the star that unlocks it", () => {
    logInWith([GLOOP_SSS_ID, { Star: 5 }]);
    const skills = [0, 1, 2, 3].map((index) => [
      GameDataRole.getSelfOrExtraSkillId(GLOOP_SSS_ID, index),
      GameDataRole.getCurrentSkillLevel(GLOOP_SSS_ID, index),
      GameDataRole.getSkillLevelUnlockStar(GLOOP_SSS_ID, index, 2),
      GameDataRole.isSkillUnlock(GLOOP_SSS_ID, index, 2),
    ]);
    expect(skills).toEqual([
      [913037001, 2, 3, true],
      [913137001, 2, 3, true],
      [913237001, 2, 5, true],
      [913437001, undefined, 8, false],
    ]);
    expect(GameDataRole.getSelfOrExtraCurrentSkillId(GLOOP_SSS_ID)).toBe(913037002);
    expect(GameDataRole.getSkillIdByLevel(GLOOP_SSS_ID, 2, 3)).toBe(913237003);
    expect(GameDataRole.getSkillIdByLevel(GLOOP_A_ID, 2, 3)).toBe(0);
    expect(GameDataRole.getSkillLevelPath(GLOOP_SSS_ID, 2)).toBe("images/item/skill_level_2");
  });

  it("are unlocked at a certain level, and only for owned gloops", () => {
    logInWith([GLOOP_A_ID, { Level: 34 }], [GLOOP_S_ID, {}]);
    expect([GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID].map((id) => GameDataRole.isSkillUnlock(id, 0, 1))).toEqual([
      false,
      true,
      false,
    ]);
  });
});

describe("fragments", () => {
  it("unlock a gloop when there are as many as the tables require, which is 0 without tables", () => {
    publishTables({ ...tables, GlobalConfigData: [] });
    expect(GameDataRole.getRoleSynthesisFragmentCount(GLOOP_SS_ID)).toBe(0);
    publishTables();
    expect(GameDataRole.getRoleSynthesisFragmentCount(GLOOP_SS_ID)).toBe(10);
    setItem(serverRecord, 11062002, 3);
    logIn();
    expect(GameDataRole.getRoleFrammentCount(GLOOP_SS_ID)).toBe(3);
  });
});

describe("costumes", () => {
  it("can be unlocked with enough items, when the feature is unlocked", () => {
    setItem(serverRecord, FASHION.ID, 1);
    logIn();
    expect(GameDataRole.isUnlockFashion()).toBe(false);
    serverRecord.MaxProgress = 220503106;
    sync();
    expect(GameDataRole.isUnlockFashion()).toBe(true);
    expect(GameDataRole.isFashionUnlock(GLOOP_A_ID)).toBe(true);
    expect(GameDataRole.isFashionUnlock(GLOOP_S_ID)).toBe(false);
  });

  it("change the figure", () => {
    logInWith([GLOOP_A_ID, { FashionId: FASHION.ID }]);
    expect(GameDataRole.getSelfViewRoleId(GLOOP_A_ID)).toBe(FASHION.look);
    const defaultPath = GameDataRole.getRoleSpinePath(GLOOP_A_ID);
    expect(defaultPath).toMatch(/^animation\//);
    expect(GameDataRole.getRoleSpinePath(FASHION.look)).not.toBe(defaultPath);
  });

  it("have no figure without a row in the table", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    expect(GameDataRole.getRoleSpinePath(5)).toBeNull();
    expect(error).toHaveBeenCalledWith("UnitData 5 is null");
    expect(GameDataRole.getWingOffset(5)).toEqual([0, 0]);
    error.mockRestore();
    vi.spyOn(RoleSkinManager, "getConfig").mockReturnValueOnce({ wingOffset: { x: 3, y: -4 } } as never);
    expect(GameDataRole.getWingOffset(GLOOP_A_ID)).toEqual([3, -4]);
  });
});

describe("changes in the record", () => {
  const events: unknown[][] = [];
  const recordEvents = (
    name: "GAME_DATA_ROLE" | "ROLE_STAR_UPDATE" | "ROLE_FASHION_UPDATE" | "HEAD_ITEM_CHANGE",
  ) =>
    Notifier.listen(GameEventType[name] as never, (...details: unknown[]) => {
      const [first] = details;
      events.push([
        name,
        ...(first instanceof Object && "Level" in first ? [(first as GameGloop).ID] : details),
      ]);
    });
  for (const name of [
    "GAME_DATA_ROLE",
    "ROLE_STAR_UPDATE",
    "ROLE_FASHION_UPDATE",
    "HEAD_ITEM_CHANGE",
  ] as const)
    recordEvents(name);

  it("notify the screens that show gloops", () => {
    logInWith([GLOOP_S_ID, { Star: 3 }]);
    events.length = 0;
    const gloop = serverRecord.GloopManager.get(GLOOP_S_ID) as GameGloop;
    gloop.Star = 4;
    sync();
    gloop.Star = 2;
    sync();
    expect(events).toEqual([["ROLE_STAR_UPDATE", { gloopId: GLOOP_S_ID, star: 4 }]]);

    events.length = 0;
    gloop.Exp = 7;
    gloop.FashionId = 11170003;
    sync();
    expect(events).toEqual([
      ["GAME_DATA_ROLE", GLOOP_S_ID],
      ["ROLE_FASHION_UPDATE", { gloopId: GLOOP_S_ID, fashionId: 11170003, oldId: 0 }],
    ]);

    events.length = 0;
    addGloop(serverRecord, GLOOP_A_ID);
    sync();
    expect(events).toContainEqual(["HEAD_ITEM_CHANGE", GLOOP_A_ID]);
    expect(events).toContainEqual(["GAME_DATA_ROLE"]);
  });
});
