import { Component, component } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import { type ConsoleState, ConsoleTool } from "./console_tool";

const POSITION_KEY = "ConsoleNodePosKey";
/**
 * The box's initial and maximum `y` is the view's height minus this margin. That is above the screen, because
 * `y` is measured from the center, so `keepInside` moves the box to the top edge.
 */
const MAX_Y_MARGIN = 200;
/** Seconds between an update of the console and the check that moves a box back onto the screen. */
const RETURN_DELAY_SECONDS = 0.1;

enum Severity {
  Plain = 0,
  Info = 1,
  Warn = 2,
  Error = 3,
}

const colors = ["#ffffff", "#5050ff", "#ffff00", "#ff0000"];

/** Box that shows the console to testers. It can be dragged, and a tap opens the debug menu. */
@component("ConsoleBtn")
export class ConsoleBtn extends Component {
  private box: Node | undefined = undefined;
  private label: Label | undefined = undefined;
  private isLoading = false;
  private storedPosition = "";

  override onLoad() {
    this.node.position = this.readPosition();
  }

  refresh() {
    this.node.active = ConsoleTool.isShown;
    if (!ConsoleTool.isShown) return;
    // Move above windows that have opened since the last refresh.
    this.node.siblingIndex = -1;
    if (!this.box) this.loadBox();
    this.showText();
    this.scheduleOnce(this.keepInside, RETURN_DELAY_SECONDS);
  }

  /** Makes the box invisible or visible again. An invisible box still responds to touches. */
  setTransparent(isTransparent: boolean) {
    this.node.opacity = isTransparent ? 0 : 255;
  }

  private loadBox() {
    if (this.isLoading) return;
    this.isLoading = true;
    AssetsLoader.loadPrefab(CoreConfig.UI.Prefab.DebugConsoleBtn, (error, prefab) => {
      this.isLoading = false;
      if (!this.isValid) return;
      if (!prefab) return Log.w("ConsoleTool", "create console_btn fail", error);
      const box = UIUtils.instantiate(prefab);
      box.setAnchor(0, 1);
      this.node.addChild(box);
      this.box = box;
      this.label = box.getChildByName("label")?.getComponent(Label);
      if (this.label) this.label.notI18n$ = true;
      const openMenu = () =>
        Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "debug_window" });
      UIUtils.assistiveTouch(box, openMenu, this.node);
      this.showText();
    });
  }

  private showText() {
    const { label } = this;
    if (!label) return;
    const { states, $maxLabelWidth } = ConsoleTool;
    label.overflow = "none";
    label.text = [ConsoleTool.getContentInfo(), ...states.map(formatState)].join("\n");
    label.color = colors[getSeverity(states)];
    if (states.length > 0 && label.node.width >= $maxLabelWidth) {
      label.overflow = "grow";
      label.node.width = $maxLabelWidth;
    }
    this.scheduleOnce(this.fitBox);
  }

  private fitBox() {
    if (this.box && this.label) this.box.setSize(this.label.node.width, this.label.node.height);
  }

  private keepInside() {
    const { width = 0, height = 0 } = this.box ?? {};
    const right = game.visibleSize.width / 2;
    const top = game.visibleSize.height / 2;
    const { x, y } = this.node.position;
    this.node.setPosition(
      Math.max(-right, Math.min(right - width, x)),
      Math.min(top, Math.max(height - top, y)),
    );
    this.storePosition(this.node.position);
  }

  private readPosition() {
    this.storedPosition = String(core.Storage.getItem(POSITION_KEY, "", true));
    const maxY = game.visibleSize.height - MAX_Y_MARGIN;
    try {
      const { x, y } = JSON.parse(this.storedPosition);
      if (Number.isFinite(x) && y <= maxY) return { x, y };
    } catch {
      // Use the default if the stored position is missing or unreadable.
    }
    const defaultPosition = { x: 0, y: maxY };
    this.storePosition(defaultPosition);
    return defaultPosition;
  }

  private storePosition({ x, y }: { x: number; y: number }) {
    const text = JSON.stringify({ x, y });
    if (text === this.storedPosition) return;
    this.storedPosition = text;
    core.Storage.setItem(POSITION_KEY, text, true);
  }
}

const getStateName = ({ prefix = "", key = "" }: ConsoleState) => prefix + key;

const formatState = (state: ConsoleState) =>
  getStateName(state) + (state.value === "" ? "" : `:${state.value}`);

function getSeverity(states: ConsoleState[]) {
  if ((core.getModule("ErrorModule", false)?.getErrorCount() ?? 0) > 0) return Severity.Error;
  const { ErrorKey, WarnKey, InfoKey } = ConsoleTool;
  const severities = states.map((state) => {
    const name = getStateName(state);
    if (name.startsWith(ErrorKey)) return Severity.Error;
    if (name.startsWith(WarnKey)) return Severity.Warn;
    return name.startsWith(InfoKey) ? Severity.Info : Severity.Plain;
  });
  return Math.max(Severity.Plain, ...severities);
}

let button: ConsoleBtn | undefined;

/**
 * Each scene gets its own box as soon as it has a canvas. It is visible in debug mode, and for the users in
 * `$debugWinUID`.
 */
ConsoleTool.onRefresh(() => {
  const canvas = SceneManager.getCanvas()?.node;
  if (button?.isValid) return button.refresh();
  if (!canvas) return;
  const node = new Node("ConsoleBtn");
  button = node.addComponent(ConsoleBtn);
  canvas.addChild(node);
  ConsoleTool.updateShowDebug(DEBUG_MODEL);
});
