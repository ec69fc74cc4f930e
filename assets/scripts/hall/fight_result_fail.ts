import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { getFrame } from "#engine/sprite_frame";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { closeAllWindows } from "#scripts/global/windows/open_window";

interface Advice {
  icon: string;
  text: string;
  lock?: string;
  /** Opens the screen where the player can follow the advice. Undefined if the player is already there. */
  go?: () => void;
}

const jumpToPersonalPage = (pages: number) => () => Jump.to(JumpTarget.PersonalView, { pages });

/** Ways to become stronger, the newest first because the player already knows the older ones. */
const suggestions: readonly Advice[] = [
  {
    icon: "images/icon/pets",
    text: "i18n_31340006",
    lock: SystemTargetType.PARTNER_ICON,
    go: jumpToPersonalPage(2),
  },
  {
    icon: "images/icon/skills",
    text: "i18n_31340005",
    lock: SystemTargetType.SKILL_TAB,
    go: jumpToPersonalPage(1),
  },
  {
    icon: "images/icon/summon",
    text: "i18n_31340004",
    lock: SystemTargetType.SHOP_ICON,
    go: () => Jump.to(JumpTarget.ShopDraw),
  },
  { icon: "images/icon/gloops", text: "i18n_31340003", go: jumpToPersonalPage(0) },
  { icon: "images/hall/upgrade/attack", text: "i18n_31340002" },
];

/**
 * Advice on how to become stronger. Can open after a lost boss fight of the main line, and from the result of
 * a lost fight in the Heavenly Palace.
 */
@component("fight_result_fail")
export class FightResultFail extends BaseWindow {
  static readonly resPath = "prefab/hall/fight_result_fail";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ list: "window.items.item[1-4]", type: "Node" }) items: Node[];
  private offeredAdvice: Advice[] = [];

  override onShow() {
    this.offeredAdvice = suggestions
      .filter(({ lock }) => !lock || SystemLock.isUnlock(lock))
      .slice(0, this.items.length);
    this.items.forEach((item, index) => {
      const advice = this.offeredAdvice[index];
      item.active = advice !== undefined;
      if (!advice) return;
      const icon = item.find("icon")?.getComponent<Sprite>("Sprite");
      const text = item.find("text:lab")?.getComponent<Label>("Label");
      if (icon) icon.frame = getFrame(advice.icon);
      if (text) text.text = advice.text;
    });
  }

  @ccg(
    [0, 1, 2, 3].map((index) => ({ node: `window.items.item${index + 1}.go:but`, customEventData: index })),
  )
  onClickGo(_touch: unknown, index: number) {
    // Close everything first: after a defeat in the Heavenly Palace, the list of its floors is still open.
    closeAllWindows();
    this.offeredAdvice[index]?.go?.();
  }

  @ccg(["window.btn", "window.btn_close"])
  onClickClose() {
    this.close();
  }
}
