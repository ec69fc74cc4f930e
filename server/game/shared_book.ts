import { unpack } from "#scripts/protocol/message_pack";
import { packed, type Store } from "#server/store";

/** Data that many players see, such as a season or a boss. Each feature declares its own slot. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedSlots {}

/** Data that exists once per player or guild, by ID. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedShelves {}

/** Shelf of the store that holds the slots. */
const SLOTS = "slots";

/**
 * Holds what belongs to no single player, as plain data. It is saved together with the players, so that a
 * guild and its members still match after a crash.
 *
 *   declare module "./shared_book" {
 *     interface SharedSlots { worldBoss: { damage: Record<number, number> } }
 *     interface SharedShelves { guilds: Guild }
 *   }
 *   const boss = player.players.shared.open("worldBoss", () => ({ damage: {} }));
 *   boss.damage[player.id] = 7;
 *   player.players.shared.shelf("guilds").look(guildId)?.name;
 */
export class SharedBook {
  private readonly shelves = new Map<string, Shelf<unknown>>();

  constructor(private readonly store: Store) {}

  /** Returns a slot for changes until the next commit; later ones aren't saved. Creates it if necessary. */
  open<Name extends keyof SharedSlots>(name: Name, make: () => SharedSlots[Name]): SharedSlots[Name] {
    return this.slots.open(name, make) as SharedSlots[Name];
  }

  /** Returns a slot for reading, until the next commit. */
  look<Name extends keyof SharedSlots>(name: Name): Readonly<SharedSlots[Name]> | undefined {
    return this.slots.look(name) as SharedSlots[Name] | undefined;
  }

  shelf<Name extends keyof SharedShelves>(name: Name): Shelf<SharedShelves[Name]> {
    return this.shelfNamed(name) as Shelf<SharedShelves[Name]>;
  }

  write() {
    for (const shelf of this.shelves.values()) shelf.write();
  }

  /** Called when everything written was committed. */
  forget() {
    for (const shelf of this.shelves.values()) shelf.forget();
  }

  /** Undoes what was changed since the last commit. */
  takeBack() {
    for (const shelf of this.shelves.values()) shelf.takeBack();
  }

  private get slots() {
    return this.shelfNamed(SLOTS);
  }

  private shelfNamed(name: string) {
    const shelf = this.shelves.get(name) ?? new Shelf<unknown>(this.store, name);
    this.shelves.set(name, shelf);
    return shelf;
  }
}

/** Maximum number of entries that stay in memory after a commit. */
const MOST_HELD = 500;

/** Entries by ID, loaded when they are needed. They are only valid until the next commit. */
export class Shelf<Content> {
  private readonly held = new Map<string, Content | undefined>();
  private readonly opened = new Set<string>();
  private isWhole = false;

  constructor(
    private readonly store: Store,
    private readonly name: string,
  ) {}

  /** Returns an entry for reading, until the next commit. */
  look(id: string | number): Readonly<Content> | undefined {
    return this.find(String(id));
  }

  /** Returns an entry for changes until the next commit. Creates it if necessary. */
  open(id: string | number, make: () => Content): Content {
    const content = this.find(String(id)) ?? make();
    this.put(id, content);
    return content;
  }

  /** Replaces an entry. */
  put(id: string | number, content: Content) {
    this.held.set(String(id), content);
    this.opened.add(String(id));
  }

  remove(id: string | number) {
    this.held.set(String(id), undefined);
    this.opened.add(String(id));
  }

  /** Whether the entry was changed since the last commit. */
  isOpen(id: string | number) {
    return this.opened.has(String(id));
  }

  /** All entries, by ID. */
  all(): [id: string, content: Readonly<Content>][] {
    if (!this.isWhole)
      for (const [key, bytes] of this.store.seeAll(this.name))
        if (!this.held.has(key)) this.held.set(key, unpack(bytes) as Content);
    this.isWhole = true;
    return [...this.held].flatMap(([key, content]) => (content === undefined ? [] : [[key, content]]));
  }

  write() {
    for (const key of this.opened) {
      const content = this.held.get(key);
      if (content === undefined) this.store.drop(this.name, key);
      else this.store.put(this.name, key, packed(content));
    }
  }

  takeBack() {
    for (const key of this.opened) this.held.delete(key);
    if (this.opened.size > 0) this.isWhole = false;
    this.opened.clear();
  }

  /** Called after a commit. A few entries are needed again and again; thousands aren't kept in memory. */
  forget() {
    this.opened.clear();
    if (this.held.size <= MOST_HELD) return;
    this.held.clear();
    this.isWhole = false;
  }

  private find(key: string) {
    if (this.isWhole || this.held.has(key)) return this.held.get(key);
    const bytes = this.store.see(this.name, key);
    const content = bytes && (unpack(bytes) as Content);
    this.held.set(key, content);
    return content;
  }
}
