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
import { GameEventType } from "#scripts/global/facts/game_event";
import { logIn, publishTables, server, sync, tables } from "../game_data/signed_in";
import { socket } from "../protocol/scripted_socket";
import { A, CROWN, hold, own, S, SS, SSS } from "./gloops";

publishTables();
GameDataRole.init();

const FASHION = { ID: 11170001, look: 19020001 };

const record = (id: number) => GameDataRole.getRoleOwnDataById(id) as GameGloop;

/** Logs in a player who owns gloops with these values. */
function owning(...gloops: [id: number, values: Partial<GameGloop>][]) {
  for (const [id, values] of gloops) own(server, id, values);
  logIn();
  GameDataPlayer.handleGameData();
}

beforeEach(() => {
  Object.assign(SystemInfo, { roleUpgradeCheckMax: 1 });
});

describe("levels", () => {
  it("have a maximum that depends on quality and stars", () => {
    owning([A, { Level: 100 }], [S, { Star: 1 }], [SSS, { Star: 9 }]);
    const limits = [A, S, SS, SSS].map((id) => [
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
    owning([S, { Level: 99, Exp: 390, Star: 1 }], [A, { Level: 1 }]);
    expect(GameDataRole.localUpgradeRole(S)).toBe(true);
    expect(record(S)).toMatchObject({ Level: 100, Exp: 47 });
    GameDataRole.localUpgradeRole(S);
    expect(record(S)).toMatchObject({ Level: 100, Exp: 97 });

    const bonus = vi.spyOn(GameDataPlayer, "getGamePlayerPropValue").mockReturnValue(0.04);
    GameDataRole.localUpgradeRole(A);
    bonus.mockRestore();
    expect(record(A)).toMatchObject({ Level: 2, Exp: 22 });
  });

  it("report a crystal beyond the maximum", () => {
    owning([A, { Level: 100, Exp: 900 }]);
    expect(GameDataRole.localUpgradeRole(A)).toBe(false);
    expect(record(A).Level).toBe(101);
    Object.assign(SystemInfo, { roleUpgradeCheckMax: 0 });
    expect(GameDataRole.localUpgradeRole(A)).toBeUndefined();
  });

  it("end at the table's last level", () => {
    owning([SSS, { Level: 280, Exp: 7499, Star: 9 }]);
    GameDataRole.localUpgradeRole(SSS);
    expect(record(SSS).Level).toBe(281);
    GameDataRole.localUpgradeRole(SSS);
    expect(record(SSS).Level).toBe(281);
  });

  it("are requested with the number of crystals", () => {
    void GameDataRole.upgradeRole(S, 31);
    expect(socket.requests().map(({ info, fields }) => [info.className, fields])).toEqual([
      ["GloopUpgrade", { GloopId: S, Count: 31 }],
    ]);
  });
});

describe("stars", () => {
  it("cost crowns, and later fragments as well", () => {
    expect(GameDataRole.getBreakConsume(SS, 1)).toEqual([[CROWN, 20]]);
    expect(GameDataRole.getBreakConsume(SS, 4)).toEqual([
      [CROWN, 50],
      [11062002, 5],
    ]);
    expect(GameDataRole.getBreakConsume(A, 1)).toEqual([]);
  });

  it.each([
    [S, { Level: 120, Star: 1 }, 30, true],
    [S, { Level: 120, Star: 1 }, 29, false],
    [S, { Level: 119, Star: 1 }, 30, false],
    [S, { Level: 280, Star: 9 }, 99, false],
    [A, { Level: 100 }, 99, false],
  ])("are available for %i with %o and %i crowns: %s", (id, values, crowns, isReady) => {
    hold(server, CROWN, crowns);
    owning([id, values]);
    expect(GameDataRole.canBreak(id)).toBe(isReady);
  });

  it("multiply their bonuses", () => {
    owning([S, { Star: 1 }], [SS, { Star: 2 }], [A, {}]);
    expect(GameDataRole.getPromoteTotalValue()).toBeCloseTo(1.21);
  });

  it("list their effects", () => {
    const effectOf = (id: number, star: number) => {
      const rows = ConfigLoad.GloopPromoteConfigData;
      const row = (number: number) => rows.getOneByQualityAndStar(GameDataRole.getQuality(id), number);
      return GameDataRole.getShowPromoteEffect(id, row(star) as never, row(star - 1));
    };
    const none = { isNewSkill: false, baseSkillId: 0, showSkillId: 0, extraIndex: 0 };
    expect(effectOf(SSS, 1)).toEqual({ showAttr: true, skillEffects: [none] });
    expect(effectOf(SSS, 3)).toEqual({
      showAttr: false,
      skillEffects: [
        { isNewSkill: false, baseSkillId: 913037001, showSkillId: 913037002, extraIndex: 0 },
        { isNewSkill: false, baseSkillId: 913137001, showSkillId: 913137002, extraIndex: 1 },
      ],
    });
    expect(effectOf(SSS, 7).skillEffects).toEqual([
      { isNewSkill: true, baseSkillId: 913437001, showSkillId: 913437001, extraIndex: 3 },
    ]);
    expect(effectOf(SS, 5).skillEffects).toEqual([
      { isNewSkill: false, baseSkillId: 913202001, showSkillId: 913202002, extraIndex: 1 },
    ]);
  });
});

describe("skills", () => {
  it.each<[id: number, values: Partial<GameGloop>, skills: number[]]>([
    [A, { Level: 30 }, []],
    [A, { Level: 35 }, [913001001]],
    [S, { Star: 2 }, [913004001]],
    [SS, { Star: 3 }, [913002002]],
    [SS, { Star: 8 }, [913002002, 913202003, 913402002]],
    [SSS, { Star: 0 }, [913037001, 913137001]],
    [SSS, { Star: 4 }, [913037002, 913137002, 913237001]],
  ])("of %i with %o are %o", (id, values, skills) => {
    owning([id, values]);
    expect(GameDataRole.getGloopSkill(id)).toEqual(skills);
    expect(GameDataRole.getGloopSkill(id, true)).toEqual(skills);
  });

  it("are those of the gloop, whatever costume it wears", () => {
    owning([A, { Level: 40 }]);
    expect(GameDataRole.getGloopSkill(FASHION.look)).toEqual([913001001]);
    expect(GameDataRole.getGloopSkill(SS)).toEqual([]);
  });

  it("have an index, a level, and the star that unlocks it", () => {
    owning([SSS, { Star: 5 }]);
    const skills = [0, 1, 2, 3].map((index) => [
      GameDataRole.getSelfOrExtraSkillId(SSS, index),
      GameDataRole.getCurrentSkillLevel(SSS, index),
      GameDataRole.getSkillLevelUnlockStar(SSS, index, 2),
      GameDataRole.isSkillUnlock(SSS, index, 2),
    ]);
    expect(skills).toEqual([
      [913037001, 2, 3, true],
      [913137001, 2, 3, true],
      [913237001, 2, 5, true],
      [913437001, undefined, 8, false],
    ]);
    expect(GameDataRole.getSelfOrExtraCurrentSkillId(SSS)).toBe(913037002);
    expect(GameDataRole.getSkillIdByLevel(SSS, 2, 3)).toBe(913237003);
    expect(GameDataRole.getSkillIdByLevel(A, 2, 3)).toBe(0);
    expect(GameDataRole.getSkillLevelPath(SSS, 2)).toBe("images/item/skill_level_2");
  });

  it("are unlocked at a certain level, and only for owned gloops", () => {
    owning([A, { Level: 34 }], [S, {}]);
    expect([A, S, SS].map((id) => GameDataRole.isSkillUnlock(id, 0, 1))).toEqual([false, true, false]);
  });
});

describe("fragments", () => {
  it("make a gloop in the number that the tables say, which is 0 without tables", () => {
    publishTables({ ...tables, GlobalConfigData: [] });
    expect(GameDataRole.getRoleSynthesisFragmentCount(SS)).toBe(0);
    publishTables();
    expect(GameDataRole.getRoleSynthesisFragmentCount(SS)).toBe(10);
    hold(server, 11062002, 3);
    logIn();
    expect(GameDataRole.getRoleFrammentCount(SS)).toBe(3);
  });
});

describe("fashions", () => {
  it("can be unlocked with enough items, when the feature is unlocked", () => {
    hold(server, FASHION.ID, 1);
    logIn();
    expect(GameDataRole.isUnlockFashion()).toBe(false);
    server.MaxProgress = 220503106;
    sync();
    expect([GameDataRole.isUnlockFashion(), GameDataRole.isFashionUnlock(A)]).toEqual([true, true]);
    expect(GameDataRole.isFashionUnlock(S)).toBe(false);
  });

  it("change the figure", () => {
    owning([A, { FashionId: FASHION.ID }]);
    expect(GameDataRole.getSelfViewRoleId(A)).toBe(FASHION.look);
    const own = GameDataRole.getRoleSpinePath(A);
    expect(own).toMatch(/^animation\//);
    expect(GameDataRole.getRoleSpinePath(FASHION.look)).not.toBe(own);
  });

  it("have no figure without a row in the table", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    expect(GameDataRole.getRoleSpinePath(5)).toBeNull();
    expect(error).toHaveBeenCalledWith("UnitData 5 is null");
    expect(GameDataRole.getWingOffset(5)).toEqual([0, 0]);
    error.mockRestore();
    vi.spyOn(RoleSkinManager, "getConfig").mockReturnValueOnce({ wingOffset: { x: 3, y: -4 } } as never);
    expect(GameDataRole.getWingOffset(A)).toEqual([3, -4]);
  });
});

describe("changes in the record", () => {
  const heard: unknown[][] = [];
  const follow = (name: "GAME_DATA_ROLE" | "ROLE_STAR_UPDATE" | "ROLE_FASHION_UPDATE" | "HEAD_ITEM_CHANGE") =>
    Notifier.listen(GameEventType[name] as never, (...details: unknown[]) => {
      const [first] = details;
      heard.push([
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
    follow(name);

  it("notify the screens that show gloops", () => {
    owning([S, { Star: 3 }]);
    heard.length = 0;
    const gloop = server.GloopManager.get(S) as GameGloop;
    gloop.Star = 4;
    sync();
    gloop.Star = 2;
    sync();
    expect(heard).toEqual([["ROLE_STAR_UPDATE", { gloopId: S, star: 4 }]]);

    heard.length = 0;
    gloop.Exp = 7;
    gloop.FashionId = 11170003;
    sync();
    expect(heard).toEqual([
      ["GAME_DATA_ROLE", S],
      ["ROLE_FASHION_UPDATE", { gloopId: S, fashionId: 11170003, oldId: 0 }],
    ]);

    heard.length = 0;
    own(server, A);
    sync();
    expect(heard).toContainEqual(["HEAD_ITEM_CHANGE", A]);
    expect(heard).toContainEqual(["GAME_DATA_ROLE"]);
  });
});
