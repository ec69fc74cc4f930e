import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataRemains } from "./gamedata_remains";
import { PersonalRemains } from "./personal_remains";
import { getRelicImagePath } from "./relic_info";

/** A type of relics, with the worn one. */
@component("personal_remains_item")
export class PersonalRemainsItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("corner") corner: Node;
  @ncg("corner.type:spr") typeIcon: Sprite;
  @ncg("cover") cover: Node;
  @ncg("lock") lock: Node;
  @ncg("level:lab") level: Label;
  @ncg("redpoint") redPoint: Node;
  data = 0;
  /** 1-based position in the view. */
  index = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_REMAINS, this.onRemainsChange, this);
  }

  get isUnlock() {
    return !this.lock.active;
  }

  initData(type: number, position: number) {
    this.initParse();
    this.data = type;
    this.index = position + 1;
    GF.setTexture(this.typeIcon, getRelicImagePath(type));
    this.onRemainsChange();
  }

  onRemainsChange() {
    this.updateLock();
    this.redPoint.active = GameDataRemains.isIndexCanEquip(this.data);
  }

  updateLock() {
    const isLocked = this.isLocked();
    this.lock.active = isLocked;
    this.cover.active = isLocked;
    this.corner.active = !isLocked;
    this.icon.node.scale = isLocked ? 1 : 0.5;
    if (!isLocked) return this.updateIcon();
    GF.setTexture(this.icon, getRelicImagePath(this.data));
    this.level.text = "";
  }

  updateIcon() {
    const worn = GameDataRemains.getBattleByIndex(this.data);
    if (worn) GF.setTexture(this.icon, getRelicImagePath(worn));
    else GF.setSpriteFrame(this.icon, undefined);
    this.level.text = worn ? `i18n_748(${GameDataRemains.getBagInfoById(worn)?.Level ?? 1})` : "";
  }

  @ccg("")
  onClickItem() {
    if (PersonalRemains.isIdUnlock(this.data)) openWindow("personal_remains_window", this.data);
    else GF.showTip("i18n_942，i18n_8000293");
  }

  private isLocked() {
    if (PersonalRemains.isOpen()) return !PersonalRemains.isIdUnlock(this.data);
    return !GameDataRemains.getRemainsByType(this.data).some((id) => GameDataRemains.getBagInfoById(id));
  }
}
