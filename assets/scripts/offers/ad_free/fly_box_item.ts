import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";

/** Distance that the chest drifts to each side. */
const DRIFT_X = 16;
/** Seconds from one side to the other. */
const CROSSING_SECONDS = 3;
/** X position where the chest enters, off-screen. */
const ENTRY_X = -180;
/** Y position where the chest disappears when it leaves. */
const EXIT_Y = 320;
const BOB_HEIGHT = 16;

/** A chest on a balloon that flies into the hall now and then. A tap opens its ad offer. */
@component("fly_box_item")
export class FlyBoxItem extends BaseComponent {
  @ncg("box") box: Node;
  @ncg("box.bob") bob: Node;
  private shownId = 0;

  init() {
    Notifier.listen(GameEventType.FLY_BOX_STATE, this.refresh, this);
    this.setTimer(1, this.refresh);
  }

  @ccg("box.bob.chest:but")
  onClickBox() {
    const row = this.findCurrentChest();
    if (row) openWindow("fly_box_ad_window", row);
  }

  private findCurrentChest() {
    const { ID, BoxExpireTime } = GameDataPlayer.getGamePlayer().FlyBoxMgr;
    return BoxExpireTime > ServerTime.getServerTimeMS() ? ConfigLoad.FlyBoxConfigData.getOne(ID) : undefined;
  }

  private refresh() {
    const id = this.findCurrentChest()?.ID ?? 0;
    if (id === this.shownId) return;
    this.shownId = id;
    tweens.stopTarget(this.box);
    tweens.stopTarget(this.bob);
    if (id) this.flyIn();
    else this.flyAway();
  }

  private flyIn() {
    this.box.active = true;
    this.box.x = ENTRY_X;
    this.bob.y = 0;
    const drift = tween(this.box)
      .to(CROSSING_SECONDS, { x: -DRIFT_X }, { easing: "sineInOut" })
      .to(CROSSING_SECONDS, { x: DRIFT_X }, { easing: "sineInOut" });
    tween(this.box).to(2, { x: DRIFT_X }, { easing: "sineOut" }).forever(drift).start();
    const rock = tween(this.bob)
      .to(1.1, { y: BOB_HEIGHT, angle: 4 }, { easing: "sineInOut" })
      .to(1.1, { y: 0, angle: -4 }, { easing: "sineInOut" });
    tween(this.bob).forever(rock).start();
  }

  private flyAway() {
    if (!this.box.active) return;
    tween(this.box)
      .to(0.8, { y: EXIT_Y }, { easing: "quadIn" })
      .call(() => {
        this.box.active = false;
        this.box.y = 0;
      })
      .start();
  }
}
