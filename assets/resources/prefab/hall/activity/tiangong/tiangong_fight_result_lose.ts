/*
 * Builds the result of a lost fight on the frame that the win window exports. Between the frame's
 * floor label and its tickets, it puts a board with two feature buttons, for a replay and for
 * training, and below them the buttons to confirm or retry.
 */
import { label } from "#kit/build";
import { featureButton } from "#kit/feature_buttons";
import { inner } from "#kit/panels";
import { againButton, confirmButton, journeyResult } from "./tiangong_fight_result_win";

/**
 * Shared, so that the two buttons differ only in name, look and side (x -136 and 136).
 */
const buttonOptions = { top: 190, scale: 1.3, labelWidth: 190 };

export default () =>
  journeyResult(
    "tiangong_fight_result_lose",
    { title: "i18n_31340001", ribbon: "purple", height: 540, animation: "dizzy" },
    [
      label("text", "i18n_12386", "text", { top: 104, width: 540, height: 36 }),
      inner("board", { top: 152, width: 560, height: 150, tone: "peach" }),
      featureButton("playback", "images/icon/replay", "i18n_31480001", {
        ...buttonOptions,
        x: -136,
        color: "blue",
      }),
      featureButton("train", "images/icon/promote", "i18n_31480002", {
        ...buttonOptions,
        x: 136,
        color: "orange",
      }),
      confirmButton,
      againButton("retry:but", "i18n_691"),
    ],
  );
