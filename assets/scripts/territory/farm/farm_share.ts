import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataFarm } from "./gamedata_farm";

/** Minimum seconds between two shares of a farm, no matter what they are about. */
const COOLDOWN_SECONDS = 60;
/** Seconds per rotation of the light. */
const SECONDS_PER_TURN = 2;
const SHINE_TAG = "shine";

/** A chat channel, and the text of its button. */
export type ShareTarget = readonly [channel: emChatChannel, text: string];

export const GUILD_CHANNEL: ShareTarget = [emChatChannel.Guild, "i18n_10465"];
export const FRIENDS_CHANNEL: ShareTarget = [emChatChannel.Private, "i18n_12020"];

/** Invites other players through the chat to do something on the player's farm. */
export abstract class FarmShareWindow extends BaseWindow {
  override mask = 180;

  @ncg("winNode") override windowNode: Node | undefined = undefined;
  @ncg("winNode.light") light: Node;
  @ncg({ path: "winNode.crop", type: "Skeleton" }) crop: Skeleton;
  @ncg({ list: "winNode.task.jump_btn[1-3]", type: "Button" }) channels: Button[];
  @ncg({ list: "winNode.task.lab.lab[1-3]", type: "Label" }) channelLabels: Label[];
  /** Chat channels to share in, one for each button. */
  protected abstract readonly targets: readonly ShareTarget[];
  protected abstract readonly shareItemId: string;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SHARE_COOL_DOWN, this.showCoolDown, this);
    this.showCoolDown();
  }

  override onShowFinish() {
    if (!tweens.hasTag(SHINE_TAG, this.light))
      tween(this.light)
        .withTag(SHINE_TAG)
        .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: 360 }))
        .start();
  }

  @ccg([0, 1, 2].map((index) => ({ node: `winNode.task.jump_btn${index + 1}`, customEventData: index })))
  onClickChannel(_event: unknown, index: number) {
    GameDataFarm.lastShareTime = Math.floor(ServerTime.getServerTime());
    const [shareChannelType] = this.targets[index];
    Notifier.trigger(GameEventType.SHARE_TO_CHANNEL, { shareItemId: this.shareItemId, shareChannelType });
  }

  @ccg("winNode.btn_close")
  onClickClose() {
    this.close();
  }

  private showCoolDown() {
    const { lastShareTime } = GameDataFarm;
    const secondsLeft = lastShareTime
      ? lastShareTime + COOLDOWN_SECONDS - Math.floor(ServerTime.getServerTime())
      : 0;
    const canShare = secondsLeft <= 0;
    for (const [index, button] of this.channels.entries()) {
      const [, text] = this.targets[index];
      button.interactable = canShare;
      GF.setNodeGray(button.node, !canShare, true);
      this.channelLabels[index].text = canShare ? text : `${text}\ni18n_746(${secondsLeft})`;
    }
    this.unschedule(this.showCoolDown);
    if (!canShare) this.schedule(this.showCoolDown, 1);
  }
}
