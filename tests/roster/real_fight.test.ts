import { expect, it } from "vitest";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import type { SelectHeroesItem } from "#scripts/commons/heroes/select_heroes_item";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import { EXPERIENCE_CRYSTAL_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { enterHall, startServices } from "../support/real_services";
import { openGameWithRoster } from "./game_with_roster";
import { GLOOP_A_ID, GLOOP_SS_ID } from "./gloops";

interface Field {
  getFightUnit(id: number): { _unit_sid: number } | undefined;
}

/** Unit ID of the captain in a fight. */
const LEADER_ID = 1;

it("client and server agree on a fed gloop that leads the main line", { timeout: 60_000 }, async () => {
  const game = await openGameWithRoster();
  const services = startServices();
  const player = services.signIn() as Player;
  // Disable the tutorial, which would catch the taps.
  SystemInfo.guideOpen = 0;
  await enterHall(game);
  const change = (applyChange: () => void) => {
    applyChange();
    services.service.deliver();
    return game.play(0.5);
  };
  await change(() => {
    addGloop(player.record, GLOOP_SS_ID);
    getOrCreateStack(player.record, EXPERIENCE_CRYSTAL_ID).Count = 5;
  });

  const window = await game.openWindow<BaseWindow>("personal_role_window");
  const button = window.node.find("windowNode.sheet.buttons.upgrade:but");
  for (let taps = 0; taps < 3; taps++) {
    game.tap(button as never);
    await game.play(0.5);
  }
  expect(player.record.GloopManager.get(GLOOP_A_ID)).toMatchObject({ Level: 5, Exp: 12 });
  expect(GameDataRole.getRoleOwnDataById(GLOOP_A_ID)).toMatchObject({ Level: 5, Exp: 12 });
  expect(GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID)).toBe(2);

  const getLeaderId = () => GameDataPlayer.getCurrFightField<Field>()?.getFightUnit(LEADER_ID)?._unit_sid;
  expect(getLeaderId()).toBe(GLOOP_A_ID);
  const lineup = await game.openWindow<BaseWindow>("select_heroes_window", {});
  const getItems = () => lineup.node.getComponentsInChildren<SelectHeroesItem>("select_heroes_item");
  await game.waitUntil(() => getItems().length === 2);
  for (const id of [GLOOP_A_ID, GLOOP_SS_ID])
    game.tap(getItems().find((item) => item.roleId === id)?.node as never);
  game.tap(lineup.node.find("sheet.save:but") as never);
  await game.play(3);
  expect(lineup.isShow).toBe(false);
  expect(window.isShow).toBe(false);
  expect(getLeaderId()).toBe(GLOOP_SS_ID);
});
