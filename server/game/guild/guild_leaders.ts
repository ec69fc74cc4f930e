import { TIME_ONE_HOUR_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import {
  canReplacePresident,
  GuildPosition,
  GuildSetting,
  GuildText,
  MemberOption,
} from "#scripts/game_data/rules/guild_rules";
import { pay } from "../bag";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import { isInhabitant } from "../inhabitants/player_directory";
import { GEM_ID } from "../items";
import type { Player } from "../player";
import { Code, RequestError, requireInteger, requireText } from "../request_error";
import { getSetting } from "../tables";
import { pushGuildChanges } from "./guild_changes";
import { decideApplication, GuildNewsText, getPersonName, hasRoom, removeMember } from "./guild_members";
import { addGuildLog, type Guild, getGuilds, getMemberIds, getPresidentId } from "./guild_store";
import { editOwnGuild, parseIcon, parseJoinRules } from "./guilds";

/* Decisions by the leaders of a guild. */

const { President, Vice, Member } = GuildPosition;

/**
 * Carries out a leader's decision, and sends the result to all members. Throws if the player's position is
 * too low.
 */
function decideAsLeader(player: Player, requiredPosition: GuildPosition, decide: (guild: Guild) => void) {
  const guild = editOwnGuild(player);
  const position = guild.members[player.id]?.position ?? Member;
  if (position > requiredPosition) throw new RequestError(Code.NoSuchRight);
  decide(guild);
  pushGuildChanges(player.players, guild.id);
}

/** Throws if the last change was less than `interval` seconds ago. */
function checkCooldown(lastChange: number, interval: number) {
  if (getNowInSeconds() - lastChange < interval) throw new RequestError(Code.ChangedTooOften);
}

/** Reads a text. Text keys are refused, because screens would replace them with the game's own texts. */
function requireAllowedText(value: unknown, maxLength: number) {
  const text = requireText(value)
    .replace(/[\r\n]/g, "")
    .trim();
  const isAllowed = text && text.length <= maxLength && !/i18n_\d/.test(text);
  if (!isAllowed) throw new RequestError(Code.GuildNotChanged);
  return text;
}

function rename({ players, record }: Player, guild: Guild, value: unknown) {
  const name = requireAllowedText(value, getSetting(GuildSetting.MaxNameLength));
  if (getGuilds(players).some((other) => other.name === name && other.id !== guild.id))
    throw new RequestError(Code.NameTaken);
  const { UgcManager } = record;
  if (UgcManager.editGuildNameCnt > 0)
    pay(record, [{ itemId: GEM_ID, count: getSetting(GuildSetting.RenamePrice) }]);
  UgcManager.editGuildNameCnt += 1;
  guild.name = name;
  addGuildLog(guild, GuildNewsText.renamed, name);
}

function appoint(player: Player, guild: Guild, id: number, position: GuildPosition) {
  const isOtherVice = (member: number) => member !== id && guild.members[member].position === Vice;
  const vices = getMemberIds(guild).filter(isOtherVice);
  if (position === Vice && vices.length >= getSetting(GuildSetting.MaxVicePresidents))
    throw new RequestError(Code.VicesFull);
  if (position === President) guild.members[player.id].position = Member;
  guild.members[id].position = position;
  if (position === President) addGuildLog(guild, GuildNewsText.leads, getPersonName(player.players, id));
}

/**
 * Makes another player the president. Inhabitants are refused, because they are never away for long enough to
 * be replaced.
 */
function handOver(player: Player, guild: Guild, id: number) {
  if (isInhabitant(id)) throw new RequestError(Code.WillNotLead);
  appoint(player, guild, id, President);
}

function expel({ players, id: leader }: Player, guild: Guild, id: number) {
  if (guild.members[id].position <= guild.members[leader].position) throw new RequestError(Code.NoSuchRight);
  removeMember(players, guild, id, GuildSetting.ExpulsionWaitSeconds);
  addGuildLog(guild, GuildNewsText.sentAway, getPersonName(players, id));
}

/** Decisions about members, and the position that they require. */
const decisions: Record<number, { by: GuildPosition; decide: typeof expel } | undefined> = {
  [MemberOption.Expel]: { by: Vice, decide: expel },
  [MemberOption.Promote]: { by: President, decide: (...params) => appoint(...params, Vice) },
  [MemberOption.Demote]: { by: President, decide: (...params) => appoint(...params, Member) },
  [MemberOption.HandOver]: { by: President, decide: handOver },
};

export const handlers: Handlers = {
  GuildSetting(player, { Name, Notice, Fields }) {
    decideAsLeader(player, Vice, (guild) => {
      if (Fields === GuildText.Name) rename(player, guild, Name);
      else if (Fields === GuildText.Notice) {
        checkCooldown(guild.changes.texts, TIME_ONE_MIN_SEC * getSetting(GuildSetting.NoticePauseMinutes));
        guild.notice = requireAllowedText(Notice, getSetting(GuildSetting.MaxNoticeLength));
      } else throw new RequestError(Code.IllegalParameter);
      guild.changes.texts = getNowInSeconds();
    });
  },

  AlterGuideIcon(player, { IconId }) {
    decideAsLeader(player, Vice, (guild) => {
      checkCooldown(guild.changes.icon, TIME_ONE_HOUR_SEC * getSetting(GuildSetting.IconPauseHours));
      guild.icon = parseIcon(IconId);
      guild.changes.icon = getNowInSeconds();
    });
  },

  AlterGuideJoinType(player, { JoinType, JoinCondition }) {
    decideAsLeader(player, Vice, (guild) => {
      checkCooldown(guild.changes.joining, TIME_ONE_HOUR_SEC * getSetting(GuildSetting.JoinTypePauseHours));
      Object.assign(guild, parseJoinRules(JoinType, JoinCondition));
      guild.changes.joining = getNowInSeconds();
    });
  },

  GuildMemberMgr(player, { PlayerUid, OptType }) {
    const id = requireInteger(PlayerUid);
    const option = requireInteger(OptType);
    if (option === MemberOption.Approve || option === MemberOption.Reject) {
      return decideAsLeader(player, Vice, (guild) => {
        const isAccepted = option === MemberOption.Approve;
        if (!guild.applicants[id]) throw new RequestError(Code.NoSuchMember);
        if (isAccepted && !hasRoom(player.players, guild)) throw new RequestError(Code.GuildFull);
        decideApplication(player.players, guild, id, isAccepted);
      });
    }
    const decision = decisions[option];
    if (!decision) throw new RequestError(Code.IllegalParameter);
    decideAsLeader(player, decision.by, (guild) => {
      if (!guild.members[id] || id === player.id) throw new RequestError(Code.NoSuchMember);
      decision.decide(player, guild, id);
    });
  },

  /**
   * Makes the member who requests it the president, if the old one was away for too long and the member was
   * in the guild all that time.
   */
  ImpeachPresident(player) {
    decideAsLeader(player, Member, (guild) => {
      const id = getPresidentId(guild);
      const president = player.players.get(id);
      const { joined } = guild.members[player.id];
      const hours = getSetting(GuildSetting.PresidentAbsenceHours);
      const isAway = president && !president.isOnline;
      if (!isAway || !canReplacePresident(getNowInSeconds(), president.lastSeen, joined, hours))
        throw new RequestError(Code.PresidentIsHere);
      guild.members[id].position = Member;
      guild.members[player.id].position = President;
      addGuildLog(guild, GuildNewsText.leads, getPersonName(player.players, player.id));
    });
  },
};
