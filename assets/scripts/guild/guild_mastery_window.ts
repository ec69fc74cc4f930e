import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType, TouchMode } from "#scripts/client_core/screens/ui_enum";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { TreePages } from "#scripts/commons/talents/tree_pages";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GuildMasteryType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { gamedata_guild_mastery as science } from "./gamedata_guild_mastery";
import { GuildMasteryDetail } from "./guild_mastery_detail";
import { GuildMasteryTree } from "./guild_mastery_tree";

const TITLE_COLORS = { shown: "#ffffff", other: "#67d2ff" };
const TABS_PATH = "win_node.toggle_container";

/** The two trees of Guild Tech. */
@component("guild_mastery_window")
export class GuildMasteryView extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_mastery_window";

  override displayType = DisplayType.FullCover;
  override touchMode = TouchMode.Window;

  @ncg("win_node") override windowNode: Node | undefined = undefined;
  @ncg({ path: `${TABS_PATH}.toggle_common`, type: "Toggle" }) commonTab: Toggle;
  @ncg({ path: `${TABS_PATH}.toggle_break`, type: "Toggle" }) breakTab: Toggle;
  @ncg(`${TABS_PATH}.toggle_common.redpoint`) commonBadge: Node;
  @ncg(`${TABS_PATH}.toggle_break.redpoint`) breakBadge: Node;
  @ncg({ path: `${TABS_PATH}.toggle_common.lbl_title`, type: "Label" }) commonTitle: Label;
  @ncg({ path: `${TABS_PATH}.toggle_break.lbl_title`, type: "Label" }) breakTitle: Label;
  @ncg(`${TABS_PATH}.toggle_break.lock`) lock: Node;
  @ncg({ path: "win_node.item", type: "common_item_view" }) item: CommonItemView;
  @ncg("win_node.common_bg") commonBackground: Node;
  @ncg("win_node.break_bg") breakBackground: Node;
  @ncg({ path: "win_node.tech_tree", type: GuildMasteryTree }) tree: GuildMasteryTree;
  @ncg({ path: "win_node.detail", comp: GuildMasteryDetail, type: GuildMasteryDetail })
  detail: GuildMasteryDetail;
  private readonly pages = new TreePages(this, science);

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_TECH_POINT_SELECT, (id: number) => this.pages.select(id), this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateBreakUnlock, this);
    const { GUILD_TECH_POINT_UPDATE: point, GUILD_TECH_REDPOINT: badges } = GameEventType;
    this.pages.subscribe({ point, badges }, () => this.showTree());
    GF.setNodeGray(this.lock, true, true);
    // Stop taps on the lock, so that they don't select the tab below it.
    this.lock.on(NodeEvent.touchStart, (event: TouchEvent) => event.stop(), this);
    this.updateBreakUnlock();
  }

  override onEnable() {
    super.onEnable();
    this.showTree();
    this.pages.showBadges();
  }

  override onDisable() {
    super.onDisable();
    this.tree.saveOffset();
  }

  private showTree() {
    const { pages } = this;
    pages.show();
    const isCommon = pages.type === GuildMasteryType.Common;
    this.commonTitle.color = isCommon ? TITLE_COLORS.shown : TITLE_COLORS.other;
    this.breakTitle.color = isCommon ? TITLE_COLORS.other : TITLE_COLORS.shown;
    this.item.initParams({ itemId: science.CostItem[pages.type], isUpdateItemIcon: true });
  }

  private updateBreakUnlock() {
    const isOpen = science.getTechnoBreakState();
    this.lock.active = !isOpen;
    this.breakTitle.node.active = isOpen;
    this.pages.showBadges();
  }

  // Buttons

  @ccg("win_node.detail.btns.strengthen")
  onClickStrengthen() {
    const id = this.pages.selected;
    if (id)
      void sendRequestOnce("GuildTechEnchance", { NodeId: id, Stage: science.getMasteryPointStage(id) + 1 });
  }

  @ccg("win_node.detail.btns.reset")
  onClickReset() {
    const TechType = this.pages.type;
    this.pages.reset(this.detail.canReset, () => void sendRequestOnce("GuildTechReset", { TechType }));
  }

  @ccg(`${TABS_PATH}.toggle_break.lock`)
  onClickLock() {
    GF.showTip(SystemLock.getDesc(SystemTargetType.GUILD_SCIEN_BREAK));
  }

  @ccg("win_node.help")
  onClickHelp() {
    openWindow("help_list_window", { title: "i18n_920", name: "guildsciene" });
  }

  @ccg("win_node.close")
  onClickClose() {
    this.close();
  }
}
