import { expect, it, vi } from "vitest";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const TUTORIAL_DONE = 99999;

it("counts a victory that the server did not hear of, and leaves the next fight alone", async () => {
  const game = await openGame();
  const services = startServices();
  const player = services.signIn();
  await game.play(0.5);
  if (player) player.record.GuideMgr.ID = TUTORIAL_DONE;
  services.cut();
  services.signIn();
  await enterHall(game);
  const stage = GameDataPlayer.getGamePlayer().CurProgress;

  const deaf = vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
  await game.until(() => ClientMessageHandle._sendCache.length > 0);
  deaf.mockRestore();
  services.cut();
  await game.play(1.5);
  services.reopen();
  await game.until(() => GameDataPlayer.getGamePlayer().CurProgress > stage);

  const reports = vi.spyOn(GALog, "ga");
  await game.play(4);
  expect(reports).not.toHaveBeenCalledWith("c_fight_time_out_enter");
}, 60_000);
