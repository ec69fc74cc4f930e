import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card } from "#kit/panels";
import { claimButton, PAGE_SIZE, rewardRow } from "./parts";

/** A reward with a condition, a button to meet it, and one to claim the reward. */
export const giftCell = () =>
  card(
    "daily_discount_cell",
    { width: PAGE_SIZE.width, height: 156, components: [part("daily_discount_cell")] },
    [
      label("title:lab", "", "strong", { left: 24, y: 22, width: 152, height: 60 }),
      label("note:lab", "", "gain", { left: 24, y: -30, width: 152, height: 32 }),
      ...rewardRow({ left: 182, width: 314, height: 112 }),
      button("go:but", "yellow", "$0.99", { right: 18, width: 168, height: 80, pays: true }),
      claimButton("claim:but", "green", { right: 18, width: 168, height: 80 }),
      node("done", { right: 18, width: 168, height: 80 }, [
        sprite("check", "images/kit/check", { width: 60, height: 60 }),
      ]),
    ],
  );
