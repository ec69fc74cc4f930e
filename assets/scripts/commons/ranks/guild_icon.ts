import type { Sprite } from "#engine/widgets/sprite";
import { GF } from "#scripts/global/definitions/global_functions";

export const getGuildIconPath = (icon: number) => `images/hall/guild/icon${icon || 1}`;

export const showGuildIcon = (sprite: Sprite, icon: number) => GF.setTexture(sprite, getGuildIconPath(icon));
