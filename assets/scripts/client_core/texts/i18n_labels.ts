import { EditBox } from "#engine/widgets/edit_box";
import { Label } from "#engine/widgets/label";
import { RichText } from "#engine/widgets/rich_text";
import { copyPathOnTouch } from "#scripts/client_core/debug/i18n_path_copier";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "./i18n";
import { followLanguageFont } from "./i18n_ttf";

/*
 * Teaches the text components the language of the game: keys in their texts show what they stand for, and go on
 * doing so when the language changes. Whatever a player typed is marked with `notI18n$`.
 */

declare module "#engine/widgets/label" {
  interface Label {
    /** Shows the text as it is, keys included. */
    notI18n$?: boolean;
    /** The text as it was set; `text` is what it reads in the language of the game. */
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

/** The texts that hold keys, as they were set. */
const wordings = new WeakMap<TextComponent, string>();
/** Those of them that live, from their load to their end: they follow a change of the language. */
const living = new Set<TextComponent>();
/** What a rich text hands to its parts reads as it should already. */
let inRichText = false;

const mayHoldKeys = (text: string, { notI18n$ }: { notI18n$?: boolean }) =>
  !notI18n$ && text.includes("i18n");

const accessor = (type: { prototype: object }, name: string) =>
  Object.getOwnPropertyDescriptor(type.prototype, name) as Required<PropertyDescriptor>;

const redefine = (type: { prototype: object }, members: PropertyDescriptorMap) =>
  Object.defineProperties(type.prototype, members);

/** For the testers' search: the texts that exist, by their node. */
function textComps() {
  $Global.TextComps ??= new Map();
  return $Global.TextComps as Map<number, TextComponent>;
}

function teach(type: typeof Label | typeof RichText) {
  const shown = accessor(type, "text");
  const { onLoad, onDestroy } = type.prototype;

  function setText(this: TextComponent, value: string | number) {
    const text = String(value ?? "");
    if (!inRichText && mayHoldKeys(text, this)) {
      wordings.set(this, text);
      if (this._loaded) living.add(this);
      shown.set.call(this, I18N.getCfgString(text));
      return;
    }
    if (wordings.has(this)) {
      // A copy gets the wording of its model first, and then what the model showed.
      if (text === this.text) return;
      wordings.delete(this);
      living.delete(this);
    }
    shown.set.call(this, text);
  }

  redefine(type, {
    text: { ...shown, set: setText },
    wording: {
      get(this: TextComponent) {
        return wordings.get(this) ?? this.text;
      },
      set: setText,
    },
    onLoad: {
      value(this: TextComponent) {
        const text = wordings.get(this);
        // The language may have changed since it was set.
        if (text !== undefined) this.wording = text;
        onLoad.call(this);
        if (this instanceof Label) followLanguageFont(this);
        if (!DEBUG_MODEL) return;
        textComps().set(this.node.id, this);
        if (text !== undefined && I18N.autoCopyLabelPath && this instanceof Label) copyPathOnTouch(this);
      },
    },
    onDestroy: {
      value(this: TextComponent) {
        living.delete(this);
        if (DEBUG_MODEL) textComps().delete(this.node.id);
        onDestroy.call(this);
      },
    },
  });
  // Copies take over the wording, and first whether it is to be read at all.
  const values = type.values.map((name) => (name === "text" ? "wording" : name));
  Object.assign(type, { values: ["notI18n$", ...values] });
}

teach(Label);
teach(RichText);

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

const typed = accessor(EditBox, "text");
const ownLabel = accessor(EditBox, "label");
redefine(EditBox, {
  text: {
    ...typed,
    set(this: EditBox, value: string | number) {
      const text = String(value ?? "");
      typed.set.call(this, mayHoldKeys(text, this) ? I18N.getCfgString(text) : text);
    },
  },
  label: {
    ...ownLabel,
    set(this: EditBox, label: Label | undefined) {
      // The box has read its text already, and what the player types is no key.
      if (label) label.notI18n$ = true;
      ownLabel.set.call(this, label);
    },
  },
});

Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, () => {
  for (const component of [...living]) component.wording = wordings.get(component) ?? "";
});
