import { GameObject } from "#scripts/entity/game_object";

/**
 * The fields of a record are accessors of its class, so `{ ...record }`, `Object.assign(other, record)` and
 * `Object.entries(record)` lose them without a compiler error. In tests that play the game, they throw.
 */
const spread = {
  enumerable: true,
  get(this: GameObject) {
    throw new Error(`The fields of a ${this._class.name} can't be spread: copy them by name`);
  },
};

// Add `spread` together with the slots, which each record gets when it is created.
Object.defineProperty(GameObject.prototype, "_slots", {
  set(this: GameObject, value: unknown[]) {
    Object.defineProperty(this, "_slots", { value });
    Object.defineProperty(this, "spread", spread);
  },
});
