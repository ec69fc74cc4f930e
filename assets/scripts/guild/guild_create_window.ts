import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuildJoinType, GuildSetting } from "#scripts/game_data/rules/guild_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GuildManager } from "./gamedata_guild";
import { showIcons } from "./guild_create_icon_item";
import { GuildJoiningChoice } from "./guild_joining_choice";

const FIRST_ICON = 1;

@component("guild_create_window")
export class GuildCreateWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_create_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg("bg.icon_layer.list.content") icons: Node;
  @ncg("bg.icon_layer.item") iconTemplate: Node;
  @ncg({ path: "bg.con_layer", comp: GuildJoiningChoice, type: GuildJoiningChoice })
  choice: GuildJoiningChoice;
  @ncg("bg.create.cost:lab") cost: Label;
  @ncg("bg.create.item_icon:spr") costIcon: Sprite;
  private icon = FIRST_ICON;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUIDE_ICON_SELECT, this.onIconSelected, this);
    Notifier.listen(GameEventType.GUILD_PLAYER_INFO, this.onPlayerChanged, this);
  }

  override onShow() {
    const { itemId, count } = getPrice();
    GF.setTexture(this.costIcon, GF.getLocalItemPath(itemId));
    this.cost.text = `${count}`;
    showIcons(this.icons, this.iconTemplate, FIRST_ICON);
    this.choice.show(GuildJoinType.Free, 1);
  }

  private onIconSelected(icon: number) {
    this.icon = icon;
  }

  @ccg("bg.create")
  onClickCreate() {
    const { itemId, count } = getPrice();
    if (GameDataPlayer.getItemCount(itemId) < count) return GF.showTip("i18n_729");
    confirmThen("i18n_895:i18n_896", () => this.create(), "i18n_894");
  }

  private async create() {
    const { type: JoinType, condition: JoinCondition } = this.choice;
    const response = await sendRequestOnce("GuildCreate", {
      Name: "",
      IconId: this.icon,
      JoinType,
      JoinCondition,
    });
    if (response?.Code !== 0) return;
    Notifier.trigger(GameEventType.GUILD_REDPOINT);
    GuildManager.gotoGuildView();
    GF.showTip("i18n_897");
  }

  /** Closes the window once the player has a guild, because the response may be lost or arrive later. */
  private onPlayerChanged() {
    if (GuildManager.isJoinGuild()) this.close();
  }

  @ccg("bg.close")
  onClickClose() {
    this.close();
  }
}

const getPrice = () => parseItems(ConfigLoad.GlobalConfigData.getString(GuildSetting.FoundingPrice))[0];
