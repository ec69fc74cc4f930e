import { beforeEach, describe, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { system_unlock_cond_handlers } from "#scripts/game_data/unlock_conditions";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";
import { clock, player, publishTables, resetPlayer, tables } from "./feature_managers";

const settings = SystemInfo as unknown as Record<string, unknown>;

const getNow = () => 1_900_000_000_000;
clock.advance(getNow() - Date.UTC(2026, 11, 23, 12));

publishTables();

beforeEach(() => {
  resetPlayer();
  // The server has been open for 100 days.
  player.ServerId = 1;
  player.UgcManager.serverOpenTime = getNow() - 100 * TIME_ONE_DAY_MSEC;
  settings.unLockAll = false;
  I18N.subLang = "en";
});

function addGloop(id: number, Star = 0) {
  player.GloopManager.add(id, Object.assign(new GameEntity.GameGloop(), { ID: id, Star }));
}

it("keeps everything locked until the rules have loaded", () => {
  publishTables({});
  expect(SystemLock.isUnlock("FarmLevel1")).toBe(false);
  expect(SystemLock.getDesc("Guild")).toBe("");
  expect(SystemLock.getPropUpgradeLock("TripleShotsProp")).toEqual({ lock: false });
  publishTables();
  expect(SystemLock.isUnlock("FarmLevel1")).toBe(true);
  expect(SystemLock.isUnlock("constructor")).toBe(false);
  expect(SystemLock.getLockInfo("Guild")?.UnlockCondition).toBe("MineDepth:80");
});

it("requires every condition, or only one of them if the rule says so", () => {
  providers.isMainQuestDone = (id) => id <= 51010035;
  player.MaxProgress = 220102055;
  expect(SystemLock.isUnlock("PartnerPos:2")).toBe(false);
  player.MaxProgress++;
  expect(SystemLock.isUnlock("PartnerPos:2")).toBe(true);
  providers.isMainQuestDone = () => false;
  expect(SystemLock.isUnlock("PartnerPos:2")).toBe(false);

  addGloop(1);
  expect(SystemLock.isUnlock("GloopChange")).toBe(false);
  addGloop(2);
  expect(SystemLock.isUnlock("GloopChange")).toBe(true);
});

describe("a condition", () => {
  const isMet = (name: string, argument?: string, further?: string) =>
    system_unlock_cond_handlers[name]?.(argument, further);

  it("is not met without its argument", () => {
    for (const name of Object.keys(system_unlock_cond_handlers)) {
      expect(isMet(name), name).toBe(false);
      expect(isMet(name, ""), name).toBe(false);
    }
  });

  it("can depend on depth, a guild, VIP level or time", () => {
    player.MineManager.Deep = 80;
    expect(isMet("MineDepth", "80")).toBe(true);
    expect(isMet("MineDepth", "81")).toBe(false);

    providers.getGuildLevel = () => 3;
    expect(isMet("GuildGrade", "3")).toBe(false);
    player.GuildManager.GuildId = 7;
    expect(isMet("GuildGrade", "3")).toBe(true);
    expect(isMet("GuildGrade", "4")).toBe(false);
    providers.getGuildLevel = () => undefined;
    expect(isMet("GuildGrade", "0")).toBe(false);

    providers.getVipLevel = () => 5;
    expect(isMet("VipLevel", "5")).toBe(true);
    expect(isMet("VipLevel", "6")).toBe(false);

    expect(isMet("CreateTime", "7")).toBe(true);
    player.timeManger.CreateTime = (getNow() - 7 * TIME_ONE_DAY_MSEC) / 1000;
    expect(isMet("CreateTime", "7")).toBe(false);
    expect(isMet("CreateTime", "6")).toBe(true);
    expect(isMet("OpenServerDay", "100")).toBe(true);
    expect(isMet("OpenServerDay", "101")).toBe(false);
  });

  it("can take several arguments", () => {
    const page = Object.assign(new GameEntity.ContractManager(), { Count: 2500 });
    player.ContractMgr.add(2, page);
    const counts = ["2500,2", "2501,2", "2500", "2500,1"].map((text) => isMet("ContractCountAndPos", text));
    expect(counts).toEqual([true, false, false, false]);

    const qualities = ["SS", "SSS", "S", "SS"];
    const getDataById = (id: number) => ({ quality: qualities[id - 1] });
    Object.assign(ConfigLoad, { GloopHandBookData: { getDataById } });
    for (const [id, star] of [9, 10, 12, 8].entries()) addGloop(id + 1, star);
    expect(isMet("RoleStarSun", "2", "SS,SSS:9")).toBe(true);
    expect(isMet("RoleStarSun", "3", "SS,SSS:9")).toBe(false);
    expect(isMet("RoleStarSun", "0", "SS,SSS")).toBe(false);
    expect(isMet("RoleStarSun", "3", "SS,SSS:8")).toBe(true);
    expect(SystemLock.isUnlock("Valheim")).toBe(false);
    addGloop(4, 9);
    expect(SystemLock.isUnlock("Valheim")).toBe(true);
  });
});

it("lets operators close a feature, even for testers who have unlocked everything", () => {
  settings.unLockAll = true;
  expect(SystemLock.isUnlock("Guild")).toBe(true);
  expect(SystemLock.isUnlock("unheard of")).toBe(true);
  for (const [value, isOpen] of [
    [0, false],
    ["0", true],
    [false, true],
    [undefined, true],
  ] as const) {
    settings.Guild = value;
    expect(SystemLock.isUnlock("Guild"), `${value}`).toBe(isOpen);
  }
});

it("requires the server to have been open for long enough, except on the first servers", () => {
  player.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  player.UgcManager.serverOpenTime = getNow() - 5 * TIME_ONE_DAY_MSEC;
  expect(SystemLock.isUnlock("ContractPos2CaseA")).toBe(false);
  expect(SystemLock.getDesc("ContractPos2CaseA")).toBe("i18n_4290:i18n_9990(7)");
  player.ServerId = 0;
  expect(SystemLock.isUnlock("ContractPos2CaseA")).toBe(true);
  expect(SystemLock.getDesc("ContractPos2CaseA")).toBe("i18n_4290");
});

it("ends Chinese texts with the word for unlocking, once", () => {
  I18N.subLang = "zh";
  I18N.langCfg = new Map([
    ["i18n_1", "通关普通2-6解锁"],
    ["i18n_2", "通关普通2-6"],
  ]);
  const rule = { ID: 1, UnlockCondition: "", UnlockCondOperator: "", UnlockServerOpen: "" };
  publishTables({
    ...tables,
    UnlockSystemData: [
      { ...rule, TargetType: "said", Desc: "i18n_1" },
      { ...rule, TargetType: "unsaid", Desc: "i18n_2" },
      { ...rule, TargetType: "gated", Desc: "i18n_1", UnlockServerOpen: "6" },
      { ...rule, TargetType: "later", Desc: "i18n_1", UnlockServerOpen: "200" },
      { ...rule, TargetType: "silent", Desc: "" },
    ],
  });
  expect(["said", "unsaid", "gated", "later", "silent"].map((key) => SystemLock.getDesc(key))).toEqual([
    "i18n_1",
    "i18n_2:i18n_18",
    "i18n_1:i18n_18",
    "i18n_1:i18n_9990(201):i18n_18",
    "i18n_18",
  ]);
  publishTables();
});

it("names the property that has to be raised first", () => {
  player.DoubleShotsProp.Level = 999;
  const lock = { lock: true, needProp: "DoubleShotsProp", level: 1000 };
  expect(SystemLock.getPropUpgradeLock("TripleShotsProp")).toEqual(lock);
  player.DoubleShotsProp.Level = 1000;
  expect(SystemLock.getPropUpgradeLock("TripleShotsProp")).toEqual({ lock: false });
  expect(SystemLock.getPropUpgradeLock("AttackProp")).toEqual({ lock: false });
});

it("reports when features may have been unlocked", () => {
  const listener = vi.fn();
  Notifier.listen(GameEventType.SYSTEM_UNLOCK, listener);
  Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
  expect(listener).toHaveBeenCalledTimes(1);
  // Some features unlock on a certain day.
  Notifier.trigger(FrameEvent.TIME_HOURLY);
  expect(listener).toHaveBeenCalledTimes(2);
});
