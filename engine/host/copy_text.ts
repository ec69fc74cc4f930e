/** Puts a text on the clipboard. Pages that came without https, as on phones in the same house, know only the old way. */
export function copyText(text = "") {
  const { clipboard } = globalThis.navigator ?? {};
  if (clipboard) return void clipboard.writeText(text).catch(() => {});
  if (!globalThis.document) return;
  const field = document.createElement("textarea");
  field.value = text;
  // Else phones open their keyboard.
  field.readOnly = true;
  // Out of sight, but not hidden: it must be possible to select it.
  Object.assign(field.style, { position: "fixed", top: "0", opacity: "0" });
  document.body.append(field);
  field.select();
  field.setSelectionRange(0, text.length);
  document.execCommand("copy");
  field.remove();
}
