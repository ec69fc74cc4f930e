import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import type { Handlers } from "../handler";

/** There is only one game server, with all players on it. */
export const handlers: Handlers = {
  MultiServerList({ record }) {
    const server = new GameEntity.RegServerUint();
    server.ServerId = record.ServerId;
    server.PlayerUid = record.PlayerUid;
    server.PlayerLastLoginTime = record.timeManger.LastLoginTime;
    server.PlayerFp = getFightingPower(record);
    const ServerList = encodeSnapshot({ [server.ServerId]: server.MsgWriteAll() });
    return { CurOpenServerId: server.ServerId, ServerList };
  },
};
