import { BaseComponent } from "#scripts/client_core/screens/base_component";

export enum PoolCompState {
  Active = 1,
  Idle = 2,
}

interface CompPool {
  recycleComp(comp: FightPoolComp): void;
}

/** A part of the fight's view that returns to its pool after use. */
export class FightPoolComp extends BaseComponent {
  state = PoolCompState.Idle;
  pool: CompPool | undefined = undefined;

  get isActiveState() {
    return this.state === PoolCompState.Active;
  }
}
