/**
 * Copies a text to the clipboard. Pages loaded without https only support the old method, which needs a text
 * field for a moment. While a dialog is open, it has to be the field's parent, because nothing else can be
 * selected.
 */
export function copyText(text = "", parent: Element = globalThis.document?.body) {
  const { clipboard } = globalThis.navigator ?? {};
  if (clipboard) return void clipboard.writeText(text).catch(() => {});
  if (!globalThis.document) return;
  const field = document.createElement("textarea");
  field.value = text;
  // Prevents phones from opening their keyboard.
  field.readOnly = true;
  // Make the field invisible instead of hiding it, because only visible text can be selected.
  Object.assign(field.style, { position: "fixed", top: "0", opacity: "0" });
  parent.append(field);
  field.select();
  field.setSelectionRange(0, text.length);
  document.execCommand("copy");
  field.remove();
}
