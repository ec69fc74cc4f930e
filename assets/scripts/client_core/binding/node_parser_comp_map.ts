import type { Align } from "#engine/widgets/align";
import type { Animation } from "#engine/widgets/animation";
import type { Button } from "#engine/widgets/button";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Graphics } from "#engine/widgets/graphics";
import type { Label } from "#engine/widgets/label";
import type { Opacity } from "#engine/widgets/opacity";
import type { PageView } from "#engine/widgets/page_view";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import type { Toggle } from "#engine/widgets/toggle";
import type { ToggleContainer } from "#engine/widgets/toggle_container";

export interface Suffixes {
  lab: Label;
  spr: Sprite;
  but: Button;
  pro: ProgressBar;
  ske: Skeleton;
  ric: RichText;
  edi: EditBox;
  togc: ToggleContainer;
  pag: PageView;
  ani: Animation;
  tog: Toggle;
  opa: Opacity;
  scroll: ScrollView;
  wid: Align;
  gra: Graphics;
}

/** Component that a node's suffix stands for: "title:lab" has a label. */
export const ComponentNameMap: Readonly<Record<string, string>> = {
  lab: "Label",
  spr: "Sprite",
  but: "Button",
  pro: "ProgressBar",
  ske: "Skeleton",
  ric: "RichText",
  edi: "EditBox",
  togc: "ToggleContainer",
  pag: "PageView",
  ani: "Animation",
  tog: "Toggle",
  opa: "Opacity",
  scroll: "ScrollView",
  wid: "Align",
  gra: "Graphics",
} satisfies Record<keyof Suffixes, string>;
