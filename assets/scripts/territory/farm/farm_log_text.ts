import { escapeMarkup } from "#engine/widgets/rich_markup";
import { I18N } from "#scripts/client_core/texts/i18n";
import { fillPlaceholders } from "#scripts/client_core/texts/i18n_text";
import { FarmLog } from "#scripts/game_data/rules/farm_rules";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { careTexts } from "./care_words";
import type { CropLog } from "./farm_events";
import { GameDataFarm } from "./gamedata_farm";

const GREEN = "#39e005";
const RED = "#f72025";
const colored = (text: string, color: string) => `<color=${color}>${text}</color>`;
/** A player's name as it was typed, neither translated nor read as markup. */
const nick = (name: string) => escapeMarkup(getNameForSentence(name));

/** Rich text that describes a log entry; undefined for an unknown type. */
export function farmLogText(log: CropLog): string | undefined {
  const owner = nick(log.FarmMasterNick);
  const actor = nick(log.OperatePlayerNick);
  const thief = colored(nick(log.StealNick), RED);
  const crop = I18N.getCfgString(GameDataFarm.getCropInfo(log.CropId)?.name ?? "");
  const { type = 0, rRewardsDown = 0 } = GameDataFarm.getEventInfo(log.EventId) ?? {};
  const care = I18N.getCfgString(careTexts(type).title);
  const say = (key: string, ...values: string[]) => fillPlaceholders(I18N.getCfgString(key), values);
  const neglected =
    type === 1 ? say("i18n_13610", crop) : say("i18n_13482", crop, colored(`-${rRewardsDown}%`, RED));
  const sentences: Partial<Record<number, string>> = {
    [FarmLog.Planted]: say("i18n_13414", crop),
    [FarmLog.Harvested]: say("i18n_13416", crop),
    [FarmLog.Ripe]: say("i18n_13415", crop),
    [FarmLog.NeedsCare]: say("i18n_13418", crop, care),
    [FarmLog.CaredForOther]: say("i18n_13420", owner, crop, care),
    [FarmLog.CaredByOther]: say("i18n_13422", colored(actor, GREEN), crop, care),
    [FarmLog.Stole]: `${say("i18n_13423", owner)} ${crop}`,
    [FarmLog.WasRobbed]: `${say("i18n_13424", colored(actor, RED))} ${crop}`,
    [FarmLog.Neglected]: neglected,
    [FarmLog.DrivenAway]: say("i18n_13425", actor, crop),
    [FarmLog.ThiefDrivenByOther]: say("i18n_13479", colored(actor, GREEN), crop, thief),
    [FarmLog.DroveThief]: say("i18n_13480", owner, crop, colored(actor, RED)),
  };
  const sentence = sentences[log.LogType as FarmLog];
  return sentence && `<outline color=black width=3>${sentence}</outline>`;
}
