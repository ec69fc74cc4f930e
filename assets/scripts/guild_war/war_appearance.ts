import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Const } from "#scripts/global/definitions/const2";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";

export const showGuildName = (label: Label, name: string) => setNameText(label, name, Const.NameLimitLength);

interface Appearance {
  gloop_image: string;
  image_url: string;
}

export const getAvatarUrl = ({ gloop_image, image_url }: Appearance) => gloop_image || image_url;

export const showAvatar = (parent: Node, url: string, scale = 1) =>
  CommonHead.createHead({ parent, url, scale });
