/** The language of the device, such as "zh", and its full code, such as "zh_tw". Empty where none is told. */
export function deviceLanguage() {
  const code = (globalThis.navigator?.language ?? "").toLowerCase().replaceAll("-", "_");
  return { language: code.split("_")[0], code };
}
