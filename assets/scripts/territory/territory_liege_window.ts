import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setNameText } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { drawAvatar, openPlayerCard } from "./territory_avatars";
import { TerritoryFight } from "./territory_const";
import { decodeMember, decodeMembers, getOwnId, type Member } from "./territory_lands";
import type { Vassal } from "./territory_liege_item";
import type { TerritoryLineupParam } from "./territory_lineup_window";
import { isProtectedNow } from "./territory_protection";
import "./territory_liege_item";

/** Snapshots of the camp's owner, liege and vassals, as in the camp's data. */
interface Opening {
  /** Whether the badge for tribute was shown. */
  boxRed: boolean;
  Self: SentSnapshot;
  Master: SentSnapshot;
  /** The owner's vassals. Missing for the player's own camp. */
  Slaves?: SentSnapshot;
}

/** `Type` to request the list of the player's vassals. */
const VASSALS_TYPE = 1;
const DEFAULT_MAX_VASSALS = 5;

/** The liege and the vassals of a camp's owner, and the fights that can change them. */
@component("territory_liege_window")
export class TerritoryLiegeWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_liege_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("self_info.s_icon:spr") ownerAvatar: Sprite;
  @ncg("self_info.s_name:lab") ownerNameLabel: Label;
  @ncg("self_info.s_fp:lab") ownerPowerLabel: Label;
  @ncg("self_info.sub_num:lab") vassalCountLabel: Label;
  @ncg("self_info.btn_conquer") conquerButton: Node;
  @ncg("self_info.btn_lineup") lineupButton: Node;
  @ncg("bg_master.master_info") liegeInfo: Node;
  @ncg("bg_master.master_info.m_icon:spr") liegeAvatar: Sprite;
  @ncg("bg_master.master_info.m_name:lab") liegeNameLabel: Label;
  @ncg("bg_master.master_info.m_fp:lab") liegePowerLabel: Label;
  @ncg("bg_master.master_info.m_tax:lab") liegeTributeLabel: Label;
  @ncg("bg_master.master_info.btn_rebel") rebelButton: Node;
  @ncg("bg_master.none_master") noLiege: Node;
  @ncg({ path: "common_table_view", type: "common_table_view" }) table: CommonTableView;
  @ncg("list_none") noVassals: Node;
  @ncg("list_none.btn_get") searchVassalsButton: Node;
  @ncg("btn_box") tributeBox: Node;
  @ncg("btn_box.redpoint") boxBadge: Node;
  @ncg({ path: "rescue:but", type: "Node" }) rescueButton: Node;
  @ncg({ path: "askForHelp:but", type: "Node" }) helpButton: Node;
  private owner: Member;
  private liege: Member;
  private vassals: Vassal[] = [];
  private isOther = false;
  private boxRed = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TERRITORY_FIGHT_WIN, this.refreshLiege, this);
    Notifier.listen(GameEventType.TERRITORY_LIST_UPDATE, this.refreshVassals, this);
    Notifier.listen(GameEventType.TERRITORY_RED_UPDATE, this.onTerritoryUpdate, this);
  }

  override async onShow({ boxRed, Self, Master, Slaves }: Opening) {
    this.boxRed = boxRed;
    this.owner = decodeMember(Self);
    this.liege = decodeMember(Master);
    this.isOther = Boolean(Slaves);
    this.showHelpButtons();
    if (Slaves)
      this.vassals = decodeMembers(Slaves).map((vassal) => Object.assign(vassal, { OtherTag: true }));
    else if (!(await this.requestVassals())) return;
    this.showOwner();
    this.showLiege();
    this.showVassals();
    // Load the liege again, because the camp's data may be an hour old, and the tribute has grown since.
    if (!this.isOther && this.liege.PlayerUid) void this.refreshLiege();
  }

  // Requests

  /** Returns false if the request fails. */
  private async requestVassals() {
    const { Code, Data } = await sendRequestWithRetry("DomainQueryList", { Type: VASSALS_TYPE });
    if (Code || !this.isAlive) return false;
    this.vassals = decodeMembers(Data);
    return true;
  }

  private async refreshVassals() {
    if (!this.isOther && (await this.requestVassals())) this.showVassals();
  }

  private async refreshLiege() {
    const { Code, Master } = await sendRequest("DomainQueryOther", { PlayerUid: this.owner.PlayerUid });
    if (Code || !this.isAlive) return;
    this.liege = decodeMember(Master);
    this.showHelpButtons();
    this.showLiege();
  }

  /**
   * Reloads the vassals after a report or a tribute, and the liege after a report. A report may mean that the
   * player was conquered or set free, or has lost a vassal.
   */
  private onTerritoryUpdate(kinds: readonly number[] = []) {
    const { Report, Tribute } = DomainDataUpdateType;
    const isReport = kinds.includes(Report);
    const hasPaid = kinds.includes(Tribute);
    if (!this.isShow || this.isOther || !(isReport || hasPaid)) return;
    if (hasPaid) this.boxRed = this.boxBadge.active = true;
    if (isReport) void this.refreshLiege();
    void this.refreshVassals();
  }

  // Drawing

  private showOwner() {
    const { owner, isOther } = this;
    const involvedIds = [owner, this.liege, ...this.vassals].map(({ PlayerUid }) => PlayerUid);
    this.conquerButton.active = isOther && !involvedIds.includes(getOwnId());
    this.lineupButton.active = this.tributeBox.active = !isOther;
    this.boxBadge.active = this.hasTribute;
    setNameText(this.ownerNameLabel, owner.Name);
    this.ownerPowerLabel.text = Util.formatNumber(owner.Fp);
    drawAvatar(this.ownerAvatar.node, owner);
  }

  private showHelpButtons() {
    const isOwn = this.owner.PlayerUid === getOwnId();
    const servesAnother = this.liege.PlayerUid > 0 && this.liege.PlayerUid !== getOwnId();
    this.rescueButton.active = servesAnother && !isOwn;
    this.helpButton.active = servesAnother && isOwn;
  }

  private showLiege() {
    const { liege } = this;
    this.noLiege.active = !liege.PlayerUid;
    this.liegeInfo.active = liege.PlayerUid > 0;
    this.rebelButton.active = !this.isOther;
    if (!liege.PlayerUid) return;
    setNameText(this.liegeNameLabel, liege.Name);
    this.liegePowerLabel.text = Util.formatNumber(liege.Fp);
    this.liegeTributeLabel.text = Util.formatNumber(`${liege.Tribute}`);
    drawAvatar(this.liegeAvatar.node, liege, { isCard: false });
  }

  private showVassals() {
    const { vassals } = this;
    const limit = ConfigLoad.LandVassalConfigData.getOne(1)?.vassalLimit ?? DEFAULT_MAX_VASSALS;
    this.vassalCountLabel.text = `${vassals.length}/${limit}`;
    this.searchVassalsButton.active = !this.isOther;
    this.noVassals.active = vassals.length === 0;
    this.table.node.active = vassals.length > 0;
    this.table.createCellListByData(vassals);
  }

  private get hasTribute() {
    return Number(this.owner.Tribute) > 0 || this.boxRed;
  }

  // Fights

  @ccg("self_info.btn_conquer")
  onClickConquer() {
    const { owner, liege } = this;
    if (isProtectedNow(owner)) return;
    const { PlayerUid } = owner;
    // A vassal is conquered by defeating their liege.
    const { DomainConquer, DomainConquerMaster } = ClientProtocols;
    if (!liege.PlayerUid) this.openLineup(TerritoryFight.Conquest, DomainConquer, owner, { PlayerUid });
    else {
      const fields = { PlayerUid, MasterUid: liege.PlayerUid };
      this.openLineup(TerritoryFight.Conquest, DomainConquerMaster, liege, fields);
    }
  }

  @ccg("bg_master.master_info.btn_rebel")
  onClickRebel() {
    this.openLineup(TerritoryFight.Revolt, ClientProtocols.DomainRevolt, this.liege);
  }

  @ccg("rescue:but")
  onClickRescue() {
    this.openLineup(TerritoryFight.Conquest, ClientProtocols.DomainHelpRelease, this.liege, {
      SelfUid: getOwnId(),
      SlaveUid: this.owner.PlayerUid,
      SlaveMasterUid: this.liege.PlayerUid,
    });
  }

  private openLineup(
    fightType: number,
    protoId: TerritoryLineupParam["protoId"],
    { PlayerUid, Fp }: Member,
    fields = {},
  ) {
    const { DomainFight } = AppConst;
    openWindow("territory_lineup_window", {
      fight: { fightType, aimUid: this.owner.PlayerUid },
      selectedFightType: DomainFight,
      protoId,
      obj: { Type: DomainFight, ...fields },
      aimID: PlayerUid,
      aimFp: Fp,
    });
    this.close();
  }

  // Other actions

  @ccg("btn_box")
  async onClickBox() {
    if (!this.hasTribute) return GF.showTip("i18n_1002");
    const response = await sendRequestOnce("DomainCoinCollect");
    if (!response || response.Code) return;
    Notifier.trigger(GameEventType.TERRITORY_INFO_NEED_UPDATE);
    openWindow("reward_show_window", { rewards: [{ item: COIN_ID, count: response.RealCount }] });
    GF.showTip("i18n_998");
    if (this.isAlive) this.close();
  }

  @ccg("self_info.btn_lineup")
  onClickLineup() {
    openWindow("territory_lineup_window");
    this.close();
  }

  @ccg("list_none.btn_get")
  onClickFind() {
    openWindow("territory_neighbor_window");
    this.close();
  }

  @ccg("self_info.btn")
  onClickOwner() {
    const { PlayerUid: playerId } = this.owner;
    GameDataSocial.openSocialWindow({ playerId, scene: socialScene.territory, hideGoBtn: true });
  }

  @ccg("bg_master.master_info.btn_info")
  onClickLiege() {
    openPlayerCard(this.liege.PlayerUid);
  }

  @ccg("askForHelp:but")
  onClickAskForHelp() {
    openWindow("terriory_chat_chanel_window");
  }

  @ccg("help_btn")
  onClickHelp() {
    openWindow("guild_help_window", { title: "i18n_281", name: "CampCpt" });
  }

  @ccg("close")
  onClickClose() {
    this.close();
  }
}
