import { beforeEach, describe, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { Sprite } from "#engine/widgets/sprite";
import "#scripts/client_core/main";
import { Notifier } from "#scripts/client_core/events/notifier";
import { FightEventType } from "#scripts/fight/fight_events";
import "#scripts/fight/fight_hud";
import titleView from "#prefab/fight/fight_title_view";
import type { FightTitleView } from "#scripts/fight/fight_title_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { play } from "../client_core/test_scene";
import { getStageConfig, getTextAt, player, resetPlayer, setManager, showPrefab } from "./hud";

const BOSS_RUSH_STAGE_ID = 310101003;
const COIN_CAVE_STAGE_ID = 320101001;
const LAMP_STAGE_ID = 340101001;
const GUILD_BOSS_STAGE_ID = 370101001;

let titleNode: Node;
let title: FightTitleView;
const timeOut = vi.fn();

beforeEach(() => {
  resetPlayer();
  titleNode = showPrefab(titleView);
  title = titleNode.getComponent("FightTitleView") as FightTitleView;
  const dungeons = { selectedLv: 12, getNowReward: () => ({ count: 1500 }) };
  Object.assign(ConfigLoad, { DungeonListData: dungeons });
  timeOut.mockClear();
  Notifier.listen(GameEventType.DUNGEON_TIME_OUT, timeOut, titleNode);
  return () => Notifier.ignoreScope(titleNode);
});

const getWhiteText = () => title.whiteLabel.wording;
const getTimeText = () => getTextAt(titleNode, "sign.timer.time:lab");

it("shows the progress to the boss, and the time limit of its fight", () => {
  title.onBegin(getStageConfig(220101023), -1000);
  expect(getWhiteText()).toBe("1-2");
  expect(title.loop.progress).toBe(0.6);
  expect(title.secondTimer.active).toBe(false);
  // After a defeat by the boss, the title moves aside for the button that calls the boss again.
  player.CurProgressLoop = 1;
  title.onBegin(getStageConfig(220101023), -1000);
  expect(title.loop.progress).toBe(1);
  expect(title.sign.x).toBeLessThan(0);
  title.onBegin(getStageConfig(220101025), 30_000);
  expect(title.loop.node.active).toBe(false);
  expect(title.sign.x).toBe(0);
  expect(getTimeText()).toBe("00:30");
  title.onEnd(1, false);
  title.clearTitle();
  expect(title.sign.active).toBe(false);
});

describe("a dungeon", () => {
  it("ends once when its time is up, at the speed of the game", async () => {
    title.onBegin(getStageConfig(BOSS_RUSH_STAGE_ID), 3000);
    await play(0.1);
    expect(getWhiteText()).toBe("i18n_5079 12");
    expect(getTextAt(titleNode, "layout.dungeon.pro")).toBe("3/10");
    expect(title.dungeon.active).toBe(true);
    Notifier.trigger(GameEventType.TimeScaleChange, 2);
    game.step(1.2);
    Notifier.trigger(GameEventType.TimeScaleChange, 1);
    expect(getTimeText()).toBe("00:00");
    expect(timeOut).toHaveBeenCalledTimes(0);
    // The next stage of the run continues with the same clock.
    title.onBegin(getStageConfig(BOSS_RUSH_STAGE_ID + 1), -1000);
    game.step(5);
    expect(timeOut).toHaveBeenCalledOnce();
  });

  it("that is decided stops its clock, however late the server responds", () => {
    const field = { _fight_result: -100 };
    Object.assign(player, { _cur_fight_id: 1001, _fight_fields: { 1001: field } });
    title.onBegin(getStageConfig(BOSS_RUSH_STAGE_ID), 3500);
    game.step(1);
    field._fight_result = 1;
    game.step(5);
    expect(getTimeText()).toBe("00:02");
    expect(timeOut).toHaveBeenCalledTimes(0);
  });

  it("shows the coins won from its boss, and never ends the coin cave by itself", () => {
    title.onBegin(getStageConfig(COIN_CAVE_STAGE_ID), 3000);
    const hit = (hp: number, maxHp: number) => {
      Notifier.trigger(FightEventType.COIN_BOSS_HP_CHANGE, { hp, maxHp });
      game.step(0.1);
      return getTextAt(titleNode, "layout.coin.count:lab");
    };
    expect(hit(400, 1000)).toBe("900");
    expect(hit(0, 0)).toBe("0");
    game.step(5);
    expect(timeOut).not.toHaveBeenCalled();
  });

  it("of the lamp shows neither stages nor a level", async () => {
    title.onBegin(getStageConfig(LAMP_STAGE_ID), 60_000);
    await play(0.1);
    expect(getWhiteText()).toBe("i18n_5082");
    expect(title.dungeon.active).toBe(false);
    expect(title.coin.active).toBe(false);
  });
});

describe("the guild's boss", () => {
  const getBar = () =>
    titleNode.find("guild_bar.progressBar")?.getComponent<ProgressBar>("ProgressBar") as ProgressBar;
  const getShownTitle = () => {
    const fill = getBar().node.getChildByName("bar") as Node;
    const behind = getBar().node.getChildByName("bar_bg") as Node;
    const count = titleNode.find("guild_bar.count");
    return [
      count?.active && getTextAt(count, "num"),
      fill.getComponent(Sprite)?.color,
      getBar().progress,
      Number((behind.width / getBar().totalLength).toFixed(3)),
    ];
  };

  beforeEach(() => {
    const { RealKillHpRatio = 0 } = ConfigLoad.GuildBossConfigData.getOne(1) ?? {};
    const totalHealth = RealKillHpRatio * 1000;
    setManager("GuildManager", { getBattleBossData: () => ({ id: 1, damage: 2.5 * totalHealth }) });
    title.onBegin(getStageConfig(GUILD_BOSS_STAGE_ID), 60_000);
    return () => setManager("GuildManager");
  });

  it("continues where the guild stopped, and adds the damage of this fight", () => {
    const totalHealth = (ConfigLoad.GuildBossConfigData.getOne(1)?.RealKillHpRatio ?? 0) * 1000;
    const hurt = (bars: number) => Notifier.trigger(FightEventType.GUILD_BOSS_DAMAGED, bars * totalHealth);
    expect(getShownTitle()).toEqual(["2", "#ffc23e", 0.5, 0.5]);
    hurt(0.25);
    hurt(0.25);
    expect(getShownTitle()).toEqual(["2", "#ffc23e", 0.25, 0.5]);
    game.step(0.1);
    expect(getShownTitle()).toEqual(["2", "#ffc23e", 0.25, 0.4]);
    hurt(0.75);
    expect(getShownTitle()).toEqual(["3", "#ffc23e", 0.75, 1]);
  });

  it("shows an empty bar without data", () => {
    setManager("GuildManager", { getBattleBossData: () => undefined });
    title.onBegin(getStageConfig(GUILD_BOSS_STAGE_ID), 60_000);
    expect(getShownTitle()).toEqual([false, "#eb3c3c", 0, 0]);
  });
});
