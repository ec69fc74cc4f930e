import { EventEmitter } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { orderFields, writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";
import { Accounts } from "#server/accounts";
import { GameService } from "#server/game/game_service";
import { Players } from "#server/game/players";
import { Store } from "#server/store";
import { printRatio } from "../ratio";

const USER_ID = 1;
const folder = mkdtempSync(join(tmpdir(), "bench-"));

/** Returns a function that sends a request which changes the player's record. */
function createChangingClient(folderName: string, isSaved: boolean) {
  const store = new Store(join(folder, folderName));
  const accounts = new Accounts(store);
  const players = new Players(store);
  const service = new GameService(accounts, players);
  const socket = Object.assign(new EventEmitter(), { send: () => {}, bufferedAmount: 0 });
  service.connect(socket as never);
  const send = (name: "Login" | "Synchronization_Guide", fields: object) => {
    const info = ClientProtocols[name];
    socket.emit(
      "message",
      Buffer.from(writeFrame(info.protoId, USER_ID, pack(orderFields(info, fields)))),
      true,
    );
  };
  send("Login", { UserId: USER_ID, AuthorCode: accounts.login(USER_ID, "secret")?.authorCode });
  if (!isSaved) {
    players.commit = () => true;
    players.saveDelta = () => {};
  }
  let count = 0;
  return () => send("Synchronization_Guide", { ID: 10_000 + (count++ % 9), Data: `{"flag":${count}}` });
}

// The limit is generous, because nearly the same code has given ratios from 1.2 to 1.8, depending on the
// machine's memory and disk that day.
printRatio(
  "request that changes a player, relative to the same without saving",
  createChangingClient("kept", true),
  createChangingClient("lost", false),
  2,
);
rmSync(folder, { recursive: true, force: true });
