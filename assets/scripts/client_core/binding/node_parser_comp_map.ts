/** The component that a node's name promises: "title:lab" carries a label. */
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
};
