import { scheduler } from "#engine/scheduler";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { MineConst } from "./mine_const";
import { type ItemAmount, mine_utils } from "./mine_utils";

/** Rewards, by the key of the block that contained them. */
export type CellRewards = Record<string, ItemAmount>;
/** Additional rewards from events, by the key of the block. */
export type EventRewards = Record<string, readonly ItemAmount[]>;

interface QueuedReward {
  type: "normal" | "event";
  reward: Record<number, number>;
}

const EVENT_TITLE_TEXT = "i18n_929";
/** Seconds for which the tutorial and other pop-ups wait while a reward window opens. */
const WINDOW_OPENING_SECONDS = 1;

const isEmpty = ({ reward }: QueuedReward) => Object.keys(reward).length === 0;

/** Shows the reward windows, one after the other. */
export class MineRewardQueue {
  private entries: QueuedReward[] = [];
  isPopRewardWindow = false;

  /** `getShowType` returns how the reward in a block is shown. */
  constructor(private readonly getShowType: (key: number) => number | undefined) {}

  /** Adds the contents of chests, except equipment, which flies to the player instead. */
  addChests(rewards: CellRewards) {
    const isChest = (key: string) => this.getShowType(Number(key)) === MineConst.OreShowType.Box;
    const shownChests = Object.entries(rewards).filter(
      ([key, [itemId]]) => isChest(key) && !mine_utils.isEquipment(itemId),
    );
    this.add(
      "normal",
      shownChests.map(([, reward]) => reward),
    );
  }

  addEvents(rewards: EventRewards) {
    this.add(
      "event",
      Object.values(rewards).flatMap((amounts) => Object.values(amounts)),
    );
  }

  private add(type: QueuedReward["type"], amounts: readonly ItemAmount[]) {
    this.entries.push({ type, reward: mine_utils.makeItemIdNumMap(amounts) ?? {} });
  }

  /** Shows the next window if none is open. Closing it shows the one after it. */
  run() {
    if (this.isPopRewardWindow) return;
    // Hold back the tutorial, which may also have a text about the dig.
    if (!this.entries.every(isEmpty)) holdPopups("result", WINDOW_OPENING_SECONDS);
    scheduler.once(this, this.showNextReward);
  }

  stop() {
    scheduler.unscheduleAll(this);
  }

  private showNextReward = () => {
    const entry = this.entries.shift();
    if (!entry || this.isPopRewardWindow) return;
    if (isEmpty(entry)) return this.run();
    this.isPopRewardWindow = true;
    openWindow("mine_reward_window", {
      rewards: entry.reward,
      title: entry.type === "event" ? EVENT_TITLE_TEXT : "",
      closeCallback: () => {
        this.isPopRewardWindow = false;
        this.run();
      },
    });
  };
}
