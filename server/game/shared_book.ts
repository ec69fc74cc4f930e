import { unpack } from "#scripts/protocol/message_pack";
import { packed, type Store } from "#server/store";

/** What many players see at once: a season, a boss. Each feature declares its own slot. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedSlots {}

/** What there is one of for many players or guilds, each under its id. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedShelves {}

/** Of the store, for the slots. */
const SLOTS = "slots";

/**
 * Holds what belongs to no single player, as plain data. It is kept together with the players, so that a guild and its
 * members never tell different stories after a crash.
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

  /** For whoever may change it, here and now: what changes later is not kept. Makes it when it is not there. */
  open<Name extends keyof SharedSlots>(name: Name, make: () => SharedSlots[Name]): SharedSlots[Name] {
    return this.slots.open(name, make) as SharedSlots[Name];
  }

  /** For whoever only reads, here and now. */
  look<Name extends keyof SharedSlots>(name: Name): Readonly<SharedSlots[Name]> | undefined {
    return this.slots.look(name) as SharedSlots[Name] | undefined;
  }

  shelf<Name extends keyof SharedShelves>(name: Name): Shelf<SharedShelves[Name]> {
    return this.shelfNamed(name) as Shelf<SharedShelves[Name]>;
  }

  write() {
    for (const shelf of this.shelves.values()) shelf.write();
  }

  /** What was written is there for good. */
  forget() {
    for (const shelf of this.shelves.values()) shelf.forget();
  }

  /** What was changed in this turn is as the store has it. */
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

/** From one turn to the next. */
const MOST_HELD = 500;

/** Loads what somebody asks for. It is his for as long as a turn lasts. */
export class Shelf<Content> {
  private readonly held = new Map<string, Content | undefined>();
  private readonly opened = new Set<string>();
  private isWhole = false;

  constructor(
    private readonly store: Store,
    private readonly name: string,
  ) {}

  /** For whoever only reads, here and now. */
  look(id: string | number): Readonly<Content> | undefined {
    return this.find(String(id));
  }

  /** For whoever changes it, here and now. Makes it when it is not there. */
  open(id: string | number, make: () => Content): Content {
    const content = this.find(String(id)) ?? make();
    this.put(id, content);
    return content;
  }

  /** In place of what was there. */
  put(id: string | number, content: Content) {
    this.held.set(String(id), content);
    this.opened.add(String(id));
  }

  remove(id: string | number) {
    this.held.set(String(id), undefined);
    this.opened.add(String(id));
  }

  /** Whether somebody has changed it in this turn. */
  isOpen(id: string | number) {
    return this.opened.has(String(id));
  }

  /** All of them, by id. */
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

  /** A few are asked for again and again; thousands are not kept in memory. */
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
