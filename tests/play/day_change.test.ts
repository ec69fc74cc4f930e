import { beforeAll, expect, it } from "vitest";
import { clock } from "#engine/clock";
import type { Button } from "#engine/widgets/button";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { closeAllWindows, openNamedWindow } from "#scripts/global/windows/open_window";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices } from "../support/real_services";

const DAILY_DISCOUNT = { jumpData: { pIdx: WelfaresWindowPageIdx.DailyDiscount } };

let game: OpenGame;
let services: RealServices;
let getNextReset: () => number;

beforeAll(async () => {
  game = await openGame();
  const { services: started, player } = await playUnlockedGame(game);
  services = started;
  getNextReset = () => player.record.timeManger.dailyTaskResetTime;
}, 60_000);

it.each([
  ["a daily quest", "daily_handbook_window", {}, "get_reward:but"],
  ["the free gift of the day", "welfares_main_window", DAILY_DISCOUNT, "claim:but"],
])(
  "%s can be claimed again after the daily reset, even if the window stays open",
  async (_, name, param, button) => {
    closeAllWindows();
    await game.play(0.5);
    openNamedWindow(name, param);
    const { node } = await game.findWindow<BaseWindow>(name);
    const getClaimButtons = () =>
      node
        .getComponentsInChildren<Button>("Button")
        .filter((it) => it.node.name === button && it.node.find("redpoint")?.activeInHierarchy);

    await game.waitUntil(() => getClaimButtons().length > 0);
    await game.play(0.5);
    const { length } = getClaimButtons();
    game.tap(getClaimButtons()[0].node);
    await game.waitUntil(() => getClaimButtons().length < length);

    game.clock.advance(getNextReset() - clock.now() - 2000);
    services.service.settleOnlinePlayers();
    await game.play(1);
    expect(getClaimButtons()).toHaveLength(length - 1);
    await game.play(2);
    services.service.settleOnlinePlayers();
    await game.play(1);
    expect(getClaimButtons()).toHaveLength(length);
  },
);
