import { beforeAll, expect, it } from "vitest";
import type { Node } from "#engine/node";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const SLINGSHOT_ID = 11031005;
/** The quest to equip the first weapon. */
const WEAPON_QUEST_ID = 51010013;
/** Progress in the tutorial just before the lesson for `WEAPON_QUEST_ID`. */
const PREVIOUS_STEP_ID = 10199;

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

/** Gives a new player the first weapon and its quest, and sets the tutorial to the matching lesson. */
function prepare({ record }: Player) {
  give(record, [{ itemId: SLINGSHOT_ID, count: 1 }]);
  record.GuideMgr.ID = PREVIOUS_STEP_ID;
  const quests = record.GameSimpleTaskManager;
  for (const id of quests.keys()) if (`${id}`.startsWith("5101")) quests.remove(id);
  quests.add(WEAPON_QUEST_ID, Object.assign(new GameEntity.GameSimpleTask(), { ID: WEAPON_QUEST_ID }));
}

it("leads a new player to equip the first weapon", { timeout: 60_000 }, async () => {
  const services = startServices();
  services.signIn();
  await game.play(0.5);
  prepare(services.players.get(1001) as Player);
  services.disconnect();
  services.signIn();
  await enterHall(game);

  /** Taps the target of a tutorial step, and returns its name. */
  async function follow(step: number) {
    await game.waitUntil(() => GuideManager.current?.id === step);
    const target = GuideTargetHandler.getTarget(GuideManager.current?.target);
    await game.play(0.5);
    game.tap(target as Node);
    return (target as Node).name;
  }
  expect(await follow(10200)).toBe("toggle_personal");
  expect(await follow(10201)).toBe("weapon");
  expect(await follow(10202)).toBe("personal_equip_item");
  expect(await follow(10203)).toBe("btn_equip");
  await game.waitUntil(() => GameDataPlayer.getGamePlayer().EquipManager.WeaponPos === SLINGSHOT_ID);
});
