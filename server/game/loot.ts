import { clock } from "#engine/clock";
import { stackOf } from "./bag";
import { COIN } from "./items";
import { type Player, resend } from "./player";
import { stages } from "./tables";

declare module "./player" {
  interface Notes {
    /** Until when the coins of defeated monsters are paid, in milliseconds. */
    lootedUntil?: number;
  }
}

/** Coins of a fight that ended while the connection was down still count, those of a long absence do not. */
const LONGEST_WAIT = 60_000;
/** A short fight may have paid a boss. */
const HEAD_START = 5_000;

export function limitOldLoot({ notes }: Player) {
  notes.lootedUntil = Math.max(notes.lootedUntil ?? 0, clock.now() - LONGEST_WAIT);
}

/**
 * Pays the coins that the client has counted for defeated monsters since it last told. Nobody defeats more than
 * what one boss is worth in a second.
 */
export function takeLoot({ record, notes }: Player, claimed: number) {
  const stage = stages.getOne(record.MaxProgress);
  const worth = stages.getField(stage?.BossFieldID ?? 0, "Reward") ?? stage?.Reward ?? 0;
  const passed = clock.now() - (notes.lootedUntil ?? clock.now());
  const coins = stackOf(record, COIN);
  coins.Count += Math.min(claimed, Math.ceil((worth * (passed + HEAD_START)) / 1000));
  notes.lootedUntil = clock.now();
  // The client has added them already, and spent some perhaps.
  resend(coins, "Count");
}
