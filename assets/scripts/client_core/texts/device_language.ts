/**
 * Returns the device's language, such as "zh", and its full code, such as "zh_tw". Both are empty if unknown.
 */
export function getDeviceLanguage() {
  const code = (globalThis.navigator?.language ?? "").toLowerCase().replaceAll("-", "_");
  return { language: code.split("_")[0], code };
}
