import { beforeAll, beforeEach, expect, it } from "vitest";
import type { Node } from "#engine/node";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { DailyTaskItem } from "#scripts/commons/rewards/daily_task_item";
import CujuData from "#scripts/cuju/cuju_data";
import type { CuJuMainWindow } from "#scripts/cuju/cuju_main_window";
import { DigTreasureData } from "#scripts/dig_treasure/dig_treasure_data";
import type { DigTreasureWindow } from "#scripts/dig_treasure/dig_treasure_window";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { isRewardWindow } from "#scripts/global/windows/popup_queue";
import type { MailWindow } from "#scripts/mail/mail_window";
import { SevenSignOnEntrance } from "#scripts/newcomer/seven_sign_in_entrance";
import type { DailyHandbookWindow } from "#scripts/rewards/daily_handbook_window";
import { getOrCreateStack } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import { sendMail, WELCOME_MAIL_ID } from "#server/game/mail";
import { seedRandom } from "#server/game/random";
import { SHOVEL_ID, SKY_TICKET_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";

const KILL_QUEST_ID = 51001002;

let game: OpenGame;
let play: Play;
beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  const { player } = play;
  const { record } = player;
  await play.change(() => {
    for (const item of [SKY_TICKET_ID, SHOVEL_ID]) getOrCreateStack(record, item).Count = 1000;
    // Remove the first mails, because a box in them would be offered in the next test.
    for (const { MailID } of record.MailMgr.Mails.values()) record.MailMgr.Mails.remove(MailID);
    sendMail(player, WELCOME_MAIL_ID, [{ itemId: GEM_ID, count: 5 }]);
    record.GameSimpleTaskManager.getOrCreate(KILL_QUEST_ID, { ID: KILL_QUEST_ID, count: 1000 });
  });
}, 60_000);
beforeEach(() => resetGame(game));

/** Each case opens a screen that shows rewards in its own way, and returns the button that claims one. */
it.each<[string, () => Promise<Node | undefined | null>]>([
  [
    "A new player's present",
    async () => play.hall.node.getComponentInChildren(SevenSignOnEntrance)?.node.find("inner:but"),
  ],
  ["A mail", async () => (await game.openWindow<MailWindow>("mail_window")).claimAllButton.node],
  [
    "A quest's reward",
    async () => {
      const window = await game.openWindow<DailyHandbookWindow>("daily_handbook_window");
      const quest = await game.waitUntil(() => window.node.getComponentInChildren(DailyTaskItem));
      return quest.node.find("get_reward:but");
    },
  ],
  [
    "A buried treasure",
    async () => {
      void DigTreasureData.showWindow();
      const { blocks } = await game.findWindow<DigTreasureWindow>("dig_treasure_window");
      const { Gem } = play.player.record.ActivityManager.TreasureHuntMgr;
      const takenSlots = Gem.values().flatMap(({ GemPosInfo }) => GemPosInfo.keys().map(Number));
      const free = blocks.children.findIndex((_block, index) => !takenSlots.includes(index));
      // Not every block hides something, but with this random seed this one does.
      seedRandom(0);
      return blocks.children[free].find("root.btn");
    },
  ],
  [
    "The reward behind a door",
    async () => {
      void CujuData.showWindow();
      const { doors } = await game.findWindow<CuJuMainWindow>("cuju_main_window");
      return doors.children[0].find("door");
    },
  ],
])("%s is shown once, even if the player has left before the response", async (_gain, open) => {
  const button = await open();
  await play.services.delayResponses(async () => {
    game.tap(button as Node);
    await game.play(2);
    closeAllWindows();
    await game.play(0.5);
  });
  await game.play(5);
  const rewardWindows = ViewFactory.getAllViews(true).filter(({ node }) => isRewardWindow(node.name));
  expect(rewardWindows).toHaveLength(1);
});
