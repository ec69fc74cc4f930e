import { expect, it } from "vitest";
import { GameDataServer } from "#scripts/game_data/gamedata_server";
import { handlers as versions } from "#server/game/account/app_versions";
import { handlers as servers } from "#server/game/account/game_servers";
import { countItem } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import { createNewPlayer } from "./new_player";

it("rewards each version of the app once", () => {
  const player = createNewPlayer();
  const before = countItem(player.record, GEM_ID);
  const claim = (version: number) => versions.GetVersionRewards?.(player, { version }, []);
  expect(() => claim(21)).toThrow("IllegalParameter");
  claim(22);
  expect(() => claim(22)).toThrow("AlreadyClaimed");
  expect(countItem(player.record, GEM_ID) - before).toBe(1000);
  expect(player.record.PersistDataManager.get(3)?.CurrValue).toBe(22);
});

it("lists the only server in the client's format", () => {
  const player = createNewPlayer();
  const { CurOpenServerId, ServerList } = servers.MultiServerList?.(player, { UserId: 7 }, []) ?? {};
  expect(CurOpenServerId).toBe(1);
  GameDataServer.serverMap.MsgReadFromBuffer(ServerList as Uint8Array);
  expect(GameDataServer.getServer(1)).toMatchObject({ ServerId: 1, PlayerUid: player.id });
});
