import "#scripts/client_core/main";
import { beforeAll, expect, it } from "vitest";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { LoginManager } from "#scripts/launch/login_manager";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import { COIN_ID, GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { type OpenGame, openGame } from "../support/open_game";
import { startServices } from "../support/real_services";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("equals the server's record, entry by entry, even after many changes during a lost connection", async () => {
  const { players, service, signIn, disconnect, reconnect } = startServices();
  signIn();
  await game.play(1);
  const { record } = players.get(1001) as Player;
  const mirror = GameDataPlayer.getGamePlayer();
  expect(mirror.MsgWriteAll()).toEqual(record.MsgWriteAll());

  getOrCreateStack(record, COIN_ID).Count = 500;
  addGloop(record, 19010002);
  service.deliver();
  await game.play(1);
  expect(mirror.MsgWriteAll()).toEqual(record.MsgWriteAll());

  disconnect();
  getOrCreateStack(record, GEM_ID).Count = 7;
  record.GloopManager.remove(19010002);
  record.MailMgr.Mails.remove(1);
  record.GuideMgr.Data = "";
  service.deliver();
  expect(mirror.MsgWriteAll()).not.toEqual(record.MsgWriteAll());
  await game.play(2);
  reconnect();
  await game.waitUntil(() => LoginManager.completed);
  await game.play(1);
  expect(GameDataPlayer.getGamePlayer()).toBe(mirror);
  expect(mirror.MsgWriteAll()).toEqual(record.MsgWriteAll());
});
