import { beforeEach, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GuideRow } from "#scripts/commons/guide/guide_def";
import { returnToMainLine } from "#scripts/fight/main_line";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump } from "#scripts/global/definitions/jump";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { GuideCondHandler } from "#scripts/guide/guide_cond_handler";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { getOrCreateStack, give } from "#server/game/bag";
import { COIN_ID, GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { addGoods, setMainProgress } from "../gear/game_with_gear";
import { sendRequest } from "../server/game/new_player";
import { CARROT_SEED_ID, ORE_ID, RELIC_DUST_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const LAST_LESSON_QUEST_ID = 51010045;
const PET_QUEST_ID = 51010033;
const DIG_QUEST_ID = 51010041;
const TWIG_ID = 11031001;
const APRON_ID = 11032001;
const PEBBLE_ID = 11051001;
const CLOUD_ID = 11051002;

/** The guide's lessons, with their first and last step and the progress of a player who gets them. */
const LESSONS = [
  { what: "gear", steps: [10190, 10217], stage: 220101030, quest: 51010012 },
  { what: "skill books", steps: [10390, 10406], stage: 220101100, quest: 51010024 },
  { what: "pets", steps: [10530, 10544], stage: 220102016, quest: 51010033 },
  { what: "a second skill", steps: [10560, 10564], stage: 220102086, quest: 51010033 },
  { what: "the boss rush", steps: [10610, 10612], stage: 220102090, quest: 51010037 },
  { what: "the coin cave", steps: [10630, 10632], stage: 220102090, quest: 51010038 },
  { what: "the mine", steps: [10730, 10745], stage: 220102096, quest: DIG_QUEST_ID },
  { what: "the lab", steps: [10750, 10764], stage: 220103056, inside: "mine_main_window" },
  { what: "the relic village", steps: [10860, 10862], stage: 220107046 },
  { what: "relics", steps: [10870, 10875], stage: 220109046 },
  { what: "the field", steps: [10901, 10904], stage: 220203046 },
  { what: "the arena", steps: [11011, 11023], stage: 220206046 },
  { what: "the lamp", steps: [11031, 11034], stage: 220206046 },
  { what: "a second hero", steps: [11041, 11042], stage: 220301016 },
  { what: "the land", steps: [11101, 11110], stage: 220310106 },
  { what: "the mount trial", steps: [11301, 11304], stage: 220604106 },
];
/** Number of half seconds without the guide after which the player closes what is open. */
const MAX_SILENT_HALF_SECONDS = 4;
const OFFERS_WINDOW = "time_limit_window";

let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
}, 60_000);

/** The step that lets players close the gear window if they can't raise their gear yet. */
const CLOSE_UNRAISED_GEAR_ID = 10216;

/**
 * Whether the player of these tests never gets this step. The shop already opens on the page with the draws,
 * so nobody has to tap its tab.
 */
const isSkipped = ({ ID, target }: GuideRow) => target?.type === "shop_tab" || ID === CLOSE_UNRAISED_GEAR_ID;

const findVisibleNode = (node: Node, name: RegExp): Node | undefined => {
  if (!node.activeInHierarchy) return undefined;
  for (const child of [...node.children].reverse()) {
    const found = findVisibleNode(child, name);
    if (found) return found;
  }
  return name.test(node.name) ? node : undefined;
};

/**
 * Closes the top window, or lets the guide look for its next step. Called while the guide points at nothing.
 */
function closeOrContinue() {
  const top = ViewFactory.viewRoot?.children.filter(({ activeInHierarchy }) => activeInHierarchy).at(-1);
  // The offers window has no close button. A tap outside closes it.
  if (top?.name === OFFERS_WINDOW) return ViewFactory.closeWindow(OFFERS_WINDOW);
  const closeButton = top && findVisibleNode(top, /^(btn_)?(close|save|ok)/);
  if (!closeButton) return Notifier.trigger(GameEventType.GUIDE_TRY_START);
  expect(GuideManager.blockView?.blocker.activeInHierarchy, `${top?.name} takes no taps`).not.toBe(true);
  game.tap(closeButton);
}

const getAllSteps = () => Object.values(ConfigLoad.GuideData.getAll()) as GuideRow[];
const isInLesson = ({ steps: [first, last] }: (typeof LESSONS)[number], { ID }: GuideRow) =>
  ID >= first && ID <= last;

it("has no step that these tests don't cover", () => {
  const untestedSteps = getAllSteps().filter((step) => !LESSONS.some((lesson) => isInLesson(lesson, step)));
  // Hints for quests, and the advice after a lost boss fight. Other tests cover them.
  const hints = [
    "main_task",
    "upgrade_prop",
    "skill_onekey",
    "partner_onekey",
    "boss_call",
    "idle_reward",
    "blessing",
    undefined,
  ];
  expect(untestedSteps.map(({ target }) => target?.type).filter((type) => !hints.includes(type))).toEqual([]);
});

/** Follows the guide until it reaches the step `last`. Returns all steps on the way. */
async function followGuide(last: number, inside?: string) {
  const started = vi.spyOn(GuideManager, "start");
  if (inside) {
    // Open the Homeland, because the mine's button is there.
    Notifier.trigger(GameEventType.HALL_SELECT_VIEW, 1);
    await game.play(0.5);
    await game.openWindow(inside as never);
  }
  const getStartedSteps = () => started.mock.calls.map(([{ id }]) => id);
  for (
    let halfSeconds = 0, silentHalfSeconds = 0;
    halfSeconds < 100 && !getStartedSteps().includes(last);
    halfSeconds++
  ) {
    await game.play(0.5);
    const step = GuideManager.current;
    const target = GuideTargetHandler.getTarget(step?.target);
    silentHalfSeconds = step ? 0 : silentHalfSeconds + 1;
    // The guide is still loading, so the player waits for its pointer.
    if (step && GuideManager.view?.guideEntity !== step) continue;
    // Steps that only highlight something end by themselves after a second, so wait.
    if (step?.isFinishByTime()) continue;
    if (target instanceof Node) game.tap(target);
    else if (step) game.tap(ViewFactory.viewRoot as Node);
    else if (silentHalfSeconds % MAX_SILENT_HALF_SECONDS === 0) closeOrContinue();
  }
  const steps = getStartedSteps();
  started.mockRestore();
  // The guide never appears again if its scene is replaced while it loads.
  await game.waitUntil(() => !GuideManager.isViewLoading);
  closeAllWindows();
  // Leave any other fight, whose result would count for the next player.
  returnToMainLine();
  GuideManager.clear();
  GuideManager.retries.clear();
  // Reset the last finished step, because the next player has the same ID.
  Object.assign(GameDataGuide, { autoFinishedId: 0 });
  return steps;
}

it.each(LESSONS)("teaches $what from the first step to the last", { timeout: 60_000 }, async (lesson) => {
  const { what, steps, stage, quest = LAST_LESSON_QUEST_ID, inside } = lesson;
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);
  setMainProgress(record, stage, quest);
  record.GuideMgr.ID = steps[0] - 1;
  // A player with enough ore is led from the mine to the lab, and only then back to the hall.
  const ores = what === "the mine" ? [] : [ORE_ID];
  const bag = [GEM_ID, COIN_ID, RELIC_DUST_ID, CARROT_SEED_ID, ...ores];
  give(
    record,
    bag.map((itemId) => ({ itemId, count: 10_000 })),
  );
  // Add gear with copies for upgrades.
  addGoods(record.EquipManager.Equips, [TWIG_ID, 1, 5], [APRON_ID, 1, 5]);
  service.deliver();
  SystemInfo.unLockAll = steps[0] > 11000;
  signIn();
  await enterHall(game);
  const followedSteps = await followGuide(steps[1], inside);
  service.close();
  const missingSteps = getAllSteps().filter(
    (step) => isInLesson(lesson, step) && followedSteps.includes(step.ID) === isSkipped(step),
  );
  expect(missingSteps.map(({ ID, target }) => [ID, target?.type])).toEqual([]);
});

it("leads players to the relics once they can pay for one", async () => {
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);
  setMainProgress(record, 220107046, LAST_LESSON_QUEST_ID);
  record.GuideMgr.ID = 10869;
  signIn();
  await enterHall(game);
  const lesson = getAllSteps().find(({ ID }) => ID === 10870) as GuideRow;
  expect(GuideCondHandler.canStart(lesson)).toBe(false);
  give(record, [{ itemId: RELIC_DUST_ID, count: 10 }]);
  service.deliver();
  expect(await followGuide(lesson.ID)).toContain(lesson.ID);
  service.close();
});

it.each([
  { what: "the lamp", key: 11021004, stage: 220206046, steps: [11031, 11032, 11033, 11034] },
  { what: "the mount trial", key: 11021009, stage: 220604106, steps: [11301, 11302, 11303, 11304] },
])(
  "doesn't repeat itself endlessly for a player without a key for $what, but with ads left",
  async ({ key, stage, steps }) => {
    const { service, signIn } = startServices();
    const { record } = signIn() as Player;
    await game.play(0.5);
    setMainProgress(record, stage, LAST_LESSON_QUEST_ID);
    record.GuideMgr.ID = steps[0] - 1;
    getOrCreateStack(record, key).Count = 0;
    service.deliver();
    SystemInfo.unLockAll = true;
    signIn();
    await enterHall(game);
    const followedSteps = await followGuide(steps[3]);
    expect(followedSteps.filter((id) => id > 0)).toEqual(steps);
    service.close();
  },
);

const SECOND_SKILL_STEPS = [10550, 10560, 10561, 10562, 10563, 10564];

/** A lesson has to continue whether or not the player can already do what it teaches. */
it.each([
  {
    what: "gear that can't be raised yet",
    quest: 51010012,
    attack: 20,
    steps: [10200, 10201, 10202, 10203, 10210, 10211, 10212, 10213, 10216, 10217],
  },
  {
    what: "a skill that can't be raised yet",
    quest: 51010024,
    attack: 20,
    skill: 0,
    steps: [10400, 10401, 10402, 10403, 10405, 10406],
  },
  {
    what: "pets that bring the next quest",
    quest: PET_QUEST_ID,
    attack: 100,
    steps: [...SECOND_SKILL_STEPS, 10570],
  },
  {
    what: "pets that bring a quest done long ago",
    quest: PET_QUEST_ID,
    attack: 400,
    steps: [...SECOND_SKILL_STEPS, 10580],
  },
])(
  "continues to the last step after $what",
  { timeout: 60_000 },
  async ({ quest, attack, skill = PEBBLE_ID, steps }) => {
    const { service, signIn } = startServices();
    const { record } = signIn() as Player;
    await game.play(0.5);
    setMainProgress(record, 220102086, quest);
    Object.assign(record.GameSimpleTaskManager.get(quest) as object, { count: 11 });
    record.GuideMgr.ID = steps[0] - 1;
    record.AttackProp.Level = attack;
    addGoods(record.EquipManager.Equips, [TWIG_ID], [APRON_ID]);
    addGoods(record.SkillManager.Skills, [PEBBLE_ID], [CLOUD_ID]);
    if (skill) record.SkillManager.WearSkillRecord.add(1, skill);
    service.deliver();
    signIn();
    await enterHall(game);
    const followedSteps = await followGuide(steps.at(-1) as number);
    service.close();
    // Negative IDs belong to extra hints, such as those after a lost boss fight, which may appear in the
    // meantime.
    expect(followedSteps.filter((id) => id > 0)).toEqual(steps);
  },
);

it.each([
  { who: "goes there before the guide does", dug: 0, steps: [10742, 10743, 10744] },
  { who: "has been there and dug out the first block", dug: 1, steps: [10744] },
  { who: "has dug all that the quest asks for", dug: 10, steps: [] },
])(
  "teaches the mine inside the mine, if at all, to a player who $who",
  { timeout: 60_000 },
  async ({ dug, steps }) => {
    const { service, signIn } = startServices();
    const player = signIn() as Player;
    const { record } = player;
    await game.play(0.5);
    setMainProgress(record, 220102096, DIG_QUEST_ID);
    sendRequest(player, "MineOpen");
    if (dug) sendRequest(player, "MineDig", { Deep: 6, X: 2, ItemType: MineTool.Pickaxe });
    Object.assign(record.GameSimpleTaskManager.get(DIG_QUEST_ID) as object, { count: dug });
    record.GuideMgr.ID = 10729;
    service.deliver();
    signIn();
    await enterHall(game);
    // Hold back offers of packs, because a waiting offer would come before the hint.
    holdPopups("lesson", 1);
    // A hint in the hall must not delay the lesson.
    GuideManager.forceStep(-5);
    expect(GuideManager.current?.id).toBe(-5);
    Jump.to("mine");
    const followedSteps = await followGuide(10744);
    service.close();
    expect(followedSteps.filter((id) => id > 0 && id < 10745)).toEqual(steps);
  },
);
