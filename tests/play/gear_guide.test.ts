import { expect, it } from "vitest";
import { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameDataPartner } from "#scripts/gear/gamedata_partner";
import { GameDataSkill } from "#scripts/gear/gamedata_skill";
import type { ItemsUpgradeWindow } from "#scripts/gear/items_upgrade_window";
import type { PersonalEquipWindow } from "#scripts/gear/personal_equip_window";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { setMainProgress } from "../gear/game_with_gear";
import { openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const PEBBLE_ID = 11051001;
const CLOUD_ID = 11051002;
const FLAPKIN_ID = 11041001;
const SPOOK_ID = 11041002;

/** Maximum milliseconds for a lesson. */
const TIMEOUT_MS = 40_000;

/**
 * Two of the guide's lessons, in order. Each one starts at a stage and a quest, after a certain step of the
 * guide.
 */
const LESSONS = [
  {
    stage: 220101050,
    quest: 51010024,
    after: 10393,
    items: [PEBBLE_ID, CLOUD_ID],
    isLearned: () => GameDataSkill.getWearSkills().size > 0,
  },
  {
    stage: 220102056,
    quest: 51010034,
    after: 10533,
    items: [FLAPKIN_ID, SPOOK_ID],
    isLearned: () => GameDataPartner.getWearPartners().size > 0,
  },
];

it("guides the player to equip the first skill book and the first pet", { timeout: 90_000 }, async () => {
  const game = await openGame();
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);

  const open = <Window>(name: string) => ViewFactory.findView(name)[0]?.getMainComp() as Window | undefined;

  /** Taps the pointer's target. Without a target, continues the guide or closes open windows. */
  async function followPointer() {
    const step = GuideManager.current;
    const target = step && GuideTargetHandler.getTarget(step.target);
    if (target instanceof Node) game.tap(target);
    else if (step) GuideManager.sendFinishEvent("click_guide");
    else {
      const upgradeWindow = open<ItemsUpgradeWindow>("items_upgrade_window");
      if (upgradeWindow) upgradeWindow.onClickOk();
      else open<PersonalEquipWindow>("personal_equip_window")?.close();
      // The guide checks again whenever a window opens or closes.
      Notifier.trigger(GameEventType.GUIDE_TRY_START);
    }
    await game.play(0.5);
  }
  for (const { stage, quest, after, items, isLearned } of LESSONS) {
    setMainProgress(record, stage, quest);
    record.GuideMgr.ID = after;
    give(
      record,
      items.map((itemId) => ({ itemId, count: 4 })),
    );
    service.deliver();
    signIn();
    await enterHall(game);
    // Windows are loaded from the disk, which takes real time.
    for (const start = Date.now(); !isLearned() && Date.now() - start < TIMEOUT_MS; ) {
      await game.play(0.5);
      await followPointer();
    }
  }
  expect([PEBBLE_ID, CLOUD_ID]).toContain(GameDataSkill.getWearSkills().get(1));
  expect([FLAPKIN_ID, SPOOK_ID].filter((id) => GameDataPartner.isBattleById(id))).toHaveLength(1);
  service.close();
});
