import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { MountSpine } from "#scripts/commons/heroes/mount_spine";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GameDataMount } from "./gamedata_mount";

/** Columns of the table, by the input box that changes them. */
const COLUMN_BY_INPUT = {
  offsetY: "ShadowOffsetY",
  width: "ShadowWidth",
  offsetX: "ShadowOffsetX",
  scale: "Scale",
} as const;

type InputName = keyof typeof COLUMN_BY_INPUT;
const inputNames = Object.keys(COLUMN_BY_INPUT) as InputName[];

/** Lets developers try out the size of a mount and the position of its shadow. Nothing is saved. */
@component("mount_shadow_debug_window")
export class MountShadowDebugWindow extends PopUp {
  static readonly resPath = "prefab/hall/mount/mount_shadow_debug_window";

  override animType = AnimationType.None;

  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.shadow") shadow: Node;
  @ncg({ path: "window.mount", comp: MountSpine, type: MountSpine }) mount: MountSpine;
  @ncg("window.offsetY:edi") offsetY: EditBox;
  @ncg("window.width:edi") width: EditBox;
  @ncg("window.offsetX:edi") offsetX: EditBox;
  @ncg("window.scale:edi") scale: EditBox;
  private index = 0;

  override onShow() {
    const editHandler = { target: this.node, component: "mount_shadow_debug_window", handler: "onEdited" };
    for (const box of inputNames) this[box].editingDidEnded = [{ ...editHandler, customEventData: box }];
    this.draw();
  }

  private get mountId() {
    const tiers = Object.values(ConfigLoad.BaseMountConfigData.getAll()).map((row) => row.BaseMountItemId);
    const ids = [...new Set(tiers), ...GameDataMount.getMountSeniorSortList()];
    return ids[((this.index % ids.length) + ids.length) % ids.length];
  }

  onEdited({ text }: EditBox, box: InputName) {
    const value = Number(text);
    if (Number.isFinite(value))
      for (const row of GameDataMount.getMountConfig(this.mountId) ?? []) row[COLUMN_BY_INPUT[box]] = value;
    Notifier.trigger(GameEventType.MOUNT_SHADOW);
    this.draw();
  }

  private draw() {
    const figure = GameDataMount.getSpineInfo(this.mountId);
    if (!figure) return;
    this.nameLabel.text = GameDataMount.getMountName(this.mountId) ?? "";
    const { shadowOffsetX, shadowOffsetY, shadowWidth, scale } = figure;
    this.shadow.setPosition(this.mount.node.x + shadowOffsetX, this.mount.node.y + shadowOffsetY);
    this.shadow.width = shadowWidth;
    this.mount.setSpineRes(figure);
    const inputValues = { offsetY: shadowOffsetY, width: shadowWidth, offsetX: shadowOffsetX, scale };
    for (const box of inputNames) this[box].text = `${inputValues[box]}`;
  }

  @ccg("window.left:but")
  onClickLeft() {
    this.index -= 1;
    this.draw();
  }

  @ccg("window.right:but")
  onClickRight() {
    this.index += 1;
    this.draw();
  }
}
