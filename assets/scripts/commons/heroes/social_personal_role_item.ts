import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GameGloop } from "#scripts/entity/roster_records";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataRole } from "./gamedata_role";
import { CARD_GLOOP_SPACE, fitFigure } from "./gloop_figure";
import type { ArtifactIcon } from "./personal_role_item";
import { PersonalRoleStar } from "./personal_role_star";
import { ViewSlot } from "./view_slot";

/** A gloop on the card of any player. */
export interface SocialGloop {
  gloop: GameGloop;
  /** Screen from which the card was opened. */
  sceneId?: socialScene;
  /** Whether the gloop fights. Otherwise it supports the fighters. */
  mainPos?: boolean;
}

/** Maximum scale of a gloop. Tall ones are smaller. */
const MAX_SCALE = 0.52;

/** Scenes that show whether a gloop fights or supports. */
const TROOP_SCENES: readonly (socialScene | undefined)[] = [socialScene.pvp, socialScene.worldboss];

/** A gloop on a card, drawn from its record alone, because it may belong to another player. */
@component("social_personal_role_item")
export class SocialPersonalRoleItem extends BaseComponent {
  static readonly resPath: string = "prefab/hall/social/social_personal_role_item";

  @ncg("name:lab") nameLabel: Label;
  @ncg("level:lab") level: Label;
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "star", comp: PersonalRoleStar, type: PersonalRoleStar }) star: PersonalRoleStar;
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;
  @ncg({ path: "wing", type: "Skeleton" }) wing: Skeleton;
  @ncg("artifact") artifact: Node;
  @ncg("role_pos") holder: Node;
  @ncg("role_pos.role_pos_bg:spr") slotPlate: Sprite;
  @ncg("role_pos.pos:lab") slotLabel: Label;
  private artifactIcon: ViewSlot<ArtifactIcon> | undefined = undefined;

  initData(entry: GameGloop | SocialGloop) {
    const { gloop, sceneId, mainPos = false } = "gloop" in entry ? entry : { gloop: entry };
    this.holder.active = TROOP_SCENES.includes(sceneId);
    this.slotLabel.text = mainPos ? "i18n_5" : "i18n_6";
    GF.setTexture(this.slotPlate, `images/hall/role/role_pos_bg${mainPos ? 0 : 1}`);

    this.level.text = `i18n_941(${gloop.Level})`;
    this.nameLabel.text = GameDataRole.getRoleCfgDataById(gloop.ID)?.roleName ?? "";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + GameDataRole.getQuality(gloop.ID));
    this.star.setStar(gloop.Star ?? 0, true, 0.8, 1.2);
    this.star.node.active = GameDataRole.isStarCapable(gloop.ID);
    // Create the icon here instead of in `onLoad`, because the item may be filled while its page is still
    // hidden.
    this.artifactIcon ??= new ViewSlot(this.artifact, "artifact_simple_item");
    this.artifactIcon.show(gloop.ArtifactId ? (icon) => icon.initData(gloop) : undefined);
    getFeature("GameDataWing").setOhterPlayerWingSpine(this.wing, gloop.WingGroupId, gloop.SeniorWingId ?? 0);
    fitFigure(this.role, GameDataRole.getViewRoleId(gloop.ID, gloop.FashionId), CARD_GLOOP_SPACE, MAX_SCALE);
  }
}
