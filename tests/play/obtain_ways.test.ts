import { beforeAll, beforeEach, expect, it } from "vitest";
import type { ComponentName } from "#engine/component";
import type { EditBox } from "#engine/widgets/edit_box";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import type { ObtainWindow } from "#scripts/commons/goods/obtain_window";
import type { ShopVipWindow } from "#scripts/offers/vip/shop_vip_window";
import { comeTo } from "../gear/open_gear";
import { ask } from "../server/game/newcomer";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playWithEverything, startAfresh } from "../support/real_services";

const [GEM, ORE, TALENT_POINT, GUILD_COIN] = [11011001, 11070004, 11022001, 11022004];
const [STAGE, DIG] = [220601015, 51010062];

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playWithEverything(game);
  const { player, change, hold } = play;
  await change(() => {
    comeTo(player.record, STAGE, DIG);
    player.record.UgcManager.editNickCnt = 1;
    player.record.MineManager.Deep = 80;
    ask(player, "GuildJoin", { GuildId: 900_001 });
  });
  for (const item of [GEM, ORE, TALENT_POINT, GUILD_COIN]) await hold(item, 0);
  await game.play(3);
}, 60_000);

beforeEach(() => startAfresh(game));

/** What he does first, on the way to the button. */
const names = ({ node }: BaseWindow) => {
  (node.find("window/name")?.getComponent("EditBox") as EditBox).text = "Hazel";
};
const turns = (window: BaseWindow) => (window as ShopVipWindow).turnTo(1);

it.each<
  [what: string, item: number, name: ComponentName, button: string, first?: (window: BaseWindow) => void]
>([
  ["research", ORE, "research_main_window", "window/detail/btn_strengthen"],
  [
    "a talent",
    TALENT_POINT,
    "personal_mastery_window",
    "window/holder/personal_mastery_view/detail/btn_strengthen",
  ],
  ["guild tech", GUILD_COIN, "guild_mastery_window", "win_node/detail/btns/strengthen"],
  ["a VIP gift", GEM, "shop_vip_window", "bottom/limit/buy_btn", turns],
  ["another name", GEM, "change_name_window", "window/change:but", names],
])(
  "whoever can't pay for %s sees what he lacks and where it comes from",
  async (_what, item, name, button, first) => {
    const window = await game.openWindow<BaseWindow>(name);
    first?.(window);
    await game.press(await game.until(() => window.node.find(button)));
    if (first === names)
      await game.press((await game.findWindow("msg_box_window")).node.find("window/right:but"));
    const way = await game.findWindow<ObtainWindow>("obtain_window");
    expect(way.showParam).toMatchObject({ good_id: item });
  },
);
