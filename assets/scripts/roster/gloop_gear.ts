import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import type { WingData } from "#scripts/commons/heroes/personal_role_wing";
import { ViewSlot } from "#scripts/commons/heroes/view_slot";
import { getWingData } from "#scripts/commons/heroes/worn_wing";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";

interface ArtifactItem {
  initData(worn: { artifactId: number; awakenId: number }): void;
}

interface WingItem {
  initItem(shown: { data: WingData; clickCall(): void }): void;
}

/** What a gloop wears: an artifact and a pair of wings. Each is shown once its feature is unlocked. */
@component("gloop_gear")
export class GloopGear extends BaseComponent {
  @ncg("artifact") artifact: Node;
  @ncg("artifact.artifact_item") artifactHolder: Node;
  @ncg("wing") wing: Node;
  @ncg("wing.wing_item") wingHolder: Node;
  private artifactItem: ViewSlot<ArtifactItem>;
  private wingItem: ViewSlot<WingItem>;
  private gloopId = 0;

  override onLoad() {
    super.onLoad();
    this.artifactItem = new ViewSlot(this.artifactHolder, "artifact_item");
    this.wingItem = new ViewSlot(this.wingHolder, "personal_role_wing");
    Notifier.listen(GameEventType.ROLE_ARTIFACT_UPDATE, () => this.updateArtifact(), this);
    Notifier.listen(GameEventType.AWAKEN_ARTIFACT_UPDATE, () => this.updateArtifact(), this);
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.updateWing, this);
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.updateWing, this);
  }

  showGloop(id: number) {
    this.gloopId = id;
    this.updateArtifact();
    this.updateWing();
  }

  private get gloop() {
    return GameDataRole.getRoleOwnDataById(this.gloopId);
  }

  private updateArtifact() {
    const { gloop } = this;
    const isOpen = core.SystemLock.isUnlock(SystemTargetType.ARTIFACT);
    this.artifact.active = Boolean(SystemInfo.Artifact && gloop && isOpen);
    const { ArtifactId: artifactId = 0, AwakenArtifact: awakenId = 0 } = gloop ?? {};
    this.artifactItem.show(artifactId ? (item) => item.initData({ artifactId, awakenId }) : undefined);
  }

  private updateWing() {
    const isOpen = core.SystemLock.isUnlock(SystemTargetType.Wing);
    this.wing.active = Boolean(SystemInfo.Wing && this.gloop && isOpen);
    if (!this.wing.active) return;
    const data = getWingData(this.gloopId);
    const clickCall = () => getFeature("GameDataWing").openWingWindow(this.gloopId);
    this.wingItem.show((item) => item.initItem({ data, clickCall }));
  }

  @ccg("artifact")
  onClickArtifact() {
    const { ID: gloopId, ArtifactId: artifactId, AwakenArtifact: awaken } = this.gloop ?? {};
    openWindow("personal_artifact_window", { gloopId, artifactId, awaken });
  }
}
