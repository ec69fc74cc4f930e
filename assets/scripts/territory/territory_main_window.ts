import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { DomainDataUpdateType, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import type { TerritoryFarmSection } from "./farm/territory_farm_section";
import { TerritoryManager, type TerritoryVisit } from "./gamedata_territory";
import { NeighborButtons } from "./neighbor_buttons";
import { OwnBarbecues } from "./own_barbecues";
import { openPlayerCard } from "./territory_avatars";
import { TerritoryClouds } from "./territory_clouds";
import { TerritoryDefenders } from "./territory_defenders";
import { TerritoryEnergy } from "./territory_energy";
import { TerritoryGrill } from "./territory_grill";
import { decodeMember, getOwnId, type Member, type OtherLand, type OwnLand } from "./territory_lands";
import "./territory_outskirts";
import { TerritoryPeople } from "./territory_people";
import "./territory_place";

const CHAT_VIEW = "chat_entrance_view";
/** Channel of the chat strip. */
const WORLD = 1;
/** Channel whose messages stay in the chat strip for longer. */
const GUILD = 2;

type Land = OwnLand & OtherLand;

/** Loads and draws a camp, the player's own or a visited one. Its parts are separate components. */
@component("territory_main_window")
export class TerritoryMainWindow extends BaseView {
  static readonly resPath: string = "prefab/hall/territory/territory_main_window";

  @ncg("self_view") selfView: Node;
  @ncg("neighbor") neighborNode: Node;
  @ncg("bottom_bg.self") ownButtons: Node;
  @ncg("bottom_bg.other") visitorButtons: Node;
  @ncg("bottom_bg.self.btn_report") reportButton: Node;
  @ncg("bottom_bg.self.btn_shop") shopButton: Node;
  @ncg("bottom_bg.self.btn_nei") neighborsButton: Node;
  @ncg("bottom_bg.other.btn_nei") otherNeighborsButton: Node;
  @ncg("liege.redpoint") tributeBadge: Node;
  @ncg("chat_entrance_view") chatNode: Node;

  /** The camp as last sent by the server. */
  protected land: Land | undefined = undefined;
  /** Whether the camp belongs to another player. */
  protected isOther = false;
  protected owner: Member = decodeMember(undefined);
  /** Whether to show the buttons that lead to the neighbors of a visited camp. */
  private showList = true;
  private isLoaded = false;
  /** Whether to call `initTerritoryMain` with `startParam` once this window has loaded. */
  private isStartPending = false;
  /** Whether the camp has changed while it was hidden. */
  private isStale = false;
  private startParam: TerritoryVisit | undefined = undefined;
  private people: TerritoryPeople;
  private grill: TerritoryGrill;
  private ownBarbecues: OwnBarbecues;
  private defenders: TerritoryDefenders;
  private energy: TerritoryEnergy;
  private neighborButtons: NeighborButtons;
  private clouds: TerritoryClouds;
  /** The lower half of the camp. */
  private farm: TerritoryFarmSection;

  override onLoad() {
    super.onLoad();
    this.people = GF.addScriptComponent(this.node, TerritoryPeople);
    this.grill = GF.addScriptComponent(this.node, TerritoryGrill);
    this.ownBarbecues = GF.addScriptComponent(this.node, OwnBarbecues);
    this.defenders = GF.addScriptComponent(this.node, TerritoryDefenders);
    this.energy = GF.addScriptComponent(this.node, TerritoryEnergy);
    this.neighborButtons = GF.addScriptComponent(this.node, NeighborButtons);
    this.clouds = GF.addScriptComponent(this.node, TerritoryClouds);
    this.farm = GF.addScriptComponent<TerritoryFarmSection>(this.node, "territory_farm_section");
    this.neighborButtons.visit = (playerId) => {
      // Ignore the second of two taps, while clouds already cover the switch to the next camp.
      if (playerId !== this.owner.PlayerUid) this.visitNeighbor(playerId);
    };
    GF.addView(CHAT_VIEW, this.chatNode, { channelType: WORLD, longTimeShow: GUILD });
    this.listen();
    this.isLoaded = true;
    if (!this.isStartPending) return;
    this.isStartPending = false;
    this.initTerritoryMain(this.startParam);
  }

  override onEnable() {
    super.onEnable();
    if (this.isStale) this.onLandChanged();
  }

  /** Shows the visited camp, or the player's own one without a visit. */
  initTerritoryMain(visit?: TerritoryVisit): void {
    if (!this.isLoaded && SystemInfo.territoryInitFix) {
      this.isStartPending = true;
      this.startParam = visit;
      return;
    }
    this.isOther = visit !== undefined;
    if (!visit) {
      this.openOwnLand();
      return;
    }
    this.showList = visit.showList;
    this.switchToCamp(visit.data);
  }

  backHome(callback?: () => void) {
    ViewFactory.closeAllWindow();
    TerritoryManager.gotoMineTerritory();
    callback?.();
  }

  private listen() {
    Notifier.listen(GameEventType.TERRITORY_INFO_NEED_UPDATE, this.onLandChanged, this);
    // Reload after a login, because changes aren't sent while the connection is lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLandChanged, this);
    // Reload when the player's name or avatar has changed, because the camp shows both.
    Notifier.listen(GameEventType.UPDATE_USER_HEAD, this.onLandChanged, this);
    Notifier.listen(GameEventType.TERRITORY_FIGHT_WIN, this.onFightWon, this);
    Notifier.listen(GameEventType.TERRITORY_BBQ_UPDATE, this.onBarbecueChanged, this);
    // Reload every hour for new barbecues, and because a new day resets the farm's daily limits.
    Notifier.listen(GameEventType.TIME_HOURLY, this.onLandChanged, this);
    Notifier.listen(GameEventType.TERRITORY_RED_UPDATE, this.onTerritoryUpdate, this);
    Notifier.listen(GameEventType.TERRITORY_PH_UPDATE, () => this.energy.requestEnergy(), this);
    Notifier.listen(GameEventType.TERRITORY_TYPE_OTHER, this.visitFirstNeighbor, this);
    messageManager.listen(ClientProtocols.SetBattleLineup, this.showDefenders, this);
  }

  // Which camp

  private async openOwnLand() {
    this.grill.plate.active = false;
    const { StringPropMgr, DecorateManager } = GameDataPlayer.getGamePlayer();
    this.people.showOwner({
      PlayerUid: getOwnId(),
      Name: StringPropMgr.nick,
      Fp: GameDataPlayer.getFP(),
      GloopImage: StringPropMgr.gloop_image,
      ImageUrl: StringPropMgr.image_url,
      UsingAvatar: DecorateManager.UsingAvatar,
    });
    if (!(await this.reloadLand())) return;
    this.draw();
    this.scheduleOnce(() => TerritoryManager.showFightResult());
    if (SystemInfo.territoryRedFix) TerritoryManager.redCheck();
  }

  /** Replaces the previous camp behind the clouds. */
  private switchToCamp(land: Land) {
    this.setLand(land);
    this.isOther = true;
    this.clouds.runBehindClouds(() => {
      this.draw();
      this.neighborButtons.show(this.showList, this.owner.PlayerUid);
      this.scheduleOnce(() => TerritoryManager.showFightResult());
    });
  }

  private async visitNeighbor(PlayerUid: number) {
    const land: Land | undefined = await sendRequestOnce("DomainQueryOther", { PlayerUid });
    if (land && !land.Code && this.isAlive) this.switchToCamp(land);
  }

  private visitFirstNeighbor() {
    const [first] = TerritoryManager.showNeighborList;
    if (!first || !this.node.activeInHierarchy) return;
    this.showList = true;
    this.visitNeighbor(first.PlayerUid);
  }

  private setLand(land: Land) {
    this.land = land;
    this.owner = decodeMember(land.Self);
  }

  /** Loads the camp again. Returns false if that fails, or if another camp is shown by then. */
  private async reloadLand() {
    const { isOther } = this;
    const { PlayerUid } = this.owner;
    const land: Land = await (isOther
      ? sendRequest("DomainQueryOther", { PlayerUid })
      : sendRequest("DomainQueryMain"));
    const isSame = isOther === this.isOther && (!isOther || PlayerUid === this.owner.PlayerUid);
    if (land.Code || !this.isAlive || !isSame) return false;
    this.setLand(land);
    return true;
  }

  // Changes

  /** Loads the camp again. A hidden camp is only loaded when it is shown again. */
  private async reloadIfVisible() {
    this.isStale = !this.node.activeInHierarchy;
    return !this.isStale && this.reloadLand();
  }

  private async onLandChanged() {
    if (await this.reloadIfVisible()) this.draw();
  }

  private async onFightWon(kind: number) {
    if (!(await this.reloadIfVisible())) return;
    if (kind === AppConst.DomainFight) return this.showLiege();
    if (kind === AppConst.FarmStealType) return this.showFarm();
    this.showBarbecues();
    if (this.isOther) TerritoryManager.updateSelfInfo();
  }

  /**
   * Reloads the camp after another player was active in it, or after one of the player's barbecues is done or
   * was taken.
   */
  private async onTerritoryUpdate(kinds: number[] = []) {
    const { Report, BBQ: Grill, FarmCrop: Farm } = DomainDataUpdateType;
    const [isFight, isGrill, isFarm] = [Report, Grill, Farm].map((kind) => kinds.includes(kind));
    if (!(isFight || isGrill || isFarm) || !(await this.reloadIfVisible())) return;
    if (isFight) this.showLiege();
    if (isGrill) this.showBarbecues();
    if (isFarm) this.showFarm();
  }

  private async onBarbecueChanged() {
    if (await this.reloadIfVisible()) this.showBarbecues();
  }

  // Drawing

  protected draw() {
    const { isOther, owner } = this;
    this.selfView.active = this.ownButtons.active = !isOther;
    this.neighborNode.active = this.visitorButtons.active = isOther;
    this.people.showOwner(owner);
    this.showLiege();
    this.showBarbecues();
    this.showButtons();
    this.showDefenders();
    this.energy.show(!isOther && TerritoryManager.isBBQUnlock(), this.land?.Ph);
    this.showFarm();
  }

  private isOpen(sub: TerritorySubFuncType) {
    return TerritoryManager.isSubFuncUnlock(sub, !this.isOther, this.owner.PlayerUid);
  }

  private showLiege() {
    this.people.showLiege(decodeMember(this.land?.Master), this.isOpen(TerritorySubFuncType.Liege));
  }

  private showBarbecues() {
    this.ownBarbecues.show(!this.isOther && TerritoryManager.isBBQUnlock());
    this.grill.showLand(this.owner, this.isOther, this.isOpen(TerritorySubFuncType.BBQ));
    Notifier.trigger(FrameEvent.TERRITORY_SHOWN_BBQ_UPDATE, this.owner);
  }

  private showButtons() {
    const hasBarbecue = TerritoryManager.isBBQUnlock();
    const hasCrops = TerritoryManager.isSelfSubFuncUnlock(TerritorySubFuncType.FramCrop);
    this.neighborsButton.active = this.otherNeighborsButton.active = hasBarbecue;
    this.shopButton.active = hasCrops;
    this.reportButton.active = hasCrops || hasBarbecue || TerritoryManager.isLiegeUnlock();
  }

  private showDefenders() {
    if (this.owner.PlayerUid && this.node.activeInHierarchy) this.defenders.showOwner(this.owner.PlayerUid);
  }

  private showFarm() {
    if (!this.land) return;
    this.farm.initFarmLand(this.land, this.isOther);
    this.farm.initFarmInfo();
  }

  // Click handlers

  @ccg("btn_bbq")
  onClickBBQ() {
    if (this.land && this.grill.isShown)
      openWindow("territory_bbq_occupy_window", { domainMber: this.land.Self });
  }

  @ccg("btn_liege")
  onClickLiege() {
    if (!this.land) return;
    if (!this.isOther) GameDataSubscribe.subTeam();
    if (!TerritoryManager.isLiegeUnlock()) return GF.showTip("i18n_13842");
    const { Self, Master, Slaves } = this.land;
    openWindow("territory_liege_window", { boxRed: this.tributeBadge.active, Self, Master, Slaves });
  }

  @ccg("bottom_bg.self.btn_report")
  onClickReport() {
    openWindow("territory_battle_report_window");
    GameDataSubscribe.subMeatRob();
  }

  @ccg("bottom_bg.self.btn_shop")
  onClickShop() {
    openWindow("territory_farm_shop_window");
  }

  @ccg(["bottom_bg.self.btn_nei", "bottom_bg.other.btn_nei"])
  onClickNeighbors() {
    openWindow("territory_neighbor_window");
  }

  @ccg("bottom_bg.other.btn_home")
  onClickHome() {
    this.backHome();
  }

  @ccg("top.btn_datail")
  onClickOwner() {
    openPlayerCard(this.owner.PlayerUid || getOwnId());
  }
}
