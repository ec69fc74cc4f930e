import { EventEmitter } from "node:events";
import { net } from "#engine/net";
import type { GameService } from "#server/game/game_service";
import { BattleService } from "#server/gvg/battle_service";

/** The client's end of a connection to the battle server within the process. */
class BattleSocket {
  onopen?: () => void;
  onclose?: (event: { type: string }) => void;
  onmessage?: (event: { data: ArrayBuffer }) => void;
  binaryType = "";
  isOpen = true;
  readonly server = Object.assign(new EventEmitter(), {
    send: (bytes: Uint8Array) => {
      if (this.isOpen) this.onmessage?.({ data: new Uint8Array(bytes).buffer });
    },
    terminate: () => this.close(),
  });

  send(bytes: Uint8Array) {
    if (this.isOpen) this.server.emit("message", Buffer.from(bytes), true);
  }

  close() {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.server.emit("close");
    this.onclose?.({ type: "close" });
  }
}

/** Starts the battle server of a game server. It rejects connections while `acceptsConnections` is false. */
export function startBattleServer(game: GameService) {
  const service = new BattleService(game);
  const openOtherSocket = net.openSocket;
  const connections: BattleSocket[] = [];
  const battle = { service, connections, acceptsConnections: true };
  net.openSocket = (address) => {
    if (!address.includes("/gvg/")) return openOtherSocket(address);
    const connection = new BattleSocket();
    connections.push(connection);
    queueMicrotask(() => {
      if (!battle.acceptsConnections) return connection.close();
      service.connect(connection.server as never, { headers: { host: "war.example" } });
      connection.onopen?.();
    });
    return connection as never;
  };
  return battle;
}
