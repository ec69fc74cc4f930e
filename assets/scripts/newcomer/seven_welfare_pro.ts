import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Animation } from "#engine/widgets/animation";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getBoxContents } from "#scripts/global/items/gift_item_tips";
import { openWindow } from "#scripts/global/windows/open_window";
import SevenWelfareData from "./sevenWelfare_data";

/** ID of the largest box. When a player first opens the window, a bubble shows the contents of this box. */
const LARGEST_BOX_ID = 7;
/** Seconds until the window has finished opening. */
const OPENING_SECONDS = 0.25;

const getHintStorageKey = () => `first_tips${GameDataPlayer.getGamePlayer().PlayerUid}`;

/** A box that opens after a certain number of quests. */
@component("seven_welfare_pro")
export class SevenWelfarePro extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("num:lab") count: Label;
  @ncg("task_pro:lab") points: Label;
  @ncg({ path: "mask", type: "Sprite" }) mask: Sprite;
  @ncg("lock") lock: Node;
  @ncg("box_effect") effect: Node;
  private edition = 0;
  private box: TableRow<"SevenTaskConfigData"> | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SEVEN_TASK_COUNT_UPDATE, this.updateReadyEffect, this);
  }

  init(edition: number, index: number) {
    this.edition = edition;
    this.box = SevenWelfareData.getSevenTaskConfigs(edition)?.[index];
    if (!this.box) return;
    const { itemId, count, taskCount } = this.box;
    for (const sprite of [this.icon, this.mask]) GF.setTexture(sprite, GF.getLocalItemPath(itemId));
    if (!this.weekRecord) return Log.e(this._TAG, "no record of edition", edition);
    this.mask.node.active = this.isClaimed;
    this.count.text = count > 1 ? `${count}` : "";
    this.lock.active = !this.isReached;
    this.points.text = `${taskCount}`;
    this.updateReadyEffect();
    this.showLargestBoxHint();
  }

  @ccg("")
  async onClickBox() {
    const { box } = this;
    if (!box) return;
    if (this.isClaimed || !this.isReached) return this.showTip();
    const response = await claim("Get_Seven_Task_Reward", { ID: box.ID, itemId: 0 });
    if (!response) return;
    // Also if the window has closed in the meantime, because the badge is on its button in the hall.
    Notifier.trigger(GameEventType.SEVENWELFARE_REDDOT_UPDATE);
    if (!this.isAlive) return;
    this.node.getComponent(Animation)?.rewind();
    this.effect.active = false;
    this.mask.node.active = true;
  }

  private get weekRecord() {
    return SevenWelfareData.getMgrById(this.edition);
  }

  /**
   * Whether the box was claimed. Also checks the mask over a claimed box, because it appears before the
   * record is updated.
   */
  private get isClaimed() {
    return this.mask.node.active || Boolean(this.box && this.weekRecord?.Status.get(this.box.ID));
  }

  private get isReached() {
    return this.box !== undefined && this.box.taskCount <= (this.weekRecord?.Count ?? 0);
  }

  private updateReadyEffect() {
    const isReady = this.isReached && !this.isClaimed;
    this.effect.active = isReady;
    if (!isReady) return;
    this.lock.active = false;
    this.node.getComponent(Animation)?.play();
  }

  private showLargestBoxHint() {
    const isReady = this.isReached && !this.isClaimed;
    if (this.box?.ID !== LARGEST_BOX_ID || isReady || core.Storage.getItem(getHintStorageKey(), "")) return;
    core.Storage.setItem(getHintStorageKey(), 1);
    this.scheduleOnce(() => this.node.activeInHierarchy && this.showTip(), OPENING_SECONDS);
  }

  private showTip() {
    if (!this.box) return;
    const { ID, itemId, isBox } = this.box;
    const itemList =
      ID === LARGEST_BOX_ID ? getBoxContents(ConfigLoad.BoxConfigData.getOne(itemId)?.rewards ?? []) : [];
    openWindow("seven_welfare_tips", {
      itemId,
      isBox: Boolean(isBox),
      itemList,
      pos: this.node.worldPosition,
    });
  }
}
