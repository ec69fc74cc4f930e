import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import { getShownTitle, showTitle } from "#scripts/commons/ranks/player_title";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { socialScene } from "#scripts/game_data/gamedata_social";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";

const MAX_NAME_LENGTH = 16;
const UNKNOWN_REGION_TEXT = "i18n_777";
const DEPTH_UNIT = "i18n_993";

/** Header of a player's card: avatar, name, VIP level, guild and server. */
@component("social_personal_topInfo_view")
export class SocialPersonalTopInfoView extends BaseComponent {
  @ncg("head") head: Node;
  @ncg({ path: "vip_di", type: "Sprite" }) vip: Sprite;
  @ncg("vip_di.level:lab") vipLevelLabel: Label;
  @ncg("nameTitle.name:lab") nameLabel: Label;
  @ncg({ path: "nameTitle.title", type: "Sprite" }) title: Sprite;
  @ncg("attrs.area") area: Node;
  @ncg("attrs.area.layout.area:lab") areaLabel: Label;
  @ncg("attrs.server.layout.server:lab") serverLabel: Label;
  @ncg("attrs.mine.layout.mine:lab") mineDepthLabel: Label;
  @ncg("attrs.fp.layout.fp:lab") powerLabel: Label;
  @ncg({ path: "guild.guildIcon.icon", type: "Sprite" }) guildIcon: Sprite;
  @ncg("guild.guild:lab") guildLabel: Label;
  private data: DisplayCardInfo | undefined = undefined;

  initData(card: DisplayCardInfo, _scene?: socialScene) {
    this.data = card;
    this.updateView();
  }

  updateView() {
    const { data } = this;
    if (!data) return;
    const { PlayerUid: playerId, GuildName, ServerId, Fp, MineDepth } = data;
    setNameText(this.nameLabel, data.Name, MAX_NAME_LENGTH);
    this.title.node.active = showTitle(this.title, getShownTitle({ playerId, title: data.UsingTitle }));
    this.showVip(data.Vip ?? 0);
    if (GuildName) setNameText(this.guildLabel, GuildName);
    else this.guildLabel.text = "";
    GF.setSpriteFrame(this.guildIcon, undefined);
    if (GuildName) GF.setTexture(this.guildIcon, getGuildIconPath(data.GuildIcon));
    this.area.active = Boolean(SystemInfo.areaOpen);
    this.areaLabel.text = ConfigLoad.ProvinceConfigData.getOne(data.RegionId)?.name ?? UNKNOWN_REGION_TEXT;
    this.serverLabel.text = `i18n_956(${ServerId})`;
    this.powerLabel.text = Util.formatNumber(Fp || 0);
    this.mineDepthLabel.text = `${MineDepth || 0} ${DEPTH_UNIT}`;
    CommonHead.createHead({
      parent: this.head,
      url: data.GloopImage || data.ImageUrl,
      urlFrame: data.UsingAvatar,
      userInfo: { playerId, scene: 0 },
    });
  }

  clear() {
    this.data = undefined;
    const { nameLabel, powerLabel, serverLabel, mineDepthLabel, areaLabel, guildLabel } = this;
    for (const label of [nameLabel, powerLabel, serverLabel, mineDepthLabel, areaLabel, guildLabel])
      label.text = "";
    for (const sprite of [this.guildIcon, this.title]) GF.setSpriteFrame(sprite, undefined);
    this.vip.node.active = false;
    CommonHead.createHead({ parent: this.head, userInfo: {} });
  }

  private showVip(level: number) {
    const vip = getFeature("VipData");
    this.vip.node.active = level > 0 && Boolean(vip.getShowVip());
    if (!this.vip.node.active) return;
    GF.setTexture(this.vip, vip.getVipHeadDi(level));
    this.vipLevelLabel.text = `VIP${level}`;
  }
}
