import type { ComponentName } from "#engine/component";
import type { CelebrationData } from "./celebration_data";

/** How the hub shows a part of the celebration. */
export interface CelebrationView {
  /** Component of its page, which derives from `CelebrationViewBase` and names its prefab. */
  comp: ComponentName;
  /** The hub's shop button is there for it. */
  showShop: boolean;
  /** The hub counts down to its end. */
  showTime: boolean;
  /** Badge of its icon. */
  redKey?: string;
  help: string;
  /** Its data manager, which adds itself. */
  model?: CelebrationData;
}

/** By `ActType`, in the order in which they came. */
export const CelebrationViewConfig = new Map<string, CelebrationView>();

export function regCelebrationViewConfig(actType: string, viewConfig: CelebrationView) {
  CelebrationViewConfig.set(actType, viewConfig);
}

export const CelebrationPrefabPath = "prefab/hall/celebration/";

/** What the hub can be dressed up as; each is a prefab in the folder "theme". */
export const CelebrationTheme = {
  guoqing: { name: "theme_guoqing" },
} as const;
