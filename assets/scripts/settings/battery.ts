interface Battery {
  /** From 0 to 1. */
  level: number;
}

type Device = { getBattery?(): Promise<Battery> } | undefined;

let battery: Battery | undefined;
let isAsked = false;

/** Battery level of the device, from 0 to 1. Undefined if the device doesn't report it. */
export function batteryLevel() {
  if (!isAsked) {
    isAsked = true;
    (globalThis.navigator as Device)?.getBattery?.().then(
      (found) => {
        battery = found;
      },
      () => {},
    );
  }
  return battery?.level;
}
