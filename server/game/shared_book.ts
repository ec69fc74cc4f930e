/** What many players see at once: guilds, a season, a boss. Each feature declares its own slot. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface SharedSlots {}

/**
 * Holds what belongs to no single player, as plain data. It lies in the players' own file and is written together
 * with them, so that a guild and its members never tell different stories after a crash.
 *
 *   declare module "./shared_book" {
 *     interface SharedSlots { worldBoss: { damage: Record<number, number> } }
 *   }
 *   const boss = player.players.shared.open("worldBoss", () => ({ damage: {} }));
 *   boss.damage[player.id] = 7;
 */
export class SharedBook {
  private isTouched = false;

  constructor(private readonly slots: Partial<SharedSlots>) {}

  /** For whoever may change it, here and now: what changes later is not saved. Makes it when it is not there. */
  open<Name extends keyof SharedSlots>(name: Name, make: () => SharedSlots[Name]): SharedSlots[Name] {
    this.isTouched = true;
    this.slots[name] ??= make();
    return this.slots[name] as SharedSlots[Name];
  }

  /** For whoever only reads. */
  look<Name extends keyof SharedSlots>(name: Name): Readonly<SharedSlots[Name]> | undefined {
    return this.slots[name];
  }

  /** Whether somebody may have changed something since this was last asked. */
  takeTouch() {
    const { isTouched } = this;
    this.isTouched = false;
    return isTouched;
  }
}
