import { CropEventType } from "#scripts/game_data/rules/farm_rules";

/** Texts, images and the helper's animation for a kind of care, by `CropEventType`. */
export const getCareTexts = (type: number) =>
  type === CropEventType.Water
    ? {
        title: "i18n_13398",
        wanted: "i18n_31830011",
        missed: "i18n_31830013",
        inProgress: "i18n_13646",
        picture: "images/icon/water",
        mark: "images/farm/drop",
        animation: "jiaoshui",
      }
    : {
        title: "i18n_13397",
        wanted: "i18n_31830012",
        missed: "i18n_31830014",
        inProgress: "i18n_13647",
        picture: "images/farm/pest",
        mark: "images/farm/pest",
        animation: "dayao",
      };
