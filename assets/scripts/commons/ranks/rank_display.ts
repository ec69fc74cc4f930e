import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { I18N } from "#scripts/client_core/texts/i18n";
import { I18N_LANGUAGE } from "#scripts/client_core/texts/i18n_const";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { socialScene } from "#scripts/game_data/gamedata_social";
import type { ProgressEntry } from "./gamedata_rank_list";
import { showPlayerAvatar } from "./player_avatar";

/**
 * Maximum length of a guild's name in the ranking, in characters. Chinese characters are wider than English
 * letters.
 */
const MAX_GUILD_NAME_LENGTH = { english: 10, other: 5 };
/** Name of a difficulty, such as "Normal", in its color. */
const COLORED_TEXT = /^<color=(#[0-9a-f]{6})>(.*)<\/color>$/i;

export const isOwnEntry = ({ Uid }: ProgressEntry) => Uid === GameDataPlayer.getGamePlayer().PlayerUid;

/**
 * Returns the name and the color of the difficulty that a player has reached, and the level, such as "2-6".
 */
export function describeProgress(progress: number) {
  const { Title = "", HighLevel, LowLevel } = ConfigLoad.FieldStateData.getDataById(progress) ?? {};
  const text = Title && I18N.getCfgString(Title);
  const [, color, title = text] = COLORED_TEXT.exec(text) ?? [];
  return { color, title, levels: HighLevel === undefined ? "" : `${HighLevel}-${LowLevel}` };
}

export const getMaxGuildNameLength = () =>
  I18N.lang === I18N_LANGUAGE.EN ? MAX_GUILD_NAME_LENGTH.english : MAX_GUILD_NAME_LENGTH.other;

/** Shows the player's avatar. A tap on it opens the player's card. */
export const showEntryAvatar = (parent: Node, entry: ProgressEntry, scale: number) =>
  showPlayerAvatar(parent, { ...entry, playerId: entry.Uid, scene: socialScene.progressRank }, scale);

export function setText(label: Label, text: string, color = "#ffffff") {
  label.text = text;
  label.color = color;
}
