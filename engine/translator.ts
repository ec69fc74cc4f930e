import type { Label } from "./widgets/label";
import type { RichText } from "./widgets/rich_text";

export type TextComponent = Label | RichText;

/** Translates the texts of labels, rich texts and edit boxes. The client's language module implements it. */
export interface Translator {
  /** Returns the translation of a text that was set. If undefined, the text is drawn as it is. */
  translate(text: string): string | undefined;
  /** Called after a label or a rich text has loaded. */
  onTextLoaded(component: TextComponent): void;
  onTextDestroyed(component: TextComponent): void;
}

const noTranslator: Translator = {
  translate: () => undefined,
  onTextLoaded: () => {},
  onTextDestroyed: () => {},
};

export let translator = noTranslator;

export function setTranslator(newTranslator: Translator) {
  translator = newTranslator;
}
