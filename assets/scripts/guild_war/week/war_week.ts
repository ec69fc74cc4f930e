import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_WEEK_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataGVG } from "../gamedata_gvg";

const { Signup, Preview, Safe, GVGEnd } = GVGTimeNodeType;

/** Calls the listener whenever the player's options in this week's war may have changed. */
export function watchWarWeek(listener: () => void, owner: object) {
  const { TIME_HOURLY, SYSTEM_UNLOCK, GVG_ACT_TIME_UPDATE, GVG_DATA_UPDATE } = GameEventType;
  const { GUILD_INFO_INIT, GUILD_INFO_UPDATA } = GameEventType;
  const timeEvents = [TIME_HOURLY, SYSTEM_UNLOCK, GVG_ACT_TIME_UPDATE, GVG_DATA_UPDATE];
  for (const event of [...timeEvents, GUILD_INFO_INIT, GUILD_INFO_UPDATA])
    Notifier.listen(event, listener, owner);
}

/** State of this week's war for a guild member, as shown on screen. */
interface WarWeek {
  phaseText: string;
  /** Text of the sign-up button. */
  signUpText: string;
  isSignedUp: boolean;
  canEnter: boolean;
}

export const getPhaseStart = (phase: GVGTimeNodeType) =>
  GameDataGVG.convertTimeNode2ActTime(phase)?.startTs ?? 0;

/** Returns the time until a phase begins, or until it ends if it has already begun. */
const formatTimeLeft = (phase: GVGTimeNodeType, now: number) =>
  GetTimeCmpInfoWithActTime(GameDataGVG.convertTimeNode2ActTime(phase) ?? {}, now).leftTimeStr;

/** Returns a text with the time until the war begins, or until it ends. */
export const formatWarCountdown = (now = ServerTime.getServerTime()) =>
  now < getPhaseStart(Safe)
    ? `i18n_11279(${formatTimeLeft(Safe, now)})`
    : `i18n_11278(${TimeUtils.getFormatTime(getPhaseStart(GVGEnd) - now)})`;

/** Whether the war's map is open. Only players who have signed up can enter it. */
export function isMapOpen(now = ServerTime.getServerTime()) {
  return getPhaseStart(Preview) < now && now < getPhaseStart(GVGEnd);
}

export function getWarWeek(now = ServerTime.getServerTime()): WarWeek {
  const start = getPhaseStart(Signup);
  const createPending = (timeText: string) => ({
    phaseText: `i18n_11281(${timeText})`,
    signUpText: "i18n_11283",
    isSignedUp: false,
    canEnter: false,
  });
  if (now < start) return createPending(formatTimeLeft(Signup, now));
  if (now > getPhaseStart(GVGEnd))
    return createPending(TimeUtils.getFormatTime(start + TIME_ONE_WEEK_SEC - now));
  const isSignedUp = getFeature("GuildManager").isSelfGvgSignUpTimeValid();
  const isSignUp = now <= (GameDataGVG.convertTimeNode2ActTime(Signup)?.endTs ?? 0);
  if (isSignUp && !isSignedUp)
    return {
      phaseText: `i18n_11280(${formatTimeLeft(Signup, now)})`,
      signUpText: "i18n_11268",
      isSignedUp,
      canEnter: false,
    };
  return {
    phaseText: formatWarCountdown(now),
    signUpText: isSignedUp ? "i18n_11270" : "i18n_11269",
    isSignedUp,
    canEnter: isSignedUp && !isSignUp && now >= getPhaseStart(Preview),
  };
}
