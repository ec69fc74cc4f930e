import { escapeMarkup } from "#engine/widgets/rich_markup";
import { I18N } from "#scripts/client_core/texts/i18n";
import { fillPlaces } from "#scripts/client_core/texts/i18n_text";
import { NAMELESS } from "#scripts/global/widgets/write_name";
import { careWords } from "./care_words";
import type { CropLog } from "./farm_events";
import { GameDataFarm } from "./gamedata_farm";

/** `LogType`, as the owner of the diary reads it. */
export enum FarmLogType {
  Planted = 1,
  Harvested = 2,
  CaredAbroad = 3,
  CaredByOther = 4,
  Stole = 5,
  WasRobbed = 6,
  Neglected = 7,
  DrivenAway = 8,
  Ripe = 9,
  NeedsCare = 10,
  ThiefDriven = 11,
  DroveThief = 12,
}

const [GREEN, RED] = ["#39e005", "#f72025"];
const colored = (text: string, color: string) => `<color=${color}>${text}</color>`;
/** Names show as they were typed. */
const nick = (name: string) => (name ? escapeMarkup(name) : I18N.getCfgString(NAMELESS));

/** The sentence that tells of a log, as rich text; nothing for a kind that is not known. */
export function farmLogText(log: CropLog): string | undefined {
  const owner = nick(log.FarmMasterNick);
  const actor = nick(log.OperatePlayerNick);
  const thief = colored(nick(log.StealNick), RED);
  const crop = I18N.getCfgString(GameDataFarm.getCropInfo(log.CropId)?.name ?? "");
  const { type = 0, rRewardsDown = 0 } = GameDataFarm.getEventInfo(log.EventId) ?? {};
  const care = I18N.getCfgString(careWords(type).title);
  const say = (key: string, ...values: string[]) => fillPlaces(I18N.getCfgString(key), values);
  const neglected =
    type === 1 ? say("i18n_13610", crop) : say("i18n_13482", crop, colored(`-${rRewardsDown}%`, RED));
  const sentences: Record<FarmLogType, string> = {
    [FarmLogType.Planted]: say("i18n_13414", crop),
    [FarmLogType.Harvested]: say("i18n_13416", crop),
    [FarmLogType.Ripe]: say("i18n_13415", crop),
    [FarmLogType.NeedsCare]: say("i18n_13418", crop, care),
    [FarmLogType.CaredAbroad]: say("i18n_13420", owner, crop, care),
    [FarmLogType.CaredByOther]: say("i18n_13422", colored(actor, GREEN), crop, care),
    [FarmLogType.Stole]: `${say("i18n_13423", owner)} ${crop}`,
    [FarmLogType.WasRobbed]: `${say("i18n_13424", colored(actor, RED))} ${crop}`,
    [FarmLogType.Neglected]: neglected,
    [FarmLogType.DrivenAway]: say("i18n_13425", actor, crop),
    [FarmLogType.ThiefDriven]: say("i18n_13479", colored(actor, GREEN), crop, thief),
    [FarmLogType.DroveThief]: say("i18n_13480", owner, crop, colored(actor, RED)),
  };
  const sentence: string | undefined = sentences[log.LogType as FarmLogType];
  return sentence && `<outline color=black width=3>${sentence}</outline>`;
}
