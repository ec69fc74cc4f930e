import { guarded } from "#server/guarded";
import { checked, packed, type Store } from "#server/store";
import { features } from "./features";
import { type Face, faceOf } from "./inhabitants/faces";
import type { Player } from "./player";

/** Those features that have lists: the others need not be asked with each change. */
const listing = features.filter((feature) => feature.entries);

/** What the store holds of how others see a player. */
interface Kept {
  face?: Buffer;
  /** What that was made from, which spares to make it again. */
  shown?: Face;
  /** His line in each list where he stands; nothing for one that was written before he came into memory. */
  entries: Map<string, Buffer | undefined>;
}

/** How others find and see the players: their faces, and their lines in the lists. */
export class PlayerLines {
  private readonly kept = new WeakMap<Player, Kept>();

  constructor(private readonly store: Store) {}

  /** What was written of him last has been taken back. */
  forget(player: Player) {
    this.kept.delete(player);
  }

  write(player: Player) {
    const { id, record } = player;
    const now = guarded(`The face of player ${id}`, () => {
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
