import { runSafely } from "#server/run_safely";
import { checkValues, packed, type Store } from "#server/store";
import { features } from "./features";
import { type PlayerSummary, summaryOf } from "./inhabitants/player_summary";
import type { Player } from "./player";

/** Features with lists. The others needn't be called for each change. */
const listing = features.filter((feature) => feature.entries);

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
      const face = summaryOf(record);
      const entries = listing.flatMap((one) => one.entries?.(player, face) ?? []);
      for (const { score = 0, tie = 0 } of entries) checkValues([score, tie]);
      return { face, entries };
    });
    if (!now) return;
    const kept = this.storedOf(player);
    if (kept.shown !== now.face) {
      const face = packed(now.face);
      if (!kept.face?.equals(face)) this.store.putSummary(id, record.StringPropMgr.nick, face);
      Object.assign(kept, { face, shown: now.face });
    }
    for (const list of kept.entries.keys()) {
      if (now.entries.some((entry) => entry.list === list)) continue;
      this.store.removeEntry(id, list);
      kept.entries.delete(list);
    }
    for (const { list, score, tie, about } of now.entries) {
      const line = packed([score, tie, about]);
      if (kept.entries.get(list)?.equals(line)) continue;
      this.store.putEntry(id, { list, score, tie, value: about === undefined ? undefined : packed(about) });
      kept.entries.set(list, line);
    }
  }

  private storedOf(player: Player): StoredEntries {
    const known = this.stored.get(player);
    if (known) return known;
    const entries = this.store.listsOf(player.id).map((list) => [list, undefined] as const);
    const kept = { face: this.store.summary(player.id), entries: new Map(entries) };
    this.stored.set(player, kept);
    return kept;
  }
}
