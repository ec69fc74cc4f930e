import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { showLock } from "#scripts/global/widgets/show_lock";
import { getTimeRange, isInNewHandTime, SpecialKind, type SpecialRow, specialOffers } from "./special_offers";

const BANNER_PATH = "images/hall/shop/special/banner_";
/** The pool for new players: the ID of its row in `HeroDrawData`, and the number of its banner. */
const NEW_PLAYER_POOL = { id: 9999, banner: 999 };

const figuresByKind: Record<number, [path: string, animation?: string] | undefined> = {
  [SpecialKind.artifactForge]: ["animation/banner_shenqichouka/banner_shenqichouka"],
  [SpecialKind.drawRole]: ["animation/banner_hero_ani/banner_juesechouka_0228"],
  [SpecialKind.drawRoleForever]: ["animation/juesezhaomu_ani/jusezhaomu_banner", "stand2"],
  [SpecialKind.drawWing]: ["animation/wing/banner_draw_ani/ui_zhaohuan_chibang_banner"],
};

/** Labels that are shown on the tag for discounts. */
const DISCOUNT_LABELS = ["i18n_302", "i18n_979", "i18n_980", "i18n_457"];
/** Label that is shown on the tag for new offers. All other labels are shown on the tag for popular ones. */
const NEWEST_TEXT = "i18n_981";

const OPEN_TEXT = "i18n_299";
const CLOSED_TEXT = "i18n_976";

/** A kind of draw, such as for gloops or rings, with its banner and its texts. */
@component("shop_special_item")
export class ShopSpecialItem extends CommonTableCell {
  @ncg("banner:spr") banner: Sprite;
  @ncg({ path: "figure", type: "Skeleton" }) figure: Skeleton;
  @ncg("title:lab") title: Label;
  @ncg("content:lab") content: Label;
  @ncg("popular") popular: Node;
  @ncg("discount") discount: Node;
  @ncg("latest") latestMark: Node;
  @ncg("time.time:lab") timeLabel: Label;
  @ncg({ path: "enter:but", type: "Button" }) enterButton: Button;
  @ncg("enter:but.face.label:lab") enterLabel: Label;
  @ncg("enter:but.redpoint") badge: Node;
  private row: SpecialRow | undefined = undefined;
  private canEnter = false;

  override onLoad() {
    super.onLoad();
    const { ARTIFACT_FORGE_FREE, DRAW_ROLE_FREE, DRAW_WING_FREE, PRIVILEGE_UPDATE } = GameEventType;
    for (const event of [ARTIFACT_FORGE_FREE, DRAW_ROLE_FREE, DRAW_WING_FREE, PRIVILEGE_UPDATE])
      Notifier.listen(event, this.updateBadge, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    this.schedule(this.updateTime, 1);
  }

  override updateView(_index: number, row: SpecialRow) {
    this.row = row;
    const isForNewcomers = row.ID === SpecialKind.drawRole && isInNewHandTime();
    this.showTexts(row, isForNewcomers);
    this.showBanner(row, isForNewcomers);
    this.updateLock();
    this.updateTime();
    this.updateBadge();
  }

  @ccg("enter:but")
  onClickEnter() {
    const { row } = this;
    if (!row) return;
    if (!this.canEnter) GF.showTip("i18n_982");
    else specialOffers[row.ID]?.enter(row, (callback, seconds) => this.scheduleOnce(callback, seconds));
  }

  private showTexts({ bannertitle, desc, label }: SpecialRow, isForNewcomers: boolean) {
    const pool = isForNewcomers ? ConfigLoad.HeroDrawData.getOne(NEW_PLAYER_POOL.id) : undefined;
    this.title.text = pool?.title ?? bannertitle;
    this.content.text = pool?.subtitle ?? desc;
    const shownTag = DISCOUNT_LABELS.includes(label)
      ? this.discount
      : label === NEWEST_TEXT
        ? this.latestMark
        : this.popular;
    for (const tag of [this.popular, this.discount, this.latestMark]) tag.active = tag === shownTag;
    const text = shownTag.find("text")?.getComponent("Label") as Label | undefined;
    if (text) text.text = label;
  }

  private showBanner({ ID }: SpecialRow, isForNewcomers: boolean) {
    GF.setTexture(this.banner, `${BANNER_PATH}${isForNewcomers ? NEW_PLAYER_POOL.banner : ID}`);
    const [path, animation] =
      (ID !== SpecialKind.drawRole || isForNewcomers ? figuresByKind[ID] : undefined) ?? [];
    this.figure.node.active = path !== undefined;
    GF.setSpine(this.figure, path, (error) => {
      if (!error) this.figure.play(animation ?? this.figure.animations[0], { loop: true });
    });
  }

  private updateLock() {
    if (!this.row) return;
    const isUnlocked = specialOffers[this.row.ID]?.isUnlocked() ?? false;
    showLock(this.enterButton.node, !isUnlocked);
    // Gray the button without disabling it, because a tap still tells the player what is missing.
    GF.setSpriteGray(this.enterButton.node.getComponent("Sprite") as Sprite, !isUnlocked);
  }

  private updateBadge() {
    if (this.row) this.badge.active = specialOffers[this.row.ID]?.isRed() ?? false;
  }

  private updateTime() {
    const { row } = this;
    if (!row) return;
    const [text, canEnter] = row.islimit ? getTimeLimit(row) : ["i18n_986", true];
    this.canEnter = canEnter;
    this.timeLabel.text = text;
    this.enterLabel.text = canEnter ? OPEN_TEXT : CLOSED_TEXT;
  }
}

/** Text with the time until a limited offer begins or ends, and whether it is open. */
function getTimeLimit(row: SpecialRow): [text: string, isOpen: boolean] {
  const [begin, end] = getTimeRange(row).map((date) => ServerTime.getTimeStampByDate(date));
  const now = ServerTime.getServerTime();
  if (now < begin) return [TimeUtils.getFormatTime5(begin - now), false];
  return now < end ? [TimeUtils.getFormatTime5(end - now), true] : ["i18n_1172", false];
}
