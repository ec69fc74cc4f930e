import type { Node } from "#engine/node";
import { tweens } from "#engine/tween";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { type AnimFunc, AnimFuncs, type AnimInfo, type AnimOptions } from "./anim_builtin";
import { UIModuleCreate } from "./ui";

/** A running animation. Once another one has replaced it on its node, its end isn't reported. */
interface Run {
  info: AnimInfo;
}

/** Plays animations by key, one at a time on each node. */
export class AnimLibClass extends UIModuleCreate("AnimLib") {
  animFuncs = AnimFuncs;
  private readonly runs = new WeakMap<Node, Run>();
  /** For testers: played instead of any requested animation. */
  private forcedKey: string | undefined = undefined;

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    regDebugList(
      [
        {
          title: () => `强制动画:${this.forcedKey ?? "i18n_151"}`,
          callfunc: () => this.forceNextAnimation(),
        },
        {
          title: "取消强制动画",
          callfunc: () => {
            this.forcedKey = undefined;
          },
        },
      ],
      "UI",
    );
  }

  /**
   * Plays the opening animation or, with `reverse`, the closing one. Calls back at the end, unless the
   * animation is stopped. If there is none under this key, it calls back immediately and returns false.
   */
  action(key: string, node: Node, options?: boolean | (() => void) | AnimOptions): AnimInfo | false {
    const settings = this.readOptions(options);
    const name = (DEBUG_MODEL && this.forcedKey) || key;
    const func = this.animFuncs[name];
    if (!func) {
      this.logE("action fail : ", name);
      settings.callback?.();
      return false;
    }
    this.stop(node);
    const run: Run = { info: {} };
    const complete = () => {
      if (this.runs.get(node) !== run) return;
      this.runs.delete(node);
      settings.callback?.();
    };
    this.runs.set(node, run);
    run.info = func(node, complete, settings.reverse ?? false, settings);
    if (run.info.tween) {
      run.info.tag = `$AnimLib${IDGenerate.getID("$AnimLib")}`;
      run.info.tween.withTag(run.info.tag);
    }
    return run.info;
  }

  /** Adds an animation, or several by key. Existing ones can't be replaced. */
  addAnimFunc(key: string | Record<string, AnimFunc>, func?: AnimFunc) {
    if (typeof key === "object" && key !== null) {
      for (const [name, each] of Object.entries(key)) if (!this.add(name, each)) return;
    } else if (typeof key !== "string") {
      this.logE("Error param:", typeof key);
    } else if (func) {
      this.add(key, func);
    } else {
      this.logE("This location requires a function parameter, but it was not provided.");
    }
  }

  /** Stops the animation. The node stays as it is, or with `finishAtOnce` gets its final state. */
  stop(node: Node, finishAtOnce = false) {
    const info = this.clearCurentAction(node);
    if (!finishAtOnce || !info?.target) return;
    this.logD("stop finishAtOnce:", info.target);
    Object.assign(node, info.target);
  }

  clearCurentAction(node: Node): AnimInfo | undefined {
    const info = this.runs.get(node)?.info;
    this.runs.delete(node);
    if (info?.tag) tweens.stopTag(info.tag);
    info?.animation?.stop();
    return info;
  }

  private readOptions(options: unknown): AnimOptions {
    if (typeof options === "boolean") return { reverse: options };
    if (typeof options === "function") return { callback: options as () => void };
    if (typeof options === "object" && options !== null) return options as AnimOptions;
    if (options !== undefined) this.logE("Error param:", typeof options);
    return {};
  }

  private add(key: string, func: AnimFunc) {
    if (this.animFuncs[key]) {
      this.logE("addAnimFunc fail : ", key);
      return false;
    }
    this.animFuncs[key] = func;
    return true;
  }

  private forceNextAnimation() {
    const keys = Object.keys(this.animFuncs);
    this.forcedKey = keys[(keys.indexOf(this.forcedKey ?? "") + 1) % keys.length];
  }
}

export const AnimLib = AnimLibClass.initInstance(AnimLibClass);

declare module "./ui" {
  interface UIServices {
    AnimLib: AnimLibClass;
  }
}
