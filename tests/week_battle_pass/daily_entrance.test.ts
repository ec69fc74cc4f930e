import { beforeEach, expect, it, vi } from "vitest";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { SystemLock } from "#scripts/game_data/systemLock";
import { DailyTaskEntrance } from "#scripts/offers/week_battle_pass/daily_task_entrance";
import { type OpenHall, openHall } from "../hall/open_hall";

const DAILY_TASKS_LOCK = "DailyTaskIcon";
const GUIDE_BOOK_LOCK = "Guidebook";
const WEEK_PASS_LOCK = "WeekBattlePass";

let hall: OpenHall;
let unlockedKeys: string[];

beforeEach(() => {
  unlockedKeys = [WEEK_PASS_LOCK];
});

async function open(isOn = true) {
  hall = await openHall();
  SystemInfo.smod_week_battle_pass = isOn;
  Object.assign(GameDataTask, { dailyTaskRedpoint: false, dailyTaskAdpoint: false });
  vi.spyOn(SystemLock, "isUnlock").mockImplementation((lock) => unlockedKeys.includes(`${lock}`));
  const entrance = hall.scene.node.getComponentInChildren(DailyTaskEntrance) as DailyTaskEntrance;
  entrance.init();
  return entrance;
}

const setBadge = (key: string, isLit: boolean) => RedDotSystem.getInstance().setRedDot(key, isLit);
const getBadges = ({ redpoint, adpoint }: DailyTaskEntrance) => [redpoint.node.active, adpoint.node.active];

it("also leads to the week pass, and shows its badge", async () => {
  const entrance = await open();
  expect(entrance.node.active).toBe(true);
  expect(getBadges(entrance)).toEqual([false, false]);
  setBadge("WeekBattlePass", true);
  expect(getBadges(entrance)).toEqual([true, false]);
  // The window shows a badge of its own under the same key. The entrance must still follow that key.
  await hall.openWindow("daily_handbook_window");
  setBadge("WeekBattlePass", false);
  expect(getBadges(entrance)).toEqual([false, false]);

  unlockedKeys = [GUIDE_BOOK_LOCK];
  setBadge("HandbookEquip", true);
  expect(getBadges(entrance)).toEqual([true, false]);
  setBadge("HandbookEquip", false);
  unlockedKeys = [];
  entrance.init();
  expect(entrance.node.active).toBe(false);
});

it("shows the badge for an ad only if nothing else is due and ads aren't free", async () => {
  const entrance = await open();
  GameDataTask.dailyTaskAdpoint = true;
  const isFree = vi.spyOn(GameDataTask, "isFreeAd").mockReturnValue(false);
  entrance.updateRedpoint();
  expect(getBadges(entrance)).toEqual([false, true]);
  isFree.mockReturnValue(true);
  entrance.updateRedpoint();
  expect(getBadges(entrance)).toEqual([true, false]);
});

it("ignores the pass if that is disabled", async () => {
  const entrance = await open(false);
  expect(entrance.node.active).toBe(false);
  unlockedKeys = [DAILY_TASKS_LOCK, WEEK_PASS_LOCK];
  entrance.init();
  setBadge("WeekBattlePass", true);
  expect(entrance.node.active).toBe(true);
  expect(getBadges(entrance)).toEqual([false, false]);
  setBadge("WeekBattlePass", false);
});
