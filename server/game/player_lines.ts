import { guarded } from "#server/guarded";
import { checked, packed, type Store } from "#server/store";
import { features } from "./features";
import { type Face, faceOf } from "./inhabitants/faces";
import type { Player } from "./player";

/** Features with lists. The others needn't be called with each change. */
const listing = features.filter((feature) => feature.entries);

/** The store's data about how others see a player. */
interface Kept {
  face?: Buffer;
  /** The object that `face` was packed from. If it is the same, it isn't packed again. */
  shown?: Face;
  /** The player's entry in each list, packed. Undefined if it was written before the player was loaded. */
  entries: Map<string, Buffer | undefined>;
}

/** Stores how others find and see the players: their faces, and their entries in lists. */
export class PlayerLines {
  private readonly kept = new WeakMap<Player, Kept>();

  constructor(private readonly store: Store) {}

  /** Forgets what was written last for the player, because it was undone. */
  forget(player: Player) {
    this.kept.delete(player);
  }

  write(player: Player) {
    const { id, record } = player;
    const now = guarded(`Updating the public profile of player ${id}`, () => {
      const face = faceOf(record);
      const entries = listing.flatMap((one) => one.entries?.(player, face) ?? []);
      for (const { score = 0, tie = 0 } of entries) checked([score, tie]);
      return { face, entries };
    });
    if (!now) return;
    const kept = this.keptOf(player);
    if (kept.shown !== now.face) {
      const face = packed(now.face);
      if (!kept.face?.equals(face)) this.store.putFace(id, record.StringPropMgr.nick, face);
      Object.assign(kept, { face, shown: now.face });
    }
    for (const list of kept.entries.keys()) {
      if (now.entries.some((entry) => entry.list === list)) continue;
      this.store.leave(id, list);
      kept.entries.delete(list);
    }
    for (const { list, score, tie, about } of now.entries) {
      const line = packed([score, tie, about]);
      if (kept.entries.get(list)?.equals(line)) continue;
      this.store.enter(id, { list, score, tie, value: about === undefined ? undefined : packed(about) });
      kept.entries.set(list, line);
    }
  }

  private keptOf(player: Player): Kept {
    const known = this.kept.get(player);
    if (known) return known;
    const entries = this.store.listsOf(player.id).map((list) => [list, undefined] as const);
    const kept = { face: this.store.face(player.id), entries: new Map(entries) };
    this.kept.set(player, kept);
    return kept;
  }
}
