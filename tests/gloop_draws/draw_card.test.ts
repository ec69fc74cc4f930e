import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { PrivilegeCardStatus } from "#scripts/global/definitions/game_enums";
import Card from "#scripts/gloop_draws/gamedata_draw_role_privilege_card";
import { openGame } from "../support/open_game";

const NOW = 1_800_000_000;

beforeAll(async () => void (await openGame()), 60_000);
afterEach(() => {
  SystemInfo.drawRolePrivilegeOpen = 1;
  vi.restoreAllMocks();
});

describe("the card for gloop draws", () => {
  it.each([
    ["can be bought", true, undefined, PrivilegeCardStatus.canBuy],
    ["was never bought", false, undefined, PrivilegeCardStatus.soldOut],
    ["has its first tickets ready", false, [0, 3], PrivilegeCardStatus.canTake],
    ["has tickets ready again", false, [NOW - 1, 1], PrivilegeCardStatus.canTake],
    ["waits for tomorrow", false, [NOW, 1], PrivilegeCardStatus.hasTaken],
    ["is paid out", false, [NOW - 1, 0], PrivilegeCardStatus.soldOut],
  ] as const)("%s", (_name, isOnSale, ticketCount, status) => {
    const player = new GameEntity.GamePlayer();
    if (ticketCount) {
      const [NextGetRewardTime, LeftRewardCnt] = ticketCount;
      player.PrivilegeMgr.add(
        100,
        Object.assign(new GameEntity.PrivilegeItem(), { NextGetRewardTime, LeftRewardCnt }),
      );
    }
    vi.spyOn(GameDataPlayer, "getGamePlayer").mockReturnValue(player);
    vi.spyOn(ShopData, "canBuyProduct").mockReturnValue(isOnSale);
    vi.spyOn(ServerTime, "getServerTime").mockReturnValue(NOW);
    expect(Card.getDrawRolePrivilegeCardStatus(4)).toEqual(status);
    expect(Card.canShowEntrance()).toEqual(status !== PrivilegeCardStatus.soldOut);
    SystemInfo.drawRolePrivilegeOpen = 0;
    expect(Card.canShowEntrance()).toBe(false);
  });
});
