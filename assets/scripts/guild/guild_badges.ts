import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, GVGTimeNodeType, type WarCondition } from "#scripts/game_data/rules/guild_war_rules";
import { ActivityTimeState, GuildMasteryType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { GuildWarSignUp } from "./guild_war_signup";

const getBossStorageKey = () => `guild_boss_day_check_${GameDataPlayer.getGamePlayer().PlayerUid}`;

function createCondition(
  text: string,
  param: GVGParamEnum,
  current: number,
  format: (count: number) => string = String,
): WarCondition {
  const needed = Number(getFeature("GameDataGVG").getGvgParamValue(param) ?? 0);
  return { txt: `${text}(${format(current)},${format(needed)})`, result: needed <= current };
}

/** Badges of the guild's features. */
export abstract class GuildBadges extends GuildWarSignUp {
  private canSignUpOrFight = false;

  override init() {
    super.init();
    Notifier.listen(GameEventType.TIME_HOURLY, this.checkGvgRed, this);
  }

  /** Whether the player is in a guild, but hasn't signed in there yet on this calendar day. */
  isSignRed() {
    const { GuildManager } = GameDataPlayer.getGamePlayer();
    return this.isJoinGuild() && GuildManager.SignTime < ServerTime.getCurDayStartTime().msec;
  }

  isScienceRed() {
    const { Common, Break } = GuildMasteryType;
    return (
      this.isJoinGuild() &&
      [Common, Break].some((kind) => getFeature("gamedata_guild_mastery").isMasteryTypeRed(kind))
    );
  }

  isApplicationRed() {
    const applicants = this.gameGuildInfo?.ApplyMembers.keys() ?? [];
    return this.isJoinGuild() && this.isPresident() && applicants.length > 0;
  }

  isBossRed() {
    return this.isJoinGuild() && GF.isTodayCheck(getBossStorageKey(), SystemInfo.localHourRed.guildBoss);
  }

  /** Records that the player has looked at the boss today. */
  setBossTodayCheck() {
    GF.setTodayCheck(getBossStorageKey());
  }

  isGvgRed() {
    return this.canSignUpOrFight && !getFeature("GameDataGVG").enterGvgCount;
  }

  isRed(includesScience = true) {
    return this.isSignRed() || this.isApplicationRed() || (includesScience && this.isScienceRed());
  }

  // Guild war

  getGuildCount() {
    const { MemberCount = 0 } = this.gameGuildInfo ?? {};
    return createCondition("i18n_11727", GVGParamEnum.SIGN_MEMBER_NUM, MemberCount);
  }

  getGuildFp() {
    const format = (power: number) => Util.formatNumber(power);
    return createCondition("i18n_11728", GVGParamEnum.SIGN_FP, this.getGuildTotalFp(), format);
  }

  getGuildSignup() {
    const { SignCountWeek = 0 } = this.gameGuildInfo ?? {};
    return createCondition("i18n_11729", GVGParamEnum.SIGN_REGISTER_NUM, SignCountWeek);
  }

  get warConditions() {
    return [this.getGuildCount(), this.getGuildFp(), this.getGuildSignup()];
  }

  canShowGvgEntrance() {
    return getFeature("GameDataGVG").isServerOpen();
  }

  /**
   * Updates the guild war's badge. It shows if the player can still sign up, or has signed up for the war
   * that is running. It disappears once they open the map.
   */
  async checkGvgRed() {
    this.canSignUpOrFight = await this.checkCanSignUpOrFight();
    Notifier.trigger(GameEventType.GUILD_GVG_REDPOINT);
  }

  private async checkCanSignUpOrFight() {
    if (!this.canShowGvgEntrance() || !this.isJoinGuild()) return false;
    const [signUp, preview, end] = [
      GVGTimeNodeType.Signup,
      GVGTimeNodeType.Preview,
      GVGTimeNodeType.GVGEnd,
    ].map((phase) => getFeature("GameDataGVG").convertTimeNode2ActTime(phase));
    if (!signUp || !preview || !end) return false;
    const now = ServerTime.getServerTime();
    const isSignUp = GetTimeCmpInfoWithActTime(signUp, now).state === ActivityTimeState.running;
    const isWar = now >= (preview.startTs ?? 0) && now <= (end.startTs ?? 0);
    if (!isSignUp && !isWar) return false;
    if (!this.gameGuildInfo && !(await this.c2sGetMyGuildData())) return false;
    const hasSignedUp = this.isSelfGvgSignUpTimeValid();
    if (!isSignUp) return hasSignedUp;
    return !hasSignedUp && this.warConditions.every(({ result }) => result);
  }
}
