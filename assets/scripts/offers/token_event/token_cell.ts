import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showPulsingBadge } from "#scripts/commons/rewards/pulsing_badge";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";
import { parseReward } from "#scripts/global/items/reward_entry";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { openWindow } from "#scripts/global/windows/open_window";
import { TokenData } from "./token_data";
import { RewardState } from "./token_settings";

/** A reward tier of the token-coin event, with its chest. */
@component("token_cell")
export class TokenCell extends BaseComponent {
  @ncg("reward:but.quality:spr") quality: Sprite;
  @ncg("reward:but.icon:spr") icon: Sprite;
  @ncg("reward:but.count:lab") count: Label;
  @ncg("reward:but.mask") mask: Node;
  @ncg("reward:but.received") received: Node;
  @ncg({ path: "reward:but.redpoint", comp: BreatheAnim, type: BreatheAnim }) redpoint: BreatheAnim;
  @ncg("target:lab") target: Label;
  private tierId = 0;
  private state = RewardState.NONE;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECEIVE_REWARD, this.onReceived, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
  }

  init(tierId: number, state: RewardState) {
    this.tierId = tierId;
    const { itemId, count } = this.reward;
    GF.setTexture(this.quality, getTilePath(getItemRow(itemId)?.quality));
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.count.text = `x${count}`;
    this.target.text = `${this.tier?.count ?? ""}`;
    this.setState(state);
  }

  @ccg("reward:but")
  onClickReward() {
    if (this.state === RewardState.RECEIVABLE) return void TokenData.requestReceiveReward(this.tierId);
    const { itemId } = this.reward;
    const box = ConfigLoad.BoxConfigData.getOne(itemId);
    const itemList = (box?.rewards ?? []).flatMap((id) => {
      const row = ConfigLoad.BoxRewardConfigData.getOne(id);
      return row ? { ItemId: row.itemId, Count: row.fix } : [];
    });
    const position = this.quality.node.worldPosition;
    openWindow("token_reward_tips", { itemId, isBox: box !== undefined, pos: position, itemList });
  }

  private get tier() {
    return TokenData.DBProcessConfigData.getOne(this.tierId);
  }

  private get reward() {
    const { item, count = 0 } = parseReward(this.tier?.reward ?? "");
    return { itemId: Number(item), count };
  }

  private setState(state: RewardState) {
    this.state = state;
    this.mask.active = state !== RewardState.RECEIVABLE;
    this.received.active = state === RewardState.RECEIVED;
    showPulsingBadge(this.redpoint, state === RewardState.RECEIVABLE);
  }

  private onReceived({ rewardId, state }: { rewardId: number; state: RewardState }) {
    if (rewardId === this.tierId) this.setState(state);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    const { tier } = this;
    if (itemId !== Const.ITEMS.TokenCoin || !tier || this.state === RewardState.RECEIVED) return;
    if (TokenData.getDuringActTokenNum() >= tier.count) this.setState(RewardState.RECEIVABLE);
  }
}

export { TokenCell as default };
