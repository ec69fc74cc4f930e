import { component } from "#engine/component";
import type { Button, ButtonLooks } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataMount } from "./gamedata_mount";

const getButtonImages = (color: string): ButtonLooks => {
  const image = `images/kit/button_${color}`;
  return { up: image, down: `${image}_down`, off: "images/kit/button_grey" };
};
const RIDE_IMAGES = getButtonImages("green");
const DISMOUNT_IMAGES = getButtonImages("blue");

/** Button to mount or dismount. */
@component("ride_button")
export class RideButton extends BaseComponent {
  @ncg({ path: "", type: "Button" }) button: Button;
  @ncg("face.label:lab") caption: Label;
  private mountId = 0;

  show(mountId: number) {
    const isRidden = GameDataMount.MountMgr.BattleMountId === mountId;
    this.mountId = mountId;
    this.caption.text = isRidden ? "i18n_11772" : "i18n_11771";
    const images = isRidden ? DISMOUNT_IMAGES : RIDE_IMAGES;
    this.button.actionKey = isRidden;
    this.button.looks = images;
    GF.setTexture(this.node, images.up);
  }

  @ccg("")
  async onEquipMount() {
    const { mountId } = this;
    const response = await runExclusively("ride", () => GameDataMount.c2sMountEquip(mountId));
    if (response?.Code) Log.e(this._TAG, "the server rejected the mount", mountId, response.Code);
    else if (response) Log.d(this._TAG, "mounted or dismounted", mountId);
  }
}
