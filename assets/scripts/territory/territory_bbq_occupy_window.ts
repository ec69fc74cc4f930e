import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { BBQ_state, getBBQFightType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { claimBarbecue } from "./claim_barbecue";
import { TerritoryManager } from "./gamedata_territory";
import { TerrioryOccupierInfo } from "./terriory_occupier_info";
import { TerrioryBBQRewardItem } from "./territory_bbq_reward_item";
import { BBQ_state_txt, TerritoryFight } from "./territory_const";
import { type BBQ, decodeMember, getOwnId, type Member } from "./territory_lands";
import { isProtectedNow } from "./territory_protection";

interface Opening {
  /** Snapshot of the camp's owner. */
  domainMber: SentSnapshot;
  /** Snapshot of the barbecue's current state. */
  bbq?: SentSnapshot;
}

/** Height of the list of rewards, including the space around it. */
const REWARD_LIST_HEIGHT = 150;

/** The barbecue in a camp: who holds it, its possible rewards, and what the player can do with it. */
@component("territory_bbq_occupy_window")
export class TerritoryBBQOccupyWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_bbq_occupy_window";
  static override readonly values = ["occupierPre", "rewardPre"];

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("board") board: Node;
  @ncg({ path: "title", type: "Label" }) title: Label;
  @ncg({ list: "bbq_[0-3]" }) images: Node[];
  @ncg("bbq_state") clock: Node;
  @ncg({ path: "bbq_state.bbq_time", type: "Label" }) timeLabel: Label;
  @ncg("occupy_view") occupierView: Node;
  @ncg("none") none: Node;
  @ncg({ path: "none.title", type: "Label" }) noneTitleLabel: Label;
  @ncg({ path: "none.text", type: "Label" }) noneText: Label;
  @ncg("list") list: Node;
  @ncg("list.content") rewards: Node;
  @ncg("btn_goto") goButton: Node;
  @ncg("btn_waive") abandonButton: Node;
  @ncg("btn_attack") occupyButton: Node;
  @ncg("btn_sure") claimButton: Node;
  declare occupierPre: Prefab;
  declare rewardPre: Prefab;
  private owner: Member;
  private bbq: BBQ;
  /** Units by which the window has been shortened. */
  private shortenedBy = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.TERRITORY_SHOWN_BBQ_UPDATE, this.onBarbecueUpdated, this);
  }

  override onShow({ domainMber, bbq }: Opening) {
    const owner = decodeMember(domainMber);
    if (bbq) owner.BBQ.MsgReadFromBuffer(bbq);
    this.showBarbecue(owner);
  }

  /** Shows the barbecue again after the camp has reloaded it, for example at the end of the countdown. */
  private onBarbecueUpdated(owner: Member) {
    if (this.isShow && owner.PlayerUid === this.owner.PlayerUid) this.showBarbecue(owner);
  }

  private showBarbecue(owner: Member) {
    this.owner = owner;
    this.bbq = owner.BBQ;
    const { State, Type, PlayerUid } = this.bbq;
    const isOwn = PlayerUid === getOwnId();
    this.title.text = BBQ_state_txt[Type] || "i18n_444";
    for (const [type, image] of this.images.entries()) image.active = type === Type;
    this.none.active = !PlayerUid;
    this.noneTitleLabel.text = State === BBQ_state.empty ? "i18n_31840008" : "i18n_433";
    this.noneText.text = "i18n_434";
    this.occupierView.active = PlayerUid > 0;
    this.occupyButton.active = State > BBQ_state.empty && !isOwn;
    this.abandonButton.active = State === BBQ_state.occupied && isOwn;
    this.claimButton.active = State === BBQ_state.unclaimed && isOwn;
    this.stopTimer(this.tick);
    this.setTimer(1, this.tick);
    if (PlayerUid) this.showOccupier();
    this.showRewards();
  }

  @ccg("btn_attack")
  onClickOccupy() {
    // Ignore further taps, because the camp of the player who holds the barbecue may have to load first.
    return runExclusively("occupy barbecue", () => this.occupy());
  }

  @ccg("btn_sure")
  async onClickClaim() {
    if ((await claimBarbecue(this.bbq.Type)) && this.isAlive) this.close();
  }

  @ccg("btn_waive")
  async onClickAbandon() {
    const response = await sendRequestOnce("DomainBBQAbandon", { PlayerUid: this.owner.PlayerUid });
    if (!response) return;
    // Reload the camp, because another player may hold the barbecue by now.
    if (response.Code) return Notifier.trigger(GameEventType.TERRITORY_INFO_NEED_UPDATE);
    Notifier.trigger(GameEventType.TERRITORY_BBQ_UPDATE);
    TerritoryManager.updateSelfInfo();
    GF.showTip("i18n_1000");
    if (this.isAlive) this.close();
  }

  @ccg("btn_goto")
  onClickGo() {
    TerritoryManager.gotoOtherTerritory(this.owner.PlayerUid);
  }

  @ccg("help_btn")
  onClickHelp() {
    const name = SystemInfo.territoryHelp ? "CampBbqNew" : "CampBbq";
    openWindow("guild_help_window", { title: "i18n_281", name });
  }

  @ccg("close")
  onClickClose() {
    this.close();
  }

  private async occupy() {
    const {
      Type,
      State,
      PlayerUid: Occupant,
      Fp,
      GloopIds,
      WingGroupIds,
      FashionIds,
      SeniorWingIds,
    } = this.bbq;
    const ownBarbecue = TerritoryManager.selfBBQInfo?.get(Type);
    if (ownBarbecue && ownBarbecue.State > BBQ_state.unoccupied && ownBarbecue.State !== BBQ_state.robbed)
      return GF.showTip("i18n_999");
    const { PlayerUid } = this.owner;
    if (PlayerUid !== getOwnId() && State === BBQ_state.occupied) {
      const holder = await this.findHolder();
      if (!holder || !this.isAlive || isProtectedNow(holder)) return undefined;
    }
    openWindow("territory_lineup_window", {
      fight: { fightType: TerritoryFight.BBQ, aimUid: PlayerUid, bbqType: Type },
      selectedFightType: getBBQFightType(Type),
      obj: { Occupant, PlayerUid },
      protoId: ClientProtocols.DomainBBQOccupy,
      bbqType: Type,
      aimID: Occupant,
      aimFp: Fp,
      gloopInfo: GloopIds,
      wingGroupIds: WingGroupIds,
      fashionIds: FashionIds,
      seniorWingIds: SeniorWingIds,
    });
    GameDataSubscribe.subMeatFinish();
    this.close();
    return undefined;
  }

  /** Returns the player who holds the barbecue, or undefined if their camp can't be loaded. */
  private async findHolder(): Promise<Member | undefined> {
    if (this.bbq.PlayerUid === this.owner.PlayerUid) return this.owner;
    const land = await TerritoryManager.queryOtherTerritory(this.bbq.PlayerUid).catch(() => undefined);
    return land && decodeMember(land.Self);
  }

  private tick() {
    const secondsLeft = (this.bbq.ClaimTime - ServerTime.getServerTimeMS()) / 1000;
    const time = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
    this.clock.active = this.bbq.State > BBQ_state.unoccupied;
    this.timeLabel.text = time;
    if (this.bbq.State === BBQ_state.empty) this.noneText.text = `i18n_31840009(${time})`;
    if (secondsLeft <= 0) this.stopTimer(this.tick);
  }

  private showOccupier() {
    const card =
      this.occupierView.children[0] ?? this.occupierView.addChild(UIUtils.instantiate(this.occupierPre));
    (card.getComponent(TerrioryOccupierInfo) ?? GF.addScriptComponent(card, TerrioryOccupierInfo)).initShow(
      this.bbq,
    );
  }

  private showRewards() {
    const items = ConfigLoad.LandMeatTypeConfigData.getOne(this.bbq.Type)?.rewardShow.split(",") ?? [];
    this.list.active = items.length > 0;
    this.shorten(items.length > 0 ? 0 : REWARD_LIST_HEIGHT);
    for (const [index, itemId] of items.entries()) {
      const cell = this.rewards.children[index] ?? this.rewards.addChild(UIUtils.instantiate(this.rewardPre));
      cell.active = true;
      (cell.getComponent(TerrioryBBQRewardItem) ?? cell.addComponent(TerrioryBBQRewardItem)).init(itemId);
    }
    for (const spare of this.rewards.children.slice(items.length)) spare.active = false;
  }

  /**
   * Shortens the window by `reduction` units, and moves the remaining button. Used for a barbecue that is
   * eaten up, which has no rewards to list. 0 restores the height.
   */
  private shorten(reduction: number) {
    const change = reduction - this.shortenedBy;
    this.shortenedBy = reduction;
    this.board.height -= change;
    this.board.y += change / 2;
    this.goButton.y += change;
    this.goButton.x = reduction ? 0 : -this.occupyButton.x;
    this.node.y -= change / 2;
  }
}
