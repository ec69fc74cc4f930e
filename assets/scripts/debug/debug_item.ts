import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { DebugEntry, ToggleTitle } from "#scripts/client_core/debug/debug_list";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Horizontal center of the menu. */
const COLUMN_X = 150;

function getToggleText([[holder, ...names], on, off]: ToggleTitle) {
  const value = names.reduce<unknown>(
    (from, name) => (from as Record<string, unknown> | undefined)?.[name],
    holder,
  );
  return value ? on : off;
}

export function getTitle({ title }: DebugEntry) {
  if (typeof title === "function") return title();
  return typeof title === "string" ? title : getToggleText(title);
}

/** An entry of the debug menu. */
@component("debug_item")
export class DebugItem extends BaseComponent {
  @ncg("title:lab") label: Label;
  private entry: DebugEntry | undefined = undefined;
  private index = 0;

  override onLoad() {
    super.onLoad();
    this.label.notI18n$ = true;
  }

  showEntry(entry: DebugEntry, index: number, y: number) {
    this.initParse();
    this.entry = entry;
    this.index = index;
    this.node.setPosition(COLUMN_X, y);
    this.refresh();
  }

  /** Updates the title, which may show a state that a tap has changed. */
  refresh() {
    const { entry } = this;
    if (!entry) return;
    const title = getTitle(entry);
    this.label.text = `${this.index}、${entry.list ? `【${title}】` : title}`;
    const { titleColor = palette.white } = entry;
    this.label.color = typeof titleColor === "function" ? titleColor() : titleColor;
  }

  onTap(callback: (entry: DebugEntry, item: DebugItem) => void, owner: object) {
    this.node.on(
      "click",
      () => {
        if (this.entry) callback.call(owner, this.entry, this);
        // Don't rely on the timer alone, because the tap may have stopped all timers.
        this.refresh();
        this.scheduleOnce(this.refresh);
      },
      owner,
    );
  }
}
