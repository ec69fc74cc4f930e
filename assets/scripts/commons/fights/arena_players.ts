import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import type { DressedGloop } from "#scripts/commons/heroes/role_wing_mount_comp";
import { getWornWing } from "#scripts/commons/heroes/worn_wing";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { UNNAMED_TEXT_KEY } from "#scripts/global/widgets/name_text";
import { AppConst } from "#scripts/protocol/app_const";
import type { ArenaEntry } from "./arena_lists";

export const getLeagueIconPath = (level: number) => `images/icon/league_${level || 1}`;

export const isOwnEntry = ({ ID }: ArenaEntry) => ID === GameDataPlayer.getGamePlayer().PlayerUid;

/**
 * Shows a fighter's name. Robots may be named by a text key; names typed by players are shown as they are.
 */
export function showFighterName(label: Label, { ID, Name }: Pick<ArenaEntry, "ID" | "Name">) {
  const isTyped = ID > 0 && Name !== "" && Name !== UNNAMED_TEXT_KEY;
  const name = isTyped ? Name : I18N.getCfgString(Name || UNNAMED_TEXT_KEY);
  label.notI18n$ = true;
  label.text = GF.limitString("number", name, Const.NameLimitLength, "...");
}

/** Shows a fighter's avatar. A tap on it opens the fighter's card. */
export function showFighterAvatar(parent: Node, entry: ArenaEntry, scale = 1) {
  const { Url, Name, GloopImage, UsingAvatar } = entry;
  CommonHead.createHead({
    parent,
    scale,
    url: GloopImage || Url,
    urlFrame: UsingAvatar,
    userInfo: { ...getCardParams(entry), userName: Name, headUrl: Url, click: true },
  });
}

function getCardParams({ ID, Param1 }: ArenaEntry) {
  return { playerId: ID, isRobot: ID < 0, serverId: Number(Param1) || 1, scene: socialScene.pvp };
}

/**
 * Returns the first gloop of a player's team, with its equipment. For another player, this requests their
 * card. If that fails, it returns the gloop in their avatar, or the one that every player starts with.
 */
export async function requestLeader(entry: ArenaEntry): Promise<DressedGloop> {
  if (isOwnEntry(entry)) return getOwnLeader();
  const fallback = { roleId: findAvatarGloop(entry.GloopImage) ?? FIRST_GLOOP_ID };
  const card = await GameDataSocial.getUserInfoById(getCardParams(entry)).catch(() => undefined);
  const lineup = card?.LineupInfo.get(AppConst.ArenaPVPType) ?? card?.LineupInfo.get(AppConst.MainFieldType);
  const leader = card?.GloopInfo.get(lineup?.GloopIds.values().find(Boolean) ?? 0);
  if (!card || !leader) return fallback;
  const { ID, FashionId, WingGroupId, SeniorWingId } = leader;
  return { roleId: ID, fashion: FashionId, mountId: card.MountId, WingGroupId, SeniorWingId };
}

export function getOwnLeader(): DressedGloop {
  const { GloopManager, MountMgr } = GameDataPlayer.getGamePlayer();
  const lineup = GameDataLineup.getLineByType(AppConst.ArenaPVPType);
  const roleId = lineup.find(Boolean) ?? FIRST_GLOOP_ID;
  const { group: WingGroupId, seniorId: SeniorWingId } = getWornWing(roleId);
  const fashion = GloopManager.get(roleId)?.FashionId;
  return { roleId, fashion, mountId: MountMgr.BattleMountId, WingGroupId, SeniorWingId };
}

/** Returns the ID of the gloop that an avatar shows, or undefined if it shows something else. */
function findAvatarGloop(avatar: string) {
  const id = Number(avatar);
  return ConfigLoad.GloopHandBookData.getDataById(id) ? id : undefined;
}
