import { expect, it } from "vitest";
import { GameDataPartner } from "#scripts/gear/gamedata_partner";
import { GameDataSkill } from "#scripts/gear/gamedata_skill";
import type { PersonalEquipItem } from "#scripts/gear/personal_equip_item";
import type { PersonalEquipWindow } from "#scripts/gear/personal_equip_window";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { openGame } from "../support/open_game";
import { startServices } from "../support/real_services";
import { setMainProgress } from "./game_with_gear";

const TWIG_ID = 11031001;
const SPOON_ID = 11031002;
const PEBBLE_ID = 11051001;
const FLAPKIN_ID = 11041001;

it("equips a new player with the first summoned items", { timeout: 60_000 }, async () => {
  const game = await openGame();
  const { service, signIn } = startServices();
  const { record } = signIn() as Player;
  await game.play(0.5);
  setMainProgress(record, record.MaxProgress, 51010040);
  give(
    record,
    [TWIG_ID, SPOON_ID, PEBBLE_ID, FLAPKIN_ID].map((itemId) => ({ itemId, count: 3 })),
  );
  service.deliver();
  await game.play(0.5);

  const window = await game.openWindow<PersonalEquipWindow>("personal_equip_window", "weapon");
  const getItems = () => window.node.getComponentsInChildren<PersonalEquipItem>("personal_equip_item");
  await game.waitUntil(() => getItems().length === 20);
  for (const button of [window.wearBestButton, window.enhanceAllButton.node]) {
    game.tap(button);
    await game.play(0.6);
  }
  const popup = await game.findWindow("items_upgrade_window");
  expect(popup.node.find("window.levels")?.children.length).toBe(2);
  const { Equips, WeaponPos } = record.EquipManager;
  expect(WeaponPos).toBe(SPOON_ID);
  expect(Equips.get(TWIG_ID)?.Level).toBe(2);
  expect(Equips.get(SPOON_ID)?.Level).toBe(2);
  expect(window.equipButton.interactable).toBe(false);
  expect(window.wearBestButton.active).toBe(false);

  GameDataSkill.partnerOneKeyWear();
  GameDataPartner.selectItemEquip(FLAPKIN_ID);
  await game.play(0.3);
  expect(GameDataSkill.getWearSkills().get(1)).toBe(PEBBLE_ID);
  expect(GameDataPartner.isBattleById(FLAPKIN_ID)).toBe(true);
  service.close();
});
