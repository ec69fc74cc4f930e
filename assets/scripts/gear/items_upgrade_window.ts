import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { Const } from "#scripts/global/definitions/const2";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ItemsSynItem, type Merger } from "./items_syn_item";
import { ItemsUpgradeItem, type LevelGain } from "./items_upgrade_item";

interface UpgradeResponse {
  Update?: readonly LevelGain[];
  Convert?: readonly Merger[];
}

/** Maximum number of items with a new level on a page. */
const LEVELS_PER_PAGE = 9;
const MERGERS_PER_PAGE = 4;
/** Seconds between the animations of two entries. */
const INTERVAL_SECONDS = 0.04;
/** Duration of an entry's animation, in seconds. */
const ENTRANCE_SECONDS = 0.25;

interface Page {
  levels: readonly LevelGain[];
  mergers: readonly Merger[];
}

/** The results of an upgrade: new levels first, then the items that copies were merged into. */
@component("items_upgrade_window")
export class ItemsUpgradeWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/items_upgrade_window";
  static override readonly values = ["levelItem", "mergerItem"];

  override mask = BACKDROP_OPACITY;

  @ncg("window.levels") levels: Node;
  @ncg("window.mergers") mergers: Node;
  @ncg("window.page:lab") pageLabel: Label;
  @ncg("window.btn_ok") okButton: Node;
  @ncg("window.btn_next") nextButton: Node;
  declare levelItem: Prefab;
  declare mergerItem: Prefab;
  private pages: Page[] = [];
  private pageIndex = 0;

  override onShow({ Update = [], Convert = [] }: UpgradeResponse) {
    this.pages = [
      ...splitIntoPages(Update, LEVELS_PER_PAGE).map((levels) => ({ levels, mergers: [] })),
      ...splitIntoPages(Convert, MERGERS_PER_PAGE).map((mergers) => ({ levels: [], mergers })),
    ];
    if (this.pages.length === 0) return this.close();
    AudioHelper.playEffect(Const.Music.Intensify);
    // Interrupt the tutorial until this window has closed, because it may be pointing at something below.
    getFeature("GuideManager").interruptGuide();
    this.showPage(0);
  }

  @ccg("window.btn_next")
  onClickNext() {
    this.showPage(this.pageIndex + 1);
  }

  @ccg("window.btn_ok")
  onClickOk() {
    this.close();
  }

  private showPage(index: number) {
    const { levels, mergers } = this.pages[index];
    this.pageIndex = index;
    showEntries(this.levels, levels, (gain) => {
      const node = UIUtils.instantiate(this.levelItem);
      UIUtils.addScriptComponent(node, ItemsUpgradeItem).initData(gain);
      return node;
    });
    showEntries(this.mergers, mergers, (merger) => {
      const node = UIUtils.instantiate(this.mergerItem);
      UIUtils.addScriptComponent(node, ItemsSynItem).initData(merger);
      return node;
    });
    const isLast = index === this.pages.length - 1;
    this.okButton.active = isLast;
    this.nextButton.active = !isLast;
    this.pageLabel.text = this.pages.length > 1 ? `${index + 1}/${this.pages.length}` : "";
  }
}

function splitIntoPages<Entry>(entries: readonly Entry[], size: number) {
  const count = Math.ceil(entries.length / size);
  return Array.from({ length: count }, (_, page) => entries.slice(page * size, (page + 1) * size));
}

function showEntries<Entry>(holder: Node, entries: readonly Entry[], createNode: (entry: Entry) => Node) {
  holder.destroyAllChildren();
  for (const [index, entry] of entries.entries()) {
    const node = createNode(entry);
    holder.addChild(node);
    node.scale = 0;
    tween(node)
      .delay(index * INTERVAL_SECONDS)
      .to(ENTRANCE_SECONDS, { scale: 1 }, { easing: "backOut" })
      .start();
  }
}
