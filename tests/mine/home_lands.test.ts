import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { clock } from "#engine/clock";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { parseItems } from "#scripts/game_data/tables/items";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import type { MineRegionRank } from "#scripts/mine/mine_region_rank";
import { MineRegionRankData } from "#scripts/mine/mine_region_rank_data";
import { formatNumeral } from "#scripts/mine/numeral_word";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { sumRewards } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import { countDugBlocks, onNewDay } from "#server/game/mine/mine_region";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { tables } from "#server/game/tables";
import { clock as device } from "../client_core/scripted_connections";
import { sendRequest } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const HOME_LAND_ID = 3;

let game: OpenGame;
let player: Player;
let services: RealServices;

const setTime = (time: string) => device.shiftWallClock(parseDateMs(time) - clock.now());

beforeAll(async () => {
  game = await openGame();
  setTime("2026-12-03 10:00:00");
  ({ player, services } = await playUnlockedGame(game));
  Object.assign(player.record.MineManager, { Deep: 200, DeepEnd: 250 });
  sendRequest(player, "Up_Load_City", { City: HOME_LAND_ID });
  services.service.settleOnlinePlayers();
  await game.play(3);
}, 60_000);

/** Begins each test before the player has dug. */
beforeEach(async () => {
  const { RegionMgr } = player.record;
  Object.assign(RegionMgr, { MineCount: 0, DayMineCount: 0 });
  RegionMgr.PersonStatus.clear();
  services.service.deliver();
  await resetGame(game);
  // A new day brings boxes, which would open after the rewards.
  vi.spyOn(unopenedBoxes, "offerNextBox").mockReturnValue();
});

it("finds the player's home region from their location", async () => {
  const findRegionId = async (homeLand: object) => {
    core.SDK.ipLocInfo = homeLand as never;
    return (await MineRegionRankData.getLoginRegion())?.ID;
  };
  const found = [
    await findRegionId({ ok: 1, province: "i18n_26000005" }),
    // If two names match, the region that comes first in the table counts.
    await findRegionId({ ok: 1, province: "between Windy Ridge and Noodle Falls" }),
    await findRegionId({ ok: 1, province: "nowhere" }),
    await findRegionId({ ok: 0, province: "Noodle Falls" }),
  ];
  expect(found).toEqual([5, 3, 12, 12]);
  vi.spyOn(HTTP, "request").mockImplementation((_address, { onFail }) => onFail?.("timeout"));
  expect(await findRegionId({})).toBe(12);
});

it("counts the player's digs for their home region, rewards milestones, and shows all regions", async () => {
  const countDugAtHome = () => sendRequest(player, "Get_Rank_List", { ID: 1000 }).RankInfo[HOME_LAND_ID][0];
  const before = countDugAtHome();
  countDugBlocks(player, 45);
  expect(countDugAtHome()).toBe(before + 45);
  services.service.deliver();
  await game.play(0.2);
  expect(MineRegionRankData.isRed()).toBe(true);
  const window = await game.openWindow<MineRegionRank>("mine_region_rank");
  await game.play(0.5);
  expect(window.ownTodayLabel.text).toBe("45");
  expect(window.rankLabel.text.length).toBeGreaterThan(0);
  expect(window.table.getCellDatalist()?.length).toBe(12);
  const ownCell = window.ownHolder.children[0];
  await game.tapAndWait(ownCell.find("claim:but"));
  (await game.findWindow<MineRegionRank>("reward_show_window")).close();
  await game.play(0.5);
  expect(player.record.RegionMgr.PersonStatus.keys().map(Number)).toEqual([1]);
  expect(MineRegionRankData.isRed()).toBe(false);
  expect(ownCell.find("claim:but")?.active).toBe(false);
  expect(sendRequest(player, "Get_Rank_Mine_Reward", { ID: 1 }).Code).toBe(Code.AlreadyClaimed);

  onNewDay(player);
  services.service.deliver();
  await game.play(0.2);
  expect(player.record.RegionMgr.MineCount).toBe(45);
  expect(player.record.RegionMgr.DayMineCount).toBe(0);
});

it("rewards sharing once a day", async () => {
  const tip = vi.spyOn(GF, "showTip").mockReturnValue();
  vi.spyOn(core.Frame, "canShare2SNS").mockReturnValue(false);
  const window = await game.openWindow<MineRegionRank>("mine_region_rank");
  expect(window.shareTips.active).toBe(true);
  expect(window.shareCountLabel.text).toBe("20");
  await game.tapAndWait(window.node.find("btm.Layout.share"));
  (await game.findWindow<MineRegionRank>("reward_show_window")).close();
  await game.play(0.5);
  expect(window.shareTips.active).toBe(false);
  await game.tapAndWait(window.node.find("btm.Layout.share"));
  expect(tip).toHaveBeenCalledWith("i18n_12328(one)");
  expect([10, 11, 30, 32].map(formatNumeral)).toEqual(["ten", "tenone", "threeten", "threetentwo"]);
});

it("ends, mails unclaimed rewards, and restarts every four weeks", async () => {
  const { RegionMgr, MailMgr } = player.record;
  const playAt = async (time: string) => {
    setTime(time);
    services.service.settleOnlinePlayers();
    await game.play(1);
  };
  onTestFinished(async () => {
    // The server refuses requests for a while after the restart.
    setTime("2026-12-28 10:00:00");
    await resetGame(game);
    // Wait until the new day's offers have opened. `resetGame` closes them before the next test.
    await game.play(3);
  });
  // Version 0 stands for the first run.
  expect(RegionMgr.Version).toBe(0);
  countDugBlocks(player, 55);
  expect(sendRequest(player, "Get_Rank_Mine_Reward", { ID: 1 }).Code).toBe(0);
  services.service.deliver();
  await game.play(0.2);
  const time = MineRegionRankData.getActivityTime()?.getTimeCmpInfo();
  expect(time?.state).toEqual(ActivityTimeState.running);
  expect(Number(time?.leftTime)).toBeLessThan(4 * 86_400);
  const window = await game.openWindow<MineRegionRank>("mine_region_rank");
  await game.waitUntil(() => window.historyCountry > 1000);
  await playAt("2026-12-07 04:00:10");
  expect(window.leftTime.text).toBe("0");
  // The list of events shows it as "Off-Season".
  expect(MineRegionRankData.isOpen()).toBe(true);
  // The unclaimed rewards: those of the player's second milestone, and of all milestones that the regions
  // have reached together.
  const unclaimedRows = Object.values(tables.KuangShanACTConfigData.getAll()).filter(
    ({ ID }) => ID === 2 || ID > 100,
  );
  const items = Object.entries(
    sumRewards(
      unclaimedRows
        .flatMap(({ Reward }) => parseItems(Reward))
        .map(({ itemId, count }) => ({ [itemId]: count })),
    ),
  );
  const mails = MailMgr.Mails.values().map(({ MailRewards }) =>
    MailRewards.values().map(({ ItemId, Count }) => [`${ItemId}`, Count]),
  );
  expect(mails).toContainEqual(items);
  // Players who haven't dug get no mail, and can't claim what their nation has reached either.
  RegionMgr.MineCount = 0;
  RegionMgr.WholeNationStatus.clear();
  services.service.deliver();
  await game.play(0.2);
  expect(window.nationHolder.children[0].find("claim:but")?.active).toBe(false);
  RegionMgr.MineCount = 55;

  await playAt("2026-12-28 04:00:10");
  expect(window.historyCountry).toBeLessThan(1000);
  expect(RegionMgr.MineCount).toBe(0);
  expect(RegionMgr.PersonStatus.size).toBe(0);
  expect(MineRegionRankData.isRed()).toBe(false);
  const { MaxMineCount } = sendRequest(player, "Get_Rank_List", { ID: 1000 });
  expect(MaxMineCount).toBeLessThan(1000);
  expect(sendRequest(player, "Get_Rank_Mine_Reward", { ID: 2 }).Code).toBe(Code.JustEnded);
  // A new player wasn't in the last run, and gets nothing for it.
  const { size } = MailMgr.Mails;
  RegionMgr.Version = 0;
  services.service.settleOnlinePlayers();
  expect(RegionMgr.Version).toBeGreaterThan(0);
  expect(MailMgr.Mails.size).toEqual(size);
});
