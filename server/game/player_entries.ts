import { runSafely } from "#server/run_safely";
import { checkValues, packToBuffer, type Store } from "#server/store";
import { features } from "./features";
import { getSummary, type PlayerSummary } from "./inhabitants/player_summary";
import type { Player } from "./player";

/** Features with lists. The others needn't be called for each change. */
const featuresWithLists = features.filter((feature) => feature.entries);

/** Stored data about how others see a player. */
interface StoredEntries {
  encodedSummary?: Buffer;
  /** The object that `encodedSummary` was made from. If it is the same, it isn't encoded again. */
  summary?: PlayerSummary;
  /**
   * The player's encoded entries, by the name of their list. Undefined for those written before the player
   * was loaded.
   */
  entries: Map<string, Buffer | undefined>;
}

/** Stores how others see and find the players: their summaries, and their entries in lists. */
export class PlayerEntries {
  private readonly storedEntries = new WeakMap<Player, StoredEntries>();

  constructor(private readonly store: Store) {}

  /** Forgets what was last written for the player, because it was undone. */
  forget(player: Player) {
    this.storedEntries.delete(player);
  }

  write(player: Player) {
    const { id, record } = player;
    const current = runSafely(`Updating the public profile of player ${id}`, () => {
      const summary = getSummary(record);
      const entries = featuresWithLists.flatMap((feature) => feature.entries?.(player, summary) ?? []);
      for (const { score = 0, tie = 0 } of entries) checkValues([score, tie]);
      return { summary, entries };
    });
    if (!current) return;
    const storedEntries = this.loadEntries(player);
    if (storedEntries.summary !== current.summary) {
      const encodedSummary = packToBuffer(current.summary);
      if (!storedEntries.encodedSummary?.equals(encodedSummary))
        this.store.putSummary(id, record.StringPropMgr.nick, encodedSummary);
      Object.assign(storedEntries, { encodedSummary, summary: current.summary });
    }
    for (const list of storedEntries.entries.keys()) {
      if (current.entries.some((entry) => entry.list === list)) continue;
      this.store.removeEntry(id, list);
      storedEntries.entries.delete(list);
    }
    for (const { list, score, tie, about } of current.entries) {
      const encodedEntry = packToBuffer([score, tie, about]);
      if (storedEntries.entries.get(list)?.equals(encodedEntry)) continue;
      this.store.putEntry(id, {
        list,
        score,
        tie,
        value: about === undefined ? undefined : packToBuffer(about),
      });
      storedEntries.entries.set(list, encodedEntry);
    }
  }

  private loadEntries(player: Player): StoredEntries {
    const loaded = this.storedEntries.get(player);
    if (loaded) return loaded;
    const entries = this.store.getListNames(player.id).map((list) => [list, undefined] as const);
    const storedEntries = { encodedSummary: this.store.readSummary(player.id), entries: new Map(entries) };
    this.storedEntries.set(player, storedEntries);
    return storedEntries;
  }
}
