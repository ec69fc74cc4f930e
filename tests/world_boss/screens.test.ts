import "#scripts/client_core/main";
import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import type { DungeonWindow } from "#scripts/dungeon/dungeon_detail_window";
import { DungeonItem } from "#scripts/dungeon/dungeon_item";
import type { DungeonView } from "#scripts/dungeon/dungeon_view";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { AppConst } from "#scripts/protocol/app_const";
import type { BossPlayer } from "#scripts/world_boss/boss_entries";
import { BossRace } from "#scripts/world_boss/boss_race";
import type { FightWorldbossView } from "#scripts/world_boss/fight_worldboss_view";
import GameDataWorldBoss from "#scripts/world_boss/gamedata_worldboss";
import type { WorldbossDetailWindow } from "#scripts/world_boss/worldboss_detail_window";
import type { WorldbossRankWindow } from "#scripts/world_boss/worldboss_rank_window";
import type { WorldbossResultWindow } from "#scripts/world_boss/worldboss_result_window";
import type { WorldbossRewardWindow } from "#scripts/world_boss/worldboss_reward_window";
import { getOrCreateStack } from "#server/game/bag";
import { parseDateMs } from "#server/game/days";
import { addMember, removeMember } from "#server/game/guild/guild_members";
import {
  createGuild,
  editGuild,
  type Guild,
  getMemberIds,
  removeGuild,
} from "#server/game/guild/guild_store";
import type { Player } from "#server/game/player";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const BOSS_ZONE_ID = AppConst.WorldBossId;
const HORN_ID = 11021008;

let game: OpenGame;
let player: Player;
let services: RealServices;

beforeAll(async () => {
  game = await openGame();
  setTime("2027-01-06 10:00:00");
  ({ player, services } = await playUnlockedGame(game));
  player.record.UgcManager.serverOpenTime = 0;
  services.service.settleOnlinePlayers();
  // Wait until the windows that appear after a login have opened. `resetGame` closes them before each test.
  await game.play(3);
}, 60_000);

beforeEach(async () => {
  setTime("2027-01-06 10:00:00");
  // Forget the time of the last fights, which may be later.
  player.serverState.usedUntil = undefined;
  getOrCreateStack(player.record, HORN_ID).Count = 3;
  setStrength(5000);
  leaveGuild();
  services.service.settleOnlinePlayers();
  await resetGame(game);
});

const setTime = (text: string) => device.shiftWallClock(parseDateMs(text) - clock.now());

function setStrength(level: number) {
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = level;
}

function leaveGuild() {
  const { players, record, id } = player;
  const guild = editGuild(players, record.GuildManager.GuildId);
  if (!guild) return;
  removeMember(players, guild, id);
  if (getMemberIds(guild).length === 0) removeGuild(players, guild.id);
}

const openDetails = () => game.openWindow<WorldbossDetailWindow>("worldboss_detail_window");
const isOnMainLine = () => FightManager.getCurrentType() === AppConst.MainFieldType;
const findFightView = () =>
  game.waitUntil(() => {
    const view = GameViewFactory.findView("fight_worldboss_view")[0]?.getMainComp();
    return (view as FightWorldbossView | undefined)?.isShow ? (view as FightWorldbossView) : undefined;
  });

it("leads from the list of dungeons through the fight to its result, and back", async () => {
  // Five weeks later, the boss is the same, but the player hasn't seen it yet.
  setTime("2027-02-10 10:00:00");
  services.service.settleOnlinePlayers();
  expect(GameDataWorldBoss.isRed()).toBe(true);
  Jump.to(JumpTarget.Dungeon);
  const page = (await game.waitUntil(() =>
    GameViewFactory.findView("dungeon_view")[0]?.getMainComp(),
  )) as DungeonView;
  await game.waitUntil(() => page.list.isItemInitCompleted());
  page.list.scrollToIndexItem(6);
  await game.play(0.5);
  const bossCell = page.list.node
    .getComponentsInChildren(DungeonItem)
    .find((cell) => cell.getZoneID() === BOSS_ZONE_ID);
  await game.tapAndWait(bossCell?.getBtnGoNode());
  const window = await game.findWindow<WorldbossDetailWindow>("worldboss_detail_window");
  expect(GameDataWorldBoss.isRed()).toBe(false);
  expect(window.dailyDoneMark.active).toBe(false);
  expect(window.ownRow.rankLabel.text).toBe("--");

  const horns = getOrCreateStack(player.record, HORN_ID).Count;
  // The button is disabled for the second tap.
  game.tap(window.fightButton.node);
  await game.tapAndWait(window.fightButton.node);
  const view = await findFightView();
  await game.play(8);
  expect(view.damageLabel.text).not.toBe("0");
  const ownRow = view.rows.find(({ selfBg, node }) => node.active && selfBg.active);
  expect(ownRow?.damageLabel.text).toBe(view.damageLabel.text);
  await game.tapAndWait(view.skipButton.node);

  const result = await game.findWindow<WorldbossResultWindow>("worldboss_result_window");
  const { FightDamage = 0, Rank } = GameDataWorldBoss.fightMsg ?? {};
  expect(player.record.WorldBossMgr.DmgRecord).toEqual(FightDamage);
  expect(getOrCreateStack(player.record, HORN_ID).Count).toEqual(horns - 1);
  expect(result.newRecord.active).toBe(true);
  expect(result.now.text).toEqual(String(Rank));
  expect(isOnMainLine()).toBe(true);
  await game.tapAndWait(result.node.find("window.sure:but"));
  const after = await game.findWindow<WorldbossDetailWindow>("worldboss_detail_window");
  expect(after.dailyDoneMark.active).toBe(true);
  expect(after.ownRow.rankLabel.text).toEqual(String(Rank));
}, 90_000);

it("shows the result even if a page of the hall replaces the fight's final screen", async () => {
  const send = vi.spyOn(core.TCP, "sendMsg");
  // However late the first fight arrives, a second one would cost another ticket.
  for (let taps = 0; taps < 2; taps++) GameDataWorldBoss.c2sChallengeTarget();
  expect(send).toHaveBeenCalledOnce();
  const view = await findFightView();
  await game.play(1);
  FightManager.endReport();
  expect(view.finalMessage.active).toBe(true);
  GameViewFactory.showView("dungeon_view");
  await game.play(2);
  expect(isOnMainLine()).toBe(true);
  await game.findWindow("worldboss_result_window");
});

it("a fight that starts late replaces the dungeon that the player has entered in the meantime", async () => {
  const id = AppConst.DungeonTypeCoinId;
  getOrCreateStack(player.record, ConfigLoad.DungeonListData.getOne(id)?.Ticket ?? 0).Count = 1;
  // A strong player could clear the dungeon before the boss fight starts.
  setStrength(1);
  services.service.settleOnlinePlayers();
  Jump.to(JumpTarget.Dungeon);
  await game.play(1);
  const entrance = await game.openWindow<DungeonWindow>("dungeon_detail_window", { id });
  await game.tapAndWait(entrance.goButton);
  const page = GameViewFactory.findView("dungeon_view")[0].getMainComp() as DungeonView;
  await game.waitUntil(() => page.fightPanel.active);
  GameDataWorldBoss.c2sChallengeTarget();
  await findFightView();
  await game.play(1);
  FightManager.endReport();
  await game.findWindow("worldboss_result_window");
  expect(page.fightPanel.active).toBe(false);
  expect(isOnMainLine()).toBe(true);
});

describe("the fight button", () => {
  const isEnabled = ({ fightButton }: WorldbossDetailWindow) => fightButton.interactable;

  it("is enabled again after a refusal, and after a lost connection", async () => {
    player.record.WorldBossMgr.LastRecordTime = clock.now() / 1000;
    services.service.deliver();
    const window = await openDetails();
    // The server's clock has passed closing time, which the client doesn't know yet.
    vi.spyOn(GameDataWorldBoss, "isDailyTimeOpen").mockReturnValue(true);
    setTime("2027-01-06 23:00:00");
    game.tap(window.fightButton.node);
    await game.waitUntil(() => isEnabled(window));
    setTime("2027-01-06 11:00:00");
    vi.spyOn(GameDataWorldBoss, "c2sChallengeTarget").mockImplementation(() => services.disconnect());
    game.tap(window.fightButton.node);
    expect(isEnabled(window)).toBe(false);
    expect(window.dailyDoneMark.active).toBe(true);
    // The player returns on another day.
    player.record.WorldBossMgr.LastRecordTime = 1;
    services.reconnect();
    await game.waitUntil(() => isEnabled(window));
    expect(window.dailyDoneMark.active).toBe(false);
    expect(isOnMainLine()).toBe(true);
  }, 60_000);

  it("starts no fight at night or without a horn", async () => {
    const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
    const c2sChallengeTarget = vi.spyOn(GameDataWorldBoss, "c2sChallengeTarget");
    const window = await openDetails();
    getOrCreateStack(player.record, HORN_ID).Count = 0;
    services.service.deliver();
    await game.play(1);
    await game.tapAndWait(window.fightButton.node);
    (await game.findWindow<BaseWindow>("com_exchange_window")).close();
    await game.play(0.5);
    setTime("2027-01-06 22:00:02");
    await game.tapAndWait(window.fightButton.node);
    expect(tip).toHaveBeenLastCalledWith("i18n_10395:6:00-22:00");
    expect(c2sChallengeTarget).not.toHaveBeenCalled();
  });
});

describe("the ranking", () => {
  it("shows players and guilds, each only on their own tab", async () => {
    const window = await game.openWindow<WorldbossRankWindow>("worldboss_rank_window");
    await game.waitUntil(() => window.list.getVisibleCellList().length > 0);
    expect(window.topItems.map(({ none }) => none.active)).toEqual([false, false, false]);
    const players = await GameDataWorldBoss.getPlayerRankList();
    expect(window.list.getCellDatalist()).toEqual(players.slice(3));

    // The guilds' response is still pending when the player switches back.
    window.onClickToggle(undefined, 1);
    window.onClickToggle(undefined, 0);
    await game.play(1);
    expect(window.list.getCellDatalist()).toEqual(players.slice(3));
    expect(window.player.active).toBe(true);
    expect(window.guild.active).toBe(false);

    window.onClickToggle(undefined, 1);
    await game.play(1);
    expect(window.list.getCellDatalist()).toHaveLength(17);
    expect(window.ownGuildRow.none.active).toBe(true);
    expect(window.topItems[0].progressLabel.text).toEqual(expect.stringMatching(/^ID:\d+$/));
    window.onClickLocation();
    const rewards = await game.findWindow<WorldbossRewardWindow>("worldboss_reward_window");
    expect(rewards.list.getCellDatalist()).toHaveLength(12);
  });

  it("treats a refused request as an empty ranking, and requests it again", async () => {
    vi.spyOn(core.TCP, "isOpened").mockReturnValue(false);
    expect(await GameDataWorldBoss.getPlayerRankList(true)).toEqual([]);
    const { idx, data } = GameDataWorldBoss.getSelfPlayerRankData();
    expect(idx).toBe(0);
    expect(data.Uid).toEqual(player.id);
    vi.restoreAllMocks();
    const response = GameDataWorldBoss.getPlayerRankList();
    await game.play(0.5);
    expect((await response).length).toBeGreaterThan(0);
  });
});

it("doesn't replay a fight without a report", () => {
  vi.spyOn(Log, "e").mockReturnValue(undefined);
  const entered = vi.fn();
  Notifier.listen(GameEventType.ENTER_FIGHT_WITH_DATA, entered, entered);
  for (const FightResult of [undefined, [1, [], 5]])
    GameDataWorldBoss.onFightResult({ FightResult, Rank: 3 } as never);
  Notifier.ignoreScope(entered);
  expect(entered.mock.calls).toEqual([]);
  expect(GameDataWorldBoss.fightMsg).toBeUndefined();
});

it("has a reward for every rank", () => {
  const getFirstRank = (rankIndex: number, kind: "player" | "guild" = "player") =>
    GameDataWorldBoss.getRewardByIdx(kind, 360100101, rankIndex)?.min;
  expect(getFirstRank(0)).toBe(5001);
  expect(getFirstRank(5)).toBe(4);
  expect(getFirstRank(9999)).toBe(5001);
  expect(getFirstRank(0, "guild")).toBe(1001);
  expect(GameDataWorldBoss.getRewardByIdx("player", 1, 1)).toBeNull();
});

it("moves the player up as their damage grows", () => {
  const others = [500, 300, 100].map((BossDamage, Uid) => ({ Uid, BossDamage }) as BossPlayer);
  const race = new BossRace(others, 7);
  const getRanks = (damage: number) =>
    race.getRunnersAround(damage).map(({ rank, entry }) => [rank, entry.BossDamage]);
  expect(getRanks(0)).toEqual([
    [2, 300],
    [3, 100],
    [7, 0],
  ]);
  expect(getRanks(200)).toEqual([
    [2, 300],
    [3, 200],
    [4, 100],
  ]);
  expect(getRanks(900)[0]).toEqual([1, 900]);
});

it("shows the new boss while its window is open", async () => {
  setTime("2027-01-10 21:30:00");
  const window = await openDetails();
  const rewards = await game.openWindow<WorldbossRewardWindow>("worldboss_reward_window", { page: 0 });
  const last = window.nameLabel.text;
  const getBestDamage = async () => {
    const response = GameDataWorldBoss.getGuildRankList();
    await game.play(0.5);
    return (await response)[0].BossTotalDamage;
  };
  setTime("2027-01-11 05:59:58");
  const lastBest = await getBestDamage();
  // The server updates all players some seconds after the hour.
  await game.play(4);
  services.service.settleOnlinePlayers();
  await game.play(1);
  expect(window.nameLabel.text).not.toBe(last);
  expect(rewards.bossNameLabel.text).toBe(window.nameLabel.text);
  expect(await getBestDamage()).not.toBe(lastBest);
});

it("shows the rank of a guild that the player has just joined, and adds their fight to its damage", async () => {
  setTime("2027-01-12 10:00:00");
  const response = GameDataWorldBoss.getGuildRankList();
  await game.play(0.5);
  const [, second] = await response;
  addMember(player.players, editGuild(player.players, second.GuildId) as Guild, player.id);
  services.service.deliver();
  await game.play(0.5);
  const window = await openDetails();
  // Wait for the rankings, which the window requests when it opens.
  await game.play(0.5);
  expect(window.ownGuildRow.rankLabel.text).toBe("2");
  await game.tapAndWait(window.fightButton.node);
  await findFightView();
  FightManager.endReport();
  await game.findWindow("worldboss_result_window");
  await game.play(0.5);
  const { FightDamage = 0 } = GameDataWorldBoss.fightMsg ?? {};
  const after = GameDataWorldBoss.getSelfGuildRankData()?.data;
  // Such large sums are rounded.
  expect(after?.BossTotalDamage).toBeCloseTo(second.BossTotalDamage + FightDamage, -3);
});

it("shows a guild that is newer than the ranking", async () => {
  const { players, id } = player;
  const founded = createGuild(players, { icon: 1, joinType: 1, joinCondition: 1, founder: id });
  addMember(players, founded, id);
  services.service.deliver();
  await game.play(0.5);
  const window = await openDetails();
  expect(window.ownGuildRow.idLabel.text).toBe(`ID:${founded.id}`);
});
