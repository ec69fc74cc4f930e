import type { Node } from "#engine/node";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import type { AnimOptions } from "#scripts/client_core/screens/anim_builtin";
import { AnimLib } from "#scripts/client_core/screens/anim_utils";
import { ConfigObject } from "#scripts/client_core/settings/config_object";
import { answers } from "#scripts/global/facts/answers";
import { tableViewAnimations } from "./table_view_animations";

/** How the cells of a list come in when it is first shown. */
export enum FadeType {
  none = 0,
  scale = 1,
  opacity = 2,
  bottom = 3,
  top = 4,
  right = 5,
  left = 6,
  /** From both sides in turn. */
  cross = 7,
}

/** Screens whose lists rise from below. */
const tableViewBottom = [
  "idle_reward_window",
  "idle_extra_reward_window",
  "personal_role_view",
  "personal_equip_window",
  "personal_skill_view",
  "personal_contract_view",
  "partner_view",
  "dungeon_view",
  "draw_view",
  "shop_token_coin_view",
  "shop_day_view",
  "shop_special_view",
  "daily_task_view",
  "handbook_skill",
  "handbook_equip",
  "handbook_partner",
  "banner_list_window",
  "run_championship_rank_window",
  "mining_rank_view",
  "seven_welfare_window",
  "daily_discount_view",
  "cumulative_recharge_view",
  "linkage_card_page_task_view",
  "linkage_card_page_list_view",
  "battlepass_reward_page",
  "battlepass_task_page",
  "rank_list_window",
  "card_show_window",
  "personal_role_window",
];

/** Lists of screens by animation, or animations by screen. `force` stands for all, `default` for the others. */
type EntranceConfig = Record<string, string | string[] | undefined>;

/** Chooses how the cells of lists enter. The operators switch that on, for players who are far enough. */
class TableViewAnimLibClass extends ConfigObject {
  $active = false;
  $maxProgress = 220101015;
  $config: EntranceConfig = { tableViewBottom };
  /** The animations by the number of their `FadeType`. */
  readonly fadeTypeKeys = [
    "none",
    "tableViewScale",
    "tableViewOpacity",
    "tableViewBottom",
    "tableViewTop",
    "tableViewRight",
    "tableViewLeft",
    "tableViewCross",
  ];
  /** For testers: played in place of all others. */
  private forced: string | undefined = undefined;

  constructor() {
    super();
    const { $active: active, $maxProgress: maxProgress, $config: config } = this;
    this.initConfig({ TableViewAnimLib: { active, maxProgress, config } });
    Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, this.onBooted, this, true);
  }

  isOpen() {
    const progress = this.$active && answers.record().MaxProgress;
    // Before the login nobody knows how far the player is.
    if (!progress) return false;
    if (progress < this.$maxProgress) this.$active = false;
    return this.$active;
  }

  /** The animation for a screen whose list asks for `key`. */
  getActionId(owner: string | undefined, key: string): string {
    if (!this.isOpen() || typeof owner !== "string") return key;
    const { force, default: usual } = this.$config;
    if (force) return String(force);
    return this.getConfigId(owner) ?? (key !== "none" ? key : String(usual ?? "none"));
  }

  getConfigId(owner: string) {
    const own = this.$config[owner];
    if (typeof own === "string") return own;
    return this.fadeTypeKeys.find((key) => {
      const screens = this.$config[key];
      return Array.isArray(screens) && screens.includes(owner);
    });
  }

  action(key: string, node: Node, { delay, duration }: AnimOptions = {}) {
    if (!this.isOpen()) return;
    AnimLib.action((DEBUG_MODEL && this.forced) || key, node, { delay, duration });
  }

  /** Leaves the node on its way, or puts it where it was going. */
  stop(node: Node, finishAtOnce = true) {
    if (this.isOpen()) AnimLib.stop(node, finishAtOnce);
  }

  private onBooted() {
    AnimLib.addAnimFunc(tableViewAnimations);
    if ($platform === PlatformEnum.WebTest) this.$config.default = "tableViewBottom";
    regDebugList(
      [
        { title: () => `tableview强制动画:${this.forced ?? "未开启"}`, callfunc: () => this.forceNext() },
        {
          title: "取消tableview强制动画",
          callfunc: () => {
            this.forced = undefined;
          },
        },
      ],
      "UI",
    );
  }

  private forceNext() {
    const next = this.fadeTypeKeys.indexOf(this.forced ?? this.fadeTypeKeys[0]) + 1;
    this.forced = this.fadeTypeKeys[next % this.fadeTypeKeys.length];
  }
}

export const TableViewAnimLib = new TableViewAnimLibClass();
