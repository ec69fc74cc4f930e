import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { screenReveal } from "#engine/screen_reveal";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { obs } from "#scripts/client_core/binding/obs_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import GameView from "#scripts/client_core/screens/game_view";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import type { GameGuild, GameGuildMember } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GUILD_COIN_ID, GuildSetting } from "#scripts/game_data/rules/guild_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { GUILD_SHOP_ID } from "./exchange_shops";
import { GuildManager } from "./gamedata_guild";
import { GuildActItem } from "./guild_act_item";
import type { BossFightReward } from "./guild_boss_win_window";
import { getBossFigurePath } from "./guild_display";
import { GuildStand, getFigurePaths } from "./guild_stand";

interface GuildPageOpening {
  /** Outcome of the boss fight that has just ended. */
  bossFightReward?: BossFightReward;
  /** Called once the page is shown, to open windows on top of it. */
  onShowCallback?(): void;
}

/** Visitor from the Card World that players can find on this page, beside the cup in the background. */
const HIDDEN_VISITOR = { index: 1, pos: { x: 50, y: 268 }, showName: true };
/** Number of members shown beside the player. */
const SHOWN_MEMBERS = 3;
/** `refreshType` of a shop that is only open between two dates. */
const DATED_REFRESH_TYPE = 3;

/** The guild's main page in the hall. Other screens also open it as a window. */
@component("guild_main_view")
export class GuildMainView extends GameView {
  static readonly resPath = "prefab/hall/guild/guild_main_view";
  static override readonly values = ["actItem"];

  static getImagesToPreload() {
    const guild = GuildManager.gameGuildInfo;
    if (!guild) return [];
    return [
      ...getFigurePaths(getShownMembers(guild)),
      getBossFigurePath(guild.GuildExpeditionBossManager?.CurBossId ?? 0),
    ];
  }

  @ncg("win_Node.top.icon:spr") icon: Sprite;
  @ncg("win_Node.top.g_name:lab") nameLabel: Label;
  @ncg("win_Node.top.g_id:lab") idLabel: Label;
  @ncg("win_Node.top.g_level:lab") levelLabel: Label;
  @ncg("win_Node.top.coin_bg") coinNode: Node;
  @ncg("win_Node.top.coin_bg.g_coin:lab") coinsLabel: Label;
  @ncg("win_Node.top.btn_datail.redpoint") detailsBadge: Node;
  @ncg("win_Node.science.redpoint") scienceBadge: Node;
  @ncg("win_Node.bg_ske") @obs(SystemInfo, "isGuildBgSkeOpen") bgSke: Node;
  @ncg("win_Node.chat_entrance_view") chatNode: Node;
  @ncg({ list: "win_Node.spineAn[1-4]", comp: GuildStand, type: GuildStand }) stands: GuildStand[];
  @ncg("win_Node.signs") nameTags: Node;
  @ncg("win_Node.list.content") cards: Node;
  @ncg("win_Node.list.content.item") placeholder: Node;
  @ncg("win_Node.list.content.item-002.name:lab") comingText: Label;
  @ncg("win_Node.list.content.item_gvg_entrance") war: Node;
  declare actItem: Prefab;
  private bossCard?: Node;
  /** IDs of the members shown beside the player. */
  private shownMemberIds = "";

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.showHead, this);
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.onGuildChanged, this);
    Notifier.listen(GameEventType.GUILD_PLAYER_INFO, this.onPlayerChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    showBadges({
      [RedDotKey.GuildDetail]: this.detailsBadge,
      [RedDotKey.GuildScience]: this.scienceBadge,
    });
    GF.addScriptComponent(this.war, "guild_gvg_entrance");
    if (!SystemInfo.showUndone) this.comingText.text = "i18n_627";
    GF.addView("chat_entrance_view", this.chatNode, { channelType: emChatChannel.Guild });
  }

  override onEnable() {
    super.onEnable();
    if (GuildManager.isJoinGuild()) void this.requestGuild();
  }

  override onShow(opening: GuildPageOpening = {}) {
    if (!GuildManager.isJoinGuild()) return this.openGuildList();
    if (opening.bossFightReward) openWindow("guild_boss_main_window", opening);
    opening.onShowCallback?.();
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.node });
  }

  /** Sends a player without a guild to the list of guilds. */
  private openGuildList() {
    this.leave();
    openWindow("guild_list_window");
  }

  /** Shows the guild as last known until the server sends its current state. */
  private async requestGuild() {
    const ownGuild = GuildManager.gameGuildInfo;
    if (ownGuild) this.showGuild(ownGuild);
    const guild = await GuildManager.c2sGetMyGuildData();
    if (guild && this.isAlive) this.showGuild(guild);
  }

  private showGuild(guild: GameGuild) {
    this.showCoins();
    this.showBoss(guild);
    this.showMembers(guild);
  }

  /** Updates the header, and the shown members if one has joined or left. */
  private onGuildChanged(guild: GameGuild) {
    this.showHead();
    if (joinIds(getShownMembers(guild)) !== this.shownMemberIds) this.showMembers(guild);
  }

  private showHead() {
    const { GuildId = 0, GuildIcon = 0, GuildLevel = 0, GuildName = "" } = GuildManager.gameGuildInfo ?? {};
    this.idLabel.text = `ID:${GuildId}`;
    showGuildIcon(this.icon, GuildIcon);
    setNameText(this.nameLabel, GuildName || `i18n_885(${GuildId})`);
    this.levelLabel.text = GuildLevel;
  }

  private showCoins() {
    this.coinsLabel.text = Util.formatNumber(GameDataPlayer.getItemCount(GUILD_COIN_ID), ABBREVIATE_FROM);
  }

  private showBoss({ GuildExpeditionBossManager }: GameGuild) {
    if (this.bossCard) return;
    const isOpen =
      GuildExpeditionBossManager?.CurBossId > 0 &&
      ConfigLoad.GlobalConfigData.getInt(GuildSetting.BossEnabled) === 1 &&
      SystemLock.isUnlock(SystemTargetType.GUILD_BOSS);
    this.placeholder.active = !isOpen;
    if (!isOpen) return;
    this.bossCard = GF.instantiate(this.actItem);
    this.cards.addChild(this.bossCard);
    this.bossCard.siblingIndex = 0;
    screenReveal.hidePartUntilLoaded(this.bossCard);
    GF.addScriptComponent(this.bossCard, GuildActItem);
  }

  private showMembers(guild: GameGuild) {
    const others = getShownMembers(guild);
    this.shownMemberIds = joinIds(others);
    const [first, ...rest] = this.stands;
    first.showPlayer();
    for (const [index, stand] of rest.entries()) {
      if (others[index]) stand.showMember(others[index]);
      else stand.hide();
    }
    for (const stand of this.stands) if (stand.node.active) stand.moveLabelsTo(this.nameTags);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === GUILD_COIN_ID) this.showCoins();
  }

  private async onPlayerChanged() {
    const leaveReason = GuildManager.takeLeaveReason();
    if (!leaveReason) return;
    Notifier.trigger(GameEventType.GUILD_REDPOINT);
    // Keep the war map open: the player's team stays in the war until it ends, and there is no other way
    // back.
    if (!getFeature("GameDataGVG").isInGvgScene()) closeAllWindows();
    GF.showTip(await leaveReason);
  }

  @ccg("win_Node.top.coin_bg")
  onClickCoins() {
    getFeature("GameDataManager").clickItemIntroduce(GUILD_COIN_ID, this.coinNode);
  }

  @ccg("win_Node.top.btn_datail")
  onClickDetails() {
    openWindow("guild_details_window", GuildManager.gameGuildInfo);
  }

  @ccg("win_Node.btn_shop")
  onClickShop() {
    if (!SystemInfo.showGuildShop) GF.showTip("i18n_912");
    else if (!isShopTime()) GF.showTip("i18n_763");
    else if (!SystemLock.isUnlock(SystemTargetType.GUILD_SHOP))
      GF.showTip(SystemLock.getDesc(SystemTargetType.GUILD_SHOP));
    else openWindow("guild_shop_window");
  }

  @ccg("win_Node.btn_science")
  onClickScience() {
    openWindow("guild_mastery_window");
  }

  @ccg("win_Node.btn_close")
  onClickClose() {
    this.leave();
  }

  /** Closes the page. If it was opened with its tab in the hall, also deselects the tab. */
  private leave() {
    if (this.getViewFactory() !== GameViewFactory) return this.close();
    Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.GUILD, { close: true });
  }
}

function getShownMembers({ Members }: GameGuild) {
  const { PlayerUid } = GameDataPlayer.getGamePlayer();
  return Members.values()
    .filter((member) => member.PlayerUid !== PlayerUid)
    .slice(0, SHOWN_MEMBERS);
}

const joinIds = (members: readonly GameGuildMember[]) => members.map(({ PlayerUid }) => PlayerUid).join();

function isShopTime() {
  const { refreshType, startTime, endTime } = ConfigLoad.ExchangeStoreConfigData.getOne(GUILD_SHOP_ID) ?? {};
  if (refreshType !== DATED_REFRESH_TYPE) return true;
  if (!startTime || !endTime) return false;
  const now = ServerTime.getServerTime();
  return ServerTime.getTimeStampByDate(startTime) <= now && now < ServerTime.getTimeStampByDate(endTime);
}
