import { beforeEach, describe, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { BindingChange } from "#scripts/client_core/binding/obs_agency";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { type DebugEntry, DebugList } from "#scripts/client_core/debug/debug_list";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { handleDirtys } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { warnOfDateStrings } from "#scripts/global/definitions/date_check";
import { openGame } from "../support/open_game";

beforeEach(async () => void (await openGame()));

it("reports the player's progress and power to the operators, as 0 before the login", () => {
  const post = vi.spyOn(HTTP, "post").mockReturnValue();
  Object.assign(SystemInfo, { nativeGA: 0, gaServer: "https://ga/" });
  const getSentProperties = () => JSON.parse(`${post.mock.lastCall?.[2]}`).properties;
  GALog.ga("c_login");
  expect(getSentProperties()).toMatchObject({ proj_chapter_level: 0, proj_fp: 0 });
  vi.spyOn(GameDataPlayer, "getGamePlayer").mockReturnValue({ CurProgress: 220101015 } as GamePlayer);
  vi.spyOn(GameDataPlayer, "getFP").mockReturnValue(4200);
  GALog.ga("c_login");
  expect(getSentProperties()).toMatchObject({ proj_chapter_level: 220101015, proj_fp: 4200 });
  vi.restoreAllMocks();
});

it("notifies screens of changes in the player's record, even in map entries", () => {
  const record = new GameEntity.GamePlayer();
  const screen = new Node("screen").addComponent(BaseComponent);
  const notifiedValues = new Map<string, unknown>();
  const note = ({ key, newVal }: BindingChange) => void notifiedValues.set(key, newVal);
  for (const path of ["CurProgress", "BagManager.11011002.Count"]) screen.bindData(record, path, note);
  record.CurProgress = 5;
  const item = new GameEntity.GameItem();
  item.Count = 3;
  record.BagManager.add(11011002, item);
  handleDirtys(record);
  expect(Object.fromEntries(notifiedValues)).toEqual({ CurProgress: 5, "BagManager.11011002.Count": 3 });
  item.Count = 4;
  handleDirtys(record);
  expect(notifiedValues.get("BagManager.11011002.Count")).toBe(4);
});

it("pauses the battle behind every window, unless the window overrides that", () => {
  class Strip extends BaseWindow {
    override coverFight = false;
  }
  expect(new BaseWindow().coverFight).toBe(true);
  expect(new Strip().coverFight).toBe(false);
});

describe("the debug menu", () => {
  const flatten = (entries: DebugEntry[]): DebugEntry[] =>
    entries.flatMap((entry) => [entry, ...flatten(entry.list ?? [])]);
  const getTitle = ({ title }: DebugEntry) => {
    if (typeof title === "function") return title();
    if (typeof title === "string") return title;
    const [[holder, name], on, off] = title;
    return (holder as Record<string, unknown>)[name] ? on : off;
  };
  const find = (text: string) =>
    flatten(DebugList).find((entry) => getTitle(entry).includes(text)) as DebugEntry;

  it.each([
    ["功能全开", "开启功能全开", "关闭功能全开"],
    ["启动时强制开启debug", "启动时强制开启debug：已关闭", "启动时强制开启debug：已打开"],
    ["所有定时器", "暂停所有定时器", "恢复所有定时器"],
    ["自动释放资源", "开启自动释放资源", "关闭自动释放资源"],
    ["点击复制文本路径", "开启点击复制文本路径", "关闭点击复制文本路径"],
  ])("switches %s", (name, off, on) => {
    const entry = find(name);
    expect(getTitle(entry)).toBe(off);
    entry.callfunc?.();
    expect(getTitle(entry)).toBe(on);
    entry.callfunc?.();
    expect(getTitle(entry)).toEqual(off);
    expect(scheduler.paused).toBe(false);
  });

  it("encodes the parameters in the address of the data tool", () => {
    const openUrl = vi.spyOn(core.Device, "openUrl").mockReturnValue();
    Object.assign(SystemInfo, { gmToolUrl: "https://tool/", loginUrl: "https://login/?a=1&b/" });
    core.UserInfo.playerId = 5;
    find("前往GM调数据").callfunc?.();
    const [{ url }] = openUrl.mock.calls[0];
    expect(Object.fromEntries(new URL(url).searchParams)).toEqual({
      serverUrl: "https://login/?a=1&b",
      playerId: "5",
    });
  });
});

it("warns testers of date formats that some phones can't read", () => {
  const original = Date;
  const print = vi.spyOn(ConsoleTool, "print").mockReturnValue();
  warnOfDateStrings();
  const dates = [new Date("2024/04/01 05:30:00"), new Date(0), new Date("2024-04-01")];
  globalThis.Date = original;
  expect(dates.every((date) => date instanceof Date && !Number.isNaN(date.getTime()))).toBe(true);
  expect(print.mock.calls).toEqual([["错误", expect.stringMatching(/2024-04-01$/)]]);
});
