import type { Node } from "#engine/node";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import type { AnimOptions } from "#scripts/client_core/screens/anim_builtin";
import { AnimLib } from "#scripts/client_core/screens/anim_utils";
import { ConfigObject } from "#scripts/client_core/settings/config_object";
import { providers } from "#scripts/global/definitions/providers";
import { tableViewAnimations } from "./table_view_animations";

/** How the cells of a list appear when it is first shown. */
export enum FadeType {
  none = 0,
  scale = 1,
  opacity = 2,
  bottom = 3,
  top = 4,
  right = 5,
  left = 6,
  /** Cells slide in alternately from both sides. */
  cross = 7,
}

/** Screens whose list cells slide in from below. */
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

/**
 * Screens by animation, or an animation by screen. `force` applies to all screens. `default` applies to
 * screens without an entry whose lists request no animation.
 */
type EntranceConfig = Record<string, string | string[] | undefined>;

/** Chooses how list cells appear. The operators can switch this on, for players with enough progress. */
class TableViewAnimLibClass extends ConfigObject {
  $active = false;
  $maxProgress = 220101015;
  $config: EntranceConfig = { tableViewBottom };
  /** Animation of each `FadeType`, by its number. */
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
  /** Animation that a tester has chosen to replace all others. */
  private forcedKey: string | undefined = undefined;

  constructor() {
    super();
    const { $active, $maxProgress, $config } = this;
    this.initConfig({ TableViewAnimLib: { active: $active, maxProgress: $maxProgress, config: $config } });
    Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, this.onBooted, this, true);
  }

  isOpen() {
    const progress = this.$active && providers.getRecord().MaxProgress;
    // False before the login, because the player's progress isn't known yet.
    if (!progress) return false;
    if (progress < this.$maxProgress) this.$active = false;
    return this.$active;
  }

  /** Returns the animation for a screen whose list requests `key`. */
  getActionId(owner: string | undefined, key: string): string {
    if (!this.isOpen() || typeof owner !== "string") return key;
    const { force, default: defaultKey } = this.$config;
    if (force) return String(force);
    return this.getConfigId(owner) ?? (key !== "none" ? key : String(defaultKey ?? "none"));
  }

  getConfigId(owner: string) {
    const ownerConfig = this.$config[owner];
    if (typeof ownerConfig === "string") return ownerConfig;
    return this.fadeTypeKeys.find((key) => {
      const screens = this.$config[key];
      return Array.isArray(screens) && screens.includes(owner);
    });
  }

  action(key: string, node: Node, { delay, duration }: AnimOptions = {}) {
    if (!this.isOpen()) return;
    AnimLib.action((DEBUG_MODEL && this.forcedKey) || key, node, { delay, duration });
  }

  /** Stops the animation. By default, the node gets its final state. */
  stop(node: Node, finishAtOnce = true) {
    if (this.isOpen()) AnimLib.stop(node, finishAtOnce);
  }

  private onBooted() {
    AnimLib.addAnimFunc(tableViewAnimations);
    if ($platform === PlatformEnum.WebTest) this.$config.default = "tableViewBottom";
    regDebugList(
      [
        {
          title: () => `tableview强制动画:${this.forcedKey ?? "未开启"}`,
          callfunc: () => this.forceNextAnimation(),
        },
        {
          title: "取消tableview强制动画",
          callfunc: () => {
            this.forcedKey = undefined;
          },
        },
      ],
      "UI",
    );
  }

  private forceNextAnimation() {
    const next = this.fadeTypeKeys.indexOf(this.forcedKey ?? this.fadeTypeKeys[0]) + 1;
    this.forcedKey = this.fadeTypeKeys[next % this.fadeTypeKeys.length];
  }
}

export const TableViewAnimLib = new TableViewAnimLibClass();
