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

/** Text of a label or a rich text, with its translation. */
export class TranslatedText {
  /** The text as it is drawn. */
  drawnText = "";
  /** The text as it was set, before its translation. */
  wording = "";

  /** Sets the text, and translates it unless `isFixed`. Returns whether another text is drawn now. */
  set(value: string | number, isFixed: boolean) {
    const text = String(value ?? "");
    const translation = isFixed ? undefined : translator.translate(text);
    // A copied component is first given the original text, and then its translation. Keep the original.
    if (isFixed || translation !== undefined || text !== this.drawnText) this.wording = text;
    const hasChanged = (translation ?? text) !== this.drawnText;
    this.drawnText = translation ?? text;
    return hasChanged;
  }
}
