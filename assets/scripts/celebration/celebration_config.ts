import type { ComponentName } from "#engine/component";
import type { CelebrationData } from "./celebration_data";

/** How the celebration's main window shows one of its parts. */
export interface CelebrationView {
  /** Component of the page. It extends `CelebrationViewBase`, and names its prefab. */
  comp: ComponentName;
  /** Whether the window shows its shop button. */
  showShop: boolean;
  /** Whether the window shows a countdown to the end of the part. */
  showTime: boolean;
  /** Key of the badge on the part's icon. */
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

/** Themes of the main window. Each is a prefab in the folder "theme". */
export const CelebrationTheme = {
  guoqing: { name: "theme_guoqing" },
} as const;
