import { expect, it } from "vitest";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameDataByteRecorder } from "#scripts/game_data/gamedata_byte_recorder";
import { openGame } from "../support/open_game";

it.each(["draw_view", "zhtw_draw_view"] as const)(
  "%s shows its record button only in test mode",
  async (name) => {
    const game = await openGame();
    await game.logIn();
    for (const isTest of [false, true]) {
      GameDataByteRecorder.test = isTest;
      UIUtils.addView(name, game.roots.view);
      const page = await game.waitUntil(() => game.roots.view.getChildByName(name));
      expect(page.getChildByName("record")?.active).toBe(isTest);
      page.destroy();
      await game.play(0.1);
    }
    GameDataByteRecorder.test = false;
  },
);
