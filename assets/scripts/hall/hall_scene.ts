import { component } from "#engine/component";
import { game } from "#engine/game";
import { type Node, NodeEvent } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { Camera } from "#engine/widgets/camera";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Engine } from "#scripts/client_core/modules/engine";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SceneAdapter } from "#scripts/client_core/screens/scene_adapter";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { FightEventType } from "#scripts/fight/fight_events";
import { FIGHT_LAYER } from "#scripts/fight/fight_layer";
import { FightManager } from "#scripts/fight/fight_manager";
import { FightOcclusionCulling } from "#scripts/fight/fight_occlusion_culling";
import { GlobalData } from "#scripts/fight/global_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { COIN_ID, GEM_ID } from "#scripts/global/definitions/currencies";
import type { ItemFlight } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { FlyAnimCtr } from "#scripts/global/widgets/fly_anim_new";
import { AppConst } from "#scripts/protocol/app_const";
import { HallBottomView } from "./hall_bottom_view";
import { HallMainView } from "./hall_main_view";
import { offerRating, reportEntryTime, startHallServices } from "./hall_services";
import { RestartManager } from "./restart_manager";

const MAIN_VIEW = "prefab/hall/hall_main_view";
const { TokenCoin: TOKEN_COIN } = Const.ITEMS;
const COUNTERS_PATH = "node_item.node_item_layout.node_item_";

const counter = (name: string, itemId: number) => ({
  path: COUNTERS_PATH + name,
  comp: "common_item_view" as const,
  type: "common_item_view" as const,
  params: { itemId },
  optional: true,
});

/** Maximum milliseconds for which the loading bar stays visible until the hall is completely drawn. */
const MAX_LOADING_BAR_MS = 4000;

/** The game's main scene. All other screens open inside its root nodes. */
@component("hall_scene")
export class HallScene extends BaseComponent {
  static readonly resPath = "hall";

  @ncg("main") mainRoot: Node;
  @ncg("bg") background: Node;
  @ncg("window") windowRoot: Node;
  @ncg("view") viewRoot: Node;
  @ncg("guide_main") guideMain: Node;
  @ncg("node_item") currencyBar: Node;
  @ncg({ path: "Camera", type: "Camera" }) fightCamera: Camera;
  @ncg({ path: "CameraUI", type: "Camera" }) uiCamera: Camera;
  @ncg({ path: "fly_anim", comp: "fly_anim_new" }) flyAnim: Node;
  @ncg({ path: "screen_view", comp: "screen_touch_view" }) screenView: Node;
  @ncg(counter("diamond", GEM_ID)) diamondView: CommonItemView | undefined;
  @ncg(counter("coin", COIN_ID)) coinView: CommonItemView | undefined;
  @ncg(counter("token_coin", TOKEN_COIN)) tokenView: CommonItemView | undefined;
  @ncg({ path: "node_top", comp: "hall_top_view" }) topBar: Node;
  @ncg({ path: "node_bottom", comp: HallBottomView, type: HallBottomView }) bottomBar: HallBottomView;
  mainView: HallMainView | undefined = undefined;

  /** Number of open requests to hide the hall; negative if a request to show it came too early. */
  private _hideCount = 0;
  /** Whether to hide the currencies, by the name of the part that requests it. */
  private readonly nodeItemHideFlags = new Map<string, boolean>();
  /** Whether no screen covers the battle. */
  private nodeVisibility = true;

  init(params?: unknown) {
    Log.d(this._TAG, "init", params);
  }

  override onLoad() {
    super.onLoad();
    game.scene.name = Const.SCENE_NAME.HALL;
    screenReveal.hideUntilLoaded(game.scene, true, MAX_LOADING_BAR_MS);
    SceneAdapter.autoAdapter(this.fightCamera);
    Notifier.listen(GameEventType.CHNAGE_BOTTOM_STATE, this.onBottomState, this);
    Notifier.listen(GameEventType.CHNAGE_TOP_STATE, this.onTopState, this);
    Notifier.listen(FightEventType.FLY_COIN, this.onFlyCoin, this);
    Notifier.listen(GameEventType.MAX_DISPLAY_TYPE, this.onMaxDisplayType, this);
    Notifier.listen(GameEventType.HALL_OPACITY, this.onHallOpacity, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
    Notifier.listen(GameEventType.DESTROY_ALL_WINDOWS, this.onDestroyAllWindows, this);
    Notifier.listen(GameEventType.ON_RESTART, this.onRestart, this);
    Notifier.listen(GameEventType.HALL_BOTTOM_CHANGE, this.onBottomChange, this);
    this.node.on(NodeEvent.size, this.updateFlightTargets, this);
    // Steps for the quest can also begin on the dungeons' page, where they point at the tab that leads back.
    // On other pages, the pointer stays at the hidden quest, so that it doesn't lead the player out of them.
    const getQuestTarget = () =>
      this.bottomBar.getSelectView() === "dungeon_view"
        ? this.bottomBar.getOpenTab()
        : this.mainView?.getQuestButton();
    registerGuideTargets(this, { main_task: getQuestTarget });
    startHallServices();
  }

  override start() {
    Engine.loadRelaxImd = false;
    AssetsDownload.asyncContinue("runHallScene");
    this.openMainView();
    this.updateFlightTargets();
    AudioHelper.initBg();
    AudioHelper.playMusic("sounds/bg_music");
    RestartManager.init();
    GlobalData.UICamera = this.uiCamera;
    GlobalData.FightCamera = this.fightCamera;
    GlobalData.FightCameraVisibility = this.fightCamera.mask !== 0;
    reportEntryTime();
  }

  override onDestroy() {
    super.onDestroy();
    for (const itemId of [GEM_ID, COIN_ID, TOKEN_COIN]) FlyAnimCtr.targetPosMap[itemId] = null;
  }

  /** Adds the main view, which was preloaded. If that has failed, tries again every second. */
  private openMainView() {
    AssetsLoader.loadPrefab(
      MAIN_VIEW,
      this.safeCall((error, prefab) => {
        if (!prefab) {
          Log.e(this._TAG, "loading the main view failed, retrying:", error);
          return this.scheduleOnce(this.openMainView, 1);
        }
        const node = GF.instantiate(prefab);
        this.mainRoot.addChild(node);
        this.mainView = GF.addScriptComponent(node, HallMainView);
        this.mainView.setSceneCamera(this.fightCamera.node);
        this.mainView.setDiamondIconNode(this.diamondView?.getIconNode());
        this.mainView.setFlyAnimParent(this.flyAnim);
      }),
    );
  }

  // Currencies

  getCoinWorldPos() {
    return this.coinView?.getIconWorldPos() ?? null;
  }

  getDiamondWorldPos() {
    return this.diamondView?.getIconWorldPos() ?? null;
  }

  getTokenWorldPos() {
    return this.tokenView?.getIconWorldPos() ?? null;
  }

  /** Sets the counters as default targets for flying items, once they are in position. */
  private updateFlightTargets() {
    this.scheduleOnce(this.setFlightTargets);
  }

  private setFlightTargets() {
    FlyAnimCtr.targetPosMap[GEM_ID] = this.getDiamondWorldPos();
    FlyAnimCtr.targetPosMap[COIN_ID] = this.getCoinWorldPos();
    FlyAnimCtr.targetPosMap[TOKEN_COIN] = this.getTokenWorldPos();
  }

  @ccg(["diamond", "token_coin"].map((name) => ({ node: `${COUNTERS_PATH}${name}.btn`, customEventData: 1 })))
  onClickDiamond(_touch: unknown, pages: number) {
    const { _cur_fight_id } = GameDataPlayer.getGamePlayer() as { _cur_fight_id?: number };
    if (_cur_fight_id !== AppConst.MainFieldType || this.currencyBar.opacity === 0) return;
    Jump.to(JumpTarget.ShopView, { pages });
  }

  private onFlyCoin({ num, pos }: { num?: number; pos: unknown }) {
    if (!ViewManager.canShowWarFlyCoin()) return;
    Notifier.trigger(GameEventType.FlyItem, {
      flyType: FlyAnimType.Small,
      itemId: COIN_ID,
      itemNum: num || 2,
      startWorldPosOrNode: pos as ItemFlight["startWorldPosOrNode"],
    });
  }

  // Visibility

  private onBottomState(isShown: boolean) {
    this.bottomBar.node.active = isShown;
  }

  private onTopState(isShown: boolean) {
    this.currencyBar.active = isShown;
    this.topBar.active = isShown;
  }

  private onHallOpacity(isShown: boolean) {
    this._hideCount += isShown ? -1 : 1;
    this.showParts();
  }

  private onBottomChange(tab: number) {
    this.nodeItemHideFlags.set("bottom_index", tab === Const.BOTTOM_TOGGLE.TERRITORY_MINE);
    this.showParts();
  }

  /** Stops drawing the battle and most of the hall while a screen covers everything. */
  private onMaxDisplayType(type: DisplayType) {
    const isSeen = type < DisplayType.FullCover || FightOcclusionCulling.ignoresCover();
    const mask = isSeen ? FIGHT_LAYER : 0;
    if (mask === this.fightCamera.mask) return;
    this.fightCamera.mask = mask;
    if (SystemInfo.openMainViewStatic) {
      this.nodeVisibility = mask !== 0;
      this.showParts();
    }
    GlobalData.FightCameraVisibility = mask !== 0;
    Notifier.trigger(GameEventType.BATTLE_SCENE_CAMERA, mask);
  }

  /** Shows the parts of the hall that no rule hides. */
  private showParts() {
    const isShown = this._hideCount <= 0;
    const isCurrencyBarShown = isShown && ![...this.nodeItemHideFlags.values()].some(Boolean);
    const isUncovered = this.nodeVisibility;
    const parts: [Node, boolean][] = [
      [this.background, isUncovered],
      [this.mainRoot, isShown && isUncovered],
      [this.topBar, isShown && isUncovered],
      [this.bottomBar.node, isShown],
      [this.guideMain, isShown && isUncovered],
      [this.currencyBar, isCurrencyBarShown],
    ];
    for (const [node, isShown] of parts) GF.setNodeOpacity(node, isShown, false);
    // Otherwise, the hidden currencies would take taps on what the camp shows in their place. Don't scale them to 0
    // instead, because items fly to their position.
    this.currencyBar.clip = isCurrencyBarShown ? undefined : () => false;
  }

  // Other events

  private onUnlock() {
    offerRating(this.nodeVisibility);
  }

  private onRestart() {
    FightManager.pause();
  }

  /** Destroys all windows and pages, except the page of the open tab. */
  private onDestroyAllWindows(keep: string[] = []) {
    if (!SystemInfo.enableDestroyAllWindows) return;
    const page = this.bottomBar.getSelectView();
    for (const window of [...this.windowRoot.children].reverse())
      if (!keep.includes(window.name)) window.destroy();
    for (const view of [...this.viewRoot.children].reverse()) if (view.name !== page) view.destroy();
  }
}
