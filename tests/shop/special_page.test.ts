import { beforeAll, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { ShopSpecialItem } from "#scripts/shop/shop_special_item";
import { getSpecialRows } from "#scripts/shop/special_offers";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const summons = {
  isgOpen: () => true,
  isUnLock: () => true,
  getUnLockDes: () => "",
  isRed: vi.fn(() => true),
  tryOpenWindow: vi.fn(),
};
const END_TIME = "2026-08-04 03:59:59";
const pools = {
  getRoleDrawOpen: () => 1,
  isInNewHandTime: () => false,
  getPoolTime: () => ["2026-07-28 04:00:00", END_TIME],
};
let game: OpenGame;

beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("opens the available summons until they end", async () => {
  bus.subModules.set("DrawRoleMainWindow", summons as object);
  bus.subModules.set("gamedata_role_draw", pools as object);
  startServices().signIn();
  // Disable the tutorial, which would catch the taps.
  Object.assign(SystemInfo, { unLockAll: true, guideOpen: 0 });
  const hall = await enterHall(game);
  const options = { checkIndex: true, jumpData: { pages: 4 } };
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.SHOP, options);
  const items = await game.waitUntil(() => {
    const found = hall.node.getComponentsInChildren(ShopSpecialItem);
    return found.length === getSpecialRows().length && found;
  });
  const [limited, always] = items as ShopSpecialItem[];
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  expect([limited, always].map((item) => item.badge.active)).toEqual([false, true]);

  game.tap(always.enterButton.node);
  expect(summons.tryOpenWindow).toHaveBeenCalledOnce();
  expect(always.timeLabel.text).toBe("Unlimited");

  const end = ServerTime.getTimeStampByDate(END_TIME);
  const now = vi.spyOn(ServerTime, "getServerTime").mockReturnValue(end - 90);
  await game.play(1.1);
  expect(limited.timeLabel.text).toBe("01:30");
  expect(limited.enterLabel.text).toBe("Enter");
  now.mockReturnValue(end + 60);
  await game.play(1.1);
  expect(limited.timeLabel.text).toBe("Event ended");
  expect(limited.enterLabel.text).toBe("Closed");
  limited.onClickEnter();
  expect(tip).toHaveBeenLastCalledWith("i18n_982");

  // The pool for new players may end while the page is open, and another one takes its place.
  const titles: string[] = [];
  for (const isNew of [true, false]) {
    pools.isInNewHandTime = () => isNew;
    Notifier.trigger(FrameEvent.TIME_HOURLY);
    await game.play(0.2);
    titles.push(hall.node.getComponentsInChildren(ShopSpecialItem)[0].title.text);
  }
  expect(titles).toEqual(["Newcomer's Summon", "Trace Summon: Echo"]);
  vi.restoreAllMocks();
});
