import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { MountItemType } from "#scripts/commons/stars/mount_facts";
import { PagedWindow } from "#scripts/commons/stars/paged_window";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { Const } from "#scripts/global/definitions/const2";
import { PersonalMountJuniorView } from "./personal_mount_junior_view";
import { PersonalMountSeniorView } from "./personal_mount_senior_view";

const TABS_PATH = "windowNode.toggleGroup";
/** Tab of the junior line. */
const JUNIOR_TAB = 0;

/** The player's mounts on three pages: the junior line, the senior mounts, and their skill slots. */
@component("personal_mount_window")
export class PersonalMountWindow extends PagedWindow {
  static readonly resPath = "prefab/hall/mount/personal_mount_window";
  /** Preloaded, because the window opens with one of these pages. */
  static readonly dependentAssets = [PersonalMountJuniorView, PersonalMountSeniorView].map(({ resPath }) => ({
    path: resPath,
    type: "prefab",
  }));

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ list: `${TABS_PATH}.Toggle[1-3]`, type: "Toggle" }) toggles: Toggle[];
  @ncg({ list: `${TABS_PATH}.Toggle[1-3].redpoint` }) redpoints: Node[];
  @ncg("windowNode.contentView") contentView: Node;
  @ncg("node_item") itemsBar: Node;
  @ncg({ list: "node_item.node_item_layout.node_item[1-2]", type: "common_item_view" })
  items: CommonItemView[];
  protected readonly pageNames = [
    "personal_mount_junior_view",
    "personal_mount_senior_view",
    "personal_mount_equip_view",
  ] as const;

  override onLoad() {
    super.onLoad();
    const [MountJunior, MountSenior, MountEquip] = this.redpoints;
    showBadges({
      [RedDotKey.MountJunior]: MountJunior,
      [RedDotKey.MountSenior]: MountSenior,
      [RedDotKey.MountEquip]: MountEquip,
    });
    const { MountUpgrade, MountBreak } = Const.ITEMS;
    for (const [index, itemId] of [MountUpgrade, MountBreak].entries())
      this.items[index].initParams({ itemId });
  }

  /** Opens the page that lists the mount, or else the junior line. */
  override onShow(mountId?: number) {
    this.changeView(getPageIndex(mountId) ?? this.selected);
  }

  @ccg([0, 1, 2].map((index) => ({ node: `${TABS_PATH}.Toggle${index + 1}`, customEventData: index })))
  onClickToggle(_event: unknown, index: number) {
    if (index !== this.selected) this.changeView(index);
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  private changeView(index: number) {
    this.showPage(index);
    this.itemsBar.active = index === JUNIOR_TAB;
  }
}

/** Index of the page that shows a mount; undefined for other items, such as food for mounts. */
function getPageIndex(itemId = 0) {
  const item = GameDataGoods.getItemConfig(itemId);
  if (item?.itemType !== ItemType.Mount) return undefined;
  return item.itemDetailType === MountItemType.Senior ? 1 : JUNIOR_TAB;
}
