import { escapeMarkup } from "#engine/widgets/rich_markup";
import { I18N } from "#scripts/client_core/texts/i18n";
import { fillPlaceholders } from "#scripts/client_core/texts/i18n_text";
import { FarmLog } from "#scripts/game_data/rules/farm_rules";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { getCareTexts } from "./care_texts";
import type { CropLog } from "./farm_events";
import { GameDataFarm } from "./gamedata_farm";

const GREEN = "#39e005";
const RED = "#f72025";
const colorText = (text: string, color: string) => `<color=${color}>${text}</color>`;
/** A player's name as it was typed, neither translated nor read as markup. */
const formatName = (name: string) => escapeMarkup(getNameForSentence(name));

/** Rich text that describes a log entry; undefined for an unknown type. */
export function getFarmLogText(log: CropLog): string | undefined {
  const owner = formatName(log.FarmMasterNick);
  const actor = formatName(log.OperatePlayerNick);
  const thief = colorText(formatName(log.StealNick), RED);
  const crop = I18N.getCfgString(GameDataFarm.getCropInfo(log.CropId)?.name ?? "");
  const { type = 0, rRewardsDown = 0 } = GameDataFarm.getEventInfo(log.EventId) ?? {};
  const care = I18N.getCfgString(getCareTexts(type).title);
  const fillText = (key: string, ...values: string[]) => fillPlaceholders(I18N.getCfgString(key), values);
  const neglected =
    type === 1
      ? fillText("i18n_13610", crop)
      : fillText("i18n_13482", crop, colorText(`-${rRewardsDown}%`, RED));
  const sentences: Partial<Record<number, string>> = {
    [FarmLog.Planted]: fillText("i18n_13414", crop),
    [FarmLog.Harvested]: fillText("i18n_13416", crop),
    [FarmLog.Ripe]: fillText("i18n_13415", crop),
    [FarmLog.NeedsCare]: fillText("i18n_13418", crop, care),
    [FarmLog.CaredForOther]: fillText("i18n_13420", owner, crop, care),
    [FarmLog.CaredByOther]: fillText("i18n_13422", colorText(actor, GREEN), crop, care),
    [FarmLog.Stole]: `${fillText("i18n_13423", owner)} ${crop}`,
    [FarmLog.WasRobbed]: `${fillText("i18n_13424", colorText(actor, RED))} ${crop}`,
    [FarmLog.Neglected]: neglected,
    [FarmLog.DrivenAway]: fillText("i18n_13425", actor, crop),
    [FarmLog.ThiefDrivenByOther]: fillText("i18n_13479", colorText(actor, GREEN), crop, thief),
    [FarmLog.DroveThief]: fillText("i18n_13480", owner, crop, colorText(actor, RED)),
  };
  const sentence = sentences[log.LogType as FarmLog];
  return sentence && `<outline color=black width=3>${sentence}</outline>`;
}
