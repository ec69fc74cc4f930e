export {
  BBQ_state,
  DomainDataUpdateType,
  DomainReportType,
  TerritorySubFuncType,
} from "#scripts/game_data/rules/territory_rules";

/** The names of the three sizes, by type, and what is left of a barbecue that was taken away, by state. */
export const BBQ_state_txt = ["", "i18n_995", "i18n_996", "i18n_448", "", "i18n_11855"];

/** `fightType`: what a fight of the territory is about. */
export const TerritoryFight = { Revolt: 0, BBQ: 1, Conquest: 2, Farm: 3 } as const;

export const OTHER_WINDOW = "territory_other_window";
