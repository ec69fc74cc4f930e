import { runSafely } from "#server/run_safely";
import { checkValues, packed, type Store } from "#server/store";
import { features } from "./features";
import { getSummary, type PlayerSummary } from "./inhabitants/player_summary";
import type { Player } from "./player";

/** Features with lists. The others needn't be called for each change. */
const featuresWithLists = features.filter((feature) => feature.entries);

/** Stored data about how others see a player. */
interface StoredEntries {
  face?: Buffer;
  /** The object that `face` was encoded from. If it is the same, it isn't encoded again. */
  shown?: PlayerSummary;
  /** The player's entry in each list, encoded. Undefined if it was written before the player was loaded. */
  entries: Map<string, Buffer | undefined>;
}

/** Stores how others see and find the players: their summaries, and their entries in lists. */
export class PlayerEntries {
  private readonly stored = new WeakMap<Player, StoredEntries>();

  constructor(private readonly store: Store) {}

  /** Forgets what was last written for the player, because it was undone. */
  forget(player: Player) {
    this.stored.delete(player);
  }

  write(player: Player) {
    const { id, record } = player;
    const now = runSafely(`Updating the public profile of player ${id}`, () => {
      const face = getSummary(record);
      const entries = featuresWithLists.flatMap((one) => one.entries?.(player, face) ?? []);
      for (const { score = 0, tie = 0 } of entries) checkValues([score, tie]);
      return { face, entries };
    });
    if (!now) return;
    const storedEntries = this.loadEntries(player);
    if (storedEntries.shown !== now.face) {
      const face = packed(now.face);
      if (!storedEntries.face?.equals(face)) this.store.putSummary(id, record.StringPropMgr.nick, face);
      Object.assign(storedEntries, { face, shown: now.face });
    }
    for (const list of storedEntries.entries.keys()) {
      if (now.entries.some((entry) => entry.list === list)) continue;
      this.store.removeEntry(id, list);
      storedEntries.entries.delete(list);
    }
    for (const { list, score, tie, about } of now.entries) {
      const encodedEntry = packed([score, tie, about]);
      if (storedEntries.entries.get(list)?.equals(encodedEntry)) continue;
      this.store.putEntry(id, { list, score, tie, value: about === undefined ? undefined : packed(about) });
      storedEntries.entries.set(list, encodedEntry);
    }
  }

  private loadEntries(player: Player): StoredEntries {
    const loaded = this.stored.get(player);
    if (loaded) return loaded;
    const entries = this.store.listsOf(player.id).map((list) => [list, undefined] as const);
    const storedEntries = { face: this.store.summary(player.id), entries: new Map(entries) };
    this.stored.set(player, storedEntries);
    return storedEntries;
  }
}
