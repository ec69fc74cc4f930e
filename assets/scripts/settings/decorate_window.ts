import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { Toggle } from "#engine/widgets/toggle";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { formatDate } from "#scripts/client_core/time/date_format";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { DecorationType, GameDataDecorate } from "#scripts/commons/ranks/gamedata_decorate";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { CommonHead } from "#scripts/global/widgets/common_head";
import type { DecorationBoard } from "./decoration_item";

/** Decorations per row of the list, by type. */
const DECORATIONS_PER_ROW = [4, 4, 2, 3];

const NONE_TEXT = "i18n_498";
const SUMMON_TEXT = "i18n_29000023";
const TAB_PATHS = [1, 2, 3, 4].map((number) => `windowNode.tabs.Toggle${number}`);

const badgeKeys = [
  RedDotKey.DecorateHead,
  RedDotKey.DecorateHeadframe,
  RedDotKey.DecorateTitle,
  RedDotKey.DecorateBubble,
];

/** Lets the player try on decorations, and wear those they own. */
@component("decorate_window")
export class DecorateWindow extends BaseWindow implements DecorationBoard {
  static readonly resPath = "prefab/settings/decorate_window";

  override mask = 204;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.preview.head") head: Node;
  @ncg({ path: "windowNode.preview.title", type: "Sprite" }) title: Sprite;
  @ncg({ path: "windowNode.preview.bubble", type: "Sprite" }) bubble: Sprite;
  @ncg({ path: "windowNode.tabs", type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg({ list: TAB_PATHS.map((tab) => `${tab}.redpoint`), type: "Node" }) redpoints: Node[];
  @ncg({ list: "windowNode.lists.list[1-4]", type: "common_table_view" }) lists: CommonTableView[];
  @ncg("windowNode.lists.head_title_item") headTitle: Node;
  @ncg("windowNode.details.name:lab") nameLabel: Label;
  @ncg("windowNode.details.way:lab") sourceLabel: Label;
  @ncg("windowNode.details.expires:lab") expiresLabel: Label;
  @ncg("windowNode.details.bonus:lab") bonusLabel: Label;
  @ncg({ path: "windowNode.details.use", type: Button }) useButton: Button;
  @ncg("windowNode.details.use.face.label:lab") useLabel: Label;
  chosenId = 0;

  override onLoad() {
    super.onLoad();
    showBadges(Object.fromEntries(badgeKeys.map((key, type) => [key, this.redpoints[type]])));
    Notifier.listen(GameEventType.UPDATE_USER_HEAD, this.refresh, this);
  }

  override onShow() {
    this.showTab();
  }

  /**
   * Shows the list of the selected tab, and selects the decoration that the player wears, or the first one if
   * they wear none.
   */
  private showTab() {
    const { type } = this;
    const [first] = GameDataDecorate.getIds(type);
    this.chosenId = GameDataDecorate.getUsedId(type) || first;
    this.lists.forEach((list, at) => {
      list.node.active = at === type;
    });
    this.headTitle.active = type === DecorationType.Head;
    const choices = GameDataDecorate.getIds(type).map((id) => ({ id, board: this }));
    this.lists[type].createCellListByData(GF.getTableViewList(choices, DECORATIONS_PER_ROW[type]));
    this.showChosenDecoration();
  }

  @ccg(TAB_PATHS.map((node) => ({ node, check: true })))
  onCheckTab({ isChecked }: Toggle) {
    if (isChecked) this.showTab();
  }

  choose(id: number) {
    GameDataDecorate.markSeen(id);
    this.chosenId = id;
    this.refresh();
  }

  @ccg("windowNode.details.use")
  onClickUse() {
    void GameDataDecorate.use(this.chosenId);
  }

  @ccg("windowNode.close")
  onClickClose() {
    this.close();
  }

  private get type(): DecorationType {
    return this.tabs.index;
  }

  private refresh() {
    this.lists[this.type].refreshCells();
    this.showChosenDecoration();
  }

  private showChosenDecoration() {
    this.showPreview();
    this.showDetails();
  }

  /** Shows the player as others would see them with the selected decoration. */
  private showPreview() {
    const getShownId = (type: DecorationType) =>
      (type === this.type && this.chosenId) || GameDataDecorate.getUsedId(type);
    CommonHead.createHead({
      url: getShownId(DecorationType.Head) || UserInfo.avatarUrl,
      urlFrame: getShownId(DecorationType.Headframe),
      parent: this.head,
      scale: this.head.width / 100,
    });
    showTitle(this.title, getShownId(DecorationType.Title));
    GF.setTexture(this.bubble, GameDataDecorate.getImagePath(getShownId(DecorationType.Bubble)));
  }

  private showDetails() {
    const { chosenId } = this;
    const isUsed = GameDataDecorate.getUsedId(this.type) === chosenId;
    // Use the gloop's item ID, which differs from the gloop's own ID.
    const gloopItem = ConfigLoad.GloopHandBookData.getNoumenonId(chosenId);
    const item = ConfigLoad.ItemConfigData.getItemInfo(gloopItem || chosenId);
    this.nameLabel.text = item?.name ?? NONE_TEXT;
    // Don't show a gloop's item text here, because it describes the gloop instead of how to get it.
    this.sourceLabel.text = gloopItem ? SUMMON_TEXT : (item?.desc ?? NONE_TEXT);
    this.expiresLabel.text = this.getExpiryText();
    this.bonusLabel.text =
      ConfigLoad.DecorationConfigData.getField(chosenId, "skill")?.join(" ") || NONE_TEXT;
    this.useLabel.text = isUsed ? "i18n_608" : "i18n_506";
    this.useButton.interactable = GameDataDecorate.isOwned(chosenId) && !isUsed;
  }

  private getExpiryText() {
    const end = GameDataDecorate.getExpiration(this.chosenId);
    if (end) return formatDate("YYYY-MM-DD hh:mm", new Date(end));
    const days = ConfigLoad.DecorationConfigData.getField(this.chosenId, "time") ?? 0;
    return days > 0 ? `i18n_1074(${days})` : NONE_TEXT;
  }
}
