import type { Node } from "#engine/node";
import type { Toggle } from "#engine/widgets/toggle";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { MasteryType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import type { MasteryModel } from "./mastery_model";
import type { PersonalMasteryTree } from "./personal_mastery_tree";

type PointChange = { masteryPointId: number };
type ItemChange = { itemId: number };

/** The parts of a screen that belong to its two growth trees. */
interface TreesScreen {
  readonly commonTab: Toggle;
  readonly breakTab: Toggle;
  readonly commonBadge: Node;
  readonly breakBadge: Node;
  readonly commonBackground: Node;
  readonly breakBackground: Node;
  readonly tree: PersonalMasteryTree;
  readonly detail: { show(id: number): void };
}

/** The two growth trees of a screen, one of which is shown. */
export class TreePages {
  type: number = MasteryType.Common;

  constructor(
    private readonly screen: TreesScreen,
    private readonly model: MasteryModel,
  ) {}

  /**
   * Updates the trees when their nodes reach new stages. `onTurned` is called when the player switches to the
   * other tree.
   */
  subscribe(events: { point: EventName<[change: PointChange]>; badges: EventName }, onTurned: () => void) {
    const { screen } = this;
    const { commonTab, breakTab, tree } = screen;
    Notifier.listen(events.point, (change: PointChange) => this.onPointChanged(change), screen);
    Notifier.listen(events.badges, () => this.showBadges(), screen);
    Notifier.listen(
      GameEventType.GAME_DATA_USER,
      (change?: ItemChange) => this.onItemChanged(change),
      screen,
    );
    const updatePage = () => {
      const type = breakTab.isChecked ? MasteryType.Break : MasteryType.Common;
      if (type === this.type) return;
      tree.saveOffset();
      this.type = type;
      onTurned();
    };
    for (const tab of [commonTab, breakTab]) tab.node.on("toggle", updatePage);
  }

  get selected() {
    return this.model.selectMasteryPointId[this.type];
  }

  show() {
    const { commonBackground, breakBackground, tree } = this.screen;
    commonBackground.active = this.type === MasteryType.Common;
    breakBackground.active = this.type === MasteryType.Break;
    tree.show(this.type);
    this.select(this.selected);
  }

  select(id: number) {
    this.screen.tree.select(id);
    this.showDetail();
  }

  private showDetail() {
    this.screen.detail.show(this.selected);
  }

  /** Updates the talent that has changed, or the whole tree after a reset. */
  private onPointChanged({ masteryPointId }: PointChange) {
    const { tree } = this.screen;
    if (this.model.needReset(this.type)) tree.refreshPoint(masteryPointId);
    else tree.refresh(true);
    this.showDetail();
  }

  /** Updates what depends on the item: gems pay for a reset, the tree's own item for its nodes. */
  private onItemChanged(change?: ItemChange) {
    if (change?.itemId === GEM_ID) this.showDetail();
    if (!Object.values(this.model.CostItem).includes(change?.itemId)) return;
    const { tree } = this.screen;
    tree.refresh(true);
    this.showDetail();
    tree.showUpAnimation();
  }

  showBadges() {
    this.screen.commonBadge.active = this.model.isMasteryTypeRed(MasteryType.Common);
    this.screen.breakBadge.active = this.model.isMasteryTypeRed(MasteryType.Break);
  }

  /**
   * Asks for confirmation, then calls `callback` to reset the tree. Only shows a tip if the player can't pay,
   * or if there is nothing to reset.
   */
  reset(canPay: boolean, callback: () => void) {
    if (!this.model.needReset(this.type)) return GF.showTip("i18n_918");
    if (!canPay) return GF.showTip("i18n_729");
    confirmThen("i18n_919", callback);
  }
}
