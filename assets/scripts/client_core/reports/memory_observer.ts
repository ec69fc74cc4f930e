import { assets } from "#engine/assets/assets";
import { clock } from "#engine/clock";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { Debug } from "#scripts/client_core/debug/debug";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { GALog } from "./ga_log";
import { LogLevel } from "./log";

@regEvent("MemoryObserver")
class MemoryEvents {
  /** The device is low on memory. */
  ON_MEMORY_WARNING: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends MemoryEvents {}
}

/** Maximum number of notes about errors in a report. */
const MAX_ERROR_INFO = 10;

/** Frees memory when the device runs low, and reports what filled it. */
class MemoryObserverClass extends CoreModuleGenerate("MemoryObserver") {
  /** Share of the memory warnings that are reported. Not all are, because a report inspects every node. */
  $reportRate = 0.2;
  private _timeStamp = 0;
  private _errorInfo: string[] = [];
  private _sceneTag = "";

  constructor() {
    super();
    Notifier.listen(FrameEvent.ON_MEMORY_WARNING, this.onMemoryWarning, this);
  }

  override onModuleInitStart() {
    super.onModuleInitStart();
    this._timeStamp = clock.now();
    const callfunc = () => Notifier.trigger(FrameEvent.ON_MEMORY_WARNING);
    Debug.regDebugList([{ title: "触发内存警告", callfunc }]);
  }

  /** Adds a note to the next report. If there are too many, the oldest one is dropped. */
  addErrorInfo(info: string) {
    this._errorInfo = [...this._errorInfo, info].slice(-MAX_ERROR_INFO);
  }

  /** Sets which part of the scene the game is in, for the reports. */
  setSceneTag(tag: string) {
    this._sceneTag = `${game.scene.name}:${tag}`;
  }

  /** Returns the report as JSON, and clears the notes. */
  getCurrentInfo() {
    const report = {
      assetsCache: this.countAssets(),
      nodeInfo: countNodes(game.scene),
      errInfo: this._errorInfo,
      runTime: clock.now() - this._timeStamp,
      sceneTag: this._sceneTag,
    };
    this._errorInfo = [];
    return JSON.stringify(report);
  }

  private onMemoryWarning() {
    if (!this.$open) return;
    Notifier.trigger(FrameEvent.CONSOLE_TOOL_PRINT, ["注意！出现内存警告！", undefined, LogLevel.Warn]);
    this.logW("onMemoryWarning-----------");
    core.getModule("Device", false)?.garbageCollect();
    if (Math.random() >= this.$reportRate) return;
    try {
      GALog.uploadLogTimely(this.getCurrentInfo(), "err_mem");
    } catch {
      // Ignore the error, because a failed report must not make things worse.
    }
  }

  private countAssets() {
    const { loadedIds } = assets;
    const typeCount: Record<string, number> = {};
    for (const id of loadedIds) {
      // The ID of an asset ends with its type.
      const type = id.slice(id.lastIndexOf("@") + 1);
      typeCount[type] = (typeCount[type] ?? 0) + 1;
    }
    const counts = { max: loadedIds.length, typeCount };
    this.logD("assets", counts);
    return counts;
  }
}

/** Counts all nodes of a scene by name, and those with children by whether they are visible. */
function countNodes(scene: Node) {
  const counts = { count: 0, visibleCount: 0, unvisibleCount: 0, nodeMap: {} as Record<string, number> };
  const visit = (parent: Node) => {
    for (const node of parent.children) {
      counts.count++;
      counts.nodeMap[node.name] = (counts.nodeMap[node.name] ?? 0) + 1;
      if (node.children.length === 0) continue;
      counts[node.active ? "visibleCount" : "unvisibleCount"]++;
      visit(node);
    }
  };
  visit(scene);
  return counts;
}

export const MemoryObserver = MemoryObserverClass.initInstance(MemoryObserverClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    MemoryObserver: MemoryObserverClass;
  }
}
