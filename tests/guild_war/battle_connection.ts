import { EventEmitter } from "node:events";
import { net } from "#engine/net";
import type { GameService } from "#server/game/game_service";
import { BattleService } from "#server/gvg/battle_service";

/** The client's end of a connection to the battle server within the process. */
class BattleConnection {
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

/** Starts the battle server of a game server. It rejects connections while `isAnswering` is false. */
export function startBattleServer(game: GameService) {
  const service = new BattleService(game);
  const others = net.openSocket;
  const connections: BattleConnection[] = [];
  const battle = { service, lines: connections, isAnswering: true };
  net.openSocket = (address) => {
    if (!address.includes("/gvg/")) return others(address);
    const line = new BattleConnection();
    connections.push(line);
    queueMicrotask(() => {
      if (!battle.isAnswering) return line.close();
      service.connect(line.server as never, { headers: { host: "war.example" } });
      line.onopen?.();
    });
    return line as never;
  };
  return battle;
}
