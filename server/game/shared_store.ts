import { unpack } from "#scripts/protocol/message_pack";
import { packToBuffer, type Store } from "#server/store";

/** Data that many players see, such as a season or a boss. Each feature declares its own value. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedValues {}

/**
 * Types of the entries in shared collections, by the collection's name. A collection stores entries by ID,
 * such as guilds or chat messages.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedCollections {}

/** Collection in the store with the shared values. */
const SHARED_VALUES_COLLECTION = "slots";

/**
 * Stores data that belongs to no single player, as plain objects. It is saved together with the players, so
 * that a guild and its members still match after a crash.
 *
 *   declare module "./shared_store" {
 *     interface SharedValues { worldBoss: { damage: Record<number, number> } }
 *     interface SharedCollections { guilds: Guild }
 *   }
 *   const boss = player.players.shared.edit("worldBoss", () => ({ damage: {} }));
 *   boss.damage[player.id] = 7;
 *   player.players.shared.getCollection("guilds").read(guildId)?.name;
 */
export class SharedStore {
  private readonly collections = new Map<string, SharedCollection<unknown>>();

  constructor(private readonly store: Store) {}

  /**
   * Returns a value for changes until the next commit. Creates it if necessary. Changes after the commit
   * aren't saved.
   */
  edit<Name extends keyof SharedValues>(name: Name, create: () => SharedValues[Name]): SharedValues[Name] {
    return this.values.edit(name, create) as SharedValues[Name];
  }

  /** Returns a value for reading, until the next commit. */
  read<Name extends keyof SharedValues>(name: Name): Readonly<SharedValues[Name]> | undefined {
    return this.values.read(name) as SharedValues[Name] | undefined;
  }

  getCollection<Name extends keyof SharedCollections>(name: Name): SharedCollection<SharedCollections[Name]> {
    return this.getOrCreateCollection(name) as SharedCollection<SharedCollections[Name]>;
  }

  write() {
    for (const collection of this.collections.values()) collection.write();
  }

  /** Forgets which values were edited, because they were committed. */
  forgetEdits() {
    for (const collection of this.collections.values()) collection.forgetEdits();
  }

  /** Undoes all changes since the last commit. */
  rollBack() {
    for (const collection of this.collections.values()) collection.rollBack();
  }

  private get values() {
    return this.getOrCreateCollection(SHARED_VALUES_COLLECTION);
  }

  private getOrCreateCollection(name: string) {
    const collection = this.collections.get(name) ?? new SharedCollection<unknown>(this.store, name);
    this.collections.set(name, collection);
    return collection;
  }
}

/** Maximum number of a collection's entries that stay in memory after a commit. */
const MAX_HELD_ENTRIES = 500;

/** Entries by ID, loaded when they are needed. They are only valid until the next commit. */
export class SharedCollection<Content> {
  private readonly loaded = new Map<string, Content | undefined>();
  private readonly editedKeys = new Set<string>();
  private hasAll = false;

  constructor(
    private readonly store: Store,
    private readonly name: string,
  ) {}

  /** Returns an entry for reading, until the next commit. */
  read(id: string | number): Readonly<Content> | undefined {
    return this.find(String(id));
  }

  /** Returns an entry for changes until the next commit. Creates it if necessary. */
  edit(id: string | number, create: () => Content): Content {
    const content = this.find(String(id)) ?? create();
    this.put(id, content);
    return content;
  }

  put(id: string | number, content: Content) {
    this.loaded.set(String(id), content);
    this.editedKeys.add(String(id));
  }

  remove(id: string | number) {
    this.loaded.set(String(id), undefined);
    this.editedKeys.add(String(id));
  }

  /** Whether the entry was changed since the last commit. */
  isEdited(id: string | number) {
    return this.editedKeys.has(String(id));
  }

  /** Returns all entries, by ID. */
  getAll(): [id: string, content: Readonly<Content>][] {
    if (!this.hasAll)
      for (const [key, bytes] of this.store.readAll(this.name))
        if (!this.loaded.has(key)) this.loaded.set(key, unpack(bytes) as Content);
    this.hasAll = true;
    return [...this.loaded].flatMap(([key, content]) => (content === undefined ? [] : [[key, content]]));
  }

  write() {
    for (const key of this.editedKeys) {
      const content = this.loaded.get(key);
      if (content === undefined) this.store.remove(this.name, key);
      else this.store.put(this.name, key, packToBuffer(content));
    }
  }

  rollBack() {
    for (const key of this.editedKeys) this.loaded.delete(key);
    if (this.editedKeys.size > 0) this.hasAll = false;
    this.editedKeys.clear();
  }

  /**
   * Forgets which entries were edited, because they were committed. Drops all entries from memory if there
   * are too many.
   */
  forgetEdits() {
    this.editedKeys.clear();
    if (this.loaded.size <= MAX_HELD_ENTRIES) return;
    this.loaded.clear();
    this.hasAll = false;
  }

  private find(key: string) {
    if (this.hasAll || this.loaded.has(key)) return this.loaded.get(key);
    const bytes = this.store.read(this.name, key);
    const content = bytes && (unpack(bytes) as Content);
    this.loaded.set(key, content);
    return content;
  }
}
