import { expect, it } from "vitest";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { handlers as versions } from "#server/game/account/app_versions";
import { handlers as servers } from "#server/game/account/game_servers";
import { countOf } from "#server/game/bag";
import { GEM } from "#server/game/items";
import { createNewPlayer } from "./new_player";

it("rewards each version of the app once", () => {
  const player = createNewPlayer();
  const before = countOf(player.record, GEM);
  const claim = (version: number) => versions.GetVersionRewards?.(player, { version }, []);
  expect(() => claim(21)).toThrow("IllegalParameter");
  claim(22);
  expect(() => claim(22)).toThrow("AlreadyClaimed");
  expect([countOf(player.record, GEM) - before, player.record.PersistDataManager.get(3)?.CurrValue]).toEqual([
    1000, 22,
  ]);
});

it("lists the only server in the client's format", () => {
  const player = createNewPlayer();
  const { CurOpenServerId, ServerList } = servers.MultiServerList?.(player, { UserId: 7 }, []) ?? {};
  expect(CurOpenServerId).toBe(1);
  GameDataServer.serverMap.MsgReadFromBuffer(ServerList as Uint8Array);
  expect(GameDataServer.getServer(1)).toMatchObject({ ServerId: 1, PlayerUid: player.id });
});
