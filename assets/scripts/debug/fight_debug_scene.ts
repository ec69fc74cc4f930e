import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { instantiate, type Prefab } from "#engine/prefab";
import type { Camera } from "#engine/widgets/camera";
import type { Label } from "#engine/widgets/label";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SceneAdapter } from "#scripts/client_core/screens/scene_adapter";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { FightAssetsManager } from "#scripts/fight/fight_assets_manager";
import { FightEventType } from "#scripts/fight/fight_events";
import { createFightNode } from "#scripts/fight/fight_layer";
import { FightMainLayer } from "#scripts/fight/fight_main_layer";
import { FightManager } from "#scripts/fight/fight_manager";
import { FightRecordPlayer } from "#scripts/fight/fight_player_record";
import { GlobalData } from "#scripts/fight/global_data";
import { HallBgView } from "#scripts/fight/hall_bg_view";
import { FightConsoleLayer } from "./fight_console_layer";

/** The view of a test fight, which the buttons of `FightConsoleLayer` control instead of the rules. */
@component("fight_debug_main_layer")
export class FightDebugMainLayer extends FightMainLayer {
  /** Called once the view receives the fight's messages. Fighters that enter earlier would never appear. */
  onReady: () => void = () => {};

  protected override beginFight() {
    FightManager.initDebug(this.model);
    FightRecordPlayer.instance.play();
    this.onReady();
  }
}

/** Lets testers look at single figures, skills and backgrounds. */
@component("fight_debug")
export class FightDebugScene extends BaseComponent {
  static readonly resPath = "fight_debug";

  @ncg("bgViewPre") bgNode: Node;
  @ncg("fightLayerPre") layerNode: Node;
  @ncg({ path: "skillViewPre", type: FightConsoleLayer }) console: FightConsoleLayer;
  @ncg("progress:lab") progress: Label;
  @ncg({ path: "Camera", type: "Camera" }) fightCamera: Camera;

  override onLoad() {
    super.onLoad();
    SceneAdapter.autoAdapter(this.fightCamera);
    GlobalData.FightCamera = this.fightCamera;
    GlobalData.FightCameraVisibility = true;
    this.console.node.active = false;
    this.progress.notI18n$ = true;
    this.showProgress(0);
    Notifier.listen(FightEventType.FIGHT_DEBUG_RES_LOADED, this.showProgress, this);
    FightAssetsManager.loadDebug(
      this.safeCall(() =>
        AssetsLoader.loadPrefab(
          "prefab/fight/fight_main_layer",
          this.safeCall((error, layer) => {
            if (layer) this.begin(layer);
            else Log.e(this._TAG, "loading the fight layer failed:", error);
          }),
        ),
      ),
    );
  }

  @ccg("back:but")
  onClickBack() {
    SceneManager.run("hall_scene");
  }

  private showProgress(percent: number) {
    this.progress.text = `加载中${percent}%`;
  }

  private begin(layer: Prefab) {
    this.progress.node.active = false;
    this.bgNode.addChild(createFightNode("hall_bg_view")).addComponent(HallBgView);
    const mainLayer = this.layerNode.addChild(instantiate(layer)).addComponent(FightDebugMainLayer);
    mainLayer.onReady = () => this.console.begin();
    this.console.node.active = true;
  }
}
