import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { MountItem } from "#scripts/commons/stars/mount_item";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataMount, SeniorUpgrade } from "./gamedata_mount";
import { PersonalMountSeniorView } from "./personal_mount_senior_view";

/** A mount in the list of senior mounts. */
@component("personal_mount_senior_cell")
export class PersonalMountSeniorCell extends BaseComponent {
  @ncg({ path: "mount_item", comp: MountItem, type: MountItem }) item: MountItem;
  @ncg("select_box") selectBox: Node;
  @ncg("redpoint") redpoint: Node;
  private mountId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(
      GameEventType.MOUNT_SENIOR_VIEW_CHANGLE,
      ({ mountId }) => this.updateSelection(mountId),
      this,
    );
    Notifier.listen(GameEventType.MOUNT_SENNIOR_DATA_UPDATE, this.draw, this);
  }

  updateView(_index: number, mountId: number) {
    this.mountId = mountId;
    this.draw();
  }

  private draw() {
    const { mountId: itemId } = this;
    if (!itemId) return;
    const star = GameDataMount.MountMgr.MountSkins.get(itemId)?.Level ?? 0;
    const clickCall = () => Notifier.trigger(GameEventType.MOUNT_SENIOR_VIEW_CHANGLE, { mountId: itemId });
    this.item.initItem({ data: { itemId, star: star || undefined, isShowLock: star === 0 }, clickCall });
    this.redpoint.active = GameDataMount.isMountSeniorCanUpgrade(itemId) === SeniorUpgrade.Ready;
    this.updateSelection(PersonalMountSeniorView.MountId);
  }

  private updateSelection(shown: number) {
    this.selectBox.active = shown === this.mountId;
  }
}
