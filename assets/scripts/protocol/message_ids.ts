import type { MessageName } from "./client_protocols";
import { MessageProtoInfo } from "./message_proto_info";

/** Names of IDs, by message name. All other IDs have the message's name in capitals. */
const SPECIAL_NAMES: Readonly<Record<string, string | undefined>> = {
  HeartBeat: "HEARTBEAT",
  TickOut: "TICKOUT",
  ServerMaintain: "Server_Maintain",
  MineCheckTieGao: "MINE_CHECK_TIEGAO",
  GVGSignUp: "GVG_SIGNUP",
  GVGSubScribe: "GVG_SUBSCRIBE",
  Reftresh_Linkage_Card_Task: "REFRESH_LINKAGE_CARD_TASK",
  ArtifactUnWear: "ARTIFACT_UNWEAR",
  LoginRewardRecordQuery: "LOGIN_REWARD_QUERY",
  LoginRewardRecordPush: "LOGIN_REWARD_PUSH",
  ReaminsWear: "REMAINS_WEAR",
  GuildMemberMgr: "GUILD_MEMBERMGR",
  GuildMainInfo: "GUILD_MAININFO",
  GuildTechEnchance: "GUILD_TECH_ENHANCE",
  AlterGuideIcon: "ALTER_GUIDE_CION",
  GuildMainInfoOther: "GUILD_MAININFO_OTHER",
  AccFightResult: "SERVER_FIGHT",
  LampFightResult: "LAMP_FIGHT",
  ChanmpionFightResult: "CHAMPION_FIGHT",
  WestJourneyFightResult: "WEST_JOURNEY_FIGHT",
  WorldBossFightResult: "WORLD_BOSS_FIGHT",
  MountJourneyFightResult: "MOUNT_JOURNEY_FIGHT",
  FirstRechargePatFace: "FIRST_RECHAGE_PAT_FACE",
  ShopMainInfo: "SHOP_MAININFO",
  ArenaRankInfo: "ARENA_RANKINFO",
  Get_GoodLuck_Rewards: "GET_GOODLUCK_REWARDS",
  TestSetBossId: "TEST_SET_WORLD_BOSS_ID",
  TestSaveDb: "TEST_SAVE_WORLD_BOSS_DB",
  Mount_Upgrade: "MOUNT_UPGRAND",
  GVGBattleReport: "GVG_BATTLEREPORT",
  GVGRegiser: "GVG_REGISTER",
  NewVipGetReward: "NEWVIP_GET_REWARD",
  NewVipGetDailyReward: "NEWVIP_GET_DAILY_REWARD",
  NewVipGetExp: "NEWVIP_GET_EXP",
  Blop_Awaken_Progress_Bar: "BLOP_AWAKENING_PROGRESS_BAR",
  Blop_Awaken_Summon: "BLOP_AWAKENING_SUMMON",
  OpreationTreasureHunt: "OPERATION_TREASURE_HUNT",
  FightEnterBossFight: "FIGHT_ENTER_BOSSFIGHT",
  ClientGM: "CLIENT_GMCOMMAND",
} satisfies Partial<Record<MessageName, string>>;

const toCapitals = (name: string) =>
  name
    .replace(/([a-z0-9])([A-Z])/g, "$1_$2")
    .replace(/([A-Z])([A-Z][a-z])/g, "$1_$2")
    .toUpperCase();

/** IDs by name and names by ID, like an enum. */
type MessageIds = Readonly<Record<string, number | string | undefined>>;

const createIds = (side: "CS" | "SC", direction: 1 | -1): MessageIds =>
  Object.fromEntries(
    Object.values(MessageProtoInfo).flatMap(({ className, protoId }) => {
      const name = `${side}_PACKET_${SPECIAL_NAMES[className] ?? toCapitals(className)}`;
      return [
        [name, direction * protoId],
        [direction * protoId, name],
      ];
    }),
  );

/** Message IDs as the client sends them, by names such as `CS_PACKET_LOGIN`. */
export const CSMessageProto = createIds("CS", 1);
/** Message IDs as the server sends them, by names such as `SC_PACKET_LOGIN`. */
export const SCMessageProto = createIds("SC", -1);
