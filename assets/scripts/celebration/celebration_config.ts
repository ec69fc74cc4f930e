import type { ComponentName } from "#engine/component";
import type { CelebrationData } from "./celebration_data";

/** How the hub shows a part of the celebration. */
export interface CelebrationView {
  /** Component of the page. It extends `CelebrationViewBase`, and names its prefab. */
  comp: ComponentName;
  /** Whether the hub shows its shop button. */
  showShop: boolean;
  /** Whether the hub shows a countdown to the end. */
  showTime: boolean;
  /** Badge key of the icon. */
  redKey?: string;
  help: string;
  /** The part's data manager, which sets this field itself. */
  model?: CelebrationData;
}

/** Views of the parts by `ActType`, in order of registration. */
export const CelebrationViewConfig = new Map<string, CelebrationView>();

export function regCelebrationViewConfig(actType: string, viewConfig: CelebrationView) {
  CelebrationViewConfig.set(actType, viewConfig);
}

export const CelebrationPrefabPath = "prefab/hall/celebration/";

/** Themes of the hub. Each is a prefab in the folder "theme". */
export const CelebrationTheme = {
  guoqing: { name: "theme_guoqing" },
} as const;
