/*
 * Moves accounts, players and chat from the files of older versions into the store, then renames
 * the files. A new store receives the contents together with a hash of each file. Those hashes
 * later decide which files are renamed and which are reported as not imported, so a start that
 * follows an interrupted one can finish the renaming without importing twice. Decoding errors and
 * a failed commit throw before any file is renamed.
 */
import { createHash } from "node:crypto";
import { chmodSync, existsSync, readdirSync, readFileSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { clock } from "#engine/clock";
import { unpack } from "#scripts/protocol/message_pack";
import { PASSWORDS_COLLECTION, SECRET_COLLECTION, SECRET_KEY } from "#server/accounts";
import type { Guild } from "#server/game/guild/guild_store";
import type { ServerState } from "#server/game/player";
import { Players } from "#server/game/players";
import type { SharedCollections, SharedValues } from "#server/game/shared_store";
import type { Grill, Home, Vassalage } from "#server/game/territory/territory_store";
import type { Store } from "#server/store";
import { importLegacyChat, type LegacyChat } from "./legacy_chat";

interface OldAccounts {
  key: string;
  passwords: Record<string, string>;
}

interface OldPlayers {
  opened: number;
  players: Record<string, { record: Uint8Array; notes: ServerState }>;
  /**
   * Values that are stored under their own name, plus three older containers that are split up
   * during the import.
   */
  shared?: Partial<SharedValues> & {
    farms?: Record<string, SharedCollections["farms"]>;
    lands?: { grills: Record<string, Grill>; bonds: Record<string, Vassalage>; homes: Record<string, Home> };
    guilds?: { last: number; guilds: Record<string, Guild> };
  };
}

const FILE_NAMES = { accounts: "accounts.json", players: "players.msgpack", chat: "chat.msgpack" };
/** Temporary files of a server that was killed while it wrote them. */
const TEMPORARY_FILE = /^(accounts\.json|players\.msgpack|chat\.msgpack)\.\d+$/;

/** Collection in the store with the hashes of the imported files, by name. */
const IMPORTED_FILES_COLLECTION = "old files";

/**
 * Moves the players of versions before 25 December 2026 from three files into the database: once, and all or
 * nothing. The files stay beside it under another name.
 */
export function migrateLegacyFiles(folder: string, store: Store) {
  const names = Object.values(FILE_NAMES).filter((name) => existsSync(join(folder, name)));
  if (names.length === 0) return;
  // The files hold private data, so only their owner may read them.
  for (const name of names) chmodSync(join(folder, name), 0o600);
  // Only a new store is filled, so existing players are never overwritten. If the import throws,
  // the renaming below isn't reached and the files keep their names for another try.
  if (store.isNew) {
    console.log("Moving the players into a database ...");
    importFiles(folder, store, names);
  }
  // Some files may already be imported, if the server was killed before it renamed them.
  const [imported, notImported] = [true, false].map((isImported) =>
    names.filter(
      (name) =>
        Boolean(store.read(IMPORTED_FILES_COLLECTION, name)?.equals(computeHash(folder, name))) ===
        isImported,
    ),
  );
  for (const name of imported) renameToBackup(join(folder, name));
  // Leftover temporary files are deleted only when every old file found has been imported.
  // Otherwise they stay beside the files that the host is told about.
  if (notImported.length === 0) {
    for (const name of readdirSync(folder).filter((each) => TEMPORARY_FILE.test(each)))
      rmSync(join(folder, name));
    return;
  }
  console.log(
    `\n  Did not import ${notImported.join(" and ")} from an older version, because ${store.file} already holds players. To replace them with the old players, stop the game, move all files that begin with players.db out of that folder, and start again.`,
  );
}

/**
 * Hashes the contents, so another file that is later put there under the same name doesn't count
 * as imported.
 */
const computeHash = (folder: string, name: string) =>
  createHash("sha256")
    .update(readFileSync(join(folder, name)))
    .digest();

function renameToBackup(file: string) {
  // The first backup of players.msgpack is players.msgpack.old. If that exists, the current time
  // goes before the ending, because renaming to the same name would replace the earlier backup.
  const backup = `${file}.old`;
  // Keep the files of an earlier import as well.
  renameSync(file, existsSync(backup) ? `${file}.${clock.now()}.old` : backup);
}

function importFiles(folder: string, store: Store, names: string[]) {
  // All three files are decoded before the first value is put into the store, so a damaged one
  // stops the import early. Each may be missing, hence the optional access and empty defaults
  // below.
  const accounts = readLegacyFile<OldAccounts>(folder, FILE_NAMES.accounts, (bytes) =>
    JSON.parse(bytes.toString()),
  );
  const oldPlayers = readLegacyFile<OldPlayers>(folder, FILE_NAMES.players, unpack);
  const chat = readLegacyFile<LegacyChat>(folder, FILE_NAMES.chat, unpack);
  const players = new Players(store, oldPlayers?.opened);
  if (accounts) store.put(SECRET_COLLECTION, SECRET_KEY, Buffer.from(accounts.key));
  for (const [userId, hash] of Object.entries(accounts?.passwords ?? {}))
    store.put(PASSWORDS_COLLECTION, userId, Buffer.from(hash));
  // Takes out the containers whose layout differs. What remains in `slots` already has the names
  // of shared values and is copied unchanged.
  const { farms = {}, lands, guilds, ...slots } = oldPlayers?.shared ?? {};
  const { shared } = players;
  for (const [name, content] of Object.entries(slots) as [keyof SharedValues, never][])
    shared.edit(name, () => content);
  if (lands) shared.edit("bonds", () => lands.bonds);
  // Keeps the last guild ID apart from the guilds themselves, which go into a collection below.
  if (guilds) shared.edit("guildIds", () => ({ last: guilds.last }));
  const collections = { farms, grills: lands?.grills, homes: lands?.homes, guilds: guilds?.guilds };
  // The default covers a container that the old file lacks: without `lands`, for example, there
  // are no grills or homes to loop over.
  for (const [name, contents = {}] of Object.entries(collections))
    for (const [id, content] of Object.entries(contents))
      shared.getCollection(name as keyof SharedCollections).put(id, content as never);
  if (chat) importLegacyChat(chat, players);
  for (const [id, { record, notes }] of Object.entries(oldPlayers?.players ?? {}))
    players.importPlayer(Number(id), record, notes);
  // The hashes are put before the commit, so that they are stored along with the data they vouch
  // for. Stored later, they could be missing after a crash, and imported files would be reported
  // as not imported.
  for (const name of names) store.put(IMPORTED_FILES_COLLECTION, name, computeHash(folder, name));
  if (!players.commit(true)) throw new Error(`The players in ${folder} could not be moved into a database.`);
}

/** Returns undefined for a file that doesn't exist. */
function readLegacyFile<Content>(folder: string, name: string, decode: (bytes: Buffer) => unknown) {
  const file = join(folder, name);
  if (!existsSync(file)) return undefined;
  const bytes = readFileSync(file);
  try {
    // The cast isn't checked: only bytes that fail to decode are reported as damage, not contents
    // of an unexpected shape.
    return decode(bytes) as Content;
  } catch {
    throw new Error(`${file} is damaged. Replace it with a copy, or delete it to start without its data.`);
  }
}
