interface Battery {
  /** From 0 to 1. */
  level: number;
}

type Device = { getBattery?(): Promise<Battery> } | undefined;

let battery: Battery | undefined;
let isAsked = false;

/** How full the device's battery is, from 0 to 1; nothing where the device keeps that to itself. */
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
