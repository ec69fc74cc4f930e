import { beforeAll, beforeEach, expect, it } from "vitest";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { ShopView } from "#scripts/shop/shop_view";
import { getOrCreateStack } from "#server/game/bag";
import { addGoods as keep, setMainProgress } from "../gear/game_with_gear";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, setLineup } from "../roster/gloops";
import { RELIC_DUST_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

const STAGE_ID = 220601015;
const LEVEL_UP_QUEST_ID = 51010042;
const RESEARCH_QUEST_ID = 51010044;
const USE_DUST_QUEST_ID = 51010065;
const FIGHT_BOSS_QUEST_ID = 51010082;
const MOUNT_TRIAL_QUEST_ID = 51010211;
const TALENTS_QUEST_ID = 51010049;
const DIG_QUEST_ID = 51010062;
const LADLE_ID = 810010001;
const MAIN_LINE = 1;
const MAX_LEVEL_WITHOUT_STARS = 100;
const SKILLS_TAB = 1;
const SECOND_RELIC_PRICE = 24;
const HEROES_PATH = "personal_role_window.windowNode.sheet.buttons";

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  await play.change(() => setMainProgress(play.player.record, STAGE_ID, LEVEL_UP_QUEST_ID));
  // Wait until the windows at login and the offers for this stage have opened.
  await game.play(3);
}, 60_000);

beforeEach(() => resetGame(game));

/** Sets a line-up of two gloops at these levels. */
function setFighters(levels: [leader: number, second: number], second = GLOOP_SS_ID) {
  const { record } = play.player;
  for (const id of record.GloopManager.keys()) record.GloopManager.remove(id);
  addGloop(record, GLOOP_A_ID, { Level: levels[0] });
  addGloop(record, second, { Level: levels[1] });
  setLineup(record, MAIN_LINE, [GLOOP_A_ID, second]);
}

function setDust(count: number) {
  const { record } = play.player;
  keep(record.RemainsManager.Remains, [LADLE_ID]);
  getOrCreateStack(record, RELIC_DUST_ID).Count = count;
}

it.each([
  [
    "a gloop that can still grow",
    LEVEL_UP_QUEST_ID,
    () => setFighters([MAX_LEVEL_WITHOUT_STARS, 5]),
    `${HEROES_PATH}.upgrade:but`,
  ],
  [
    "a gloop that needs a star",
    LEVEL_UP_QUEST_ID,
    () => setFighters([MAX_LEVEL_WITHOUT_STARS, MAX_LEVEL_WITHOUT_STARS], GLOOP_S_ID),
    `${HEROES_PATH}.break:but`,
  ],
  ["the mine", DIG_QUEST_ID, () => {}, "mine_main_window"],
  ["the lab", RESEARCH_QUEST_ID, () => {}, "research_main_window"],
  ["the talents", TALENTS_QUEST_ID, () => {}, "personal_mastery_window"],
  [
    "the next relic to find",
    USE_DUST_QUEST_ID,
    () => setDust(SECOND_RELIC_PRICE),
    "personal_view.pages.personal_remains_view.btn_find",
  ],
  [
    "an upgrade for a relic",
    USE_DUST_QUEST_ID,
    () => setDust(SECOND_RELIC_PRICE - 1),
    "personal_remains_window.window.btn_upgrade",
  ],
  ["a source of dust", USE_DUST_QUEST_ID, () => setDust(0), "obtain_window.layout.func_item.btn_go"],
  ["the world boss", FIGHT_BOSS_QUEST_ID, () => {}, "worldboss_detail_window.sheet.fight:but"],
  ["the mounts", MOUNT_TRIAL_QUEST_ID, () => {}, "mount_detail_window.windowNode.b_content.Layout.btn_go"],
])("a quest leads to %s, whatever was open last", async (_what, quest, prepare, button) => {
  const { hall, player, change } = play;
  await change(() => {
    setMainProgress(player.record, STAGE_ID, quest);
    prepare();
  });
  Jump.to(JumpTarget.PersonalView, { pages: SKILLS_TAB });
  await game.play(1);
  await game.tapAndWait(hall.bottomBar.toggles[0].node);
  await game.tapAndWait(hall.node.find("main.hall_main_view.main_task.task.inner:but"));
  const [screen, ...path] = button.split(".");
  const isPage = screen === "personal_view";
  const open = await game.waitUntil(() => {
    const [top] = (isPage ? GameViewFactory : ViewFactory).getAllViews(true);
    return top?.node.name === screen ? top : undefined;
  });
  expect(open.node.find(path.join("."))?.activeInHierarchy).toBe(true);
});

it("a quest for summons opens their page, even if the shop was left on another one", async () => {
  const { hall, player, change } = play;
  const GIFTS = 2;
  const SUMMONS = 0;
  const DRAW_QUEST_ID = 51010058;
  await change(() => setMainProgress(player.record, STAGE_ID, DRAW_QUEST_ID));
  const findShop = () => GameViewFactory.findView("shop_view")[0]?.getMainComp() as ShopView | undefined;
  const isAt = (page: number) => findShop()?.tabs.getTabIdx() === page;
  Jump.to(JumpTarget.ShopView, { pages: GIFTS });
  await game.waitUntil(() => isAt(GIFTS));
  await game.play(1);
  await game.tapAndWait(hall.bottomBar.toggles[Const.BOTTOM_TOGGLE.SHOP].node);
  await game.tapAndWait(hall.node.find("main.hall_main_view.main_task.task.inner:but"));
  await game.waitUntil(() => isAt(SUMMONS));
});

it("if one quest of a type has a link, all of them have one", () => {
  const quests = Object.values(ConfigLoad.TaskConfigData.getAll());
  const linkedTypes = new Set(quests.filter(({ todo }) => todo).map(({ typeId }) => typeId));
  expect(linkedTypes.size).toBeGreaterThan(10);
  expect(quests.filter(({ todo, typeId }) => !todo && linkedTypes.has(typeId)).map(({ ID }) => ID)).toEqual(
    [],
  );
});
