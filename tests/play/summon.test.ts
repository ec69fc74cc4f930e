import { beforeAll, expect, it } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Zhtw_DrawItem } from "#scripts/draws/zhtw_draw_item";
import type { Zhtw_DrawRewardWindow } from "#scripts/draws/zhtw_draw_reward_window";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { openSummons } from "../server/game/newcomer";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const GEM = 11011001;
let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("draws, shows and keeps what gems buy", { timeout: 60_000 }, async () => {
  const services = startServices();
  services.signIn();
  SystemInfo.unLockAll = true;
  const scene = await enterHall(game);
  const { record } = services.players.get(1001) as Player;
  openSummons({ record } as Player);
  give(record, [{ itemId: GEM, count: 5000 }]);
  services.service.deliver();
  await game.play(0.3);
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.SHOP);
  const max = await game.until(() =>
    scene.node.find("view")?.getComponentInChildren(Zhtw_DrawItem)?.getMaxBtnNode(),
  );
  await game.play(0.3);
  const before = GameDataPlayer.getItemCount(GEM);
  game.tap(max);
  game.tap(max);
  const window = await game.findWindow<Zhtw_DrawRewardWindow>("zhtw_draw_reward_window");
  await game.play(4);
  const { children: cells } = window.content;
  expect(cells).toHaveLength(35);
  const marked = cells.flatMap(({ children }, place) =>
    children.some(({ name, active }) => active && ["new", "better"].includes(name)) ? [place] : [],
  );
  const ids = window.showParam.rewards.map(({ itemId }: { itemId: number }) => itemId);
  // A newcomer knows none of it: the first of each kind is marked, not its copies.
  expect(marked).toEqual([...new Set(ids)].map((id) => ids.indexOf(id)));
  expect(cells.filter((cell) => cell.getChildByName("glow_rotate")?.active)).toHaveLength(1);
  expect(GameDataPlayer.getItemCount(GEM)).toBe(before - 1500);
});
