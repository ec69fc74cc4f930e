import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { AppConst } from "#scripts/protocol/app_const";
import { payWithCoins } from "#scripts/shop/token_payment";
import { TerritoryManager } from "#scripts/territory/gamedata_territory";
import type { TerritoryLineupWindow } from "#scripts/territory/territory_lineup_window";
import { addGloop } from "#server/game/bag";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playWithEverything, startAfresh } from "../support/real_services";
import { at } from "../support/seen";

const DEFENDERS = [19010002, 19010003];
const TOKEN = 11011007;
const GIFTS = ["H5_P20551_Gift01_6", "H5_P20551_Gift02_12"];

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playWithEverything(game);
  const { record } = play.player;
  record.MaxProgress = 220604106;
  for (const id of DEFENDERS) addGloop(record, id);
  await play.hold(TOKEN, 1000);
  await game.play(3);
}, 60_000);

beforeEach(() => startAfresh(game));

/** What the player does before the first answer is there, and what he means by it. */
type Haste = [what: string, taps: () => Promise<unknown>, outcome: () => unknown, meant: unknown];

it.each<Haste>([
  [
    "other defenders",
    async () => {
      const window = await game.openWindow<TerritoryLineupWindow>("territory_lineup_window");
      for (const id of DEFENDERS) {
        TerritoryManager.selectList = [id];
        await game.press(at(window, "bottom_bg/btn_fight"));
      }
    },
    () => play.player.record.LineupMgr.get(AppConst.DomainFight)?.GloopIds.values(),
    DEFENDERS.slice(1),
  ],
  [
    "another product for coins",
    async () => {
      for (const id of GIFTS) void payWithCoins(id, () => {});
    },
    () => GIFTS.map((id) => ShopData.getProductBuyCount(id)),
    [1, 1],
  ],
])("on a slow line the second wish counts as well: %s", async (_what, taps, outcome, meant) => {
  await play.services.answerAfter(taps);
  await game.play(1);
  expect(outcome()).toEqual(meant);
});
