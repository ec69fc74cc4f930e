import { BaseComponent } from "#scripts/client_core/screens/base_component";

export enum PoolCompState {
  Active = 1,
  Idle = 2,
}

interface CompPool {
  recycleComp(comp: FightPoolComp): void;
}

/** A piece of the fight's picture that goes back to its pool after use. */
export class FightPoolComp extends BaseComponent {
  state = PoolCompState.Idle;
  /** Where it belongs while nobody needs it. */
  pool: CompPool | undefined = undefined;

  get isActiveState() {
    return this.state === PoolCompState.Active;
  }
}
