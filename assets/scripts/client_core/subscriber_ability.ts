/** Lets a component follow fields of data objects. */
export class SubscriberAbility {
  parseObserves(_config?: unknown) {}
  continueObsAction() {}
  pauseObsAction() {}
  clearObserves(_all = false) {}
}
