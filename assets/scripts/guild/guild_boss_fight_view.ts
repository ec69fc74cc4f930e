import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import { Align } from "#engine/widgets/align";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { FightStands } from "#scripts/commons/fights/fight_stands";
import { FightManager } from "#scripts/fight/fight_manager";
import { returnToMainLine } from "#scripts/fight/main_line";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GUILD_COIN_ID } from "#scripts/game_data/rules/guild_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CountDownType, CountdownComp } from "#scripts/global/widgets/com_countdown";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";

/** After this many seconds without a fight, the player can leave without the result. */
const RESULT_WAIT_SECONDS = 5;

/** Panel below the guild boss fight, with a button to leave. It closes when the server sends the result. */
@component("guild_boss_fight_view")
export class GuildBossFightView extends GameView {
  static readonly resPath = "prefab/hall/dungeon/dungeon_view";

  override displayType = DisplayType.MaskOpacity;

  @ncg({ path: "bottom.top.leftTime:lab", comp: CountdownComp, type: CountdownComp })
  countdown: CountdownComp;
  @ncg("bottom.top.tip:lab") tip: Label;
  @ncg("bottom.dungeon_list") dungeons: Node;
  @ncg("bottom.fightState") fightState: Node;
  @ncg({ path: "bottom.fightState", type: FightStands }) stands: FightStands;
  @ncg("bottom.fightState.picture:spr") image: Sprite;
  @ncg("bottom.fightState.fightDes:lab") descriptionLabel: Label;
  @ncg("bottom.fightState.btn_runAway") runAwayButton: Node;
  private secondsWaited = 0;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.GuildBossFightNotify, this.onFightOver, this);
    messageManager.listen(ClientProtocols.ErrorMsg, this.onRefused, this);
    Notifier.listen(GameEventType.COUNT_DOWN_OVER, this.onCountdownOver, this);
    this.startCountdown();
    this.tip.text = "i18n_874";
    this.descriptionLabel.text = "i18n_875";
    GF.setTexture(this.image, "images/icon/guild_boss");
    this.dungeons.active = false;
    // Leave room for the countdown above this area.
    const align = this.fightState.getComponent(Align);
    if (align) align.top = 46;
    this.fightState.active = true;
  }

  /** Keeps the last frame visible until this page has loaded, otherwise the hall would flash up. */
  override show(param?: unknown) {
    if (this.root?.parent) screenReveal.holdUntilNextScreen(this.root.parent);
    super.show(param);
  }

  /** Starts the fight once this page is open, because only this page has the button to leave the fight. */
  override onShow({ callback }: { callback(): void }) {
    this.stands.show("i18n_626", GUILD_COIN_ID, "i18n_850");
    callback();
  }

  /** Also called when a page of the hall replaces this one. */
  override onClose() {
    returnToMainLine();
  }

  override onEnable() {
    super.onEnable();
    Notifier.trigger(GameEventType.CHNAGE_BOTTOM_STATE, false);
    this.secondsWaited = 0;
    this.schedule(this.countSecond, 1);
    GF.setNodeGray(this.runAwayButton, false, true);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.countSecond);
    Notifier.trigger(GameEventType.CHNAGE_BOTTOM_STATE, true);
  }

  private startCountdown() {
    this.countdown.init(CountDownType.GuildBoss, TimeUtils.getResetTimeStamp() / 1000, "i18n_858");
  }

  private onCountdownOver(kind: CountDownType) {
    if (kind === CountDownType.GuildBoss) this.startCountdown();
  }

  /** Counts the seconds without a fight, because the result may have been lost with the connection. */
  private countSecond() {
    this.secondsWaited = this.isFighting ? 0 : this.secondsWaited + 1;
    GF.setNodeGray(this.runAwayButton, !this.canLeave, true);
  }

  private get isFighting() {
    return FightManager.isInFighting && !FightManager.isDecided();
  }

  private get canLeave() {
    return this.isFighting || this.secondsWaited >= RESULT_WAIT_SECONDS;
  }

  @ccg("bottom.fightState.btn_runAway")
  onClickRunAway() {
    if (this.canLeave) this.close();
  }

  private onFightOver({
    Code,
    Rewards,
    IsKilled,
  }: ResponseFields<typeof ClientProtocols.GuildBossFightNotify>) {
    if (!this.isShow) return;
    if (!Code && Rewards) {
      const coins = Rewards.find(([itemId]) => itemId === GUILD_COIN_ID);
      // The fight stores its damage in the player's record, which doesn't declare this field.
      const { totalDamage = 0 } = GameDataPlayer.getGamePlayer() as { totalDamage?: number };
      closeAllWindows();
      openWindow("guild_boss_main_window", {
        bossFightReward: { damage: totalDamage, rewardValue: coins?.[1] ?? 0, lastskill: Boolean(IsKilled) },
      });
    }
    this.close();
  }

  /** Closes the page if the server has rejected the fight, because no result will come. */
  private onRefused({ Err_ProtoId }: ResponseFields<typeof ClientProtocols.ErrorMsg>) {
    if (this.isShow && Err_ProtoId === ClientProtocols.FightDataCheck.protoId) this.close();
  }
}
