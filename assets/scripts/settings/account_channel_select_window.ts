import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { PopUp } from "#scripts/global/windows/pop_up";

const CHANNELS = ["apple", "google", "facebook"];

interface ChannelChoice {
  /** The caller's name, for the log. */
  view?: string;
  title?: string;
  channels?: string[];
  callback?: (channel: string) => void;
}

/** Lets the player choose an additional way to sign in. */
@component("account_channel_select_window")
export class AccountChannelSelectWindow extends PopUp {
  static readonly resPath = "prefab/launch/account_channel_select_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.channels") channels: Node;

  override onShow({ title, channels = CHANNELS }: ChannelChoice = {}) {
    if (title) this.title.text = title;
    for (const node of this.channels.children) node.active = channels.includes(node.name.split(":")[0]);
  }

  @ccg(
    CHANNELS.map((customEventData) => ({ node: `window.channels.${customEventData}:but`, customEventData })),
  )
  onClickChannel(_touch: TouchEvent, channel: string) {
    const { view, callback } = this.showParam as ChannelChoice;
    Log.d(this._TAG, view, channel);
    this.close();
    callback?.(channel);
  }
}
