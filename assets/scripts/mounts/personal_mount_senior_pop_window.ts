import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { MountSpine } from "#scripts/commons/heroes/mount_spine";
import { StarUpWindow } from "#scripts/commons/stars/star_up_window";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataMount } from "./gamedata_mount";
import { PersonalMountSeniorItem } from "./personal_mount_senior_item";

/** Shows a senior mount that has just received a star. */
@component("personal_mount_senior_pop_window")
export class PersonalMountSeniorPopWindow extends StarUpWindow {
  static readonly resPath = "prefab/hall/mount/personal_mount_senior_pop_window";

  @ncg("windowNode.mount.mountItem") mountItem: Node;
  @ncg({ path: "windowNode.next", comp: PersonalMountSeniorItem, type: PersonalMountSeniorItem })
  nextItem: PersonalMountSeniorItem;
  private mountId = 0;
  private star = -1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.MOUNT_SENNIOR_DATA_UPDATE, this.draw, this);
  }

  override onShow({ mountId }: { mountId: number }) {
    this.mountId = mountId;
    this.star = -1;
    GF.addScriptComponent(this.mountItem, MountSpine).setSpineRes(GameDataMount.getSpineInfo(mountId));
    this.nameLabel.text = ConfigLoad.ItemConfigData.getItemInfo(mountId)?.name ?? "";
    this.draw();
  }

  /** Called again for each update, because the new star arrives shortly after the response. */
  private draw() {
    const { mountId } = this;
    const rows = ConfigLoad.SeniorMountConfigData.getCfgByGroup(mountId);
    const star = GameDataMount.MountMgr.MountSkins.get(mountId)?.Level ?? 0;
    if (!rows || star === this.star) return;
    this.star = star;
    this.nextItem.initFromSeniorMountUpgrade({ mountId });
    const isBetter = star > 1 && rows[star - 1].Skill !== rows[star - 2].Skill;
    this.showStar(rows, star, star === 1 ? "i18n_944" : isBetter ? "i18n_945" : undefined);
  }
}
