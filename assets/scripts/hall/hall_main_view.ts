import { clock } from "#engine/clock";
import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { Align } from "#engine/widgets/align";
import type { Label } from "#engine/widgets/label";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import type { HallChat } from "#scripts/commons/hall/hall_slots";
import { FightEventType } from "#scripts/fight/fight_events";
import { HallFightView } from "#scripts/fight/hall_fight_view";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { AppConst } from "#scripts/protocol/app_const";
import { type Entrance, startEntrances } from "./hall_entrances";
import { HallUpgradeView } from "./hall_upgrade_view";
import { HeroList } from "./hero_list";
import type { MainTask } from "./main_task";

/**
 * Left margin of the rewards above the fight while there are icons in the left half of the row below the
 * fight.
 */
const MARGIN_WITH_LEFT_OFFERS = 145;
/** Left margin of the rewards above the fight while the left half of the row below the fight is empty. */
const MARGIN_WITHOUT_LEFT_OFFERS = 50;

/** Distance from the top of the screen to the content below the fight. */
const FIGHT_BOTTOM_DISTANCE = 588;
const OFFERS_HEIGHT = 108;
const MAIN_QUEST_HEIGHT = 92;

/** Milliseconds without a touch after which the row of offers may open. */
const IDLE_DELAY_MS = 1000;
/** Seconds until the next attempt to open the row of offers. */
const RETRY_SECONDS = 1;

/** World channel of the chat, as in `emChatChannel`. */
const WORLD_CHANNEL = 1;
/** Guild channel of the chat, as in `emChatChannel`. */
const GUILD_CHANNEL = 2;

const CHAT_VIEW = "chat_entrance_view";
/** Number of the opponent's side in a replay. */
const OPPONENT_SIDE = 1;

/** What the hall reads from the battle: the gloop that is fighting, and those that wait for their turn. */
interface BattleGloops {
  _fight_controller?: { _unit?: { _unit_sid: number } | null } | null;
  getCurrSubstitute?(): number[];
}

const hasVisibleEntrance = (column: Node) => column.children.some(({ active }) => active);

function setTopEdge(node: Node, top: number) {
  const align = node.getComponent<Align>("Align");
  if (!align) return;
  align.top = top;
  align.updateAlignment();
}

/** Main view of the hall: the battle, with tasks and upgrades below it, and icons around it. */
@component("hall_main_view")
export class HallMainView extends BaseComponent {
  @ncg("fighting") fightNode: Node;
  @ncg({ path: "bottom.upgrade", comp: HallUpgradeView, type: HallUpgradeView })
  upgradeViewCom: HallUpgradeView;
  @ncg({ path: "bottom.layout.expend", type: "Label" }) FPLab: Label;
  @ncg("bottom.hero_layout") heroListNode: Node;
  @ncg("bottom.chat_entrance_view") chatNode: Node;
  @ncg("platform_root.byte_record_node") recordNode: Node;
  @ncg("top") nodeTop: Node;
  @ncg("bottom") nodeBottom: Node;
  @ncg("left") leftNode: Node;
  @ncg("right") rightNode: Node;
  @ncg("right2") right2Node: Node;
  @ncg("main_task") mainTaskNode: Node;
  @ncg("fly_box_item") flyBoxNode: Node;
  @ncg("top.:wid") topLay: Align;
  fight: HallFightView;
  private heroes: HeroList;
  private entrances: ReadonlyMap<string, Entrance>;
  private chat: HallChat | undefined = undefined;
  /** Number of open pages over the hall. */
  private viewIdx = 0;
  /** True in the main line, where the features' icons are visible; null before the first fight. */
  private leftRightActive: boolean | null = null;
  private isBossFight = false;
  private hasOffers = false;

  override onLoad() {
    super.onLoad();
    const power = this.FPLab.node.parent as Node;
    this.heroes = new HeroList(this.heroListNode, power, () => this.onClickHeroItem());
    this.listen();
    this.updateFP();
    getFeature("GameDataPushGift").init();
    this.entrances = startEntrances(this.node);
    this.layOutTop();
    this.openChat();
    this.startServices();
    // Start the battle last, because by now all listeners are registered.
    this.fight = GF.addScriptComponent(this.fightNode, HallFightView);
  }

  override start() {
    GameDataPopWinds.startCollecting();
    getFeature("SevenSinInData").sevenSignInCheck();
    // Check the offers only now, because by now each icon knows whether it is visible.
    this.hasOffers = this.offerNodes.some(hasVisibleEntrance);
    this.layOutBottom();
    getFeature("gamedata_vip").checkPopVipWindow();
    if (!SystemInfo.firstGuideTriggerInFight) Notifier.trigger(GameEventType.GUIDE_TRY_START);
    this.openRecorder();
    this.scheduleOnce(() => GameDataPopWinds.startCollectWindow(), 1);
  }

  setSceneCamera(node: Node) {
    this.fight.setSceneCamera(node);
  }

  setDiamondIconNode(node: Node | undefined) {
    this.mainTaskComp?.setDiamondIconNode(node);
  }

  setFlyAnimParent(node: Node) {
    this.mainTaskComp?.setFlyAnimParent(node);
  }

  getQuestButton() {
    return this.mainTaskComp?.getGuideTarget();
  }

  onClickHeroItem() {
    if (this.heroListNode.opacity > 0) getFeature("gamedata_lineup").showSelectWindow();
  }

  private get mainTaskComp() {
    return this.entrances.get("main_task.task") as MainTask | undefined;
  }

  private listen() {
    Notifier.listen(GameEventType.GAME_DATA_PROP, this.updateFP, this);
    Notifier.listen(GameEventType.CHNAGE_LR_STATE, this.onLeftRightState, this);
    Notifier.listen(FightEventType.ROLE_DEAD, this.onRoleDead, this);
    Notifier.listen(FightEventType.BEGIN, this.onFightBegin, this);
    Notifier.listen(FightEventType.END, this.onFightEnd, this);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, this.onProgress, this);
    Notifier.listen(GameEventType.VIEW_OPEN, this.onViewOpen, this);
    Notifier.listen(GameEventType.VIEW_CLOSE, this.onViewClose, this);
    Notifier.listen(GameEventType.GAME_SEVEN_ICON, this.onSevenIcon, this);
    // Wait a frame: a claim removes one quest before it adds the next, and the content below must not move
    // for that.
    Notifier.listen(GameEventType.TASK_MAIN_UPDATE, () => this.scheduleOnce(this.layOutBottom), this);
    this.leftNode.on(NodeEvent.size, this.layOutTop, this);
    for (const side of this.offerNodes) side.on(NodeEvent.size, this.openOffers, this);
    registerGuideTargets(this, {
      lineup_slot: ({ index }) => this.heroes.getItem(index),
      banner_list: () => this.entrances.get("right.banner_list2")?.node,
    });
  }

  /** Starts services that the hall can do without if they fail. */
  private startServices() {
    try {
      if (SystemInfo.reportSceneOpen) {
        getFeature("gamedata_report_scene").init();
        getFeature("gamedata_report_scene").onEnterHallMainView();
      }
      getFeature("gamedata_subscribe").updateAlways();
      getFeature("gamedata_linkage_card").tryShowCdKeyWindow();
    } catch (error) {
      Log.w(this._TAG, "startServices", error);
    }
  }

  private openRecorder() {
    this.recordNode.active = core.Frame.isShowRecordNode();
  }

  private openChat() {
    GF.addView(
      CHAT_VIEW,
      this.chatNode,
      { channelType: WORLD_CHANNEL, longTimeShow: GUILD_CHANNEL },
      (node) => {
        this.chat = node.getComponent<BaseView & HallChat>(CHAT_VIEW);
      },
    );
  }

  /** Shortens the list of upgrades to make room for the chat strip, if there is one. */
  private makeRoomForChat() {
    const list = this.upgradeViewCom.getComponent<Align>("Align");
    const hasChat = this.chatNode.children.some(({ active }) => active);
    if (!list) return;
    list.bottom = hasChat ? this.chatNode.height : 0;
    list.updateAlignment();
  }

  private updateFP() {
    this.FPLab.text = Util.formatNumber(GameDataPlayer.getFP());
  }

  private layOutTop() {
    this.topLay.left = hasVisibleEntrance(this.leftNode)
      ? MARGIN_WITH_LEFT_OFFERS
      : MARGIN_WITHOUT_LEFT_OFFERS;
    this.topLay.updateAlignment();
  }

  /** Shows the rewards, except during a boss fight, when the boss's health bar takes their place. */
  private showRewards() {
    GF.setNodeOpacity(this.nodeTop, this.leftRightActive !== false && !this.isBossFight);
  }

  /** Icons in the row below the fight: offers and temporary features. */
  private get offerNodes() {
    return [this.leftNode, this.right2Node];
  }

  /**
   * Shows the row of offers as soon as it has an icon, and keeps it until the hall is loaded again. Because
   * this moves the upgrades, it waits until the player isn't tapping.
   */
  private openOffers() {
    if (this.hasOffers || !this.offerNodes.some(hasVisibleEntrance)) return;
    this.hasOffers = clock.now() - getFeature("power_saving_control").lastTouchTime > IDLE_DELAY_MS;
    const isShown = this.hasOffers && this.leftRightActive !== false;
    for (const side of this.offerNodes) GF.setNodeOpacity(side, isShown);
    if (this.hasOffers) this.layOutBottom();
    else this.scheduleOnce(this.openOffers, RETRY_SECONDS);
  }

  /** Positions the content below the fight. It moves up if there are no offers or no main quest. */
  private layOutBottom() {
    const questTop = FIGHT_BOTTOM_DISTANCE + (this.hasOffers ? OFFERS_HEIGHT : 0);
    setTopEdge(this.mainTaskNode, questTop);
    setTopEdge(this.nodeBottom, questTop + (GameDataTask.mainTask ? MAIN_QUEST_HEIGHT : 0));
  }

  private onSevenIcon(isVisible: boolean) {
    const entrance = this.entrances.get("right2.seven_sin");
    if (!entrance) return;
    if (isVisible) entrance.init();
    entrance.node.active = isVisible;
  }

  // The battle

  private onFightBegin(stage: FieldStateConfig) {
    this.isBossFight = isBossStage(stage);
    holdPopups("boss", this.isBossFight ? Number.POSITIVE_INFINITY : 0);
    holdPopups("fight", stage.Type === AppConst.MainFieldType ? 0 : Number.POSITIVE_INFINITY);
    this.showRewards();
    // Wait a frame, so that the chat has reacted to the fight, too.
    this.scheduleOnce(this.makeRoomForChat);
    if (stage.Type === AppConst.MainFieldType && SystemInfo.openMainLineMultRole) {
      const field = GameDataPlayer.getCurrFightField<BattleGloops>();
      const current = field?._fight_controller?._unit?._unit_sid;
      const waiting = field?.getCurrSubstitute?.();
      if (current === undefined || !waiting) return;
      this.heroes.refresh([current, ...waiting]);
    }
    (this.FPLab.node.parent as Node).active = true;
    this.chat?.showEnter(stage.Type);
    this.nodeBottom.active = stage.Type !== AppConst.WorldBossType;
  }

  /** Holds back other windows before a boss fight, because they would cover the boss. */
  private onFightEnd(_reason: number, next?: FieldStateConfig) {
    if (isBossStage(next)) holdPopups("boss", Number.POSITIVE_INFINITY);
  }

  private onRoleDead(gloopId: number, team?: number) {
    if (team !== OPPONENT_SIDE) this.heroes.markDead(gloopId);
  }

  private onProgress() {
    if (!SystemInfo.openMainLineMultRole) return;
    if (getFeature("gamedata_lineup").getSlotCount() > this.heroes.count) this.heroes.refresh();
  }

  private onLeftRightState(isMainLine: boolean) {
    if (isMainLine === this.leftRightActive) return;
    this.leftRightActive = isMainLine;
    const surroundings = [this.leftNode, this.rightNode, this.right2Node, this.mainTaskNode, this.flyBoxNode];
    for (const node of surroundings) GF.setNodeOpacity(node, isMainLine);
    this.showRewards();
    this.openOffers();
    Notifier.trigger(GameEventType.TASK_MAIN_ACTIVE, isMainLine);
  }

  // Pages over the hall

  private onViewOpen(view?: BaseView) {
    if (!view?.isValid) return;
    this.viewIdx++;
    this.scheduleOnce(this.showBottom);
  }

  private onViewClose() {
    this.viewIdx = Math.max(0, this.viewIdx - 1);
    this.scheduleOnce(this.showBottom);
  }

  private showBottom() {
    const isFree = this.viewIdx === 0;
    GF.setNodeOpacity(this.upgradeViewCom.node, isFree, false);
    GF.setNodeOpacity(this.heroListNode, isFree, false);
    this.upgradeViewCom.setBlock(!isFree);
  }
}
