import { expect, it } from "vitest";
import { Node } from "#engine/node";
import { ViewFactory } from "#scripts/client_core/view_factory";
import { GameDataPartner } from "#scripts/gear/gamedata_partner";
import { GameDataSkill } from "#scripts/gear/gamedata_skill";
import type { ItemsUpgradeWindow } from "#scripts/gear/items_upgrade_window";
import type { PersonalEquipWindow } from "#scripts/gear/personal_equip_window";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { comeTo } from "../gear/open_gear";
import { openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const [PEBBLE, CLOUD, FLAPKIN, SPOOK] = [11051001, 11051002, 11041001, 11041002];

/** What the guide teaches in turn: from which stage and quest on, after which of its steps. */
const LESSONS = [
  { stage: 220101050, quest: 51010024, after: 10393, items: [PEBBLE, CLOUD] },
  { stage: 220102056, quest: 51010034, after: 10533, items: [FLAPKIN, SPOOK] },
];

it("leads by the hand to the first skill book and the first pet", { timeout: 90_000 }, async () => {
  const game = await openGame();
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);

  const open = <Window>(name: string) => ViewFactory.findView(name)[0]?.getMainComp() as Window | undefined;

  /** Does what the hand points at, and puts away what is open where it points at nothing. */
  async function followHand() {
    const step = GuideManager.current;
    const target = step && GuideTargetHandler.getTarget(step.target);
    if (target instanceof Node) game.tap(target);
    else if (step) GuideManager.sendFinishEvent("click_guide");
    else {
      const news = open<ItemsUpgradeWindow>("items_upgrade_window");
      if (news) news.onClickOk();
      else open<PersonalEquipWindow>("personal_equip_window")?.close();
    }
    await game.play(0.5);
  }
  for (const { stage, quest, after, items } of LESSONS) {
    comeTo(record, stage, quest);
    record.GuideMgr.ID = after;
    give(
      record,
      items.map((itemId) => ({ itemId, count: 4 })),
    );
    service.deliver();
    signIn();
    await enterHall(game);
    for (let second = 0; second < 70; second++) {
      await game.play(0.5);
      await followHand();
    }
  }
  expect([PEBBLE, CLOUD]).toContain(GameDataSkill.getWearSkills().get(1));
  expect([FLAPKIN, SPOOK].filter((id) => GameDataPartner.isBattleById(id))).toHaveLength(1);
  service.close();
});
