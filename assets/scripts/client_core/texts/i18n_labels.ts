import { EditBox } from "#engine/widgets/edit_box";
import { Label } from "#engine/widgets/label";
import { RichText } from "#engine/widgets/rich_text";
import { copyPathOnTouch } from "#scripts/client_core/debug/i18n_path_copier";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "./i18n";
import { applyLanguageFont } from "./i18n_ttf";

/*
 * Adds translation to the text components. Keys in a text are replaced, also when the language changes later.
 * Texts that a player typed are marked with `notI18n$`.
 */

declare module "#engine/widgets/label" {
  interface Label {
    /** Whether the text is shown unchanged, including keys. */
    notI18n$?: boolean;
    /** Original text, including keys. `text` is its translation. */
    wording: string;
  }
}

declare module "#engine/widgets/rich_text" {
  interface RichText {
    notI18n$?: boolean;
    wording: string;
  }
}

declare module "#engine/widgets/edit_box" {
  interface EditBox {
    notI18n$?: boolean;
  }
}

type TextComponent = Label | RichText;

/** Original texts that contain keys. */
const wordings = new WeakMap<TextComponent, string>();
/** Loaded components whose text contains keys. They are updated when the language changes. */
const translatedComponents = new Set<TextComponent>();
/** While true, texts aren't translated, because a rich text has already done that for its parts. */
let inRichText = false;

const mayContainKeys = (text: string, { notI18n$ }: { notI18n$?: boolean }) =>
  !notI18n$ && text.includes("i18n");

const getAccessor = (type: { prototype: object }, name: string) =>
  Object.getOwnPropertyDescriptor(type.prototype, name) as Required<PropertyDescriptor>;

const redefine = (type: { prototype: object }, members: PropertyDescriptorMap) =>
  Object.defineProperties(type.prototype, members);

/** Returns the text components of all screens by node ID, for the testers' search. */
export function getTextComponents() {
  $Global.TextComps ??= new Map();
  return $Global.TextComps as Map<number, TextComponent>;
}

function addTranslation(type: typeof Label | typeof RichText) {
  const textAccessor = getAccessor(type, "text");
  const { onLoad, onDestroy } = type.prototype;

  function setText(this: TextComponent, value: string | number) {
    const text = String(value ?? "");
    if (!inRichText && mayContainKeys(text, this)) {
      wordings.set(this, text);
      if (this._loaded) translatedComponents.add(this);
      textAccessor.set.call(this, I18N.getCfgString(text));
      return;
    }
    if (wordings.has(this)) {
      // A copied label is first given the original text, and then its translation. Ignore the translation.
      if (text === this.text) return;
      wordings.delete(this);
      translatedComponents.delete(this);
    }
    textAccessor.set.call(this, text);
  }

  redefine(type, {
    text: { ...textAccessor, set: setText },
    wording: {
      get(this: TextComponent) {
        return wordings.get(this) ?? this.text;
      },
      set: setText,
    },
    onLoad: {
      value(this: TextComponent) {
        const text = wordings.get(this);
        // Translate the text again, because the language may have changed since it was set.
        if (text !== undefined) this.wording = text;
        onLoad.call(this);
        if (this instanceof Label) applyLanguageFont(this);
        if (!DEBUG_MODEL) return;
        getTextComponents().set(this.node.id, this);
        if (text !== undefined && I18N.autoCopyLabelPath && this instanceof Label) copyPathOnTouch(this);
      },
    },
    onDestroy: {
      value(this: TextComponent) {
        translatedComponents.delete(this);
        if (DEBUG_MODEL) getTextComponents().delete(this.node.id);
        onDestroy.call(this);
      },
    },
  });
  // Copy the original text instead of the translation, after `notI18n$`, which says whether to translate it.
  const values = type.values.map((name) => (name === "text" ? "wording" : name));
  Object.assign(type, { values: ["notI18n$", ...values] });
}

addTranslation(Label);
addTranslation(RichText);

const { measure } = RichText.prototype;
redefine(RichText, {
  measure: {
    value(this: RichText) {
      inRichText = true;
      try {
        measure.call(this);
      } finally {
        inRichText = false;
      }
    },
  },
});

const editTextAccessor = getAccessor(EditBox, "text");
const labelAccessor = getAccessor(EditBox, "label");
redefine(EditBox, {
  text: {
    ...editTextAccessor,
    set(this: EditBox, value: string | number) {
      const text = String(value ?? "");
      editTextAccessor.set.call(this, mayContainKeys(text, this) ? I18N.getCfgString(text) : text);
    },
  },
  label: {
    ...labelAccessor,
    set(this: EditBox, label: Label | undefined) {
      // Don't translate the label: the edit box has already translated its text, and what the player types
      // contains no keys.
      if (label) label.notI18n$ = true;
      labelAccessor.set.call(this, label);
    },
  },
});

Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, () => {
  for (const component of [...translatedComponents]) component.wording = wordings.get(component) ?? "";
});
