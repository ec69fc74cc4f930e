import { scheduler } from "#engine/scheduler";
import { Debug } from "#scripts/client_core/debug/debug";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { CoreModuleGenerate, Generate } from "#scripts/client_core/modules/module_generate";
import "./ui_events";

/** Types of the screen services on `core.UIModule`. Each service adds its own in its file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the services
export interface UIServices {}

/** Log tags of the screen system, which can be muted together. */
const SCREEN_TAGS = [
  "%[SceneManager",
  "%[ViewCustom",
  "%[ViewFactory",
  "%[ViewProxy",
  "%[BaseComponent",
  "%[BaseView",
  "%[BaseWindow",
];

class UIModulesClass extends CoreModuleGenerate<UIServices>("UIModule") {
  /** For testers: whether every view is destroyed when it closes. */
  debugAutoRelease = false;
  private readonly destroyedTags = new Set<string>();

  constructor() {
    super();
    this.addIncludeTags(SCREEN_TAGS);
  }

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    regDebugList([], "UI");
    Notifier.listen(UIEvents.VIEW_ON_DESTROY, this.onViewDestroy, this);
  }

  /** For testers: logs how many components of each kind were destroyed in one frame. */
  private onViewDestroy(tag: string) {
    if (!DEBUG_MODEL) return;
    Debug.addCount(`${tag}.onDestroy`);
    this.destroyedTags.add(tag);
    if (!scheduler.isScheduled(this, this.logDestroyed)) scheduler.once(this, this.logDestroyed);
  }

  private logDestroyed() {
    for (const tag of this.destroyedTags) {
      const key = `${tag}.onDestroy`;
      this.logD(tag, "onDestroy  -----> ", Debug.getCount(key));
      Debug.clearCount(key);
    }
    this.destroyedTags.clear();
  }
}

export const UIModules = UIModulesClass.initInstance(UIModulesClass) as UIModulesClass & UIServices;

/** Creates the base class of a screen service. */
export const UIModuleCreate = <Members extends object = object>(name: string) =>
  Generate<Members>(name, undefined, UIModules);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    UIModule: typeof UIModules;
  }
}
