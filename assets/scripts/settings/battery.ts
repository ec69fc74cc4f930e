interface Battery {
  /** Battery level, from 0 to 1. */
  level: number;
}

type Device = { getBattery?(): Promise<Battery> } | undefined;

let battery: Battery | undefined;
let isRequested = false;

/**
 * Battery level of the device, from 0 to 1. Undefined until the device has reported it, which some devices
 * never do.
 */
export function getBatteryLevel() {
  if (!isRequested) {
    isRequested = true;
    (globalThis.navigator as Device)?.getBattery?.().then(
      (found) => {
        battery = found;
      },
      () => {},
    );
  }
  return battery?.level;
}
