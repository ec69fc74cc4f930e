import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { GuildFpRankInfo } from "#scripts/entity/guild_boss_records";
import type { GameGuild } from "#scripts/entity/guild_records";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";

/** A player in the progress ranking. */
export interface ProgressEntry {
  Uid: number;
  /** Stage that the player has reached. */
  Progress: number;
  UpdateTime: number;
  FightProp: number;
  ImageUrl: string;
  Name: string;
  BlopId: number;
  /** Takes precedence over `ImageUrl`. */
  GloopImage: string;
  UsingAvatar: number;
  UsingTitle: number;
  UsingFashion?: number;
  WingGroupId: number;
  MountId: number;
  SeniorWingId?: number;
}

/** A guild in the power ranking. The entry of the player's own guild may have been created on the client. */
export type GuildEntry = Pick<
  GuildFpRankInfo,
  | "GuildId"
  | "GuildName"
  | "GuildIcon"
  | "GuildLevel"
  | "GuildFp"
  | "PresidentRoleId"
  | "PresidentName"
  | "PresidentBlopId"
  | "PresidentUsingTitle"
  | "PresidentFashionId"
  | "PresidentWingId"
  | "PresidentMountId"
>;

/** Row of `GlobalConfigData` with the first and the last server that have a ranking: "1,10000". */
const RANKED_SERVERS_ROW = 20;

const PODIUM_SIZE = 3;

@regSysConfig("GameDataRankList")
class RankingSwitches {
  ranking = 1;
}

/** Rankings of players by progress and of guilds by power, requested again each time they are shown. */
export class GameDataRankListClass {
  _rankInfo: ProgressEntry[] = [];
  /** The player's 1-based rank, even if the list ends before it. 0 until the ranking has loaded. */
  _selfIdx = 0;
  _selfRankInfo: ProgressEntry | null = null;
  /** Ranking of the guilds, in the server's order. */
  _rankFpInfo: GuildFpRankInfo[] = [];
  /** 1-based rank; 0 if the player's guild isn't in the list, or if there is none. */
  _selfGuildIdx = 0;
  _selfRankFpInfo: GuildEntry | null = null;
  /** The guild whose details were viewed last. */
  _gameGuildInfo: GameGuild | null = null;

  get isSelfHaveGuild() {
    return getPlayerRecord().GuildManager.GuildId > 0;
  }

  canShow() {
    return (
      Boolean(SystemInfo.ranking) && this.isOpenServer() && SystemLock.isUnlock(SystemTargetType.Ranking)
    );
  }

  isOpenServer() {
    const bounds = ConfigLoad.GlobalConfigData.getString(RANKED_SERVERS_ROW);
    if (!bounds) return false;
    const [first, last] = bounds.split(",");
    const server = getPlayerRecord().ServerId;
    return server >= (Number(first) || 1) && server <= (Number(last) || 1);
  }

  /** Opens the window once the ranking of players has loaded. The ranking of guilds may load later. */
  showWindow() {
    if (!SystemLock.isUnlock(SystemTargetType.Ranking)) return UIUtils.showTip("i18n_912");
    void this.requestGuildFpRankInfo(() => {
      if (!this._selfRankFpInfo) void this.initSelfFpRankInfo();
    });
    void this.requestProgressRankInfo(({ sucess }) => {
      if (!sucess) return;
      this._selfRankInfo ??= this.getselfRankInfo();
      openWindow("rank_list_window");
    });
  }

  async requestProgressRankInfo(callback: (result: { sucess: boolean; error: boolean }) => void) {
    const { Code, RankIndex = 0, RankInfo } = await sendRequest("Get_progress_rank");
    this._selfRankInfo = null;
    if (Code === 0) {
      const snapshots = Object.values(toSnapshot(RankInfo ?? {})) as Snapshot[];
      this._selfIdx = RankIndex;
      this._rankInfo = snapshots
        .map((snapshot, index) => this.getCellData(index, snapshot))
        .sort((a, b) => b.Progress - a.Progress);
      this._selfRankInfo = this._rankInfo.find(({ Uid }) => Uid === getPlayerRecord().PlayerUid) ?? null;
    }
    callback({ sucess: Code === 0, error: false });
  }

  getCellData(_index: number, snapshot: Snapshot): ProgressEntry {
    const info = new GameEntity.ProgressRankInfo();
    info.MsgReadFromBuffer(snapshot);
    const { Uid, Progress, UpdateTime, FightProp, ImageUrl, Name, BlopId, GloopImage } = info;
    const { UsingAvatar, UsingTitle, UsingFashion, UsingWing, UsingMount, UsingSeniorWing } = info;
    return {
      Uid,
      Progress,
      UpdateTime,
      FightProp,
      ImageUrl,
      Name,
      BlopId,
      GloopImage,
      UsingAvatar,
      UsingTitle,
      UsingFashion,
      WingGroupId: UsingWing,
      MountId: UsingMount,
      SeniorWingId: UsingSeniorWing,
    };
  }

  getTopPlayer() {
    return this._rankInfo.slice(0, PODIUM_SIZE);
  }

  getNormalPlayerList() {
    return this._rankInfo.slice(PODIUM_SIZE);
  }

  getTopGuild() {
    return this._rankFpInfo.slice(0, PODIUM_SIZE);
  }

  getNormalGuildList() {
    return this._rankFpInfo.slice(PODIUM_SIZE);
  }

  /** Requests the ranking of guilds. `callback` is only called after a successful response. */
  async requestGuildFpRankInfo(callback: () => void) {
    this._rankFpInfo = [];
    this._selfRankFpInfo = null;
    const { Code, RankIndex = 0, RankInfo } = await sendRequest("Get_guild_fp_rank");
    if (Code !== 0) return;
    const guilds = new GameObjectMap<GuildFpRankInfo>(GameEntity.GuildFpRankInfo);
    guilds.MsgReadFromBuffer(RankInfo ?? {});
    this._selfGuildIdx = RankIndex;
    this._rankFpInfo = guilds.values();
    this._selfRankFpInfo = this._rankFpInfo[RankIndex - 1] ?? null;
    callback();
  }

  async openOtherGuild(guildId: number) {
    const { Code, Data } = await sendRequest("GuildMainInfoOther", { GuildId: guildId });
    if (Code !== 0) return;
    const guild = decodeGuild(Data);
    // Ignore the response to another request, because responses are matched only by message name.
    if (guild.GuildId !== guildId) return;
    this._gameGuildInfo = guild;
    openWindow("guild_rank_details_window", guild);
  }

  /** Creates the player's entry, for a list that doesn't contain it. */
  getselfRankInfo(): ProgressEntry {
    const { PlayerUid, CurProgress, StringPropMgr, DecorateManager } = getPlayerRecord();
    const gloop = GameDataRole.getBattleRole();
    return {
      Uid: PlayerUid,
      Progress: CurProgress,
      UpdateTime: 0,
      FightProp: 0,
      ImageUrl: StringPropMgr.image_url,
      Name: core.UserInfo.userName,
      BlopId: gloop?.ID ?? 0,
      GloopImage: StringPropMgr.gloop_image,
      UsingAvatar: DecorateManager.UsingAvatar,
      UsingTitle: DecorateManager.UsingTitle,
      UsingFashion: gloop?.FashionId,
      WingGroupId: 0,
      MountId: 0,
    };
  }

  /** Creates the entry of the player's guild, for a list that doesn't contain it. */
  async initSelfFpRankInfo() {
    if (!this.isSelfHaveGuild) return;
    const { Code, Data } = await sendRequest("GuildMainInfo");
    if (Code !== 0) return;
    const { GuildId, GuildName, GuildIcon, GuildLevel, PresidentRoleId, Members } = decodeGuild(Data);
    this._selfRankFpInfo = {
      GuildId,
      GuildName,
      GuildIcon,
      GuildLevel,
      PresidentRoleId,
      GuildFp: Members.values().reduce((sum, { Fp }) => sum + Fp, 0),
      PresidentName: "",
      PresidentBlopId: 0,
      PresidentUsingTitle: 0,
      PresidentFashionId: 0,
      PresidentWingId: 0,
      PresidentMountId: 0,
    };
  }
}

function decodeGuild(snapshot?: Snapshot) {
  const guild = new GameEntity.GameGuild();
  guild.MsgReadFromBuffer(snapshot);
  return guild;
}

export const GameDataRankList = new GameDataRankListClass();

bus.setModule("gamedata_rank_list", GameDataRankList);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_rank_list: GameDataRankListClass;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends RankingSwitches {}
}
